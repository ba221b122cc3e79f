/*
 * Gives players gold, soul, heroes, equipment and enemies on request, without asking a price. A
 * handler that changes a player wraps the session id in an Actor, refuses if there is none, tests
 * the ids it was given, changes the player and then refreshes what is shown. Handlers for enemies
 * and statistics pass the request on to a manager or raise an event instead. The table at the end
 * ties commands to these handlers and to the modes in which they may be used.
 */
#include "battle/commands/training.h"

#include "base/string_data.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/equipment/alchemy.h"
#include "battle/commands/equipment/equipment.h"
#include "battle/commands/heroes/bench_heroes.h"
#include "battle/commands/heroes/hero_field.h"
#include "battle/commands/heroes/hero_place.h"
#include "battle/commands/training_commands.h"
#include "battle/loop/battle_events.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/modes/pvp_waves.h"
#include "battle/modes/train_waves.h"
#include "battle/statistics/statistics_manager.h"
#include "config/constants/shared_events.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"

// What players may do only in training.
namespace game {

namespace {

// The name is a key for StringData, not the text itself; the text of a second key is put behind it
// to make the tip.
void ShowGiven(std::string_view name) {
    const tolvi::StringData& texts = tolvi::StringData::Instance();
    Show(EVENT_DEFINE::TIPS, texts.GetString(name) + texts.GetString("GVE_WARNING_02"));
}

}  // namespace

// The count is added to what the player has, not set: with 500 gold, a count of 200 hands 700 to
// SetGold.
Refusal InGameShopManager::TrainAddGold(int32_t session_id, int32_t count) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    actor.vo->SetGold(actor.vo->gold() + count);
    actor.Refresh();
    return Refusal::none;
}

Refusal InGameShopManager::TrainAddSoul(int32_t session_id, int32_t count) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    actor.vo->SetSoul(actor.vo->soul() + count);
    actor.Refresh();
    return Refusal::none;
}

Refusal InGameShopManager::TrainBuyHero(int32_t session_id, int32_t skin_id) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    // Has to come before the hero is added, because GetSkinData is dereferenced below without a
    // test of its own.
    if (!HeroConfigManager::Instance().HasHero(skin_id)) return Refusal::no_such_thing;
    // A full bench ends the call here, so no tip tells of a hero that didn't arrive.
    if (!actor.vo->AddToHeroBackpack(skin_id)) return Refusal::bench_full;
    actor.Refresh();
    ShowGiven(HeroConfigManager::Instance().GetSkinData(skin_id)->name);
    return Refusal::none;
}

Refusal InGameShopManager::TrainBuyEquipment(int32_t session_id, int32_t equipment_id) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    const Equipment item = CreatEqipment(equipment_id);
    // An id that makes no item is refused before the backpack is touched, so no empty entry gets
    // into it.
    if (!item) return Refusal::no_such_thing;
    actor.vo->equipment_backpack.Add(item);
    actor.vo->RefreshEquipment();
    ShowGiven(ShopConfigManager::Instance().TryGetEquipmentVOByID(equipment_id)->name);
    return Refusal::none;
}

Refusal InGameShopManager::TrainBuyAlchemyEquipment(int32_t session_id, int32_t equipment_id) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    // Not every player has an alchemy part, and the backpack used below lives inside it, so this
    // test must stay in front.
    if (!actor.vo->alchemy) return Refusal::not_in_this_mode;
    const Equipment item = CreatAlchemyEquipmentVO(equipment_id);
    if (!item) return Refusal::no_such_thing;
    actor.vo->alchemy->alchemy_equipment_backpack.Add(item);
    Show(EVENT_DEFINE::BATTLE_TIP_EQUIT_BOSS, equipment_id, actor.vo->name, actor.vo->is_blue_team);
    actor.vo->RefreshEquipment();
    return Refusal::none;
}

