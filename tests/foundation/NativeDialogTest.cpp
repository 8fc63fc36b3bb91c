/*
 * Opens dialogs without a window, answers them with the back key and with a button, and checks
 * that a copied text is confirmed by a note that vanishes.
 */
#include "foundation/NativeDialog.h"

#include <gtest/gtest.h>

#include "engine/core/Device.h"
#include "engine/core/Input.h"
#include "engine/core/World.h"
#include "engine/ui/Button.h"

// The back key and the buttons answer the dialog in front, once, and nobody behind it hears of the key.
TEST(NativeDialogTest, AnswersOnceAndKeepsTheBackKeyForItself) {
    std::string said;
    const auto note = [&said](bool yes) { said += yes ? "yes " : "no "; };
    NativeDialog::Confirm("Sure?", "Leave the game?", "Yes", "No", note);
    NativeDialog::Alert("Well", "It went well", "Good", [&said] { said += "closed "; });
    // The first press closes the alert, opened last and so in front, and the second answers the
    // question with no. Those two frames hide the key from BackPressed; in the third no dialog is
    // left, so the key is seen.
    for (int i = 0; i < 3; ++i) {
        Input::PressBack();
        World::Step();
        said += Input::BackPressed() ? "seen " : "";
    }
    EXPECT_EQ(said, "closed no seen ");

    said.clear();
    NativeDialog::Confirm("Sure?", "Leave the game?", "Yes", "No", note);
    // A button is found by its caption. The click answers at once, without a frame.
    World::Find("NativeDialog")->FindBelow("Yes")->Get<Button>()->Click();
    EXPECT_EQ(said, "yes ");
    EXPECT_FALSE(NativeDialog::IsOpen());

    FBUtils::CopyToClipboard("code 7");
    EXPECT_EQ(Device::Get().Clipboard(), "code 7");
    for (int i = 0; i < 180; ++i) World::Step();
    EXPECT_FALSE(World::Find("NativeToast")) << "goes by itself";
    World::Clear();
}
