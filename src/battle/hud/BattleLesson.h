// What a lesson decides while a battle is played, and what the battle's interface tells it. A lesson makes itself the
// current one while it lives.
#pragma once

#include "engine/core/Math.h"
#include "engine/core/Ref.h"
#include "foundation/Enums.h"

class ClientTeamSoldier;
class UiRect;

class BattleLesson {
public:
    static inline BattleLesson* Current = nullptr;
    virtual ~BattleLesson() {
        if (Current == this) Current = nullptr;
    }

    virtual void DisplayTutorial() {}                   // the fight begins
    virtual bool HoldsSquads() const { return false; }  // all but those that arrive
    virtual bool AllowsTap() const { return true; }     // on the field, instead of a drag

    virtual SOLDIER_CLASS DeployTutClass() const = 0;  // the card that it wants played next; none at other times
    virtual bool AllowsCard(SOLDIER_CLASS card) const = 0;
    virtual bool AllowsDeploy(const ClientTeamSoldier& squad) const = 0;  // where it stands now
    virtual Vec2 GetGUIDeployMarkPostion() const = 0;                     // in canvas units

    virtual bool GivesPoints() const { return false; }  // for what the player destroys: one each

    virtual void CardTouched(bool isTouched) = 0;
    virtual void CardRefused() {}  // a wrong one, or a tap where it asks for a drag
    virtual void Deployed() = 0;
    virtual void SoulsCounted() = 0;  // the kingdom's bar has taken them
    virtual void OnBackKey() = 0;

    // Something new is seen for the first time. True: it stays where it is until the lesson has explained it.
    virtual bool ExplainsSoul(Ref<UiRect> soul) = 0;
    virtual bool ExplainsTitanCard(Ref<UiRect> card) = 0;
    virtual void TitanCardArrived() {}
};
