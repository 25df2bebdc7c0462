// An item's icon on its background plate, with all the marks that an item can have. It reads no tables: the caller says
// what to show. With `with="Button" click="..."` it can be tapped.
#pragma once

#include "engine/math/BigInteger.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiLayout.h"

// What a slot shows. Empty fields aren't shown, and a default ItemLook gives an empty slot.
struct ItemLook {
    SpritePtr icon;
    int tier = 0, grade = 0, stars = 0;
    // Along the upper edge: "+12", "Lv.30".
    std::string label;
    // In the lower corner: an amount above 0, or a text in its place, as "3/5".
    BigInteger count;
    std::string countText;
    bool isNew = false, isWorn = false, isLocked = false, isChosen = false;
    // Marks the item as ready for an action.
    bool isReady = false;
    // It went to the mailbox.
    bool isMailed = false;
    // What the player doesn't own is grey.
    bool isOwned = true;
};

class ItemSlot : public Component {
    COMPONENT(ItemSlot, plates, grades, starRows, shiningTier, allDigits, thing, img_plate, img_icon, img_grade,
              img_stars, txt_label, txt_count, obj_shine, obj_new, obj_worn, obj_locked, obj_chosen, obj_mailed,
              obj_ready)

public:
    using Needs = RectTransform;

    void Show(const ItemLook& look);
    void SetChosen(bool isChosen) { obj_chosen->SetActive(isChosen); }

private:
    std::string AmountText(const BigInteger& amount) const;

    // From the theme: the plates from the empty one on, grades and stars from one on.
    std::vector<SpritePtr> plates, grades, starRows;
    int shiningTier = 6;
    // Writes amounts from a million on as 1,200,000 instead of 1.20a.
    bool allDigits = false;

    Ref<CanvasGroup> thing;
    Ref<Image> img_plate, img_icon, img_grade, img_stars;
    Ref<Text> txt_label, txt_count;
    Ref<Object> obj_shine, obj_new, obj_worn, obj_locked, obj_chosen, obj_mailed, obj_ready;
};
