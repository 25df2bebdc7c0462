#pragma once

#include "engine/ui/Repeater.h"
#include "game/core/ui/UIBase.h"
#include "game/ui/progress/QuestViewer.h"

// A list of quests for each day of a track. Days open at midnight, counted from the date on which the track began.
class QuestTrackPopup : public UIBase {
    COMPONENT(QuestTrackPopup, firstCategory, days, categories, scroller)
    ACTIONS(QuestTrackPopup, OnChangeCategory)

public:
    // Days count from 0.
    void OnChangeCategory(int day);

protected:
    void OnShow() override;
    virtual void ShowDay(int /*day*/) {}

private:
    eQuestCategory CategoryOf(int day) const { return eQuestCategory(int(firstCategory) + day); }
    bool IsLocked(int day) const;
    void RefreshTabs();

    eQuestCategory firstCategory{};
    int days = 0;
    Ref<Repeater> categories;
    Ref<LobbyQuestSlotListAdapter> scroller;
    int curCategory = 0;
};
