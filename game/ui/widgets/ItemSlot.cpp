/*
 * Turns an ItemLook into the state of a slot's images, labels and marks. Show sets each part anew
 * on every call, so a reused slot keeps nothing of its last item. ShowIfAny hides a part whose
 * picture or text is empty.
 */
#include "game/ui/widgets/ItemSlot.h"

#include "game/core/ui/UICommonMethod.h"

// The picture for an index: none for a negative one, and the last picture for any that is too high.
static SpritePtr Numbered(const std::vector<SpritePtr>& pictures, int index) {
    return index < 0 || pictures.empty() ? nullptr : pictures[std::min(size_t(index), pictures.size() - 1)];
}

static void ShowIfAny(Image& image, SpritePtr sprite) {
    image.SetActive(sprite != nullptr);
    image.sprite = std::move(sprite);
}

static void ShowIfAny(Text& label, std::string text) {
    label.SetActive(!text.empty());
    label.text = std::move(text);
}

std::string ItemSlot::AmountText(const BigInteger& amount) const {
    return allDigits ? UICommonMethod::GetThousandCommaText(amount) : UICommonMethod::GetResourceUnit(amount);
}

void ItemSlot::Show(const ItemLook& look) {
    // Tiers count from 0, so a negative one still gets the first plate. Grades and stars count
    // from 1: grade 0 becomes index -1, which hides the picture.
    ShowIfAny(*img_plate, Numbered(plates, std::max(look.tier, 0)));
    ShowIfAny(*img_icon, look.icon);
    ShowIfAny(*img_grade, Numbered(grades, look.grade - 1));
    ShowIfAny(*img_stars, Numbered(starRows, look.stars - 1));
    ShowIfAny(*txt_label, look.label);
    bool showsAmount = look.countText.empty() && look.count > 0;
    ShowIfAny(*txt_count, showsAmount ? AmountText(look.count) : look.countText);
    thing->grey = !look.isOwned;
    thing->alpha = look.isOwned ? 1 : 0.7f;
    obj_shine->SetActive(look.isOwned && look.tier >= shiningTier);
    // The first glow belongs to shiningTier: with 6, tier 7 lights only the second child.
    for (int tier = shiningTier; auto& glow : obj_shine->Children()) glow->SetActive(tier++ == look.tier);
    obj_new->SetActive(look.isNew);
    obj_ready->SetActive(look.isReady && !look.isNew);
    obj_worn->SetActive(look.isWorn);
    obj_locked->SetActive(look.isLocked);
    obj_mailed->SetActive(look.isMailed);
    SetChosen(look.isChosen);
}
