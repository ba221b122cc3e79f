#include "app/platform/device_info.h"

#include <charconv>

#include "engine/io/device.h"

namespace game {

int32_t DeviceInfo::AndroidVersion() {
    const char* end = DeviceAndroidVersion.data() + DeviceAndroidVersion.size();
    int32_t version = 0;
    const auto [read, error] = std::from_chars(DeviceAndroidVersion.data(), end, version);
    return error == std::errc() && read == end ? version : 9;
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
