// What the robot does in a day. Each errand begins on the start-battle page and may end anywhere. It decides by what
// the profile holds, acts by touches alone, and fails unless the profile then shows what a player would expect.
// False: there was nothing to do.
#pragma once

#include "Driver.h"
#include "profile/Player.h"

class Random;

namespace Errands {

bool Fight(Driver& game, Random& chance);
bool Train(Driver& game, Random& chance);
bool WatchReplay(Driver& game, Random& chance);

bool OpenChest(Driver& game, Random& chance);
bool HurryChest(Driver& game, Random& chance);  // for gems
bool OpenStarChest(Driver& game, Random& chance);
bool ClaimQuest(Driver& game, Random& chance);
bool OpenQuestChest(Driver& game, Random& chance);
bool ClaimAchievement(Driver& game, Random& chance);

bool UpgradeCard(Driver& game, Random& chance);
bool ChooseTalent(Driver& game, Random& chance);
bool ResetTalents(Driver& game, Random& chance);
bool EquipCard(Driver& game, Random& chance);
bool SwitchDeck(Driver& game, Random& chance);

bool TakeGift(Driver& game, Random& chance);
bool BuyDeal(Driver& game, Random& chance);
bool BuyChest(Driver& game, Random& chance);
bool BuyCoins(Driver& game, Random& chance);
bool BuyCoinOffer(Driver& game, Random& chance);
bool BuyGoldenCard(Driver& game, Random& chance);
bool BuyGems(Driver& game, Random& chance);
bool BuyGemOffer(Driver& game, Random& chance);
bool BuyStickers(Driver& game, Random& chance);
bool BuyLandPack(Driver& game, Random& chance);
bool BuyLevelPack(Driver& game, Random& chance);

// What they share.
void Touch(Driver& game, const std::string& target);   // as soon as it is within reach and at rest
void Browse(Driver& game, const std::string& target);  // scrolls there first
void Expect(Driver& game, const std::string& what, const std::function<bool()>& hasHappened);

}  // namespace Errands
