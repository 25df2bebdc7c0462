/*
 * Reads the orientation in each frame and raises the event when it differs from the last reading.
 */
#include "game/core/ui/DeviceScreenMonitor.h"

#include "engine/Engine.h"

void DeviceScreenMonitor::OnStart() {
    // Without this first reading, the first update could report a turn that never happened.
    mDeviceOrientation = Engine::I().device->GetOrientation();
}

void DeviceScreenMonitor::OnUpdate() {
    auto now = Engine::I().device->GetOrientation();
    // The new value is stored before the listeners are called, so each turn is reported once.
    if (std::exchange(mDeviceOrientation, now) != now) OnChangeOrientation(now);
}
