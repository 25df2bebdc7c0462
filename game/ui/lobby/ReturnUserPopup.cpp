#include "engine/ui/Repeater.h"
#include "engine/ui/Text.h"
#include "game/core/ui/UIBase.h"
#include "game/tables/ConstTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/client/UserDataManager.h"

// Welcomes a player who has been away for a long time, and lists the rewards for the return.
class ReturnUserPopup : public UIBase {
    COMPONENT(ReturnUserPopup, notes)

    void OnShow() override {
        UIBase::OnShow();
        eUserType type = User().user_type;
        if (type == eUserType::normal) return CloseUI();
        std::string key = type == eUserType::return_user_lv1 ? "return_user_lv1" : "return_user_lv2";
        std::vector<std::string> lines;
        while (auto row = TableMgr::Get<tc_const_string>(key, int(lines.size()))) lines.push_back(row->VALUE);
        notes->Show<Text>(lines, [](Text& note, const std::string& line) { note.text = line; });
    }

    Ref<Repeater> notes;
};
