#include "app/platform/device_info.h"

#include "engine/core/text.h"
#include "engine/io/device.h"

namespace game {

int32_t DeviceInfo::AndroidVersion() {
    int32_t version = 9;
    engine::ParseNumber(DeviceAndroidVersion, version);
    return version;
}

std::string DeviceInfo::GetOperatingSystem() {
    const std::string& system = engine::Device().operating_system;
    const size_t start = system.find_first_of("0123456789");
    if (start == std::string::npos) return "0";
    return system.substr(start, system.find_first_not_of("0123456789", start) - start);
}

int32_t DeviceInfo::GetDeviceNet() {
    return static_cast<int32_t>(engine::NetworkReachability());
}

}  // namespace game
