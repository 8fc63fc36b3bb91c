// One line of text that the player writes.
#pragma once

#include <string>

#include "engine/core/Event.h"
#include "engine/core/Input.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"

class InputField : public UiPart, public PointerHandler {
public:
    explicit InputField(Ref<Label> label = nullptr) : label_(label) {}
    void Describe(Fields& f) override;
    void Created() override;
    void Disabled() override;
    void Update(float dt) override;
    bool Handles(PointerKind kind) const override;
    void OnPointer(PointerEvent& event) override;

    const std::string& Text() const { return text_; }
    void SetText(std::string_view text);  // the listeners hear of it
    void Focus();                         // the cursor stands at the end, typing goes here
    void Leave();
    void Cancel();  // leaves with the text that it had before
    bool HasFocus() const { return hasFocus_; }

    Event<const std::string&> changed;
    Event<const std::string&> ended;      // the field was left, in whatever way
    Event<const std::string&> submitted;  // by the enter key
    Event<> tabbed;                       // by the tab key, which does nothing else

    bool interactable = true;
    bool onlyDigits = false;
    bool onlyDrawn = false;  // takes no letter that the fonts lack
    bool isSecret = false;   // a star stands for each letter
    bool wraps = false;      // a long text goes on in further lines
    bool givesBack = false;  // escape cancels; else it only leaves
    int longest = 0;         // letters; 0: any number

private:
    void Take(const Typing& typing);
    void Insert(std::string_view typed);
    void ShowText();
    void ShowCursor();

    std::string text_, textBefore_;  // the second: when it got the focus
    size_t cursor_ = 0;              // a byte
    bool hasFocus_ = false;
    float blink_ = 0;
    Ref<Label> label_;
    Ref<Object> placeholder_;  // seen while there is no text
    Ref<Image> cursorImage_;
    std::string normalSprite_, activeSprite_;
    std::vector<Binding> onChange_, onEnd_;
};
