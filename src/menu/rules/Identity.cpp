#include "menu/rules/Identity.h"

#include "design/DesignTexts.h"
#include "design/Ranks.h"
#include "engine/core/Random.h"
#include "engine/core/Text.h"
#include "foundation/LocalizeService.h"
#include "foundation/OthersWords.h"
#include "profile/ChangeProfile.h"
#include "profile/Player.h"

constexpr int ANNOUNCER_TEXTS = 3;
static_assert(Identity::LONGEST_NAME == OthersWords::LONGEST_NAME, "others see the whole name");

static const std::string& AnnouncerText(int index) {
    return LocalizeService::Instance->GetText("title_text_" + std::to_string(std::clamp(index, 1, ANNOUNCER_TEXTS)));
}

int Identity::RenamesLeft() {
    return std::max(0, LIMIT_CHANGE_NAME_TIMES - Player().changenametimes());
}

bool Identity::Rename(std::string_view typed) {
    const bool isBlank = typed.find_first_not_of(' ') == typed.npos;
    if (RenamesLeft() == 0 || isBlank || typed == Player().playername()) return false;
    ChangeProfile().set_playername(std::string(Text::FirstLetters(typed, LONGEST_NAME)));
    ChangeProfile().set_changenametimes(Player().changenametimes() + 1);
    return true;
}

static std::string RankText(int rankId, int level, std::string_view gap) {
    const std::string numeral(size_t(level) + 1, 'I');
    return LocalizeService::Instance->Join({DesignHelper::GetDesignRankName(rankId), gap, numeral});
}

std::string Identity::RankText() {
    return ::RankText(Player().rankid(), Player().ranklevel(), " ");
}

std::string Identity::AnnouncerLine() {
    constexpr std::string_view NO_BREAK = "\u00A0";  // the numeral stays on its rank's line
    return Text::Upper(Text::Fill(AnnouncerText(Player().winnerannouncerindex()),
                                  {::RankText(Player().rankid(), Player().ranklevel(), NO_BREAK)}));
}

static std::string TitleOf(int rankId, int level) {
    return Text::Fill(AnnouncerText(Player().winnerannouncerindex()), {Text::Upper(RankText(rankId, level, " "))});
}

std::string Identity::Title() {
    return TitleOf(Player().rankid(), Player().ranklevel());
}

std::string Identity::TitleAt(int trophies) {
    const DesignHelper::RankInfo rank = DesignHelper::GetDesignRankInfoFromTrophyExp(trophies);
    return TitleOf(rank.rankId, rank.rankLevel);
}

void Identity::DrawAnnouncer(Random& chance) {
    const int index = chance.Int(1, ANNOUNCER_TEXTS + 1);
    if (Player().winnerannouncer() == AnnouncerText(index) && Player().winnerannouncerindex() == index) return;
    ChangeProfile().set_winnerannouncer(AnnouncerText(index));
    ChangeProfile().set_winnerannouncerindex(index);
}
