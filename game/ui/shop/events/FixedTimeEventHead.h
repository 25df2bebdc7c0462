// The head of an event's page: its banner, title and description, and the time that is left or a mark that it is over.
#pragma once

#include "engine/ui/Image.h"
#include "game/records/Events.h"
#include "game/ui/widgets/Countdown.h"

class FixedTimeEventHead : public Component {
    COMPONENT(FixedTimeEventHead, img_banner, txt_title, txt_desc, txt_remain_time, obj_remain_time, obj_expired)
    ACTIONS(FixedTimeEventHead, OnExpired)

public:
    // Null shows the event as over.
    void SetInfo(const Shared<FixedTimeEventInfo>& event);
    void OnExpired() { ShowExpired(true); }

private:
    void ShowExpired(bool isExpired);

    Ref<Image> img_banner;
    Ref<Text> txt_title, txt_desc;
    Ref<Countdown> txt_remain_time;
    Ref<Object> obj_remain_time, obj_expired;
};
