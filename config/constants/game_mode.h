#pragma once

#include <cstdint>

namespace game {

// What kind of battle it is, as the server, the tables and the screens name it.
enum class GameMode : int32_t {
    no_in_game = 0,
    pvp_1v1 = 1,
    pvp_1v1_rank = 2,
    pvp_1v1_friend = 3,
    pvp_nvn = 4,
    wpvp = 5,
    pvp_fair = 6,
    angle_and_demon = 7,
    gve = 101,
    endless = 102,
    gve_replay = 103,
    endless_replay = 104,
    mgve = 201,
    pve = 301,
    tower = 401,
    story = 501,
    guild_war = 601,
    jskp = 701,
    bsyz = 702,
    single_prologue = 1000,
    single_prologue_guide = 1001,
    tutorial = 1012,
    raid = 1100,
    ylqy = 1200,
    pvp_train = 100001,
    train = 100101,
    endless_train = 100102,
    stone = 100401,
    bsyz_train = 100702,
};

}  // namespace game
