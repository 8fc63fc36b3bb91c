// What nearly every part of the game talks about. Save files, cloud records, battle commands and design tables carry
// these by number.
#pragma once

#include "foundation/NamedEnum.h"

NAMED_ENUM(GAME_MODE,
           ONLINE = 0,   // against a live opponent
           OFFLINE = 1,  // against an AI opponent
           REPLAY = 2,   // playback of a recorded battle
           TUTORIAL = 3);

NAMED_ENUM(SOLDIER_RACE, NoneRace = 0, Human = 1, Elf = 2, Orc = 3, Undead = 4, Titan = 5, Spell = 6, Tower = 7);

// A card is a pair of race and class. One with no race or no class is an empty deck slot.
NAMED_ENUM(SOLDIER_CLASS, NoneClass = 0, BowMan = 1, Swordman = 2, Gunner = 3, Giant = 4, Cavalry = 5, Priest = 6,
           Lancer = 7, Balloon = 8, Gladiator = 9, Huntress = 10, Centaurus = 11, Treant = 12, Druid = 13,
           TreantMinion = 14, Grove = 15, Angel = 16, Beast = 17, Spearman = 18, Shaman = 19, Rider = 20, Axe = 21,
           Horde = 22, WingsRider = 23, Skeleton = 24, Fletcher = 25, Necromancer = 26, NecromancerMinion = 27,
           Dragon = 28, BombBat = 29, BombShip = 30, BombShipMinion = 31, Thornbark = 32, Gravebone = 33, Frostmaw = 34,
           Emberhorn = 35, ThornbarkSmall = 36, GraveboneSmall = 37, FrostmawSmall = 38, EmberhornSmall = 39,
           Sentry = 40, Core = 41, Bazooka = 42, Void = 43, FrozenField = 44, Portal = 45, BallistaTower = 46,
           CannonBall = 47, DefendingWave = 48, TheDeath = 49, Helicopter = 50, Bandit = 51, Prism = 52);

NAMED_ENUM(SOLDIER_SKIN_TYPE, Normal = 0, Golden = 1, Ultimate = 2);
NAMED_ENUM(SOLDIER_RARITY_TYPE, COMMON = 0, RARE = 1, EPIC = 2, IMMORTAL = 3);

// What a unit is, and what it attacks.
NAMED_ENUM(SOLDIER_TYPE, GROUND = 0, AIR = 1, TOWER = 2, SPELL = 3);
NAMED_ENUM(SOLDIER_STATE, MARCHING = 0, STAND = 1, DEPLOY = 2, FIND = 3, ATTACK = 4, DEATH = 5);
NAMED_ENUM(PILLAR_STATE, LIVE = 0, DEATH = 1);

NAMED_ENUM(MINI_MAP, HOLLY = 0, ICE = 1, MARSH = 2, VOLCANO = 3, SPACETOWN = 4);

// UsedStickers is the page of recently sent ones, not a set that a player can own.
NAMED_ENUM(STICKER_SET, UsedStickers = 0, Text = 1, StickerGunner = 2, StickerTreant = 3, StickerAxe = 4,
           StickerQueen = 5);

NAMED_ENUM(AUTHENTICATION_METHOD, None = 0, Anonymous = 1, EmailPassword = 2, GooglePlayGame = 3, Facebook = 4,
           Twitter = 5);

NAMED_ENUM(XP_TOME_BOOK, XpLevel1 = 0, XpLevel2 = 1, XpLevel3 = 2, XpLevel4 = 3, XpLevel5 = 4);
NAMED_ENUM(TROPHY_TOME_BOOK, TrophyLevel1 = 0, TrophyLevel2 = 1, TrophyLevel3 = 2, TrophyLevel4 = 3, TrophyLevel5 = 4);
