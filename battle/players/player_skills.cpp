/*
 * Raises gold and souls through the player's skill, and hands out what VIP cards promise for
 * certain waves. The gold and soul skills share one scheme: Init loads a lower and an upper bound
 * from the config, and later uses raise both and draw between them. UpdateWave drives the gifts:
 * it stores the new wave, then tries the planned item, exclusive item and hero, and a plan is
 * erased once its gift has been handed over.
 */
#include "base/fake_random.h"
#include "battle/commands/equipment/equipment.h"
#include "battle/commands/equipment/equipment_draw.h"
#include "battle/loop/draws.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/show.h"
#include "battle/players/player_in_game_vo.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/items/shop_config_manager.h"

// The skill that a player brings along, and what VIP cards give in a battle.
namespace game {

using engine::Fixed;
using tolvi::FakeRandom;

namespace {

constexpr uint32_t modes_with_vip =
    ModeFamily::gve | ModeFamily::endless | ModeFamily::prologue | ModeFamily::raid;
constexpr int32_t mgve_vip_type = 2;  // the only one there

// The meaning of a row depends on the skill. For gold and souls, rows 0 and 1 describe the lower
// and the upper bound; DrawGrade searches the rows by wave.
const tolvi::Rows<PlayerSkillInfo>& SkillInfoOf(const PlayerInGameVO& player) {
    return FieldOf(player.player_skill.playerSkillLvUpVO, IsMode(player.game_mode, ModeFamily::versus)
                                                              ? &PlayerSkillLvUpVO::pvp_info
                                                              : &PlayerSkillLvUpVO::gve_info);
}

using Bound = tolvi::Cell<int32_t>;

void SetBounds(const PlayerInGameVO& player, Bound& min, Bound& max) {
    const auto& info = SkillInfoOf(player);
    min = FieldOf(RowAt(info, 0), &PlayerSkillInfo::index);
    max = FieldOf(RowAt(info, 1), &PlayerSkillInfo::index);
}

// Every use raises the bounds before it draws.
int32_t DrawFromBounds(const PlayerInGameVO& player, Bound& min, Bound& max) {
    const auto& info = SkillInfoOf(player);
    // The raised bounds are kept for the next use. Starting from 10 and 20 with steps of 5 and 10,
    // the first use draws between 15 and 30, the second between 20 and 40.
    min += ItemAt(FieldOf(RowAt(info, 0), &PlayerSkillInfo::number), 0);
    max += ItemAt(FieldOf(RowAt(info, 1), &PlayerSkillInfo::number), 0);
    return FakeRandom::Range(min.Get(), max.Get());
}

// What was planned for the wave, or null.
const int32_t* PlannedFor(const std::map<int32_t, int32_t>& plan, int32_t wave) {
    const auto found = plan.find(wave);
    // Points into the map itself, so it must not be read after the entry is erased.
    return found == plan.end() ? nullptr : &found->second;
}

}  // namespace

// Has to come before the first use, which adds to whatever the bounds hold. Calling it again sets
// them back to their starting values.
void PlayerInGameVO::InitSkillZI_YUAN_HUO_QU() {
    if (!player_skill.IsNone()) SetBounds(*this, gold_min, gold_max);
}

void PlayerInGameVO::UseSkillZI_YUAN_HUO_QU() {
    if (!player_skill.IsNone()) SetGold(gold() + DrawFromBounds(*this, gold_min, gold_max));
}

void PlayerInGameVO::InitSkillSoul_HUO_QU() {
    if (!player_skill.IsNone()) SetBounds(*this, soul_min, soul_max);
}

void PlayerInGameVO::UseSkillSoul_HUO_QU() {
    if (!player_skill.IsNone()) SetSoul(soul() + DrawFromBounds(*this, soul_min, soul_max));
}

int32_t PlayerInGameVO::DrawGrade(int32_t wave) const {
    // Takes the first row that reaches the wave, which relies on ascending rows. With rows for 10,
    // 20 and 30, wave 11 uses the second; wave 31 finds none and gives -1.
    const PlayerSkillInfo* row =
        FirstWhere(SkillInfoOf(*this), [&](const PlayerSkillInfo& info) { return info.index >= wave; });
    return player_skill.IsNone() || !row ? -1 : DrawPlace(row->number);
}

int32_t PlayerInGameVO::GetSkillCount() const {
    return FieldOf(player_skill.playerSkillLvUpVO, &PlayerSkillLvUpVO::number);
}

void PlayerInGameVO::AddVipType(const std::vector<int32_t>& vip_types) {
    for (const int32_t type : vip_types) {
        const bool counts = IsMode(game_mode, modes_with_vip) ||
                            (IsMode(game_mode, ModeFamily::mgve) && type == mgve_vip_type);
        // A type already listed is passed over, so its privileges are not applied again.
        if (!counts || vip_type_list.Contains(type)) continue;
        vip_type_list.Add(type);
        vip_type_value_dict.Change([&](auto& values) {
            for (const VipPrivilegeVO* privilege : ShopConfigManager::Instance().GetVipPrivileges(type)) {
                // Assigned, not added up: if two cards bring the same privilege with 10 and then
                // 15, 15 remains.
                values[static_cast<VIP_PRIVILEGE_TYPE>(privilege->vip_type)] = privilege->num;
            }
        });
    }
}

void PlayerInGameVO::AddBoughtVips(const std::vector<int32_t>& vips) {
    for (const int32_t vip : vips) {
        // Only records the card, in whatever mode, and grants no privilege here.
        if (!bought_vip_list.Contains(vip)) bought_vip_list.Add(vip);
    }
}

void PlayerInGameVO::UpdateWave(int32_t wave) {
    if (wave == current_wave) return;
    // Must be set before the three calls, which look up their plans by it. A repeated call with
    // the same wave has already returned, so a gift that failed is not tried again by it.
    current_wave = wave;
    AddVipEquip();
    AddVipExclusiveEquip();
    AddVipHero();
}

// What cannot be given stays planned.
void PlayerInGameVO::AddVipEquip() {
    const int32_t* level = PlannedFor(vip_add_equip_by_wave, current_wave);
    if (!level || EquipmentIsFull()) return;
    const Equipment item = InGameShopManager::CreateBattleEquipmentVO(session_id, *level);
    if (!item) return;
    equipment_backpack.Add(item);
    // Erased only after the item is in the backpack, so a full backpack or a failed creation
    // leaves the plan in place.
    vip_add_equip_by_wave.erase(current_wave);
    RefreshEquipment();
}

void PlayerInGameVO::AddVipExclusiveEquip() {
    const int32_t* colour = PlannedFor(vip_add_exclusive_equip_by_wave, current_wave);
    if (!colour || EquipmentIsFull() || !IsMode(game_mode, ModeFamily::with_cards)) return;
    const auto cards = GetCardPool(ModeFamily::with_cards);
    const std::vector<int32_t>& of_colour = ItemAt(cards, *colour);
    if (const int32_t* hero = of_colour.empty() ? nullptr : DrawOne(of_colour)) {
        // The hero is drawn first and decides the item: his id is reduced to the original one, by
        // which exclusive equipment is looked up.
        const int32_t config_id =
            ShopConfigManager::Instance().GetExclusiveEquipmentByHeroID(HeroUtils::GetHeroOriginalId(*hero));
        if (const Equipment item = InGameShopManager::CreatEqipment(config_id)) {
            equipment_backpack.Add(item);
            vip_add_exclusive_equip_by_wave.erase(current_wave);
        }
    }
    RefreshEquipment();
}

void PlayerInGameVO::AddVipHero() {
    const int32_t* colour = PlannedFor(vip_add_hero_by_wave, current_wave);
    if (!colour || !IsMode(game_mode, ModeFamily::with_cards)) return;
    const auto cards = GetCardPool(ModeFamily::with_cards);
    const std::vector<int32_t>& of_colour = ItemAt(cards, *colour);
    if (const int32_t* hero = of_colour.empty() ? nullptr : DrawOne(of_colour)) {
        // Goes to a list of its own and not to the bench, so no free place is needed.
        vip_add_heros.Add(*hero);
        vip_add_hero_by_wave.erase(current_wave);
    }
    RefreshScreen();
}

}  // namespace game
