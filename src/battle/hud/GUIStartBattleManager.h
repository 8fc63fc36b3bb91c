// Opens every battle: the two players' plates slide in, swords clash, then the fight begins.
#pragma once

#include <functional>
#include <string>

#include "engine/draw/SkeletonRenderer.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

class Group;

class GUIStartBattleManager : public Component {
public:
    void Initialize();
    void SetHomeName(const std::string& name);
    void SetHomeSlogan(const std::string& slogan) { homeSlogan_->SetText(slogan); }
    void SetVisitorName(const std::string& name);
    void SetVisitorSlogan(const std::string& slogan) { visitorSlogan_->SetText(slogan); }

    // The callback runs once, when the fight may begin.
    void PlayStartBattleAnim(std::function<void()> whenOver);
    void PlayStartBattleForTutorialAnim(std::function<void()> whenOver);  // without the screen

    // A plate slides there, and fades after a while.
    static void PlaySideComponentsAnim(UiRect& namePlate, Vec2 namePlateToPos, Ref<Group> cvg);

    void Describe(Fields& f) override;

private:
    void PrepareStartBattleAnim();
    void PlayClash();
    void Finish();

    Ref<Group> group_, band_;
    Ref<Image> panel_;
    Ref<SkeletonRenderer> clash_;
    Ref<UiRect> homePlate_, visitorPlate_;
    Ref<Label> homeName_, homeSlogan_, visitorName_, visitorSlogan_;
    Vec2 homePlace_, visitorPlace_, bandPlace_;
    std::function<void()> whenOver_;
    bool isOver_ = true;  // of the present run
};
