#include "tools/local_server/tower/training_floor.h"

#include <algorithm>
#include <vector>

#include "config/records/battle_levels.h"
#include "net/messages/battle_records.h"
#include "net/messages/tower.h"
#include "tools/local_server/battles/battle_log.h"
#include "tools/local_server/collection/enemies_met.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/heroes/battle_setup.h"

namespace game {

namespace {

constexpr int32_t first_hp = 20;

}  // namespace

// The player's team with the strength of the first floor.
S2C_TowerEnterBattleNode EnterFloor(const Asked& asked) {
    constexpr size_t most_heroes = 6;
    constexpr int32_t stars = 3;
    S2C_TowerEnterBattleNode node{.random_seed = asked.service.NextSeed(),
                                  .session_id = asked.player,
                                  .hp = first_hp,
                                  .tower_level = 1,
                                  .battle_id = 1,
                                  .hero_soul_unlock = true};
    for (const BattleSetup::Hero& hero : BattleSetup::Of(asked, GameMode::stone).Fighters(most_heroes)) {
        node.battle_array[static_cast<int32_t>(node.season_heroes.size())] = hero.InTower(stars);
        node.season_heroes.push_back(hero.id);
    }
    return node;
}

Messages TellTrainingFloor(const Asked& asked) {
    return {Say(S2C_MESSAGE_TYPE::TOWER_GET_BATTLE_INFO, EnterFloor(asked))};
}
Messages BeginTrainingFloor(const Asked& asked) {
    return {Say(S2C_MESSAGE_TYPE::TOWER_START_CHALLENGE, {.value = BeginBattle(asked)})};
}
Messages SettleTrainingFloor(const Asked& asked, const C2S_TowerBattleResult& result) {
    Settled settled = Settle(asked, result.battle_uid, result.is_win, floor_prize);
    MeetEnemies<TowerBattleConfigVO>(asked, 1);
    LogBattle(asked, result.battle_uid,
              {.mode = GameMode::tower,
               .level = 1,
               .is_won = settled.is_won,
               .heroes = HeroesOf(EnterFloor(asked).battle_array)});
    settled.messages.push_back(
        Say(S2C_MESSAGE_TYPE::TOWER_CHALLENGE_RESULT_2, {.is_win = settled.is_won,
                                                         .current_hp = result.hp,
                                                         .deduct_hp = std::max(first_hp - result.hp, 0),
                                                         .archive_index = -1}));
    return settled.messages;
}

}  // namespace game
