#include "battle/modes/rows/common_parts.h"

namespace game {

namespace {

constexpr Settlement settlement{.state = "GAME_STATE_RAID_SETTLEMENT"};

constexpr ModeRow rows[] = {
    {.mode = GameMode::raid,
     .name = "raid",
     .scene = GameScene::raid_scene,
     .settlement = settlement,
     .tables = TablesOf<RaidBattleConfigManager>,
     .more_commands = MoreCommands::none,
     .battle = nullptr},
};

}  // namespace

namespace mode_rows {
extern const std::span<const ModeRow> raid = rows;
}

}  // namespace game
