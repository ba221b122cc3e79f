#include "battle/commands/command_tables.h"

#include "battle/loop/mode_rows.h"

namespace game {

namespace {

constexpr const CommandRows* tables[] = {&command_rows::alchemy,
                                         &command_rows::bench_heroes,
                                         &command_rows::challenges,
                                         &command_rows::chatter,
                                         &command_rows::equipment,
                                         &command_rows::equipment_drops,
                                         &command_rows::equipment_merge,
                                         &command_rows::equipment_purchase,
                                         &command_rows::hand_cast,
                                         &command_rows::hero_place,
                                         &command_rows::hero_shop,
                                         &command_rows::magic_formations,
                                         &command_rows::perks,
                                         &command_rows::player_skill,
                                         &command_rows::pool_shop,
                                         &command_rows::quitting,
                                         &command_rows::raid_choices,
                                         &command_rows::sharing,
                                         &command_rows::soul_shop,
                                         &command_rows::training,
                                         &command_rows::tutorial,
                                         &command_rows::vip,
                                         &command_rows::waves};

}  // namespace

CommandTable CommandsOf(GameMode mode) {
    const ModeRow* row = FindModeRow(mode);
    return {tables, row ? row->more_commands : 0, ModeFamily::Of(mode)};
}

}  // namespace game
