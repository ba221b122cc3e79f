#include "battle/commands/equipment/alchemy.h"

#include "base/lazy_state_machine_guid_utils.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/equipment/alchemy_commands.h"
#include "battle/commands/equipment/equipment_drops.h"
#include "battle/commands/equipment/wardrobe.h"
#include "battle/loop/draws.h"
#include "battle/players/wearing.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"

// Equipment of alchemy.
namespace game {

namespace {

const EndlessLevelCampaignConfigManager& AlchemyTable() {
    return EndlessLevelCampaignConfigManager::Instance();
}

void AddMade(const Actor& actor, const Equipment& item) {
    PlayerAlchemy& alchemy = *actor.vo->alchemy;
    const int32_t config_id = item->equipment_config_id;
    alchemy.alchemy_equipment_backpack.Add(item);
    auto& made = alchemy.has_synthesis_alchemy_equipment;
    if (!made.Contains(config_id)) made.Add(config_id);
    actor.vo->RefreshEquipment();
    StatisticsManager::Instance().AddAlchemyObtainEquip(actor.session_id, config_id);
}

void ShowNew(const Actor& actor, const PlayerInBattleEquipmentVO& item) {
    Show(EVENT_DEFINE::BATTLE_TIP_ALCHEMY_EQUIT_BOSS, item.equipment_config_id, actor.vo->name,
         actor.vo->is_blue_team);
}

}  // namespace

const Wardrobe alchemy_wardrobe{
    .owned =
        [](PlayerInGameVO& player) {
            return player.alchemy ? &player.alchemy->alchemy_equipment_backpack : nullptr;
        },
    .worn = &BasicHero::alchemy_equipment_backpack,
    .slots = [](const BasicHero& hero) { return Wearing::PlacesOf(hero, Wearing::Sort::alchemy).open; },
    .trigger = [](int32_t config_id) -> const int32_t* {
        const AlchemyEquipConfigVo* item = AlchemyTable().GetAlchemyInfo(config_id);
        return item ? &item->trigger : nullptr;
    },
    .changed = EVENT_DEFINE::REFRESH_ALCHEMY_EQUIP};

Equipment InGameShopManager::CreatAlchemyEquipmentVO(int32_t equipment_config_id) {
    const AlchemyEquipConfigVo* config = AlchemyTable().GetAlchemyInfo(equipment_config_id);
    if (!config) return nullptr;
    const int32_t smid = tolvi::LazyStateMachineGuidUtils::GetGUID(tolvi::GUID_TYPE_DEFINE::GUID_TYPE_HYKES);
    return engine::MakeShared<const PlayerInBattleEquipmentVO>(
        PlayerInBattleEquipmentVO{.smid = smid,
                                  .equipment_config_id = config->id,
                                  .hero_config_id = config->hero_config_id,
                                  .equip_index = -1,
                                  .strength = config->strength,
                                  .agility = config->agility,
                                  .intelligence = config->intelligence,
                                  .level = config->quality,
                                  .equip_value = config->value});
}

Equipment InGameShopManager::CreatAlchemyEquipmentVOByQuality(int32_t quality) {
    const AlchemyEquipConfigVo* const* config = DrawOne(AlchemyTable().GetAlchemyInfoListByQuality(quality));
    return config ? CreatAlchemyEquipmentVO((*config)->id) : nullptr;
}

void InGameShopManager::AlchemyEquipBossDropEquip(int32_t enemy_owner_session_id,
                                                  const std::string& enemy_config_id, engine::FixedVec3 pos) {
    const Actor owner(enemy_owner_session_id);
    const int32_t* quality = owner && owner.vo->alchemy ? DropArgsOf(enemy_config_id) : nullptr;
    const Equipment item = quality ? CreatAlchemyEquipmentVOByQuality(*quality) : nullptr;
    if (!item) return;
    AfterLanding([session_id = owner.session_id, item] {
        const Actor player(session_id);
        if (!player) return;
        player.vo->alchemy->alchemy_equipment_backpack.Add(item);
        ShowNew(player, *item);
        player.vo->RefreshEquipment();
    });
    if (!owner.IsLocal()) return;
    ShowLive(EVENT_DEFINE::SHOW_DROP_ALCHEMY_EQUIP, owner.session_id,
             DropEquipVO{item->level - 1, {item->smid}}, pos);
}

Refusal InGameShopManager::LoadAlchemyEquipment(int32_t session_id, int32_t hero_smid, int32_t smid,
                                                int32_t replace_smid) {
    return alchemy_wardrobe.Load(Actor(session_id), hero_smid, smid, replace_smid);
}

Refusal InGameShopManager::UnLoadAlchemyEquipment(int32_t session_id, int32_t hero_smid, int32_t smid) {
    return alchemy_wardrobe.UnLoad(Actor(session_id), hero_smid, smid);
}

Refusal InGameShopManager::SynthesisAlchemyEquipment(int32_t session_id,
                                                     const std::vector<int32_t>& alchemy_equipments) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    if (!actor.vo->alchemy) return Refusal::not_in_this_mode;
    auto& owned = actor.vo->alchemy->alchemy_equipment_backpack;
    const std::vector<Equipment> items = owned.GetReadOnlyArray().FindAll(
        [&](const Equipment& item) { return Has(alchemy_equipments, item->smid); });
    int64_t value = 0;
    for (const Equipment& item : items) value += item->equip_value;
    if (value > actor.vo->alchemy->max_value) return Refusal::highest_level;
    const AlchemyEquipConfigVo* config = AlchemyTable().GetAlchemyInfoByLevel(static_cast<int32_t>(value));
    const Equipment made = config ? CreatAlchemyEquipmentVO(config->id) : nullptr;
    if (!made) return Refusal::no_such_thing;
    for (const Equipment& item : items) {
        owned.Remove(item);
        const auto kept = TriggerBuffType::synthesis_alchemy_equipment_without_consuming_equipment;
        if (actor.vo->IsInBuffChance(kept)) owned.Add(item);
    }
    AddMade(actor, made);
    return Refusal::none;
}

Refusal InGameShopManager::SynthesisAlchemyExclusiveEquipment(int32_t session_id,
                                                              int32_t alchemy_equipment_smid,
                                                              int32_t equipment_smid) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    if (!actor.vo->alchemy) return Refusal::not_in_this_mode;
    auto& owned = actor.vo->alchemy->alchemy_equipment_backpack;
    const Equipment material = Wardrobe::Find(owned, alchemy_equipment_smid);
    const Equipment item = Wardrobe::Find(actor.vo->equipment_backpack, equipment_smid);
    const Equipment made = material && item ? CreatAlchemyEquipmentVO(item->equipment_config_id) : nullptr;
    if (!made) return Refusal::no_such_thing;
    owned.Remove(material);
    actor.vo->equipment_backpack.Remove(item);
    AddMade(actor, made);
    ShowNew(actor, *made);
    return Refusal::none;
}

namespace command_rows {

constexpr CommandRow alchemy_rows[] = {
    {command::load_alchemy_equipment, endless, cmd<&InGameShopManager::LoadAlchemyEquipment>},
    {command::unload_alchemy_equipment, endless, cmd<&InGameShopManager::UnLoadAlchemyEquipment>},
    {command::synthesis_alchemy_equipment, endless, cmd<&InGameShopManager::SynthesisAlchemyEquipment>},
    {command::synthesis_alchemy_exclusive_equipment, endless,
     cmd<&InGameShopManager::SynthesisAlchemyExclusiveEquipment>},
};
extern const CommandRows alchemy = alchemy_rows;

}  // namespace command_rows

}  // namespace game
