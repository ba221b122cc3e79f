#include "battle/players/gve_players.h"

#include "battle/commands/equipment/equipment_draw.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/battles/hykes_config_manager.h"
#include "config/managers/items/shop_config_manager.h"

namespace game {

using engine::Fixed;

namespace {

constexpr PlayerRules gve_rules{.refreshes_soul_shop = true,
                                .updates_soul = true,
                                .updates_special_hero_shop = true,
                                .has_timed_pay = true,
                                .tests_condition = true,
                                .has_pets = true};

constexpr int32_t same_heroes_in_training = 4;
constexpr int32_t first_vip_card = 1;

}  // namespace

void GvePlayerInGameVO::Construct(int32_t level, GameMode mode, const S2C_RoomPlayerState& player) {
    // In the lesson for it everybody has the same.
    S2C_RoomPlayerState own = player;
    if (mode == GameMode::tutorial) {
        own.formation_info = {};
        own.fetters_equip_list.clear();
        own.fetters_hks_list.clear();
        own.limit_dispatch_hero_ids.clear();
    }
    CoopPlayerInGameVO::Construct(level, mode, own, own.formation_info);
    if (mode == GameMode::train) same_hero_can_battle_count = same_heroes_in_training;
    InitPools(GveBattleConfigManager::Instance().GetAllGachaItemList(),
              HykesConfigManager::Instance().GetGveHykesGachaList(), own);
    limit_dispatch_heroes = own.limit_dispatch_hero_ids;
}

// All clients agree that replays and training know no such limits.
bool GvePlayerInGameVO::MayTakeFromMates(int32_t skin_id) const {
    return game_mode != GameMode::gve || !IsLimitDispatchHero(skin_id);
}

template <class Use>
void GvePlayerInGameVO::ForEachPreview(VIP_PRIVILEGE_TYPE type, const Use& use) const {
    const ShopConfigManager& table = ShopConfigManager::Instance();
    const auto own = vip_type_value_dict.Get();
    for (const int32_t of_card : FieldOf(table.GetVipCardVO(first_vip_card), &VipCardShopVO::vip_type)) {
        if (own->contains(static_cast<VIP_PRIVILEGE_TYPE>(of_card))) continue;
        for (const VipPrivilegeVO* privilege : table.GetVipPrivileges(of_card)) {
            if (privilege->vip_type == static_cast<int32_t>(type)) use(*privilege);
        }
    }
}

void GvePlayerInGameVO::UpdateSoul() {
    const int32_t due = can_add_soul_time;
    CoopPlayerInGameVO::UpdateSoul();
    if (can_add_soul_time == due || GetVipPrivilegeValue(VIP_PRIVILEGE_TYPE::SOUL_UP)) return;
    ForEachPreview(VIP_PRIVILEGE_TYPE::SOUL_UP,
                   [this](const VipPrivilegeVO& privilege) { vip_preview_soul += ItemAt(privilege.num, 0); });
}

void GvePlayerInGameVO::UpdateWave(int32_t wave) {
    if (wave == current_wave) return;
    CoopPlayerInGameVO::UpdateWave(wave);
    ForEachPreview(VIP_PRIVILEGE_TYPE::EQUIPMENT_BY_WAVE, [&](const VipPrivilegeVO& privilege) {
        if (ItemAt(privilege.num, 0).ToInt() != wave || vip_add_equip_by_wave.contains(wave)) return;
        const int32_t item_level = ItemAt(privilege.num, 1).ToInt();
        vip_preview_equipment.Set(InGameShopManager::CreateBattleEquipmentVO(session_id, item_level));
    });
}

void GvePlayerInGameVO::UpdateVipResourcePreviewByEnemyDead(Fixed gold) {
    ForEachPreview(VIP_PRIVILEGE_TYPE::KILL_ENEMY_ADD_GOLD, [&](const VipPrivilegeVO& privilege) {
        vip_preview_gold += gold * ItemAt(privilege.num, 0);
    });
}

void GvePlayerInGameVO::VipResourceReceive() {
    const Equipment item = *vip_preview_equipment.Get();
    if (vip_preview_gold <= 0 && vip_preview_soul <= 0 && !item) return;
    SetGold(gold() + vip_preview_gold);
    SetSoul(soul() + vip_preview_soul);
    if (item) equipment_backpack.Add(item);
    vip_preview_gold = 0;
    vip_preview_soul = 0;
    vip_preview_equipment.Set(nullptr);
    RefreshEquipment();
}

void GvePlayerInGameVO::AddTo(StateDigest& digest) const {
    CoopPlayerInGameVO::AddTo(digest);
    const Equipment item = *vip_preview_equipment.Get();
    digest.AddAll(vip_preview_gold, vip_preview_soul, item ? item->smid : 0);
}

GvePlayerInGameManager::GvePlayerInGameManager()
    : RoomPlayerInGameManager(gve_rules, MakeOne<GvePlayerInGameVO>) {}

}  // namespace game
