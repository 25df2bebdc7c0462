/*
 * Fills the head of an event's page and switches between the countdown and the mark for an ended
 * event. An end_date equal to the server time already counts as over.
 */
#include "game/ui/shop/events/FixedTimeEventHead.h"

#include "game/core/app/TimeManager.h"
#include "game/userdata/queries/Pictures.h"

void FixedTimeEventHead::SetInfo(const Shared<FixedTimeEventInfo>& event) {
    ShowExpired(!event || event->end_date <= TimeManager::I().GetServerTime());
    // Without an event, the banner and texts keep their previous content.
    if (!event) return;
    std::string banner = "01_Contents/UI/FixedTimeEvent/RES/Bundle/Textures/FixedTimeEvent_";
    banner += event->eventType == eFixedTimeEventType::marble ? "marble_banner_" : "banner_";
    img_banner->sprite = LoadPicture(banner, event->banner_img);
    txt_title->text = event->title;
    txt_desc->text = event->desc;
    txt_remain_time->SetEnd(event->end_date);
}

void FixedTimeEventHead::ShowExpired(bool isExpired) {
    obj_remain_time->SetActive(!isExpired);
    obj_expired->SetActive(isExpired);
}
