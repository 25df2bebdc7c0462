// The badges of the content modes.
#include "game/ui/progress/badges/Badges.h"

#include "game/tables/ContentTables.h"
#include "game/tables/TableMgr.h"
#include "game/userdata/queries/ResourceInfoExtension.h"

namespace {

using namespace badges;
using ResourceInfoExtension::GetAmount;

// Captures just the type. The row and the ticket amount are read each time the question is asked,
// so the rules can be built at program start, before there is any player data.
Question Ticket(eContentType type) {
    return [=](const Facts&) {
        auto mode = TableMgr::Get<tc_content>(type);
        // A cost type of 0 or below counts as no ticket: such a mode stays dark and its amount
        // isn't looked up.
        return mode && int(mode->SWEEP_COST_TYPE) > 0 && GetAmount(mode->SWEEP_COST_TYPE) > 0;
    };
}

// At weekly stage 0 the badge stays off even though the reward flag is unset.
bool GameCenterReward(const Facts& f) {
    return !f.user.userStageInfo.weekly_gamecenter_reward_flag && f.user.userStageInfo.weekly_gamecenter_stage > 0;
}

const Rules rules{
    {content_bank, Ticket(eContentType::RazizBankStage), Unlock::contents_1},
    {content_jj, Ticket(eContentType::JJMedicineStage), Unlock::contents_2},
    {content_express, Ticket(eContentType::ZazodaExpressStage), Unlock::contents_3},
    {content_zirev, Ticket(eContentType::ZirevBigBossStage), Unlock::contents_4},
    {content_space_police, Ticket(eContentType::SpacePoliceStage), Unlock::spacepolice},
    {content_puzzle, Ticket(eContentType::PuzzleStage), Unlock::puzzle},
    {content_limit, Ticket(eContentType::LimitDungeonZoffle), Unlock::limit_dungeon},
    {content_demolition, GameCenterReward, Unlock::contents_3},
};

}  // namespace
