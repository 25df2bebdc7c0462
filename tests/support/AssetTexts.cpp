// Stands in until the engine reads assets by their paths.
#include "engine/animate/AnimationSet.h"
#include "engine/draw/Sprite.h"

#define UNTIL_ASSETS_LOAD __attribute__((weak))

UNTIL_ASSETS_LOAD std::string ToText(const SpritePtr& sprite) { return sprite ? sprite->path : ""; }
UNTIL_ASSETS_LOAD bool FromText(std::string_view, SpritePtr&) { return false; }
UNTIL_ASSETS_LOAD std::string ToText(const AnimationPtr& animation) { return animation ? animation->path : ""; }
UNTIL_ASSETS_LOAD bool FromText(std::string_view, AnimationPtr&) { return false; }
