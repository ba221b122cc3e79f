#include "battle/modes/rows/common_parts.h"

namespace game {

namespace {

constexpr Settlement settlement{
    .state = "GAME_STATE_GVE_SETTLEMENT", .holds_lobby_back = true, .holds_captcha_back = true};

constexpr ModeRow Gve(GameMode mode, std::string_view name, Modes more_commands = MoreCommands::none) {
    return {.mode = mode,
            .name = name,
            .scene = GameScene::gve_scene,
            .settlement = settlement,
            .tables = TablesOf<GveBattleConfigManager>,
            .more_commands = more_commands,
            .battle = nullptr};
}
constexpr ModeRow rows[] = {
    Gve(GameMode::gve, "gve"),
    Gve(GameMode::gve_replay, "gve_replay"),
    Gve(GameMode::tutorial, "tutorial", MoreCommands::gve_tutorial),
    Gve(GameMode::train, "train", MoreCommands::gve_train),
};

}  // namespace

namespace mode_rows {
extern const std::span<const ModeRow> gve = rows;
}

}  // namespace game
