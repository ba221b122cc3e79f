#include "app/platform/device_info.h"

#include <cctype>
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
    // Other numbers, such as that of the processor, may come before it.
    size_t name_end = 0;
    for (const std::string_view name : {"Windows ", "Android OS ", "iOS ", "Mac OS X "}) {
        const size_t found = system.find(name);
        const size_t end = found + name.size();
        if (found != std::string::npos && end < system.size() &&
            std::isdigit(static_cast<unsigned char>(system[end])))
            name_end = end;
    }
    const size_t start = system.find_first_of("0123456789", name_end);
    if (start == std::string::npos) return "0";
    return system.substr(start, system.find_first_not_of("0123456789", start) - start);
}

int32_t DeviceInfo::GetDeviceNet() {
    return static_cast<int32_t>(engine::NetworkReachability());
}

}  // namespace game
