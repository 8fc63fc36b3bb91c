/*
 * Raises a card by one level for coins and reports the experience this brings. BuySoldier checks
 * the card, then takes payment, and changes the card only when that is done, so a refusal leaves
 * the card as it was. Grant handles the experience for it and for TakeNextLevel.
 */
#include "cards/rules/CardUpgrade.h"

#include "design/Cards.h"
#include "profile/PlayerData.h"

static XpGain Grant(PlayerData& profile, int64_t xp) {
    // Level and experience are noted before the increase, as the count starts from them.
    XpGain gain{
        .levelBefore = profile.PlayerDataFile->level(), .xpBefore = profile.PlayerDataFile->levelxp(), .amount = xp};
    gain.isLevelUp = profile.IncreasePlayerXP(xp);
    if (gain.isLevelUp) profile.AddNews(userdata::News::LEVEL_UP).set_level(profile.PlayerDataFile->level());
    return gain;
}

CardUpgrade::Result CardUpgrade::BuySoldier(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int shownPrice) {
    PlayerData& profile = *PlayerData::Instance;
    const CharacterSoldierKind card = profile.GetCard(race, soldierClass);
    // Read before the card is raised, so price and bonus belong to the step being bought.
    const DesignSoldierCardUpgradeInfo step = DesignHelper::GetDesignSoldierUpgradeInfo(card);
    if (!profile.IsUnlockCard(card) || card.CardUpgradeLevel >= step._max_level ||
        card.CurrentOwnedCardPieces < step._piece_require_next_level)
        return {Payment::Refused, {}};
    if (const Payment payment = Pay(Purse::Coins, step._unlock_price, shownPrice); payment != Payment::Done)
        return {payment, {}};

    profile.UnlockCharacterCard(card);
    const XpGain gain = Grant(profile, step._unlock_bonus_xp);
    profile.IncreaseSyncXp();
    profile.SavePlayerData(true);
    return {Payment::Done, gain};
}

XpGain CardUpgrade::TakeNextLevel() {
    // Adds nothing: a gain of 0 just lets the profile test whether the experience it holds reaches
    // another level.
    const XpGain gain = Grant(*PlayerData::Instance, 0);
    PlayerData::Instance->SavePlayerData(true);
    return gain;
}
