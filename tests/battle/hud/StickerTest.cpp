// Stickers between two players.
#include "../client/BattleScene.h"

#include "battle/hud/GUIController.h"
#include "battle/hud/GUISlotManager.h"
#include "battle/hud/StickerGUIController.h"
#include "battle/net/InProcessConnection.h"
#include "engine/core/Files.h"
#include "engine/draw/Skeleton.h"
#include "engine/scene/Template.h"
#include "profile/ChangeProfile.h"

using StickerTest = BattleScene;

// Plays each sticker of each set on a lone renderer and compares the running animation with the
// sticker's name, so a sticker without its animation shows up here.
TEST_F(StickerTest, EveryStickerIsDrawn) {
    SkeletonRenderer& picture = *Object::Create("Picture")->Add<SkeletonRenderer>();
    for (const EnumName& set : EnumNames<STICKER_SET>::All())
        for (const Sticker& sticker : StickerHelper::GetStickers(STICKER_SET(set.value))) {
            StickerHelper::Play(picture, sticker);
            ASSERT_NE(picture.skeleton.Current(), nullptr);
            EXPECT_EQ(picture.skeleton.Current()->Name(), sticker.AnimNameID) << set.name;
        }
}

TEST_F(StickerTest, HistoryKeepsTheNewestOnce) {
    const Files::ScratchFolder folder;
    const auto history = [] {
        std::string names;
        for (const Sticker& used : StickerHelper::GetStickers(STICKER_SET::UsedStickers))
            names += used.AnimNameID + " ";
        return names;
    };
    // The second bravo moves to the end instead of standing there twice, and the unknown name is
    // dropped, which leaves angry, happy, bravo.
    for (const char* name : {"angry", "bravo", "happy", "bravo", "unknown"})
        StickerHelper::AddStickerToHistories({STICKER_SET::StickerGunner, name});
    EXPECT_EQ(history(), "angry happy bravo ");
    // Three more make six, a full history. The seventh, okay, then pushes out angry, the oldest.
    for (const char* name : {"goodgame", "goodluck", "lol"})
        StickerHelper::AddStickerToHistories({STICKER_SET::Text, name});
    EXPECT_EQ(StickerHelper::GetOwnedSets().front(), STICKER_SET::UsedStickers) << "a full history has its own button";
    StickerHelper::AddStickerToHistories({STICKER_SET::Text, "okay"});
    EXPECT_EQ(history(), "happy bravo goodgame goodluck lol okay ");
}

// One of six stored stickers loses its set. The battle has to start all the same, and the five
// others stay usable.
TEST_F(StickerTest, ADamagedHistoryKeepsNoBattleFromStarting) {
    const Files::ScratchFolder folder;
    for (const char* name : {"angry", "bravo", "happy", "cry", "taunt", "surprise"})
        StickerHelper::AddStickerToHistories({STICKER_SET::StickerGunner, name});
    ChangeProfile().mutable_usedstickers(2)->clear_setid();
    Open(1);
    RunFor(8);
    EXPECT_EQ(StickerHelper::GetStickers(STICKER_SET::UsedStickers).size(), 5u);

    const StickerGUIController& panel = *GUIController::Instance->GetInChildren<StickerGUIController>();
    // Two touches with no step between them must still leave the panel open.
    for (int touch = 0; touch < 2; ++touch) GUIController::Instance->OnStickerChatTouch();
    EXPECT_TRUE(panel.IsStickerGroupActive());
    // Nobody closes the panel by hand, so the end of the battle has to do it.
    Game().Exit.ForceEndGameFromMenu(0);
    RunFor(4);
    EXPECT_FALSE(panel.IsStickerGroupActive());
}

