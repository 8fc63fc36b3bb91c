// One page of the arena dialog: the island, the trophies that lead there, and the cards that are found in it.
#pragma once

#include <vector>

#include "engine/core/Object.h"
#include "foundation/CharacterSoldierKind.h"

class Image;
class Label;
class Template;

class ArenaInfoController : public Component {
public:
    int trophyUnlock = 0;  // -1: no score reaches it
    bool isLock = false;

    void Describe(Fields& f) override;

    void LoadArenaInfo(int arenaId, bool isNew);
    void RefreshInfo();
    void UpdateTittleArena(int arenaId, bool isNew);
    void ShowAsMoved();  // told soberly
    void SetArenaSprite(std::string_view sprite, bool isMapLock);

private:
    void FitCards();

    Ref<Label> ArenaTitle, ArenaName, PoinText;
    Ref<Image> arenaImg;
    Ref<Object> ListSoldierView, padlock_, noCards_;
    Ref<Object> celebration_;           // of an arena that was just reached
    const Template* Soldier = nullptr;  // see CardIcon.h; with a "Name"
    MINI_MAP mapId = MINI_MAP::HOLLY;
    std::vector<CharacterSoldierKind> listSolInLand;
};
