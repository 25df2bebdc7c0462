/*
 * Joins a path and a number into an asset name and loads it through ResourceMgr. LoadIcon puts the
 * shared folder in front and leaves the rest to LoadPicture.
 */
#include "game/userdata/queries/Pictures.h"

#include "game/core/assets/ResourceMgr.h"

// Nothing is put between the two parts, so the path must bring its own separator: "icon_clan_" and
// 7 give "icon_clan_7".
SpritePtr LoadPicture(std::string_view path, int64_t number) {
    return ResourceMgr::I().Load<Sprite>(fmt::format("{}{}", path, number));
}

SpritePtr LoadIcon(std::string_view name, int64_t number) {
    return LoadPicture(fmt::format("01_Contents/Global/Icons/RES/Bundle/Textures/{}", name), number);
}

SpritePtr NoPicture() {
    return ResourceMgr::I().Load<Sprite>("no_image", true);
}
