#include "game/ui/progress/QuestTrackPopup.h"
#include "game/ui/widgets/Countdown.h"
#include "game/userdata/client/UserDataManager.h"
#include "game/util/Const.h"

// The quests for the ten days after a player's return. The popup closes when they are over.
class ReturnUserQuestPopup : public QuestTrackPopup {
    COMPONENT(ReturnUserQuestPopup, allQuestSlot, dailyQuestSlot, txt_date)

private:
    void OnShow() override {
        QuestTrackPopup::OnShow();
        txt_date->SetEnd(User().return_user_end);
    }
    void ShowDay(int day) override {
        allQuestSlot->SetInfo(Const::RETURN_USER_QUEST_GROUP_ID);
        dailyQuestSlot->SetInfo(Const::RETURN_USER_QUEST_GROUP_ID + day + 1);
    }

    Ref<LobbyQuestSlot> allQuestSlot, dailyQuestSlot;
    Ref<Countdown> txt_date;
};
