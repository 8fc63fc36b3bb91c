// Units that fight hand to hand, or shoot without anything that flies: little more than their own skeleton.
#include "battle/views/ClientSoldier.h"

using Animation = SOLDIER_ANIMATION_NAME;

namespace {

// Empty classes like this one take all their behaviour from ClientSoldier, but are types of their
// own and can be registered by name.
class ClientSwordman : public ClientSoldier {};
class ClientLancer : public ClientSoldier {};
class ClientRider : public ClientSoldier {
    void ShowUpgradeEffect() override { CreateLevelUpEffect(LIGHT_OF_A_RIDER, {}); }
};
class ClientSkeleton : public ClientSoldier {
    // One fixed clip, whatever the target, in place of the base class's Attack.
    void Attack() override { SetPlayAnimation(Animation::ATTACK_2, false); }
};
class ClientGrove : public ClientSoldier {};
class ClientGunner : public ClientSoldier {};
class ClientGladiator : public ClientSoldier {
    void Attack() override { SetPlayAnimation(Animation::ATTACK_1, false); }
    void ShowUpgradeEffect() override { CreateLevelUpEffect(LIGHT_OF_A_TALL_ONE, {}); }
};

// Other files cannot name types in an unnamed namespace, so a new unit here needs its own line in
// this list.
REGISTER_COMPONENT(ClientSwordman);
REGISTER_COMPONENT(ClientLancer);
REGISTER_COMPONENT(ClientRider);
REGISTER_COMPONENT(ClientSkeleton);
REGISTER_COMPONENT(ClientGrove);
REGISTER_COMPONENT(ClientGunner);
REGISTER_COMPONENT(ClientGladiator);

}  // namespace
