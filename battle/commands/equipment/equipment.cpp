#include "battle/commands/equipment/equipment.h"

#include <algorithm>

#include "base/lazy_state_machine_guid_utils.h"
#include "battle/commands/actor.h"
#include "battle/commands/command_tables.h"
#include "battle/players/player_events.h"
#include "battle/triggers/trigger_game_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "engine/core/log.h"

// Items, and the heroes who wear them.
namespace game {

using engine::Shared;

namespace {

constexpr int32_t for_everybody = -1;

int32_t SlotsOf(const BasicHero& hero, int32_t equip_expand) {
    const int32_t from_star = hero.star + FieldOf(hero.heroConfigData, &HeroDataVO::equip_default);
    const int32_t most = FieldOf(hero.heroConfigData, &HeroDataVO::equip_max) + equip_expand;
    return std::min(from_star + equip_expand, std::min(BATTLE_DEFINE::HERO_MAX_EQUIP_NUM, most));
}

int32_t PlaceOf(const tolvi::ConcurrentList<Equipment>& items, int32_t smid) {
    return items.GetReadOnlyArray().FindIndex([&](const Equipment& item) { return item->smid == smid; });
}

bool MayWear(const BasicHero& hero, const PlayerInBattleEquipmentVO& item) {
    return item.hero_config_id == for_everybody ||
           (item.hero_config_id == hero.hero_original_id && !hero.is_supper_hero);
}

void ShowChangedEquipment(const Actor& actor, BasicHero& hero) {
    actor.Raise(EVENT_DEFINE::REFRESH_EQUIP, hero);
    actor.Tell(EVENT_DEFINE::REFRESH_EQUIP_DRESS);
    actor.Tell(EVENT_DEFINE::REFRESH_EQUIPS_BACKPACK);
    actor.Refresh();
}

// Back to the player, however full the backpack is.
void TakeOff(const Actor& actor, BasicHero& hero, const Equipment& item) {
    TriggerGameManager::Instance().RemoveSourceDB(item->smid);
    actor.vo->equipment_backpack.Add(item);
    hero.equipment_backpack.Remove(item);
    hero.SetEquipmentValue();
    if (item->hero_config_id != for_everybody) hero.is_supper_hero = false;
}

}  // namespace

Equipment InGameShopManager::CreatEqipment(int32_t equipment_config_id) {
    const EquipmentConfigVO* config = ShopConfigManager::Instance().GetEquipmentVOByID(equipment_config_id);
    if (!config) return nullptr;
    const int32_t smid = tolvi::LazyStateMachineGuidUtils::GetGUID(tolvi::GUID_TYPE_DEFINE::GUID_TYPE_HYKES);
    return engine::MakeShared<const PlayerInBattleEquipmentVO>(
        PlayerInBattleEquipmentVO{.smid = smid,
                                  .equipment_config_id = config->id,
                                  .hero_config_id = config->hero_config_id,
                                  .equip_index = config->index,
                                  .strength = config->strength,
                                  .agility = config->agility,
                                  .intelligence = config->intelligence,
                                  .level = config->lv});
}

// The replaced item stays in the backpack, even when the new one is refused.
Refusal InGameShopManager::LoadEquipment(int32_t session_id, int32_t hero_smid, int32_t smid,
                                         int32_t replace_smid) {
    const Actor actor(session_id);
    const Shared<BasicHero> hero = actor ? actor.OwnHero(hero_smid) : nullptr;
    if (!hero) return actor.WhyNotOwn(hero_smid);
    if (replace_smid != -1) UnLoadEquipment(session_id, hero_smid, replace_smid);
    if (hero->equipment_backpack.Count() >= SlotsOf(*hero, hero->equip_expand)) return Refusal::slots_full;
    const int32_t place = PlaceOf(actor.vo->equipment_backpack, smid);
    if (place == -1) return Refusal::no_such_thing;
    const Equipment item = actor.vo->equipment_backpack[place];
    const int32_t config_id = item->equipment_config_id;
    if (!MayWear(*hero, *item)) return Refusal::for_another_hero;
    if (hero->HasEquipmentByConfigId(config_id)) return Refusal::already_there;
    const EquipmentConfigVO* config = ShopConfigManager::Instance().GetEquipmentVOByID(config_id);
    if (!config) {
        engine::LogError(" InGameShopManager LoadEquipment ERROR ", config_id);
        return Refusal::no_such_thing;
    }

    if (item->hero_config_id != for_everybody) hero->is_supper_hero = true;
    hero->equipment_backpack.Add(item);
    actor.vo->equipment_backpack.RemoveAt(place);
    hero->SetEquipmentValue();
    PlayerTriggerDispatch& triggers = actor.vo->trigger_dispatch;
    hero->equipment_trigger_smid.TrySet(
        config->trigger_id, triggers.MakeLoadEquipmentPipeline(config->trigger_id, smid, hero_smid));
    triggers.DoHeroOnHeroEquipmentItem(hero_smid, smid, item->level, config_id);
    ShowChangedEquipment(actor, *hero);
    EVENT_DEFINE::TUTORIAL_HEROEQUIP_PUTDOWN.Queue(hero->skin_id);
    return Refusal::none;
}

Refusal InGameShopManager::LoadEquipmentByEquipConfigID(int32_t session_id, int32_t hero_smid,
                                                        int32_t equip_config_id, int32_t replace_smid) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    for (const Equipment& item : actor.vo->equipment_backpack.GetReadOnlyArray()) {
        if (item->equipment_config_id == equip_config_id) {
            return LoadEquipment(session_id, hero_smid, item->smid, replace_smid);
        }
    }
    return Refusal::no_such_thing;
}

