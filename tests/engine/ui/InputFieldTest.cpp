/*
 * Types into a field through Input, as the window would, and compares its text, its label and its
 * notices. Typing is handled in the World::Step that follows, and several entries of one frame
 * take effect in the order in which they came.
 */
#include "engine/ui/InputField.h"

#include "UiFixture.h"

TEST_F(UiTest, AFieldTakesWhatIsTypedWhileItHasTheFocus) {
    const Ref<Object> box = Box("field", {0, 0, 400, 80});
    const Ref<Label> label = Object::Create("text", box)->Add<Label>();
    const Ref<InputField> field = box->Add<InputField>(label);
    field->longest = 6;
    std::string notes;
    field->changed.Add([&](const std::string& text) { notes += text + "|"; });
    field->ended.Add([&](const std::string& text) { notes += "(" + text + ")"; });
    const auto type = [](std::initializer_list<Typing> typed) {
        for (const Typing& typing : typed) Input::Type(typing);
        World::Step();
    };

    // Nothing has the focus yet, so this text must not turn up later.
    type({{Typing::Text, "lost"}});
    Tap({200, 40});
    EXPECT_TRUE(Input::IsTextAskedFor());
    // Delete takes the whole first letter though it has two bytes, the new one goes in its place,
    // and Backspace takes the b from the end.
    type({{Typing::Text, "Żab"},
          {Typing::Home, ""},
          {Typing::Delete, ""},
          {Typing::Text, "ж"},
          {Typing::End, ""},
          {Typing::Backspace, ""}});
    EXPECT_EQ(field->Text(), "жa");
    type({{Typing::Text, "123456"}});
    // The limit counts letters, not bytes: two and four digits make 6, in 7 bytes.
    EXPECT_EQ(label->Text(), "жa1234");
    notes.clear();
    Tap({900, 900});  // elsewhere
    EXPECT_FALSE(field->HasFocus() || Input::IsTextAskedFor());
    EXPECT_EQ(notes, "(жa1234)");
    field->SetText("");
    // SetText tells changed, here with an empty text, but not ended.
    EXPECT_EQ(notes, "(жa1234)|");

    field->onlyDrawn = true;
    Tap({200, 40});
    type({{Typing::Text, "日ż本😀م"}});
    // Letters for which there is no drawing are left out one by one; the rest of the same entry is
    // kept.
    EXPECT_EQ(field->Text(), "żم");
    field->Leave();
}

TEST_F(UiTest, ArrowKeysMoveTheCursorTheWayTheyPointInPersianToo) {
    const Ref<Object> box = Box("field", {0, 0, 400, 80});
    const Ref<Label> label = Object::Create("text", box)->Add<Label>();
    const Ref<InputField> field = box->Add<InputField>(label);
    const struct {
        const char *text, *afterLeft, *afterRight;
    } cases[] = {{"abc", "ab!c", "abc!"}, {"سلم", "سلم!", "سل!م"}};
    for (const auto& c : cases) {
        for (const bool isLeft : {true, false}) {
            field->SetText(c.text);
            field->Focus();
            Input::Type({isLeft ? Typing::Left : Typing::Right, ""});
            Input::Type({Typing::Text, "!"});
            World::Step();
            EXPECT_EQ(field->Text(), isLeft ? c.afterLeft : c.afterRight);
            field->Leave();
        }
    }
}
