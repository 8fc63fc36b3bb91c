/*
 * Marks with icons the enemies that a squad's soldiers would target. Each UpdateAlertManager
 * unconfirms the alerts, lets every soldier confirm or create one for its target, then returns the
 * unconfirmed to the pool. Initialize has to supply the squad first; Clean returns all icons and
 * forgets it.
 */
#include "battle/client/AlertObjectManager.h"

#include <algorithm>

#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/FieldController.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/views/ClientSoldier.h"
#include "engine/scene/Pool.h"
#include "engine/scene/Template.h"

REGISTER_COMPONENT(AlertObject);
REGISTER_COMPONENT(AlertObjectManager);

constexpr float ICON_Z = -3;  // before the soldier
constexpr float BOB_HEIGHT = 0.1f, BOB_SECONDS = 0.5f;

void AlertObject::Initialize(Ref<ClientSoldier> soldier, int id) {
    AboveSoldier = soldier;
    ID = id;
    const Vec2 place = soldier->BarPlace();
    // Relative to the parent, which CreateAlert makes the target itself, so the icon moves along
    // with it.
    transform().SetLocalPosition({place, ICON_Z});
    Tween::LocalMoveY(&object(), place.y + BOB_HEIGHT, BOB_SECONDS).Ease(Ease::Linear).Loops(-1);
}

void AlertObjectManager::Describe(Fields& f) {
    f("sword", swordAlert_, Needed);
    f("shield", shieldAlert_, Needed);
}

void AlertObjectManager::UpdateAlertManager() {
    if (!teamSoldier_) return;
    // An alert that no soldier confirms below keeps false and is swept out.
    for (const Ref<AlertObject>& alert : alerts_)
        if (alert) alert->isCheck = false;
    for (const Ref<ClientSoldier>& soldier : teamSoldier_->Soldiers) FindTargetForTargetSoldier(*soldier);
    // References that have become null are dropped too, with nothing to give back. Erasing keeps
    // the order, on which GetCurrentTarget relies.
    std::erase_if(alerts_, [](const Ref<AlertObject>& alert) {
        if (alert && alert->isCheck) return false;
        if (alert) Pool::GiveBack(&alert->object());
        return true;
    });
}

void AlertObjectManager::FindTargetForTargetSoldier(const ClientSoldier& soldier) {
    const GameManagerController& game = *GameManagerController::Instance;
    const Ser_Soldier& record = soldier.Design_Data;
    const TargetTypes& types = record.Target_Types;
    const Vec3 place = soldier.Place();
    const Ref<ClientSoldier> target = game.Client_GC->GetNearestEnemyTargetForHome(
        soldier.ClientID, place, record.Range, record.RangeFind, {types.begin(), types.end()});
    // Only the nearest enemy is tried: if a fence lies between, this soldier marks nobody, even
    // when another enemy stands in the open.
    if (!target || game.Field_GC->CheckLineIntersectWithFence(place.xy(), target->Place())) return;
    // Soldiers with a common target share one alert. Its icon was chosen by the soldier that found
    // the target first and stays while the alert lives.
    const auto known = std::ranges::find_if(
        alerts_, [&](const Ref<AlertObject>& alert) { return alert && alert->AboveSoldier == target; });
    const Ref<AlertObject> alert =
        known != alerts_.end()
            ? *known
            : CreateAlert(target, soldier.JobClass == SOLDIER_CLASS::TheDeath ? shieldAlert_ : swordAlert_);
    alert->isCheck = true;
}

// Pooled, so that it leaves a unit that goes back to its own pool.
Ref<AlertObject> AlertObjectManager::CreateAlert(Ref<ClientSoldier> target, const Template* icon) {
    const Ref<AlertObject> alert = Pool::Take(icon->Name(), &target->object())->Get<AlertObject>();
    // The count goes on after Clean, so later alerts do not reuse earlier numbers.
    alert->Initialize(target, alertCount_++);
    alerts_.push_back(alert);
    return alert;
}

Ref<ClientSoldier> AlertObjectManager::GetCurrentTarget() const {
    for (const Ref<AlertObject>& alert : alerts_)
        if (alert) return alert->AboveSoldier;
    return nullptr;
}

void AlertObjectManager::Clean() {
    for (const Ref<AlertObject>& alert : alerts_)
        if (alert) Pool::GiveBack(&alert->object());
    alerts_.clear();
    // Without a squad UpdateAlertManager returns at once, until Initialize is called again.
    teamSoldier_ = nullptr;
}
