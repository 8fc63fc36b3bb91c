// Small bodies until the structures' views are there.
#include "battle/client/ClientCannon.h"
#include "battle/client/ClientCastle.h"
#include "battle/client/ClientWall.h"

REGISTER_COMPONENT(ClientCannon);
REGISTER_COMPONENT(ClientCastle);
REGISTER_COMPONENT(ClientQueen);
REGISTER_COMPONENT(ClientWall);

// This position is a world position, whereas the pillars below take theirs relative to their
// parent. The last argument has no name and is not used.
void ClientCannon::Initialize(const std::string& clientID, Vec3 position, float) { ClientID = clientID; transform().SetPosition(position); }
// Of the six values the damage alone is kept. Upgrade later replaces it and does not add to it, so
// callers pass the full new damage.
void ClientCannon::AssignData(int damage, float, float, float, float, float) { Damage = damage; }
void ClientCannon::Upgrade(int damage, float, float, float) { Damage = damage; }
void ClientCannon::UpdateCannon(float) {}
void ClientCannon::SetFindingState() {}
void ClientCannon::SetAttackState(const BattleTarget&) {}
void ClientCannon::SetAttackSpellCannonBall(Vec3) {}
void ClientCannon::SetDeathState() {}
void ClientCannon::SetOpacity(float) {}
void ClientCannon::PlayInjureAnimation() {}
void ClientCannon::LevelUpCannon(int) {}

void ClientQueen::Initialize(const std::string&, MINI_MAP) {}
void ClientQueen::PlayOrderAnimation() {}
void ClientQueen::PlayWinAnimation(bool) {}
void ClientQueen::PlayLoseAnimation() {}
void ClientQueen::PlayInjureAnimation() {}

// The whole record is kept in Design_Data, and the three values beside it are copies taken once. A
// later change to Design_Data does not reach them.
void ClientPillar::Initialize(const Ser_Pillar& data) {
    Design_Data = data;
    ClientID = data.ClientID;
    PillarID = data.PillarID;
    IsMainPillar = data.IsMainPillar;
    transform().SetLocalPosition({data.PositionX, data.PositionY, data.PositionZ});
}
void ClientPillar::UpdatePillar(float) {}
// The arguments do not matter to the result: a hit of any size just raises the flag.
void ClientPillar::Injure(int, int, int, SOLDIER_RACE, SOLDIER_CLASS) { isInjured_ = true; }
void ClientPillar::Upgrade(int, int) {}
void ClientPillar::Die() { State = PILLAR_STATE::DEATH; }
void ClientPillar::UpdatePillarLive(float) {}

Rect ClientCastle::BoundBox() const { return {}; }
// The base fills in the record and the place first, then the queen is looked up among the
// children, so she has to be in the castle's hierarchy by now.
void ClientCastle::Initialize(const Ser_Pillar& data) { ClientPillar::Initialize(data); Queen = GetInChildren<ClientQueen>(); }
void ClientCastle::UpdatePillar(float) {}
void ClientCastle::Injure(int a, int b, int c, SOLDIER_RACE d, SOLDIER_CLASS e) { ClientPillar::Injure(a, b, c, d, e); }
void ClientCastle::Upgrade(int, int) {}
void ClientCastle::RefreshSpinePillar() {}
void ClientCastle::Death() {}
void ClientCastle::ShowLevelUpEffect() {}

void ClientWall::Initialize(const Ser_Pillar& data) { ClientPillar::Initialize(data); }
void ClientWall::Injure(int a, int b, int c, SOLDIER_RACE d, SOLDIER_CLASS e) { ClientPillar::Injure(a, b, c, d, e); }
void ClientWall::Upgrade(int, int) {}
void ClientWall::RefreshSpinePillar() {}
void ClientWall::ShakeGate(float) {}
void ClientWall::UpdatePillarLive(float) {}
void ClientWall::Death() {}
void ClientWall::ShowLevelUpEffect() {}