// Whatever the other player's machine sends.
TEST_F(StickerTest, OnlyKnownStickersAppear) {
    PLAYER_SCENE_DATA::IS_PLAYED_BY_ITSELF = false;
    // own serves the local game; other stands for the remote machine, through which the test can
    // send what it likes.
    const auto [own, other] = InProcessConnection::Pair({8, 90}, {7, 20});
    Open(1);
    Game().PlayOnline(*own);
    RunFor(1);
    const Ref<Object> bubble = World::Find("EnemyBubble");
    ASSERT_TRUE(bubble);
    // An unknown set, a path in place of a name and an empty name. The bubble has to stay at scale
    // 0, which is how it is hidden.
    for (const auto& [set, name] : {std::pair(99, "angry"), std::pair(2, "../../angry"), std::pair(0, "")}) {
        other->OnPhotonSendSticker(set, name);
        RunFor(1);
        EXPECT_EQ(bubble->transform.LocalScale().x, 0) << set << " " << name;
    }
    // A good sticker comes last, to show that the bubble stayed hidden because of the bad ones and
    // not because nothing arrives.
    other->OnPhotonSendSticker(2, "angry");
    RunFor(1);
    EXPECT_EQ(bubble->transform.LocalScale().x, 1);
    RunFor(6);
    EXPECT_EQ(bubble->transform.LocalScale().x, 0) << "it goes by itself";
}

// Without a history there is one set to choose from, so the row of sets stays hidden. The press on
// a card has to close the panel at once, as no step follows it.
TEST_F(StickerTest, ALoneSetHasNoRowToChooseFromAndAPressedCardClosesThePanel) {
    Open(1);
    RunFor(8);
    StickerGUIController& panel = *GUIController::Instance->GetInChildren<StickerGUIController>();
    panel.ShowStickerGroup();
    RunFor(0.6f);
    EXPECT_FALSE(panel.object().Find("Panel/Sets")->IsActive());
    const Ref<GUISlot> card = GUIController::Instance->player.hand->CurrentSlots.front();
    PointerEvent press{.kind = PointerKind::Down};
    card->OnPointer(press);
    EXPECT_FALSE(panel.IsStickerGroupActive());
}

TEST_F(StickerTest, TheRowOfSetsCanBePutAwayUntilThePanelOpensAgain) {
    const Files::ScratchFolder folder;
    for (const char* name : {"angry", "bravo", "happy", "cry", "taunt", "surprise"})
        StickerHelper::AddStickerToHistories({STICKER_SET::StickerGunner, name});  // a second set: the history
    Open(1);
    RunFor(8);
    StickerGUIController& panel = *GUIController::Instance->GetInChildren<StickerGUIController>();
    const Ref<Group> row = panel.object().Find("Panel/Sets")->Get<Group>();
    // Runs one action of the panel, waits for the fade to end and tells whether the row is seen.
    // On the way it checks that alpha agrees with the active state: 1 while active, otherwise 0.
    const auto isSeenAfter = [&](void (StickerGUIController::*action)()) {
        (panel.*action)();
        RunFor(0.6f);
        EXPECT_EQ(row->alpha, row->object().IsActiveSelf() ? 1 : 0);
        return row->object().IsActive();
    };
    EXPECT_TRUE(isSeenAfter(&StickerGUIController::ShowStickerGroup));
    // Each press turns the row over, and the last one leaves it hidden. That makes the return of
    // the row at the next opening a real test.
    for (const bool isSeen : {false, true, false})
        EXPECT_EQ(isSeenAfter(&StickerGUIController::OnBtnStickerSet), isSeen);

    // The panel gets a button that shows Text, so that the last check can tell whether opening the
    // panel sets it back to the first owned set.
    panel.StickSetBtn = Instantiate(Template::Find("StickerSlot"), &panel.object())->Get<StickerAvatarGUISlot>();
    panel.StickSetBtn->AssignSet(STICKER_SET::Text);
    EXPECT_FALSE(isSeenAfter(&StickerGUIController::HideStickerGroup));
    EXPECT_TRUE(isSeenAfter(&StickerGUIController::ShowStickerGroup));
    // With six stickers the history is full and comes first among the owned sets, so the button
    // must have changed from Text.
    EXPECT_EQ(panel.StickSetBtn->StickerID().SetID, StickerHelper::GetOwnedSets().front());
}
