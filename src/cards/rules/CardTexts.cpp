/*
 * Composes a card's lines from the localized words and the design data. Fixed words come from
 * LocalizeService by key, and lines made of several parts go through its Join, which gets the
 * parts separately. LocalizeService::Instance must be set before any localized line is asked for.
 */
#include "cards/rules/CardTexts.h"

#include "cards/rules/StatTexts.h"
#include "design/Cards.h"
#include "design/DesignTexts.h"
#include "design/Talents.h"
#include "design/UnitNames.h"
#include "design/UnitTexts.h"
#include "engine/core/Text.h"
#include "foundation/LocalizeService.h"

using namespace DesignHelper;

static const LocalizeService& Words() {
    return *LocalizeService::Instance;
}

std::string CardTexts::Level(const CharacterSoldierKind& card) {
    return Words().Join({Words().GetText("info_text_level"), " ", std::to_string(card.CardUpgradeLevel)});
}

std::string CardTexts::LevelAndName(const CharacterSoldierKind& card) {
    // A level above the highest also counts as the highest.
    const bool isAtTop = card.CardUpgradeLevel >= GetDesignSoldierUpgradeInfo(card)._max_level;
    return Words().Join({Level(card), isAtTop ? " (MAX) " : " ", Text::Upper(GetUnitName(card.SoldierClass))});
}

// Returns a reference to the service's own text, so a caller that keeps the line should copy it.
const std::string& CardTexts::Rarity(const CharacterSoldierKind& card) {
    const int rarity = GetDesignSoldierRarityType(card.SoldierRace, card.SoldierClass);
    return Words().GetText("info_text_" + std::string(GetSoldierRarityNameFromId(rarity)));
}

std::string CardTexts::RaceAndRarity(const CharacterSoldierKind& card) {
    // Persian gets the space before the colon, other languages after it.
    const std::string_view colon = Words().GetCurrentGameLanguage().find("fa") != std::string::npos ? " :" : ": ";
    return Words().Join({Words().GetText("info_text_race"), colon, Text::Upper(GetRaceNameText(card.SoldierRace)),
                         " - ", Words().GetText("info_text_rarity"), colon, Text::Upper(Rarity(card))});
}

const std::string& CardTexts::Description(const CharacterSoldierKind& card) {
    // The key is built from the class name in lower case: KNIGHT gives "description_text_knight".
    return Words().GetText("description_text_" + Text::Lower(NameOf(card.SoldierClass)));
}

std::string CardTexts::AnalyticsName(const CharacterSoldierKind& card) {
    return Text::Upper(GetDesignLanguageSoldierName(StatTexts::RecordOf(card).SoldierNameTxtID));
}

CardTexts::Talent CardTexts::OfTalent(const SimpleSoldierTalentBranchDesign& option) {
    if (option.Talents.empty()) return {"NONE", "NONE"};
    const SimpleTalentDesign& effect = option.Talents.front();
    TalentTexts texts = GetDesignTalentNameAndDescription(int(effect.TalentKind));
    // Taken out before the amount is filled in, so Fill works on the text as it will be shown.
    std::erase_if(texts.description, [](char letter) { return letter == '\'' || letter == '='; });
    // Range is shown as a tenth of its design value: 15 reads as 1.5. Other effects show their
    // value as it is.
    const float amount = effect.TalentKind == SIMPLE_TALENT_ID::ADD_RANGE ? effect.Value / 10 : effect.Value;
    return {Text::Upper(texts.name), Text::Fill(texts.description, {Text::Of(amount)})};
}
