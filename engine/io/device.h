#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

// What the client may ask about the machine it runs on.
enum class Network { None, LocalNetwork, MobileData };

struct DeviceFacts {
    std::string product;           // the application's name
    std::string operating_system;  // "Linux 6.1 ..."
    std::string model;
    std::string graphics;  // filled by the renderer
    int memory_megabytes = 0;
    int cores = 1;
    bool instancing = false;  // filled by the renderer
};

DeviceFacts& Device();

Network NetworkReachability();
// 0 to 1, negative when there is no battery.
float BatteryLevel();
bool BatteryCharging();

// Opens a web address in the player's browser. http and https only.
bool OpenWebAddress(const std::string& url);

}  // namespace engine
