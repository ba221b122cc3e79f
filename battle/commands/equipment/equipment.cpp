#include "battle/commands/equipment/equipment.h"

#include <algorithm>

#include "base/lazy_state_machine_guid_utils.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/equipment/equipment_commands.h"
#include "battle/commands/equipment/wardrobe.h"
#include "battle/players/wearing.h"
#include "config/managers/items/shop_config_manager.h"

// Items, and the heroes who wear them.
namespace game {

using engine::Shared;

Equipment InGameShopManager::CreatEqipment(int32_t equipment_config_id, int32_t (*new_id)()) {
    const EquipmentConfigVO* config =
        ShopConfigManager::Instance().TryGetEquipmentVOByID(equipment_config_id);
    if (!config) return nullptr;
    using tolvi::LazyStateMachineGuidUtils, tolvi::GUID_TYPE_DEFINE;
    const int32_t smid =
        new_id ? new_id() : LazyStateMachineGuidUtils::GetGUID(GUID_TYPE_DEFINE::GUID_TYPE_HYKES);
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

Refusal InGameShopManager::LoadEquipment(int32_t session_id, int32_t hero_smid, int32_t smid,
                                         int32_t replace_smid) {
    const Refusal refusal = usual_wardrobe.Load(Actor(session_id), hero_smid, smid, replace_smid);
    if (refusal == Refusal::none) {
        const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid);
        if (hero) EVENT_DEFINE::TUTORIAL_HEROEQUIP_PUTDOWN.Queue(hero->skin_id);
    }
    return refusal;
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
    return usual_wardrobe.UnLoad(Actor(session_id), hero_smid, smid);
}

// No trigger hears of it.
Refusal InGameShopManager::AllHeroUnLoadEquipment(int32_t session_id) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    for (const int32_t hero_smid : actor.vo->heroInBattleSMID.GetReadOnlyArray()) {
        const Shared<BasicHero> hero = actor.OwnHero(hero_smid);
        if (!hero) continue;
        for (const Equipment& item : hero->equipment_backpack.GetReadOnlyArray()) {
            usual_wardrobe.TakeOff(*hero, item);
            actor.vo->equipment_backpack.Add(item);
            usual_wardrobe.ShowChanged(actor, *hero);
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
    for (int32_t i = items.Count() - 1; i >= std::max(0, Wearing::PlacesOf(*hero, expand).open); --i) {
        UnLoadEquipment(session_id, hero_smid, items[i]->smid);
    }
    hero->equip_expand = expand;
    actor.Refresh();
    return Refusal::none;
}

namespace command_rows {

constexpr CommandRow equipment_rows[] = {
    {command::update_hero_equip_max, coop | versus | towers | pve,
     cmd<&InGameShopManager::UpdateHeroEquipMax>},
    {command::equipment_load, coop | versus | pve | story, cmd<&InGameShopManager::LoadEquipment>},
    {command::equipment_load_by_equip_config_id, gve | raid,
     cmd<&InGameShopManager::LoadEquipmentByEquipConfigID>},
    {command::unload_equipment, coop | versus | pve | story, cmd<&InGameShopManager::UnLoadEquipment>},
    {command::all_hero_unload_equipment, versus, cmd<&InGameShopManager::AllHeroUnLoadEquipment>},
};
extern const CommandRows equipment = equipment_rows;

}  // namespace command_rows

}  // namespace game
