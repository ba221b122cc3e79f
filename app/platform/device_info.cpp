#include "app/platform/device_info.h"

#include <cctype>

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
