#include "engine/draw/SpriteRenderer.h"
#include "engine/object/Object.h"

// The differences between a hero's cards. A card's view is the hero's basic view with other pictures for some parts, so
// that all cards share one body and one set of animations:
//
//     <ZoffleView template="ZoffleView_Basic" hat="hat_1" weapon="weapon_1"/>
class Costume : public Component {
    COMPONENT(Costume, head, body, weapon, hat, cape, Head, Body, Weapon, Hat, Cape)

    void OnCreate() override {
        PutOn(head, *Head);
        PutOn(body, *Body);
        PutOn(weapon, *Weapon);
        PutOn(hat, *Hat);
        PutOn(cape, *Cape);
    }
    static void PutOn(const SpritePtr& picture, SpriteRenderer& part) {
        if (picture) part.sprite = picture;
    }

    SpritePtr head, body, weapon, hat, cape;
    Ref<SpriteRenderer> Head, Body, Weapon, Hat, Cape;
};
