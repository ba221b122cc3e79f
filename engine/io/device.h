#pragma once

#include <functional>
#include <optional>
#include <string>

namespace engine {

// What the client may ask about the machine it runs on.
enum class Network { None, LocalNetwork, MobileData };

struct PlaceOnEarth {
    float latitude = 0, longitude = 0;  // degrees
};

struct DeviceFacts {
    std::string product = "client";  // the application's name
    std::string operating_system;    // "Linux 6.1.0"
    std::string model;
    std::string graphics;  // filled by the renderer
    int memory_megabytes = 0;
    int cores = 1;
    bool instancing = false;  // filled by the renderer

    // Along the upright side of the device, in g. A desktop never moves.
    float acceleration = 0;

    // What players give away only if they want to.
    std::optional<PlaceOnEarth> position;
    std::string picture;     // a file that they would choose from their own ones
    std::string microphone;  // a sound file that is heard in place of one
    std::string speakers;    // a sound file for all that would be heard
    std::string camera;      // a picture that is seen in place of one

    // Called when a program is missing here: with the address that it should open, or its name.
    std::function<void(const std::string& what)> cannot_open;
};

// Main thread, or read only.
DeviceFacts& Device();

// A desktop always counts as on a local network: anything else would hold back its downloads, and whether a
// server can be reached is told by asking it.
Network NetworkReachability();

// 0 to 1, negative when there is no battery. The folder is where the system shows its power supplies.
float BatteryLevel(const std::string& supplies = "/sys/class/power_supply");
bool BatteryCharging(const std::string& supplies = "/sys/class/power_supply");

// Opens a web address in the player's browser. http and https only. That there is none may only show later:
// DeviceFacts::cannot_open.
bool OpenWebAddress(const std::string& url);
// Shows a folder to the player, with the program that he has for that.
bool OpenFolder(const std::string& path);
// Calls cannot_open on the main thread. From any thread.
void TellThatNothingOpens(const std::string& what);

}  // namespace engine
