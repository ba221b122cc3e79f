#include "battle/modes/rows/common_parts.h"

namespace game {

namespace {

constexpr Settlement settlement{
    .state = "GAME_STATE_ANGLE_AND_DEMON_SETTLEMENT", .holds_lobby_back = true, .holds_captcha_back = true};

constexpr ModeRow rows[] = {
    {.mode = GameMode::angle_and_demon,
     .name = "angle_and_demon",
     .scene = GameScene::angle_and_demon_scene,
     .settlement = settlement,
     .tables = TablesOf<PvpBattleConfigManager>,
     .more_commands = MoreCommands::none,
     .battle = nullptr},
};

}  // namespace

namespace mode_rows {
extern const std::span<const ModeRow> angels = rows;
}

}  // namespace game
