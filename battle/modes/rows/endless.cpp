#include "battle/modes/rows/common_parts.h"

namespace game {

namespace {

constexpr Settlement settlement{.state = "GAME_STATE_ENDLESS_SETTLEMENT"};

constexpr ModeRow Endless(GameMode mode, std::string_view name, Modes more_commands = MoreCommands::none) {
    return {.mode = mode,
            .name = name,
            .scene = GameScene::endless_scene,
            .settlement = settlement,
            .tables = TablesOf<EndlessBattleConfigManager>,
            .more_commands = more_commands,
            .battle = nullptr};
}
constexpr ModeRow rows[] = {
    Endless(GameMode::endless, "endless"),
    Endless(GameMode::endless_replay, "endless_replay", MoreCommands::endless_replay),
    Endless(GameMode::endless_train, "endless_train", MoreCommands::endless_train),
};

}  // namespace

namespace mode_rows {
extern const std::span<const ModeRow> endless = rows;
}

}  // namespace game
