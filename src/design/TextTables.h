// Texts, names and cue lists that come with the design data. English only: what players read in their own language
// comes from the localization service.
#pragma once

#include "design/Tables.h"

namespace design {

// Found by text_id.
DESIGN_TABLE(parameters_text, 0, int id; Text text, text_id, desc);
DESIGN_TABLE(talent_text, 0, int id; Text text, text_id, desc);
DESIGN_TABLE(desc_unit, 0, int id; Text text, text_id);
// Found by position.
DESIGN_TABLE(tutorial, 0, int id; Text text, describe);

DESIGN_TABLE(advices, 0, int id; Text text);  // only their number counts
DESIGN_TABLE(notification, 0, int notify_id; Text text, describe);
DESIGN_TABLE(notification_system, 0, int id, time; Text text, desc);

// The cues that the designers planned. The audio service keeps its own list of clips.
DESIGN_TABLE(sound, 0, int id; Text action, desc, note);
DESIGN_TABLE(bgm, 0, int id; Text action, desc, note);

// A column for each AI level, from which its opponents take their names.
DESIGN_TABLE(bot_name, 0, int ID; Text bot_name_lvl_1, bot_name_lvl_2, bot_name_lvl_3, bot_name_lvl_4, bot_name_lvl_5,
                                  bot_name_lvl_6, bot_name_lvl_7, bot_name_lvl_8, bot_name_lvl_9, bot_name_lvl_10,
                                  bot_name_lvl_11, bot_name_lvl_12, bot_name_lvl_13, bot_name_lvl_14, bot_name_lvl_15,
                                  bot_name_lvl_16, bot_name_lvl_17, bot_name_lvl_18, bot_name_lvl_19, bot_name_lvl_20,
                                  bot_name_lvl_21, bot_name_lvl_22, bot_name_lvl_23, bot_name_lvl_24, bot_name_lvl_25,
                                  bot_name_lvl_26, bot_name_lvl_27, bot_name_lvl_28, bot_name_lvl_29, bot_name_lvl_30);
DESIGN_TABLE(special_thanks, 0, int id; Text text, text_id);

}  // namespace design
