// The battlefield's geometry as the player sees it: where squads may be put, where fences stand; starts the scenery.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "battle/sim/VellPhysicsBody.h"
#include "engine/core/Object.h"
#include "engine/scene/Shapes.h"
#include "foundation/Enums.h"

class ClientKingdom;
class ClientTeamSoldier;
class UiRect;

class FieldController : public Component {
public:
    Rect BoxField;
    Vec3 LimitPos;                   // how far right this player may deploy now
    bool _canSpawnMaxField = false;  // the card last pressed may go anywhere
    Ref<UiRect> menuArea;            // the hand of cards, which covers some of the field on wide screens
    std::vector<CustomPhysics::VellPhysicsBody> FencePartBodys;

    void Initialize();
    void UpdateFieldController(float updateTime);
    void GenerateMap(std::string_view clientID, MINI_MAP mapID);                  // that side's half
    void GenerateWeather(const ClientKingdom& home, const ClientKingdom& enemy);  // and thins out the scenery
    MINI_MAP GetMiniMapID(std::string_view clientID) const;

    Vec3 CheckDeployInField(const ClientTeamSoldier& team) const;  // moved into the field and left of the limit
    bool checkDeployOnMenuArea(const ClientTeamSoldier& team) const;
    struct Circle {
        Vec2 center;
        float radius;
    };
    std::optional<Circle> CheckDeployOnCastle(const ClientTeamSoldier& team) const;
    std::optional<Rect> CheckDeployOnWall(const ClientTeamSoldier& team) const;
    bool CheckLineIntersectWithFence(Vec2 from, Vec2 to) const;
    bool CheckSoldierIntersectWithFence(Vec2 position, float side) const;

    void LevelUpFenceAnim(int nextLevel, bool isHome);
    void PlayFenceDamageEffect(bool isHome);
    void SetFenceColorBreak(bool isHome, bool isBroken);

    void Describe(Fields& f) override;

private:
    Vec3 GetLimitPos() const;
};
