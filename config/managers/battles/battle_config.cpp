#include "config/managers/battles/battle_config.h"

#include <algorithm>
#include <typeinfo>

#include "config/managers/lookup.h"
#include "config/records/raid.h"
#include "engine/core/type_name.h"

namespace game {
namespace {

// Copies a field if the mode has it too, with the same meaning. The hit points of JSKP are those of its
// cities: a list, which is no number and stays out.
#define COPY(field) \
    if constexpr (requires { to.field = from.field; }) to.field = from.field

template <class Level>
void CopyLevel(const Level& from, BattleConfigVO& to) {
    COPY(level);
    COPY(game_event_trigger);
    COPY(pop_add_exp);
    COPY(pop_wave_add_exp);
    COPY(add_exp_cost_gold);
    COPY(add_exp_cost_soul);
    COPY(same_hero_can_battle_count);
    COPY(spawns_path);
    COPY(hp);
    COPY(wave_mp);
    COPY(crystal_pos);
    COPY(battle_equips);
    COPY(extra_sub_scene);
    COPY(skip_wave);
    COPY(soul_boss_birth_pos);
    COPY(soul_boss_birth_dir);
    COPY(population_shop);
    COPY(destroy_crystal_pos);
    COPY(level_glow);
    COPY(low_resources_remind);
    COPY(hero_transmit_cost_type);
    COPY(music_background);
    COPY(battle_condition_id);
    COPY(battle_ban_buff);
    COPY(battle_condition_desc);
    COPY(name);
    COPY(scene_name);
    COPY(sub_scene_count);
    COPY(sub_scene);
    COPY(hero_transmit_cd);
    COPY(map_key);
    COPY(default_map);
    COPY(chapters_name);
    COPY(gold);
    COPY(soul);
    COPY(final_wave_time);
    COPY(population_limit);
    COPY(challenge_enemy);
    COPY(ready_time);
    COPY(hero_transmit_cost);
    COPY(nav_mesh_key);
    COPY(wealth_warehouse_trigger);
    COPY(wave_gap_seconds);
    COPY(move_speed_multiplier);
    COPY(interval_multiplier);
    // Most modes have only one.
    if constexpr (requires { to.nav_mesh_key.push_back(from.nav_mesh_key); }) {
        to.nav_mesh_key.push_back(from.nav_mesh_key);
    }
    if constexpr (requires { from.crystal_owner_pos; }) {
        to.crystal_pos = from.crystal_owner_pos;
        to.destroy_crystal_pos = from.crystal_other_pos;
    }
}

template <class Table>
void CopyLists(const Table& from, BattleTable& to) {
    COPY(sub_scene);
    COPY(equipment_gacha_list);
    COPY(correction_value);
    COPY(do_pay);
    COPY(battle_condition_v2);
    COPY(secret_diction_talent);
}

#undef COPY

}  // namespace

template <class Table>
void BattleTable::InitData(const Table& table) {
    mode = engine::ShortTypeName(typeid(Table));
    mode.erase(mode.rfind("ConfigVO"));
    for (const auto& [key, level] : table.level_info) {
        CopyLevel(level, level_info[key]);
    }
    CopyLists(table, *this);
}
template void BattleTable::InitData(const BossBattleConfigVO&);
template void BattleTable::InitData(const BSYZBattleConfigVO&);
template void BattleTable::InitData(const EndlessBattleConfigVO&);
template void BattleTable::InitData(const GveBattleConfigVO&);
template void BattleTable::InitData(const JSKPBattleConfigVO&);
template void BattleTable::InitData(const MgveBattleConfigVO&);
template void BattleTable::InitData(const PrologueBattleConfigVO&);
template void BattleTable::InitData(const PvpBattleConfigVO&);
template void BattleTable::InitData(const RaidBattleConfigVO&);
template void BattleTable::InitData(const StoneBattleConfigVO&);
template void BattleTable::InitData(const StoryBattleConfigVO&);
template void BattleTable::InitData(const TowerBattleConfigVO&);
template void BattleTable::InitData(const YLQYBattleConfigVO&);

const BattleConfigVO* ModeBattleConfig::GetBattleConfigVO(int32_t battle_level) const {
    return OrMissing(Common().level_info.Find(battle_level), "没有战斗数据 battle_level == ", battle_level);
}

const std::vector<int32_t>& ModeBattleConfig::GetBackgroundMusic(int32_t battle_level) const {
    return FieldOf(GetBattleConfigVO(battle_level), &BattleConfigVO::music_background);
}

int32_t ModeBattleConfig::GetSubSceneCount(int32_t battle_level) const {
    return FieldOf(GetBattleConfigVO(battle_level), &BattleConfigVO::sub_scene_count);
}

int32_t ModeBattleConfig::DefaultMapSkinId(int32_t battle_level) const {
    return FieldOr(GetBattleConfigVO(battle_level), &BattleConfigVO::default_map, -1);
}

const std::vector<std::string>& ModeBattleConfig::GetSubSceneName(int32_t battle_level,
                                                                  int32_t skin_index) const {
    const BattleTable& table = Common();
    const std::vector<int32_t>& scenes =
        FieldOf(table.level_info.Find(battle_level), &BattleConfigVO::sub_scene);
    const bool has_skin = skin_index >= 0 && static_cast<size_t>(skin_index) < scenes.size();
    return FieldOf(has_skin ? RowAt(table.sub_scene, ItemAt(scenes, skin_index)) : nullptr,
                   &SubSceneInfo::sub_scene_name);
}

engine::Fixed ModeBattleConfig::GetWaveMp(int32_t battle_level, int32_t wave) const {
    return NearestItem(FieldOf(GetBattleConfigVO(battle_level), &BattleConfigVO::wave_mp), wave - 2);
}

int32_t ModeBattleConfig::GetLowResourcesWave(int32_t battle_level) const {
    return FieldOr(GetBattleConfigVO(battle_level), &BattleConfigVO::low_resources_remind, -1);
}

const ChanllengeVO* ModeBattleConfig::GetChanllengeConfigVO(int32_t battle_level, int32_t type) const {
    return RowAt(FieldOf(GetBattleConfigVO(battle_level), &BattleConfigVO::challenge_enemy), type);
}

int32_t ModeBattleConfig::GetLevelGlow(int32_t battle_level, int32_t enemy_type, int32_t player_count) const {
    const LevelGlow* row =
        RowAt(FieldOf(GetBattleConfigVO(battle_level), &BattleConfigVO::level_glow), enemy_type);
    switch (player_count) {
        case 2:
            return FieldOf(row, &LevelGlow::two);
        case 3:
            return FieldOf(row, &LevelGlow::three);
        case 4:
            return FieldOf(row, &LevelGlow::four);
        default:
            return FieldOf(row, &LevelGlow::one);
    }
}

int32_t ModeBattleConfig::GetMakeEnemyFrame(int32_t battle_level) const {
    return FieldOr(GetBattleConfigVO(battle_level), &BattleConfigVO::ready_time, -1);
}

std::vector<int32_t> ModeBattleConfig::GetHeroStep(int32_t battle_level, int32_t population_level,
                                                   int32_t orange_num) const {
    const BattleTable& table = Common();
    const BattleConfigVO* config = GetBattleConfigVO(battle_level);
    // Buffs may lift a player above the last row.
    std::vector<int32_t> odds = FieldOf(
        config ? NearestRow(config->population_shop, population_level) : nullptr, &PopulationShop::hero_step);
    if (table.correction_value.empty() || odds.size() != 4) return odds;

    int32_t& blue = odds[0];
    int32_t& purple = odds[1];
    int32_t& orange = odds[2];
    int32_t& red = odds[3];
    const auto report = [&](const std::string& problem, std::string_view before_odds) {
        ReportMissing(engine::Concat("[", table.mode, "] ", problem, "! level=", population_level,
                                     ", orange_num=", orange_num, ", ", before_odds, "蓝=", blue,
                                     "%, 紫=", purple, "%, 橙=", orange, "%, 红=", red, "%"));
    };

    const engine::Fixed factor = NearestItem(table.correction_value, orange_num);
    const int32_t more_orange = std::min(100, (engine::Fixed(orange) * factor).ToInt()) - orange;
    orange += more_orange;
    // Without orange heroes there are no red ones either.
    const int32_t moved = orange == 0 ? std::max(0, red) : 0;
    red -= moved;
    purple = std::max(0, moved + more_orange / -3 + purple);
    blue = 100 - (red + orange + purple);
    if (blue < 0) {
        report(engine::Concat("蓝色品质不足，需要从紫色额外扣除 ", -blue, "%"), "原始: ");
        purple = std::max(0, purple + blue);
        blue = 0;
    }
    const int32_t sum = blue + purple + orange + red;
    if (sum != 100) report(engine::Concat("hero_step 修正后概率总和异常: ", sum, "%, 应为 100%"), "");
    return odds;
}

bool ModeBattleConfig::PoplationIsHighestLevel(int32_t battle_level, int32_t population_level) const {
    return FieldOf(GetPopulationShopDataByLevel(battle_level, population_level), &PopulationShop::exp) ==
           highest_population_exp;
}

const PopulationShop* ModeBattleConfig::GetPopulationShopDataByLevel(int32_t battle_level,
                                                                     int32_t population_level) const {
    static const PopulationShop none;
    const BattleConfigVO* level = GetBattleConfigVO(battle_level);
    if (!level) return nullptr;
    return level->population_shop.Empty() ? &none : Required(level->population_shop, population_level);
}

const PopulationShop* ModeBattleConfig::GetFullPopulationLevelLimit(int32_t battle_level) const {
    return FirstWhere(FieldOf(GetBattleConfigVO(battle_level), &BattleConfigVO::population_shop),
                      &PopulationShop::exp, highest_population_exp);
}

const std::vector<int32_t>& ModeBattleConfig::GetGachaItemList(int32_t level) const {
    return ItemAt(Common().equipment_gacha_list, level);
}

const std::vector<std::vector<int32_t>>& ModeBattleConfig::GetAllGachaItemList() const {
    return Common().equipment_gacha_list;
}

const DoPay* ModeBattleConfig::GetDoPay(int32_t index) const {
    return RowAt(Common().do_pay, index);
}

const BattleConditionV2VO* ModeBattleConfig::GetBattleConditionV2(int32_t id) const {
    return Required(Common().battle_condition_v2, id);
}

const std::vector<int32_t>& ModeBattleConfig::GetSecretDictionTalentInBattleTriggers(int32_t skill_id) const {
    return FieldOf(Common().secret_diction_talent.Find(skill_id), &SecretDictionTalentInBattleVO::trigger_id);
}

}  // namespace game
