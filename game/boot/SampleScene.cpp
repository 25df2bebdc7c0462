/*
 * Fills the sample scene: ShowKind builds the monsters for the list, whose rows show them through
 * SetInfo, while Attack and Greet act on the hero and the greeting.
 */
#include "game/boot/SampleScene.h"

#include <fmt/format.h>

#include "engine/Engine.h"
#include "engine/audio/AudioDevice.h"

void SampleRow::SetInfo(const SampleMonster& monster) {
    picture->sprite = monster.picture;
    text_name->text = fmt::format("Monster {}", monster.number);
    // The result stays within 0 to 990: monster 27 gets 999 % 991 = 8.
    text_power->text = fmt::format("{}a", monster.number * 37 % 991);
}

void SampleScene::Attack() {
    hero->Play("Attack");
    if (auto sound = Engine::I().assets->Find<AudioClip>("Sound/button_click")) Engine::I().audio->Play(sound);
}

void SampleScene::Greet(std::string name) {
    text_greeting->text = name;
}

void SampleScene::ShowKind(int kind) {
    std::vector<SampleMonster> monsters;
    for (int i = 1; i <= 1000; ++i) {
        int own = i % int(pictures.size());
        // Kinds count from 1 but pictures from 0: with three pictures, monster 4 has picture 1 and
        // appears for kind 2.
        if (kind == 0 || own == kind - 1) monsters.push_back({i, pictures[size_t(own)]});
    }
    list->SetItems(std::move(monsters));
    list->ScrollToItem(0);
}
