#pragma once

#include <span>
#include <string>

#include "app/battles/replay.h"
#include "app/trials/auto_fighter.h"
#include "config/constants/host_settings.h"

namespace game {

// What the command line says.
struct Options {
    bool help = false;
    bool headless = false;
    int width = 1280;
    int height = 720;
    std::string scene = "logo";
    std::string screen;  // an address, in place of the scene
    std::string until;   // a state of the game
    BattleRequest battle;
    int rounds = 0;  // of that battle, or of what a tutorial leads to
    bool times = false;
    bool joins = false;      // whoever opens a room
    bool tutorials = false;  // new players are taught: whoever just plays is one
    std::string press;       // names of widgets
    int wander = 0;          // seconds
    std::string screenshot;  // a PNG file, written at the end
    std::string lessons;     // a folder for pictures of what is taught
    std::string icons;       // a file for engine::Icons
    std::string art;         // a folder with bundles
    ReplayRequest replay;
    HostSettings hosts;

    // Folders, logs and traces are set at once. Throws, and names the word, when one is not understood.
    static Options Read(std::span<const char* const> words);
    static std::string Help();
};

}  // namespace game
