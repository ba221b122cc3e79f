#pragma once

#include <cstdint>

#include "config/constants/game_mode.h"

namespace game {

// Modes that are played alike, a bit each, so that a rule can name those it holds for:
//
//     if (IsMode(game_mode, ModeFamily::gve | ModeFamily::raid)) ...
namespace ModeFamily {

inline constexpr uint32_t pvp = 1 << 0;
inline constexpr uint32_t angels = 1 << 1;  // and demons
inline constexpr uint32_t gve = 1 << 2;
inline constexpr uint32_t endless = 1 << 3;
inline constexpr uint32_t mgve = 1 << 4;
inline constexpr uint32_t pve = 1 << 5;
inline constexpr uint32_t tower = 1 << 6;
inline constexpr uint32_t story = 1 << 7;
inline constexpr uint32_t jskp = 1 << 8;
inline constexpr uint32_t bsyz = 1 << 9;
inline constexpr uint32_t prologue = 1 << 10;
inline constexpr uint32_t raid = 1 << 11;
inline constexpr uint32_t stone = 1 << 12;

inline constexpr uint32_t versus = pvp | angels;
inline constexpr uint32_t coop = gve | endless | mgve | raid | prologue | bsyz | jskp;
// Where players draw heroes from a pool of cards.
inline constexpr uint32_t with_cards = versus | coop;

// 0 for what is no battle.
constexpr uint32_t Of(GameMode mode) {
    switch (mode) {
        case GameMode::pvp_1v1:
        case GameMode::pvp_1v1_rank:
        case GameMode::pvp_1v1_friend:
        case GameMode::pvp_nvn:
        case GameMode::wpvp:
        case GameMode::pvp_fair:
        case GameMode::pvp_train:
            return pvp;
        case GameMode::angle_and_demon:
            return angels;
        case GameMode::gve:
        case GameMode::gve_replay:
        case GameMode::tutorial:
        case GameMode::train:
            return gve;
        case GameMode::endless:
        case GameMode::endless_replay:
        case GameMode::endless_train:
            return endless;
        case GameMode::mgve:
            return mgve;
        case GameMode::pve:
            return pve;
        case GameMode::tower:
            return tower;
        case GameMode::story:
            return story;
        case GameMode::jskp:
            return jskp;
        case GameMode::bsyz:
        case GameMode::bsyz_train:
            return bsyz;
        case GameMode::single_prologue:
        case GameMode::single_prologue_guide:
            return prologue;
        case GameMode::raid:
            return raid;
        case GameMode::stone:
            return stone;
        case GameMode::no_in_game:
        case GameMode::guild_war:
        case GameMode::ylqy:
            break;
    }
    return 0;
}

}  // namespace ModeFamily

// Where a player tries things out: nothing is short, and enemies come when they are called.
constexpr bool IsTraining(GameMode mode) {
    return mode == GameMode::train || mode == GameMode::endless_train || mode == GameMode::bsyz_train ||
           mode == GameMode::pvp_train;
}

// Where everybody's heroes are equal, however far they have grown.
constexpr bool AreHeroesEqual(GameMode mode) {
    return mode == GameMode::pvp_nvn || mode == GameMode::pvp_fair;
}

constexpr bool IsMode(GameMode mode, uint32_t families) {
    return (ModeFamily::Of(mode) & families) != 0;
}

constexpr bool IsReplay(GameMode mode) {
    return mode == GameMode::gve_replay || mode == GameMode::endless_replay;
}

// Duels have presets of their own.
constexpr bool HasPvpPresets(GameMode mode) {
    return IsMode(mode, ModeFamily::pvp);
}

// Whether players bring a skill of their own.
constexpr bool HasPlayerSkills(GameMode mode) {
    return mode == GameMode::gve || mode == GameMode::mgve || mode == GameMode::endless ||
           mode == GameMode::ylqy;
}

}  // namespace game