// Already dressed.
Refusal InGameShopManager::TrainHeroGoBattle(int32_t session_id, int32_t skin_id, int32_t hero_star,
                                             int32_t ditai_index, const std::vector<int32_t>& equips) {
    const Actor actor(session_id);
    // The lines below use actor.vo and the hero's config without testing them, so they rely on
    // this refusal for a missing player or an unknown hero.
    if (const Refusal refusal = WhyNotPlace(actor, skin_id, ditai_index); refusal != Refusal::none)
        return refusal;
    // Both ends are allowed: 0 is a hero without stars, HERO_MAX_STAR a full one.
    if (hero_star < 0 || hero_star > BATTLE_DEFINE::HERO_MAX_STAR) return Refusal::no_such_thing;
    const int32_t smid = MakeHeroGoBattle(session_id, {.skin_id = skin_id,
                                                       .star = hero_star,
                                                       .level = actor.vo->GetHeroLevel(skin_id),
                                                       .quality = actor.vo->GetHeroQuality(skin_id),
                                                       .ditai_index = ditai_index});
    // The hero already stands on the field here, so an unknown id is skipped rather than refused:
    // of three ids with a bad one in the middle, the first and the third are still made.
    for (const int32_t config_id : equips) {
        const Equipment item = CreatEqipment(config_id);
        if (!item) continue;
        // LoadEquipment gets only the smid of the item, so the item goes into the backpack first.
        // Its answer isn't looked at, and a piece that can't be worn doesn't stop the next.
        actor.vo->equipment_backpack.Add(item);
        LoadEquipment(session_id, smid, item->smid, -1);
    }
    ShowPlaced(actor, smid, *HeroConfigManager::Instance().GetHeroData(skin_id), ditai_index);
    actor.Refresh();
    return Refusal::none;
}

// The level is always that of the battle.
Refusal InGameShopManager::TrainMakeEnemy(int32_t, int32_t wave_index, int32_t) {
    constexpr int32_t all = -1;
    TrainMakeEnemyManager& waves = TrainMakeEnemyManager::Instance();
    // A single wave hands back the refusal of the manager, while the call for all waves reports
    // none whatever happens.
    if (wave_index != all) return waves.DoMakeEnemy(wave_index);
    waves.DoMakeAllEnemy();
    return Refusal::none;
}

Refusal InGameShopManager::PvpTrainMakeEnemy(int32_t session_id, int32_t wave_index) {
    return PvpTrainMakeEnemyManager::Instance().PvpDoMakeEnemy(session_id, wave_index);
}

Refusal InGameShopManager::TrainKillAllEnemy(int32_t) {
    EVENT_DEFINE::KILL_ALL_ENEMY.Raise();
    return Refusal::none;
}

Refusal InGameShopManager::TrainClearDamageRecord(int32_t) {
    StatisticsManager::Instance().TrainClear();
    return Refusal::none;
}

namespace command_rows {

// Each row holds a command, the modes that accept it and its handler. Enemies have two rows
// because the duel manager also needs the session id. Selling all heroes and the hykes commands
// lead to handlers defined elsewhere.
constexpr CommandRow training_rows[] = {
    {command::train_add_gold, training_modes, cmd<&InGameShopManager::TrainAddGold>},
    {command::train_add_soul, training_modes, cmd<&InGameShopManager::TrainAddSoul>},
    {command::train_make_enemy, gve_train | endless_train | bsyz_train,
     cmd<&InGameShopManager::TrainMakeEnemy>},
    {command::pvp_train_make_enemy, pvp_train, cmd<&InGameShopManager::PvpTrainMakeEnemy>},
    {command::train_buy_hero, training_modes, cmd<&InGameShopManager::TrainBuyHero>},
    {command::train_buy_equipment, training_modes, cmd<&InGameShopManager::TrainBuyEquipment>},
    {command::train_buy_alchemy_equipment, endless_train | bsyz_train,
     cmd<&InGameShopManager::TrainBuyAlchemyEquipment>},
    {command::train_kill_all_enemy, training_modes, cmd<&InGameShopManager::TrainKillAllEnemy>},
    {command::train_clear_damage_record, training_modes, cmd<&InGameShopManager::TrainClearDamageRecord>},
    {command::train_sell_all_hero, training_modes, cmd<&InGameShopManager::SellAllHero>},
    {command::train_select_hykes, training_modes, cmd<&HykesInGameManager::TrainChooseHykes>},
    {command::train_clear_hykes, training_modes, cmd<&HykesInGameManager::TrainHykesClear>},
    {command::train_put_save_hero_to_battle, training_modes, cmd<&InGameShopManager::TrainHeroGoBattle>},
};
// A const at namespace scope is visible only in its own file by default; extern lets other files
// name this table.
extern const CommandRows training = training_rows;

}  // namespace command_rows

}  // namespace game
