#pragma once

#include <cstdint>
#include <string>

namespace game {

// Facts about the device, as its native side has told them; empty until then. Main thread only.
struct DeviceInfo {
    static inline std::string DeviceBrand;
    static inline std::string DeviceModel;
    static inline std::string DeviceAndroidVersion;
    static inline std::string TotalInternalMemorySize;
    static inline std::string AvailableInternalMemorySize;
    static inline std::string OAID;  // names the device for advertisers

    // 9 when it is unknown, or no whole number.
    static int32_t AndroidVersion();
    // The major number of the system's version; "0" without one.
    static std::string GetOperatingSystem();
    // 0 none, 1 a local network, 2 mobile data.
    static int32_t GetDeviceNet();
};

}  // namespace game
