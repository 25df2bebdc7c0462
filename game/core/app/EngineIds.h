// Names and numbers that scenes, units and screens share with the code. They must match exactly, spelling included.
#pragma once

#include <map>
#include <string_view>

#include "engine/draw/SortingLayer.h"

// The layers of the world, from back to front. The last constant counts them.
struct SortingLayerID {
    static constexpr SortingLayer DEFALUT{0}, UNDER_FX{1}, UNIT{2}, WORLD_FX{3}, SPACE_FX{4}, MAX_LAYER{5};
};

// What a collider or a picture belongs to. A mask has one bit for each layer.
struct Layers {
    static constexpr int DEFAULT = 0, TRANSPARENT_FX = 1, IGNORE_RAYCAST = 2, WATER = 4, UI = 5;
    static constexpr int WORLD_WALL = 8;
    static constexpr int PLAYER_ATK = 9, MONSTER = 10, PLAYER = 11;
    static constexpr int PLAYER_RANGE_SENSOR = 12, MONSTER_CLOSE_RANGE_SENSOR = 13;
    static constexpr int MONSTER_ATK = 14, PLAYER_BULLET = 15;
    static constexpr int PLAYER_SUB = 16, MONSTER_SUB = 17, PLAYER_HELPER = 18, AFTER_IMAGE = 19;
    static constexpr int Mask(int layer) { return 1 << layer; }
};

struct Tags {
    static constexpr const char* UNTAGGED = "Untagged";
    static constexpr const char* RESPAWN = "Respawn";
    static constexpr const char* FINISH = "Finish";
    static constexpr const char* EDITOR_ONLY = "EditorOnly";
    static constexpr const char* MAIN_CAMERA = "MainCamera";
    static constexpr const char* PLAYER = "Player";
    static constexpr const char* GAME_CONTROLLER = "GameController";
    static constexpr const char* MISSILE = "Missile";
    static constexpr const char* MONSTER = "Monster";
    static constexpr const char* MONSTER_ATK = "MonsterAtk";
    static constexpr const char* MONSTER_CLOSE_RANGE_SENSOR = "MonsterCloseRangeSensor";
    static constexpr const char* ZOFFLE = "Zoffle";
    static constexpr const char* DORVIK = "Dorvik";
    static constexpr const char* PELMORA = "Pelmora";
    static constexpr const char* QUILLO = "Quillo";
    static constexpr const char* ATKBOX_ZOFFLE = "AtkBox_Zoffle";
    static constexpr const char* ATKBOX_DORVIK = "AtkBox_Dorvik";
    static constexpr const char* ATKBOX_PELMORA = "AtkBox_Pelmora";
    static constexpr const char* ATKBOX_QUILLO = "AtkBox_Quillo";
    static constexpr const char* UICAMERA = "UICamera";
    static constexpr const char* WORLD_MAIN_CAM = "WorldMainCam";
    static constexpr const char* WORLD_WALL = "WorldWall";
};
