// The first scene: the logo fades in while the services are read, which then take over.
#include "engine/audio/SoundChannel.h"
#include "engine/core/Routine.h"
#include "engine/core/Settings.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Group.h"
#include "engine/scene/Scenes.h"
#include "foundation/StoredSettings.h"

class LogoSceneController : public Component {
public:
    void Describe(Fields& f) override {
        f("Back_GC", Back_GC, Needed);
        f("logoSoundEffect", logoSoundEffect);
    }

    void Start() override {
        Back_GC->FadeTo(1, SECONDS).From(0).Delay(0.1f).Ease(Ease::Linear);
        PlayEffectLogoSound(1);
        if (Settings::Int(PLAYER_PREF::IsPassedGDPR) == 1) Atlas::PrepareScene(SCENE_NAME::MENU);  // he has been there
        services_ = Scenes::LoadInBackground(SCENE_NAME::INIT_SINGLETON, SceneMode::OnTop);
        // Held at once, so that the scene loads behind the logo but does not come in before
        // LetServicesIn lets go.
        services_.Hold();
        StartRoutine(*this, LetServicesIn());
    }

private:
    static constexpr float SECONDS = 0.5f;

    void PlayEffectLogoSound(float volume) {
        // The sound is optional, as Describe does not mark it Needed, so an empty reference just
        // means silence.
        if (!logoSoundEffect || logoSoundEffect->IsPlaying() || Settings::Int(PLAYER_PREF::IsMuteLogoSound) != 0)
            return;
        logoSoundEffect->SetVolume(volume);
        logoSoundEffect->Play();
    }

    Routine LetServicesIn() {
        // The fade runs from 0.1 to 0.6 seconds, so this release at 0.5 comes when the logo is
        // about four fifths visible.
        co_await RealSeconds{SECONDS};
        services_.Hold(false);
    }

    Ref<Group> Back_GC;
    Ref<SoundChannel> logoSoundEffect;
    // A member, because Start holds the load and the routine releases it later.
    SceneLoad services_;
};
REGISTER_COMPONENT(LogoSceneController);
