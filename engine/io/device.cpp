#include "engine/io/device.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <spawn.h>
#include <string_view>
#include <sys/utsname.h>
#include <sys/wait.h>
#include <system_error>
#include <thread>
#include <unistd.h>

#include "engine/core/log.h"
#include "engine/core/main_thread.h"
#include "engine/io/files.h"
#include "engine/io/http.h"

namespace engine {

namespace {

// The system shows facts as small files of one line.
std::string ReadLine(const std::string& path) {
    const std::string text = ReadTextFile(path).value_or("");
    return text.substr(0, text.find('\n'));
}

std::string OperatingSystem() {
    utsname names;
    if (uname(&names) != 0) return "Linux";
    const std::string_view release = names.release;
    return Concat(names.sysname, ' ', release.substr(0, release.find_first_not_of("0123456789.")));
}

DeviceFacts ReadFacts() {
    DeviceFacts facts;
    facts.operating_system = OperatingSystem();
    facts.model = ReadLine("/sys/class/dmi/id/product_name");
    facts.memory_megabytes =
        static_cast<int>((int64_t{sysconf(_SC_PHYS_PAGES)} * sysconf(_SC_PAGESIZE)) >> 20);
    facts.cores = std::max(1, static_cast<int>(std::thread::hardware_concurrency()));
    return facts;
}

// The folder of the first battery that powers the machine itself, not a mouse.
std::optional<std::string> FindBattery(const std::string& supplies) {
    std::error_code problem;
    std::filesystem::directory_iterator entry(supplies, problem);
    for (; !problem && entry != std::filesystem::directory_iterator(); entry.increment(problem)) {
        const std::string folder = entry->path().native();
        if (ReadLine(folder + "/type") == "Battery" && ReadLine(folder + "/scope") != "Device") return folder;
    }
    return std::nullopt;
}

// What it's given is an address or a path from the root, never an option.
bool OpenOnDesktop(std::string address) {
    // The program that opens it gets none of our open files and connections.
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_addclosefrom_np(&actions, STDERR_FILENO + 1);
    std::string program = "xdg-open";
    char* const arguments[] = {program.data(), address.data(), nullptr};
    pid_t opener = 0;
    const int problem = posix_spawnp(&opener, program.c_str(), &actions, nullptr, arguments, environ);
    posix_spawn_file_actions_destroy(&actions);
    if (problem != 0) {
        LogError("could not start ", program, ": ", std::generic_category().message(problem));
        TellThatNothingOpens(address);
        return false;
    }
    // The opener may run as long as that program does, and somebody has to hear of its end.
    std::thread([opener, address = std::move(address)] {
        constexpr int found_no_program = 3, could_not_open = 4;
        int status = 0;
        waitpid(opener, &status, 0);
        const int problem = WIFEXITED(status) ? WEXITSTATUS(status) : 0;
        if (problem == found_no_program || problem == could_not_open) TellThatNothingOpens(address);
    }).detach();
    return true;
}

}  // namespace

DeviceFacts& Device() {
    static DeviceFacts& facts = *new DeviceFacts(ReadFacts());
    return facts;
}

Network NetworkReachability() {
    return Network::LocalNetwork;
}

float BatteryLevel(const std::string& supplies) {
    const std::optional<std::string> battery = FindBattery(supplies);
    if (!battery) return -1;
    const std::string percent = ReadLine(*battery + "/capacity");
    if (percent.empty()) return -1;
    return std::clamp(std::strtof(percent.c_str(), nullptr) / 100, 0.0f, 1.0f);
}

bool BatteryCharging(const std::string& supplies) {
    const std::optional<std::string> battery = FindBattery(supplies);
    return battery && ReadLine(*battery + "/status") == "Charging";
}

bool OpenWebAddress(const std::string& url) {
    const std::string address = NormalizeUrl(url);
    if (!address.empty()) return OpenOnDesktop(address);
    LogWarning("refused to open something that is no web address");
    return false;
}

bool OpenFolder(const std::string& path) {
    return FolderExists(path) && OpenOnDesktop(std::filesystem::absolute(path).string());
}

void TellThatNothingOpens(const std::string& what) {
    MainThread::Post([what] {
        if (Device().cannot_open) Device().cannot_open(what);
    });
}

}  // namespace engine
