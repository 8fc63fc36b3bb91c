/*
 * Shows questions, notices and short toasts as windows made from templates, which survive a change
 * of scene. Confirm fills a window and puts it on the list of open dialogs; a button, the back key
 * or Withdraw then ends it through Answer, which destroys the window before it calls back. Alert
 * is a Confirm without a second button. Toasts use the same window class but never join the list,
 * so neither the back key nor IsOpen notices them, and they go by themselves.
 */
#include "foundation/NativeDialog.h"

#include <utility>
#include <vector>

#include "engine/core/Device.h"
#include "engine/core/Input.h"
#include "engine/core/World.h"
#include "engine/draw/Group.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"
#include "foundation/LocalizeService.h"
#include "foundation/StoredSettings.h"

namespace {
constexpr float FADE_SECONDS = 0.1f;

// What the templates "NativeDialog" and "NativeToast" hold.
class NativeWindow : public Component {
public:
    // Only the message is required of a template; the other labels may be missing, which is why
    // Show tests each before writing. The two operations carry the buttons' answers.
    void Describe(Fields& f) override {
        f("title", title_);
        f("message", message_, Needed);
        f("yes", yes_);
        f("no", no_);
        f.Operation("Yes", [this] { Answer(true); });
        f.Operation("No", [this] { Answer(false); });
    }
    void Created() override {
        const Ref<Group> group = Get<Group>();
        group->alpha = 0;
        // Unscaled, so that the window also appears while game time is slowed or stopped.
        group->FadeTo(1, FADE_SECONDS).Unscaled();
    }

    void Show(std::string_view title, std::string_view message, std::string_view yes, std::string_view no,
              std::function<void(bool)> answer) {
        const auto write = [](const Ref<Label>& label, std::string_view text) {
            if (label) label->SetText(text);
        };
        write(title_, title);
        write(message_, message);
        write(yes_, yes);
        write(no_, no);
        // The label's parent is switched off, not just the label, so no empty button remains.
        if (no.empty() && no_) no_->object().Parent()->SetActive(false);
        answer_ = std::move(answer);
    }
    void Answer(bool yes) {
        // Taken out of the window first, so the callback does not depend on the object destroyed
        // next. It runs last, when nothing of this window is used any more, and may itself open
        // another dialog.
        const std::function<void(bool)> answer = std::move(answer_);
        object().Destroy();
        Pointer::TellClosed();
        if (answer) answer(yes);
    }

private:
    Ref<Label> title_, message_, yes_, no_;
    std::function<void(bool)> answer_;
};
REGISTER_COMPONENT(NativeWindow);

// Each call first drops windows that are gone, whether answered or destroyed otherwise, so back()
// is the newest one still open.
std::vector<Ref<NativeWindow>>& Open() {
    static std::vector<Ref<NativeWindow>> open;
    std::erase_if(open, [](const auto& window) { return !window; });
    return open;
}

Ref<NativeWindow> Make(std::string_view templateName) {
    const Ref<Object> object = Instantiate(Template::Find(templateName));
    object->SurviveSceneLoads();
    return object->Get<NativeWindow>();
}

// Before anyone else sees the back key.
[[maybe_unused]] const bool takesBackKey = (World::AddStage(World::Stage::Pointer,
                                                            [](float) {
                                                                // The order matters: without an open dialog the key
                                                                // is not taken and stays for others. With several
                                                                // open, one press answers only the newest, with no.
                                                                if (NativeDialog::IsOpen() && Input::TakeBack())
                                                                    Open().back()->Answer(false);
                                                            }),
                                            true);
}  // namespace

void NativeDialog::Confirm(std::string_view title, std::string_view message, std::string_view yes, std::string_view no,
                           std::function<void(bool)> answer) {
    // An empty text for no selects the template for a single button.
    const Ref<NativeWindow> window = Make(no.empty() ? "NativeDialog" : "NativeQuestion");
    window->object().SetName("NativeDialog");  // either way: who answers looks for one name
    window->Show(title, message, yes, no, std::move(answer));
    Open().push_back(window);
    Pointer::TellMoving(window->object(), 0);
}

void NativeDialog::Alert(std::string_view title, std::string_view message, std::string_view button,
                         std::function<void()> closed) {
    // Both answers count as closed, so the back key calls back just as the button does.
    Confirm(title, message, button, "", [closed = std::move(closed)](bool) {
        if (closed) closed();
    });
}

bool NativeDialog::IsOpen() {
    return !Open().empty();
}

// Answers no to all, newest first, and runs their callbacks. A dialog that a callback opens
// meanwhile is answered too. The loop relies on a destroyed window leaving Open at once.
void NativeDialog::Withdraw() {
    while (IsOpen()) Open().back()->Answer(false);
}

void NativeDialog::Toast(std::string_view message) {
    const std::string& scene = Scenes::Current();
    const bool isBattle = scene == SCENE_NAME::GAMEPLAY || scene == SCENE_NAME::TUT_GAMEPLAY;
    const Ref<NativeWindow> toast = Make(isBattle ? "BattleToast" : "NativeToast");
    toast->object().SetName("NativeToast");
    toast->Show("", message, "", "", {});
    // The wait belongs to the toast's own object. After TOAST_SECONDS it fades for 0.1 seconds and
    // is destroyed only then.
    toast->object().After(TOAST_SECONDS, [toast] {
        toast->Get<Group>()->FadeTo(0, FADE_SECONDS).Then([toast] { toast->object().Destroy(); });
    });
}

void FBUtils::CopyToClipboard(std::string_view text) {
    Device::Get().SetClipboard(std::string(text));
    constexpr std::string_view notice = "Text copied to Clipboard";  // also the key of its translations
    // Before the text service exists the English notice is shown as it stands; a language without
    // a translation gives the same words, since an unknown key reads as itself.
    NativeDialog::Toast(LocalizeService::Instance ? LocalizeService::Instance->GetText(notice) : notice);
}
