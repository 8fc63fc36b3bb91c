// While a card is dragged, the enemies that its squad would go for carry an icon.
#pragma once

#include <vector>

#include "foundation/VellGameObject.h"

class ClientSoldier;
class ClientTeamSoldier;

class AlertObject : public VellGameObject {
public:
    Ref<ClientSoldier> AboveSoldier;
    int ID = 0;
    bool isCheck = false;  // confirmed in this update

    void Initialize(Ref<ClientSoldier> soldier, int id);
};

class AlertObjectManager : public VellGameObject {
public:
    void Initialize(Ref<ClientTeamSoldier> teamSoldier) { teamSoldier_ = teamSoldier; }
    void UpdateAlertManager();
    bool IsHasTarget() const { return GetCurrentTarget() != nullptr; }
    Ref<ClientSoldier> GetCurrentTarget() const;  // under the oldest icon
    void Clean();

    void Describe(Fields& f) override;

private:
    void FindTargetForTargetSoldier(const ClientSoldier& soldier);
    Ref<AlertObject> CreateAlert(Ref<ClientSoldier> target, const Template* icon);

    const Template* swordAlert_ = nullptr;
    const Template* shieldAlert_ = nullptr;  // of the card that needs one target
    std::vector<Ref<AlertObject>> alerts_;   // oldest first
    Ref<ClientTeamSoldier> teamSoldier_;
    int alertCount_ = 0;
};
