#pragma once

#include <span>
#include <string_view>

#include "battle/loop/state_digest.h"
#include "config/constants/game_mode.h"

namespace game {

class BattleData;
struct BattleStart;
class PlayerInGameManager;
class WaveMaker;

// A manager as the battle sees it. Each is a singleton of the battle with Clear() and, when it has work in
// every frame, FrameUpdate() or Update(). AddTo(StateDigest&) const lets tests compare its state.
struct BattleManager {
    std::string_view name;
    void (*tick)();  // null: nothing to do in a frame
    void (*clear)();
    void (*digest)(StateDigest& digest);  // null: nothing that counts
};

namespace detail {

template <class Manager>
constexpr std::string_view ManagerName() {
    std::string_view name = __PRETTY_FUNCTION__;  // "... [with Manager = game::TowerMakeEnemyManager; ..."
    name.remove_prefix(name.find("Manager = ") + 10);
    name = name.substr(0, name.find_first_of(";]"));
    return name.substr(name.rfind(':') + 1);
}
template <class Manager>
concept HasTick = requires(Manager& manager) {
    manager.FrameUpdate();
}
|| requires(Manager& manager) {
    manager.Update();
};
template <class Manager>
constexpr auto TickOf() -> void (*)() {
    if constexpr (requires(Manager & manager) { manager.FrameUpdate(); }) {
        return [] { Manager::Instance().FrameUpdate(); };
    } else if constexpr (requires(Manager & manager) { manager.Update(); }) {
        return [] { Manager::Instance().Update(); };
    } else {
        return nullptr;
    }
}
template <class Manager>
constexpr auto DigestOf() -> void (*)(StateDigest&) {
    if constexpr (requires(const Manager& manager, StateDigest& digest) { manager.AddTo(digest); }) {
        return [](StateDigest& digest) { Manager::Instance().AddTo(digest); };
    } else {
        return nullptr;
    }
}

}  // namespace detail

template <class Manager>
inline constexpr BattleManager battle_manager{detail::ManagerName<Manager>(), detail::TickOf<Manager>(),
                                              [] { Manager::Instance().Clear(); },
                                              detail::DigestOf<Manager>()};

// What the fighting part of a battle depends on in a mode.
struct ThreadFrame {
    void (*init_soldiers)(const BattleStart& start);
    const BattleManager& soldiers;
    bool has_pets_and_robots;
    bool has_ban_list;  // of buffs
};

// A kind of battle: who plays it, by which rules, and who sends the enemies. What a mode adds to the fighting
// are its own managers, in the order of their ticks.
struct ModeRow {
    const ThreadFrame& frame;
    PlayerInGameManager& (*players)();
    BattleData& (*data)();
    WaveMaker& (*waves)();
    void (*init)(const BattleStart& start);
    std::span<const BattleManager* const> managers;
    bool has_robot_queue;
};

// How battles of this mode work: mode_rows.cpp. Null for what is no battle.
const ModeRow* FindModeRow(GameMode mode);

}  // namespace game
