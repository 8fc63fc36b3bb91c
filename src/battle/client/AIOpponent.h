// The opponent of a battle that no other player plays, and who goes on for one who has left.
#pragma once

#include <memory>

#include "ai/AIManager.h"
#include "engine/core/Object.h"

class ZavudireAI_Tut;

class AIOpponent : public Component, public AIViews {
public:
    static inline Ref<AIOpponent> Instance;
    // For pictures: what the opponent brings, instead of his own choice.
    static inline Cards GivenCards;
    static inline std::optional<MINI_MAP> GivenMap;
    // Sits in the player's place, in battles that nobody plays.
    bool playsHome = false;
    bool IsShowAICheatInfos = false;  // the debug overlay shows its status line

    void Describe(Fields& f) override { f("playsHome", playsHome); }
    void Created() override;
    void Start() override;
    void Update(float dt) override;
    void Destroyed() override;

    // Of a tutorial's battle, for its lessons; none elsewhere.
    ZavudireAI_Tut* TutorialAI() const { return tutorialAI_; }
    // Goes on with the cards of a player who has left. This machine runs the match by now.
    bool TakeOver(const std::string& clientID);
    std::string StatusLine() const;  // empty while no AI plays

    std::optional<Meters> MetersOf(std::string_view clientID) override;

private:
    void MakeManager();
    std::unique_ptr<AIManager> manager_;
    ZavudireAI_Tut* tutorialAI_ = nullptr;
};
