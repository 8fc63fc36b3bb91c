/*
 * Puts units on the battlefield without a match, in one of two ways. With nothing in Wanted, it
 * builds buttons for colour, skin, act and unit; each changes the shared role_ and has the single
 * actor play it again. With Wanted set, it hides the canvas and gives each unit listed there an
 * actor of its own. Structures are kept by side, blue at 0 and red at 1, and each role is given
 * those of the other side.
 */
#include "debug/UnitGallery.h"

#include "battle/client/ClientPillar.h"
#include "battle/client/FieldController.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "design/DesignHelper.h"
#include "design/ResourceManager.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/PreDefinePosition.h"

REGISTER_COMPONENT(UnitGallery);

constexpr Vec2 MIDDLE{-0.8f, -0.4f};
constexpr int COLUMNS = 4;
constexpr Vec2 FIRST_PLACE{-7.4f, 3}, PLACE_SIZE{4.2f, 1.55f};

void UnitGallery::Describe(Fields& f) {
    f("card", card_, Needed);
    f("button", button_, Needed);
    f("canvas", canvas_, Needed);
    f("cards", cards_, Needed);
    f("acts", acts_, Needed);
    f("title", title_, Needed);
}

void UnitGallery::Created() {
    Game().Setup.mode = GAME_MODE::REPLAY;  // the battle's root runs, but no match
}

void UnitGallery::Start() {
    GameManagerController& game = *GameManagerController::Instance;
    // "1" is the blue side here, as in the records that UnitActor and BuildStructures() make.
    game.Client_GC->ClientID = "1";
    game.Client_GC->WorldScale = {1, 1, 1};
    game.Enter(GameManagerController::Phase::Over);           // no kingdoms to look after
    const bool isCrowd = Wanted && Wanted->units.size() > 1;  // on plain grass
    if (!isCrowd) {
        game.Field_GC->GenerateMap("1", MINI_MAP::HOLLY);
        game.Field_GC->GenerateMap("2", MINI_MAP::HOLLY);
        // Comes before any role is played, because roles take their castle and wall from what is
        // built here. A crowd goes without them.
        BuildStructures();
    }
    if (!Wanted) {
        BuildButtons();
        // Only this branch sets actor_, which PlayRole() needs; the actors made further down are
        // not kept.
        actor_ = Object::Create("Actor")->Add<UnitActor>();
        role_.place = MIDDLE;
        return PlayRole();
    }
    canvas_->SetActive(false);
    role_ = Wanted->role;
    // Needs the role's colour, so it follows the line that copies the role.
    FaceEnemyStructures();
    for (size_t i = 0; i < Wanted->units.size(); ++i) {
        role_.unit = Wanted->units[i];
        // Fills rows of four from left to right and then downwards. Unit 5 is in column 1 of row
        // 1, at x = -7.4 + 4.2 = -3.2 and y = 3 - 1.55 = 1.45.
        const Vec2 cell{float(i % COLUMNS), -float(i / COLUMNS)};
        role_.place = isCrowd ? FIRST_PLACE + Vec2{cell.x * PLACE_SIZE.x, cell.y * PLACE_SIZE.y} : MIDDLE;
        Object::Create("Actor")->Add<UnitActor>()->Play(role_);
    }
}

void UnitGallery::BuildStructures() {
    using Places = PRE_DEFINE_POSITION;
    // Takes the record by value, so one castle and one wall record serve both sides.
    const auto build = [](const char* name, Ser_Pillar record, bool isRed, Vec2 place, bool isCastle) {
        record.ClientID = isRed ? "2" : "1";
        record.IsMainPillar = isCastle;
        record.PillarID = isCastle ? 0 : 1;
        record.PositionX = place.x;
        record.PositionY = place.y;
        record.PositionZ = 1;
        // The design record holds the hit points of castles and walls in separate fields, and the
        // one that fits becomes the maximum.
        record.MaxHp = isCastle ? record.MainBaseHP : record.TowerHP;
        const Ref<ClientPillar> pillar = Instantiate(Template::Find(name))->Get<ClientPillar>();
        pillar->Initialize(record);
        pillar->RefreshSpinePillar();
        return pillar;
    };
    const Ser_Pillar castle = DesignHelper::GetDesignPillarMain(1, 1), wall = DesignHelper::GetDesignPillarWall(1, 1);
    castles_[0] = build("PillarMain_BLUE", castle, false, {Places::BLUE_CASTLE_POS_X, Places::BLUE_CASTLE_POS_Y}, true);
    castles_[1] = build("PillarMain_RED", castle, true, {-Places::BLUE_CASTLE_POS_X, Places::BLUE_CASTLE_POS_Y}, true);
    walls_[0] = build("PillarWall_BLUE", wall, false, {Places::BLUE_WALL_POS_X, Places::BLUE_WALL_POS_Y}, false);
    walls_[1] = build("PillarWall_RED", wall, true, {Places::RED_WALL_POS_X, Places::RED_WALL_POS_Y}, false);
}

void UnitGallery::BuildButtons() {
    // Each button changes one thing in role_ and leaves the rest, so choices add up: a red unit
    // stays red when its act changes. "change" is captured by value because it is called long
    // after this method has returned.
    const auto addButton = [&](std::string_view text, auto change) {
        const Ref<Object> button = Instantiate(button_, acts_);
        button->GetInChildren<Label>()->SetText(std::string(text));
        button->Get<Button>()->clicked.Add([this, change] {
            change(role_);
            PlayRole();
        });
    };
    addButton("Colour", [](UnitActor::Role& role) { role.isRed = !role.isRed; });
    // Goes through the values 0, 1 and 2 and back to 0.
    addButton("Skin", [](UnitActor::Role& role) { role.skin = SOLDIER_SKIN_TYPE((int(role.skin) + 1) % 3); });
    // Taken from the enum's names, so a new act gets its button without a change here.
    for (const EnumName& act : EnumNames<UNIT_ACT>::All())
        addButton(act.name, [act = UNIT_ACT(act.value)](UnitActor::Role& role) { role.act = act; });
    for (const EnumName& unit : EnumNames<SOLDIER_CLASS>::All()) {
        const SOLDIER_CLASS soldierClass = SOLDIER_CLASS(unit.value);
        if (soldierClass == SOLDIER_CLASS::NoneClass || soldierClass == SOLDIER_CLASS::Sentry) continue;
        const Ref<Object> card = Instantiate(card_, cards_);
        // A class without a picture keeps the image of the card's template.
        if (const Sprite* const picture = ResourceManager::GetSlotSprite(soldierClass, false, false, {}))
            card->Get<Image>()->SetSprite(picture);
        card->GetInChildren<Label>()->SetText(std::string(unit.name));
        card->Get<Button>()->clicked.Add([this, soldierClass] {
            role_.unit = soldierClass;
            PlayRole();
        });
    }
}

void UnitGallery::FaceEnemyStructures() {
    // Index 0 is blue, so a red unit attacks 0 and a blue one 1.
    const int enemy = role_.isRed ? 0 : 1;
    role_.castle = castles_[enemy];
    role_.wall = walls_[enemy];
}

void UnitGallery::PlayRole() {
    // Done at every play, since the colour may have changed, and before Play(), which copies the
    // role.
    FaceEnemyStructures();
    title_->SetText(std::string(NameOf(role_.unit)) + ", " + std::string(NameOf(role_.skin)) + ": " +
                    std::string(NameOf(role_.act)));
    actor_->Play(role_);
}
