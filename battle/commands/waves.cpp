#include "battle/commands/command_tables.h"
#include "battle/modes/endless/endless_skip_waves.h"
#include "battle/modes/wave_core.h"

// Waves that wait for a word of the player.
namespace game {

namespace {

template <class Waves>
Refusal InitDoorAndDoMakeEnemy(int32_t) {
    Waves::Instance().InitDoorAndDoMakeEnemy();
    return Refusal::none;
}

}  // namespace

namespace command_rows {

constexpr CommandRow waves_rows[] = {
    {Code::make_enemy, stone, cmd<&InitDoorAndDoMakeEnemy<StoneMakeEnemyManager>>},
    {Code::make_enemy, tower, cmd<&InitDoorAndDoMakeEnemy<TowerMakeEnemyManager>>},
    {Code::make_enemy, story, cmd<&InitDoorAndDoMakeEnemy<StoryMakeEnemyManager>>},
    {Code::make_enemy, pve, cmd<&InitDoorAndDoMakeEnemy<PveMakeEnemyManager>>},
    {Code::skip_wave, endless, cmd<&EndlessSkipWaveManager::ChooseSkipWave>},
};
const CommandRows waves = waves_rows;

}  // namespace command_rows

}  // namespace game
