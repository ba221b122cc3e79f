/*
 * Ties two commands to the managers that act on them: make_enemy goes to another wave manager in
 * each of stone, tower, story and pve, skip_wave to the endless one alone.
 */
#include "battle/commands/command_tables.h"
#include "battle/commands/waves_commands.h"
#include "battle/modes/endless/endless_skip_waves.h"
#include "battle/modes/wave_core.h"

// Waves that wait for a word of the player.
namespace game {

namespace {

// The session id is dropped, and the answer is Refusal::none whatever the manager does.
template <class Waves>
Refusal InitDoorAndDoMakeEnemy(int32_t) {
    Waves::Instance().InitDoorAndDoMakeEnemy();
    return Refusal::none;
}

}  // namespace

namespace command_rows {

constexpr CommandRow waves_rows[] = {
    {command::make_enemy, stone, cmd<&InitDoorAndDoMakeEnemy<StoneMakeEnemyManager>>},
    {command::make_enemy, tower, cmd<&InitDoorAndDoMakeEnemy<TowerMakeEnemyManager>>},
    {command::make_enemy, story, cmd<&InitDoorAndDoMakeEnemy<StoryMakeEnemyManager>>},
    {command::make_enemy, pve, cmd<&InitDoorAndDoMakeEnemy<PveMakeEnemyManager>>},
    {command::skip_wave, endless, cmd<&EndlessSkipWaveManager::ChooseSkipWave>},
};
// Without extern a const here would be visible in this file alone.
extern const CommandRows waves = waves_rows;

}  // namespace command_rows

}  // namespace game
