// Asks once for the player's consent to the terms and the privacy policy.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Object.h"
#include "engine/core/Routine.h"

class Group;

// Ties a policy text to the languages it serves: ChoosePolicyText switches textTrf on where
// localizeCode contains the game's language, and off elsewhere.
struct LocalizePolicy {
    std::string localizeCode;  // one or several
    Ref<Object> textTrf;

    void Describe(Fields& f);
};

class GDPRController : public Component {
public:
    using Callback = std::function<void(bool)>;
    // Set in Created, so it can be used only after the scene with this screen has come in.
    static inline Ref<GDPRController> instance;
    static constexpr float TIME_EFFECT = 0.5f;

    static bool IsPassedGDPR();

    void Describe(Fields& f) override;
    void Created() override;
    void Start() override;

    // The callback may be empty; it runs after the fade, once touches are let through.
    void PlayIn(const Callback& callback);
    void PlayOut(const Callback& callback);
    void Hide() { object().SetActive(false); }

    void OnButtonStartGame();
    void OnButtonPolicy();
    void OnButtonTermsOfService();

private:
    void ChoosePolicyText();
    Routine Pulse();

    Ref<Group> canvasGroup_;
    Ref<Object> btnStart_;
    std::vector<LocalizePolicy> listLocalize_;
};
