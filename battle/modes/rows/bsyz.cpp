#include "battle/modes/rows/common_parts.h"

namespace game {

namespace {

constexpr Settlement settlement{.state = "GAME_STATE_BSYZ_SETTLEMENT"};

constexpr ModeRow Bsyz(GameMode mode, std::string_view name, Modes more_commands = MoreCommands::none) {
    return {.mode = mode,
            .name = name,
            .scene = GameScene::bsyz_scene,
            .settlement = settlement,
            .tables = TablesOf<BSYZBattleConfigManager>,
            .more_commands = more_commands,
            .battle = nullptr};
}
constexpr ModeRow rows[] = {
    Bsyz(GameMode::bsyz, "bsyz"),
    Bsyz(GameMode::bsyz_train, "bsyz_train", MoreCommands::bsyz_train),
};

}  // namespace

namespace mode_rows {
extern const std::span<const ModeRow> bsyz = rows;
}

}  // namespace game
