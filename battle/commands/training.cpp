#include "battle/commands/command_tables.h"
#include "battle/commands/heroes/bench_heroes.h"
#include "battle/modes/hykes_in_game_manager.h"

// What players may do only in training.
namespace game {

namespace command_rows {

constexpr CommandRow training_rows[] = {
    {Code::train_add_gold, training_modes, to_come("TrainAddGold")},
    {Code::train_add_soul, training_modes, to_come("TrainAddSoul")},
    {Code::train_make_enemy, gve_train, to_come("TrainMakeEnemy")},
    {Code::train_make_enemy, endless_train, to_come("EndlessTrainMakeEnemy")},
    {Code::train_make_enemy, bsyz_train, to_come("BSYZTrainMakeEnemy")},
    {Code::pvp_train_make_enemy, pvp_train, to_come("PvpTrainMakeEnemy")},
    {Code::train_buy_hero, training_modes, to_come("TrainBuyHero")},
    {Code::train_buy_equipment, training_modes, to_come("TrainBuyEquipment")},
    {Code::train_buy_alchemy_equipment, endless_train | bsyz_train, to_come("TrainBuyAlchemyEquipment")},
    {Code::train_kill_all_enemy, training_modes, to_come("TrainKillAllEnemy")},
    {Code::train_clear_damage_record, training_modes, to_come("TrainClearDamageRecord")},
    {Code::train_sell_all_hero, training_modes, cmd<&InGameShopManager::SellAllHero>},
    {Code::train_select_hykes, training_modes, cmd<&HykesInGameManager::TrainChooseHykes>},
    {Code::train_clear_hykes, training_modes, cmd<&HykesInGameManager::TrainHykesClear>},
    {Code::train_put_save_hero_to_battle, training_modes, to_come("TrainHeroGoBattle")},
};
const CommandRows training = training_rows;

}  // namespace command_rows

}  // namespace game