Refusal InGameShopManager::UnLoadEquipment(int32_t session_id, int32_t hero_smid, int32_t smid) {
    const Actor actor(session_id);
    const Shared<BasicHero> hero = actor ? actor.OwnHero(hero_smid) : nullptr;
    if (!hero) return actor.WhyNotOwn(hero_smid);
    const int32_t place = PlaceOf(hero->equipment_backpack, smid);
    if (place == -1) return Refusal::no_such_thing;
    const Equipment item = hero->equipment_backpack[place];
    TakeOff(actor, *hero, item);
    actor.vo->trigger_dispatch.DoHeroOnHeroUnEquipmentItem(hero_smid, smid, item->level,
                                                           item->equipment_config_id);
    ShowChangedEquipment(actor, *hero);
    return Refusal::none;
}

// No trigger hears of it.
Refusal InGameShopManager::AllHeroUnLoadEquipment(int32_t session_id) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    for (const int32_t hero_smid : actor.vo->heroInBattleSMID.GetReadOnlyArray()) {
        const Shared<BasicHero> hero = actor.OwnHero(hero_smid);
        if (!hero) continue;
        for (const Equipment& item : hero->equipment_backpack.GetReadOnlyArray()) {
            TakeOff(actor, *hero, item);
            ShowChangedEquipment(actor, *hero);
        }
    }
    return Refusal::none;
}

Refusal InGameShopManager::UpdateHeroEquipMax(int32_t session_id, int32_t hero_smid, int32_t count) {
    const Actor actor(session_id);
    const Shared<BasicHero> hero = actor ? actor.OwnHero(hero_smid) : nullptr;
    if (!hero) return actor.WhyNotOwn(hero_smid);
    constexpr int64_t most = BATTLE_DEFINE::HERO_MAX_EQUIP_NUM;
    const auto expand =
        static_cast<int32_t>(std::clamp<int64_t>(int64_t{hero->equip_expand} + count, 0, most));
    const auto items = hero->equipment_backpack.GetReadOnlyArray();
    for (int32_t i = items.Count() - 1; i >= std::max(0, SlotsOf(*hero, expand)); --i) {
        UnLoadEquipment(session_id, hero_smid, items[i]->smid);
    }
    hero->equip_expand = expand;
    actor.Refresh();
    return Refusal::none;
}

namespace command_rows {

constexpr CommandRow equipment_rows[] = {
    {Code::update_hero_equip_max, coop | versus | towers | pve, cmd<&InGameShopManager::UpdateHeroEquipMax>},
    {Code::equipment_load, coop | versus | pve | story, cmd<&InGameShopManager::LoadEquipment>},
    {Code::equipment_load_by_equip_config_id, gve | raid,
     cmd<&InGameShopManager::LoadEquipmentByEquipConfigID>},
    {Code::unload_equipment, coop | versus | pve | story, cmd<&InGameShopManager::UnLoadEquipment>},
    {Code::all_hero_unload_equipment, versus, cmd<&InGameShopManager::AllHeroUnLoadEquipment>},
};
const CommandRows equipment = equipment_rows;

}  // namespace command_rows

}  // namespace game
