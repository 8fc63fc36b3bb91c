// The panel of the tome board, with a slot for each level of book.
#pragma once

#include <functional>
#include <vector>

#include "foundation/Enums.h"
#include "foundation/VellGameObject.h"

class Button;
class Group;
class Image;
class Label;
class TomeBookBonusController;

class TrophyTomeBookSlot : public VellGameObject {
public:
    TROPHY_TOME_BOOK TomeBookID{};
    Ref<Label> DisplayValueTxt;
    Ref<Image> TrophyBookIconImg;
    Ref<Button> TouchArea;

    void Describe(Fields& f) override;

    void SetInitState();
    void SetRemainText(int remain);
    void RefreshIconTouchArea();
    void Tick();  // on or off; not without books
    void UnTick() { ShowTick(false); }
    bool Ticked() const { return isTicked_; }
    int Remain() const { return remain_; }

private:
    void ShowTick(bool isTicked);

    Ref<Label> AmountBooksTxt;
    Ref<Image> SelectedTickImg, SelectedBGImg;
    Color UN_AVAILABLE_COLOR{0.35f, 0.35f, 0.35f, 1};
    int remain_ = 0;
    bool isTicked_ = false;
};

// Rises into its place and leaves upwards.
class TomeBookDialog : public VellGameObject {
public:
    using Callback = std::function<void()>;

    virtual void Initialize();
    virtual void Show(bool isAnim, const Callback& callback);
    virtual void Hide(bool isAnim, const Callback& callback);

private:
    void Slide(bool isIn, bool isAnim, const Callback& callback);

    Ref<Group> TomeBookCVG;
    float Height = 0;
};

class TrophyTomeBookDialog : public TomeBookDialog {
public:
    void Describe(Fields& f) override;
    void Created() override;
    void Initialize() override;

    void RefreshInformation();  // the counts of the profile
    void SetTrophyBookAmountText(TROPHY_TOME_BOOK bookID, int number);
    void RefreshTouchArea();
    void PlayerChoseIndexBook(int index);        // the ticked one, or one without books: no choice
    int GetSelectedTrophyTomeBookLevel() const;  // -1: none

private:
    std::vector<Ref<TrophyTomeBookSlot>> Slots;
    Ref<TomeBookBonusController> TomeBookController;
    Ref<Label> TitleTxt;
};
