// Whoever adds a card and forgets a part of it reads here which one, and where it belongs.
#include <array>

#include "ai/AICounters.h"
#include "ai/AIDeployDesign.h"
#include "app/audio/AudioController.h"
#include "battle/sim/ServerSoldier.h"
#include "battle/sim/UnitFactory.h"
#include "battle/views/PoolingSystemHelper.h"
#include "cards/preview/ClipReviewController.h"
#include "design/DesignHelper.h"
#include "design/NewPlayer.h"
#include "design/ResourceManager.h"
#include "design/Talents.h"
#include "engine/core/Text.h"
#include "engine/draw/Skeleton.h"
#include "engine/scene/Template.h"
#include "foundation/LocalizeService.h"

namespace {

using namespace DesignHelper;
using Card = CharacterSoldierKind;

// What a card may be excused from. Needs() turns it into yes or no for one card.
enum class Need {
    OfAll,
    OfUnits,       // spells do without
    OfNewerUnits,  // so do two that the designers' tables have left out from the start
};

// One row of PARTS. The text in what ends the sentence "... has no ..." and so tells where to go;
// isThere is a plain function pointer, so a check can capture nothing and is handed only the card.
struct Part {
    const char* what;
    bool (*isThere)(const Card& card);
    Need need = Need::OfAll;
};

// The key is the prefix and the name in lower case: a card named "Giant" asks for
// "unit_text_giant".
bool HasText(const char* prefix, const Card& card) {
    return LocalizeService::Instance->HasText(prefix + Text::Lower(NameOf(card.SoldierClass)));
}
bool HasView(const Card& card, bool isHome) {
    return Template::FindIfAny(PoolingSystemHelper::GetPrefabNameForUnit(card.SoldierClass, isHome).front()) != nullptr;
}
// Asks for three pictures in the normal skin: own, enemy and own locked. A locked enemy picture is
// not asked for.
bool HasPictures(const Card& card) {
    using enum SOLDIER_SKIN_TYPE;
    const auto has = [&](bool isEnemy, bool isLocked) {
        return ResourceManager::GetSlotSprite(card.SoldierClass, isEnemy, isLocked, Normal) != nullptr;
    };
    return has(false, false) && has(true, false) && has(false, true);
}

// A row that holds nothing but its level counts as missing, so the answer for the top level is
// compared with a record where only Level is set.
bool IsRaisedToTheTop(const Card& card) {
    const int top = GetDesignSoldierMaxLevelCardUpgrade(card);
    CharacterCardUpgradeData nothing;
    nothing.Level = top;
    return GetDesignSoldierCardUpgradeDataAtLevel(card, top, -1) != nothing;
}

// Its details say "Melee" otherwise. Dark Wings breathes from afar and is one all the same.
bool IsNamedIfRanged(const Card& card) {
    // A Range below 2 passes unasked. From 2 on, the card has to be the Dragon or be known to
    // IsRangerType: 1.5 passes in any case, 5 only with one of these.
    constexpr float FAR = 2;
    return GetDesignSoldierData(card).Range < FAR || card.SoldierClass == SOLDIER_CLASS::Dragon ||
           ServerSoldier::IsRangerType(card.SoldierRace, card.SoldierClass);
}

// Rows that end without a Need are asked of spells too. The failures of a card come out in the
// order of this table.
constexpr Part PARTS[] = {
    {"UnitKind line in battle/units", [](const Card& c) { return HasUnitKind(c.SoldierRace, c.SoldierClass); }},
    {"line in UnitBuilders.cpp", [](const Card& c) { return GetDesignSoldierData(c).JobClass == c.SoldierClass; }},
    {"race in UnitNames.cpp",
     [](const Card& c) { return SoldierRaceHelperClass::DetermindRace(c.SoldierClass) == c.SoldierRace; },
     Need::OfUnits},
    {"name in UnitNames.cpp with a row in the summary of its race",
     [](const Card& c) { return GetDesignSoldierRarityType(c.SoldierRace, c.SoldierClass) >= 0; }},
    {"line in CardUpgrades.cpp",
     [](const Card& c) { return GetDesignSoldierCardUpgradeDataAtLevel(c, 2, -1).Level == 2; }},
    {"row for its highest level in its ug_ table: common cards have 13, rare ones 11, epic 8, immortal 5",
     IsRaisedToTheTop},
    {"line in IsRangerType (SoldierTargeting.cpp), which its range asks for", IsNamedIfRanged},
    {"talents in the table of its race", [](const Card& c) { return GetDesignSoldierTalent(c).has_value(); },
     Need::OfUnits},
    {"prices of its talents", [](const Card& c) { return GetDesignSoldierTalentUnlockPrice(c).has_value(); },
     Need::OfUnits},
    {"name in parameters_text.tsv",
     [](const Card& c) { return !GetDesignLanguageSoldierName(GetDesignSoldierData(c).SoldierNameTxtID).empty(); },
     Need::OfNewerUnits},
    {"rows in ai_deploy.tsv", [](const Card& c) { return !GetDesignAIPositionTarget(c).empty(); }, Need::OfUnits},
    {"row in Type.tsv", [](const Card& c) { return !GetDesignAISoldierBattleType(c.SoldierClass).empty(); },
     Need::OfNewerUnits},
    {"text unit_text_...", [](const Card& c) { return HasText("unit_text_", c); }},
    {"text description_text_...", [](const Card& c) { return HasText("description_text_", c); }},
    {"card in art/units/cards.json that ResourceManager.cpp names", HasPictures},
    {"line in PoolingSystemHelper.cpp",
     [](const Card& c) {
         // A unit is taken to have its line when its list starts with its own name, as the
         // Priest's does with "Priest_BLUE".
         return PoolingSystemHelper::GetPrefabNameForUnit(c.SoldierClass, true)
             .front()
             .starts_with(NameOf(c.SoldierClass));
     }},
    {"template ..._BLUE", [](const Card& c) { return HasView(c, true); }},
    {"template ..._RED", [](const Card& c) { return HasView(c, false); }},
    {"template Preview...", [](const Card& c) { return ClipReviewController::GetClipSpineReviewPrefab(c) != nullptr; }},
    {"line in AudioController.cpp",
     [](const Card& c) {
         // Stays false when the callback is not called at all, so a card without any sounds fails
         // like one that lacks a single clip.
         bool isHeard = false;
         AudioController::Instance->PlayBasicSoundSoldier(
             c.SoldierRace, c.SoldierClass, [&](const Clip* deploy, const Clip* atk, const Clip* die) {
                 isHeard = deploy != nullptr && atk != nullptr && die != nullptr;
             });
         return isHeard;
     },
     Need::OfUnits},
};

bool Needs(const Card& card, Need need) {
    const bool isOld = card.SoldierClass == SOLDIER_CLASS::Helicopter || card.SoldierClass == SOLDIER_CLASS::Bazooka;
    return need == Need::OfAll || (card.SoldierRace != SOLDIER_RACE::Spell && !(need == Need::OfNewerUnits && isOld));
}

// The sound row goes through AudioController::Instance, so the controller has to be in place
// before the table is run.
struct WholeCard : NewPlayer {
    WholeCard() {
        const Ref<Object> sounds = Object::Create("sounds");
        sounds->Add<AudioClipDefines>();
        sounds->Add<AudioController>();
    }
};

// ADD_FAILURE lets the loops go on, so one run names all that is missing from all cards. Needs
// comes first, so a spell is not asked for talents.
TEST_F(WholeCard, EveryCardHasAllItsParts) {
    for (const Card& card : ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS)
        for (const Part& part : PARTS)
            if (Needs(card, part.need) && !part.isThere(card))
                ADD_FAILURE() << NameOf(card.SoldierClass) << " has no " << part.what;
}

}  // namespace
