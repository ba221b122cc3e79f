#include "battle/modes/rows/common_parts.h"

namespace game {

namespace {

constexpr Settlement settlement{.state = "GAME_STATE_JSKP_SETTLEMENT"};

constexpr ModeRow rows[] = {
    {.mode = GameMode::jskp,
     .name = "jskp",
     .scene = GameScene::jskp_scene,
     .settlement = settlement,
     .tables = TablesOf<JSKPBattleConfigManager>,
     .more_commands = MoreCommands::none,
     .battle = nullptr},
};

}  // namespace

namespace mode_rows {
extern const std::span<const ModeRow> jskp = rows;
}

}  // namespace game
