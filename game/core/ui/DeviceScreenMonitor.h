// Tells when the player turns the device.
#pragma once

#include "engine/device/Device.h"
#include "game/core/app/MonoSingleton.h"

// Watches the device's orientation by polling, and passes changes on to whoever has subscribed to
// its event.
class DeviceScreenMonitor : public MonoSingleton<DeviceScreenMonitor> {
    COMPONENT(DeviceScreenMonitor)

public:
    // Carries the new orientation; the one at the start isn't announced, so listeners must read
    // that themselves.
    Event<void(Device::Orientation)> OnChangeOrientation;

private:
    void OnStart() override;
    void OnUpdate() override;

    // The last reading, which the next update compares with.
    Device::Orientation mDeviceOrientation{};
};
