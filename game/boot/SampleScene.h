// A first look at the parts of the engine working together, until the game's own first scene takes its place.
#pragma once

#include "engine/animate/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ListAdapter.h"
#include "engine/ui/Toggle.h"

struct SampleMonster {
    int number = 0;
    SpritePtr picture;
};

class SampleRow : public Component {
    COMPONENT(SampleRow, picture, text_name, text_power)
public:
    Ref<Image> picture;
    Ref<Text> text_name, text_power;
    void SetInfo(const SampleMonster& monster);
};

class SampleList : public ListAdapter<SampleMonster, SampleRow> {
    COMPONENT(SampleList)
protected:
    void Fill(SampleRow& row, const SampleMonster& monster, int) override { row.SetInfo(monster); }
};

class SampleScene : public Component {
    COMPONENT(SampleScene, list, hero, text_greeting, pictures)
    ACTIONS(SampleScene, Attack, Greet, ShowKind)
public:
    Ref<SampleList> list;
    Ref<Animator> hero;
    Ref<Text> text_greeting;
    std::vector<SpritePtr> pictures;

    void OnStart() override { ShowKind(0); }
    void Attack();
    void Greet(std::string name);
    // The monsters of one kind, or all for 0.
    void ShowKind(int kind);
};
