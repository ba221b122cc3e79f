#include "battle/statistics/player_statis_vo.h"

#include <algorithm>
#include <utility>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_pet_in_game_vo.h"
#include "battle/units/unit_records.h"
#include "config/constants/battle_define.h"
#include "engine/core/text.h"

namespace game {

using engine::BigInt;

namespace {

BigInt RatePerSecond(const BigInt& value, int32_t frames) {
    return value * BATTLE_DEFINE::FRAME_RATE / std::max(frames, 1);
}

// The same hero, who wears the same, with nothing done yet.
std::shared_ptr<HeroInBattleStaisVO> BeginAnew(const HeroInBattleStaisVO& hero) {
    auto next = std::make_shared<HeroInBattleStaisVO>();
    next->player_session_id = hero.player_session_id;
    next->hero_smid = hero.hero_smid;
    next->skin_id = hero.skin_id;
    next->star = hero.star;
    next->ditai_index = hero.ditai_index;
    next->equipmentStaisVOs = hero.equipmentStaisVOs;
    next->alchemy_equipment_staisvos = hero.alchemy_equipment_staisvos;
    next->born_index = hero.born_index;
    return next;
}

template <class Number>
std::vector<StatisVO> Rank(const HeroStatisTable& heroes, tolvi::Cell<Number> HeroInBattleStaisVO::*measure) {
    std::vector<StatisVO> rows;
    for (const auto& [original_id, hero] : heroes) {
        rows.push_back({((*hero).*measure).Get(), hero->hero_smid});
    }
    SortStatisVO(rows);
    return rows;
}

}  // namespace

PlayerStatisVO::PlayerStatisVO(const RoomInfo& info)
    : session_id(info ? info->session_id : 0),
      info(info),
      current_table_(&hero_in_battle_wave_list_[0]),
      current_wave_start_time_index_(TimeUtils::GetCurrentTimeIndex()) {
    if (!info) return;
    ForEachHandler([](const auto& event, const auto& handler) { event.Listen(handler); });
}

template <class Use>
void PlayerStatisVO::ForEachHandler(const Use& use) {
    using namespace EVENT_DEFINE;
    use(HERO_IN_GROUND_CALL_BACK(session_id), engine::Bind<&PlayerStatisVO::HeroInBattleGround>(this));
    use(HERO_OUT_GROUND_CALL_BACK(session_id), engine::Bind<&PlayerStatisVO::HeroOutBattleGround>(this));
    use(REFRESH_EQUIP(session_id), engine::Bind<&PlayerStatisVO::RefreshEquip>(this));
    use(REFRESH_ALCHEMY_EQUIP(session_id), engine::Bind<&PlayerStatisVO::RefreshAlchemyEquip>(this));
    use(REFRESH_HERO_STAR(session_id), engine::Bind<&PlayerStatisVO::RefreshHeroStar>(this));
}

void PlayerStatisVO::Clear() {
    ForEachHandler([](const auto& event, const auto& handler) { event.Ignore(handler); });
}

void PlayerStatisVO::TrainClear() {
    hykes_show.Clear();
    hykes_select.Clear();
    equips_show.Clear();
    equips_select.Clear();
    equips_sell.Clear();
    use_item_dict.Clear();
    enemy_prefabs.clear();
    gold_boss_damage = 0;

    HeroStatisTable heroes;
    for (const auto& [original_id, hero] : *current_table_) {
        const Hero next = BeginAnew(*hero);
        next->equipmentStaisVOs = HeroInBattleStaisVO().equipmentStaisVOs;
        next->alchemy_equipment_staisvos = HeroInBattleStaisVO().alchemy_equipment_staisvos;
        next->born_index = TimeUtils::GetCurrentTimeIndex();
        heroes.Add(original_id, next);
    }
    const std::lock_guard lock(mutex_);
    hero_in_battle_wave_list_.clear();
    current_table_ = &hero_in_battle_wave_list_[0];
    *current_table_ = std::move(heroes);
    last_wave_ = -1;
    current_wave_ = 0;
    current_wave_start_time_index_ = 0;
}

HeroInBattleStaisVO* PlayerStatisVO::Find(int32_t hero_original_id) const {
    const Hero* hero = current_table_->Find(hero_original_id);
    return hero ? hero->get() : nullptr;
}

// One that comes back goes on where it was in every wave that has seen it.
void PlayerStatisVO::HeroInBattleGround(engine::Ref<BasicHero> hero) {
    if (!hero) return;
    const auto stand_on_pad = [&](HeroInBattleStaisVO& record) {
        record.hero_smid = hero->SMID();
        record.skin_id = hero->skin_id;
        record.star = hero->star;
        record.ditai_index = hero->ditai_index;
        record.end_index = 0;
    };
    for (const auto& [wave, heroes] : hero_in_battle_wave_list_) {
        if (const Hero* known = heroes.Find(hero->hero_original_id)) stand_on_pad(**known);
    }
    if (Find(hero->hero_original_id)) return;
    const auto record = std::make_shared<HeroInBattleStaisVO>();
    record->player_session_id = hero->player_session_id;
    record->born_index = TimeUtils::GetCurrentTimeIndex();
    stand_on_pad(*record);
    {
        const std::lock_guard lock(mutex_);
        current_table_->Add(hero->hero_original_id, record);
    }
    RefreshEquip(hero);  // some come dressed
}

void PlayerStatisVO::HeroOutBattleGround(engine::Ref<BasicHero> hero) {
    HeroInBattleStaisVO* record = hero ? Find(hero->hero_original_id) : nullptr;
    if (!record || record->end_index != 0) return;
    record->end_index = TimeUtils::GetCurrentTimeIndex();
    record->dps = RateInWave(record->damage, record->end_index);
}

void PlayerStatisVO::RefreshEquip(engine::Ref<BasicHero> hero) {
    HeroInBattleStaisVO* record = hero ? Find(hero->hero_original_id) : nullptr;
    if (!record) return;
    std::vector<EquipmentStaisVO> worn;
    for (const Equipment& item : hero->equipment_backpack.GetReadOnlyArray()) {
        worn.push_back({item->equipment_config_id, item->level});
    }
    record->equipmentStaisVOs->Set(std::move(worn));
}

void PlayerStatisVO::RefreshAlchemyEquip(engine::Ref<BasicHero> hero) {
    HeroInBattleStaisVO* record = hero ? Find(hero->hero_original_id) : nullptr;
    if (!record) return;
    std::vector<int32_t> worn;
    for (const Equipment& item : hero->alchemy_equipment_backpack.GetReadOnlyArray()) {
        worn.push_back(item->equipment_config_id);
    }
    record->alchemy_equipment_staisvos->Set(std::move(worn));
}

void PlayerStatisVO::RefreshHeroStar(engine::Ref<BasicHero> hero) {
    if (HeroInBattleStaisVO* record = hero ? Find(hero->hero_original_id) : nullptr)
        record->star = hero->star;
}

void PlayerStatisVO::AddLog(int32_t hero_smid, const BigInt& value, bool is_critical, bool is_killed,
                            int32_t owner_player_session_id, int32_t enemy_type) {
    const bool is_gold_boss = enemy_type == EnemyType::GOLD_BOSS;
    const bool is_charging = enemy_type == EnemyType::PVP_CHARGE_BOSS_BASE;
    const bool counts = !is_gold_boss && !is_charging && enemy_type != EnemyType::PVP_CHARGE_BOSS_ATTAKC;
    if (counts) damage += value;
    if (is_critical) critical_damage += value;
    if (enemy_type == EnemyType::FINAL_DAMAGE_ENEMY) final_boss_damage += value;
    if (is_killed) {
        kill_count += 1;
        if (owner_player_session_id != session_id) kill_other_player_enemy_count += 1;
    }

    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid);
    HeroInBattleStaisVO* record = hero ? Find(hero->hero_original_id) : nullptr;
    if (!record) return;
    if (counts) record->damage += value;
    if (is_gold_boss) record->gold_boss_damage += value;
    if (is_charging) record->charging_damage += value;
    if (is_killed) record->kill += 1;
}

void PlayerStatisVO::AddCtrlTime(int32_t hero_original_id, int32_t frames) {
    control += frames;
    if (HeroInBattleStaisVO* record = Find(hero_original_id)) record->control += frames;
}

void PlayerStatisVO::AddHeroGold(int32_t hero_smid, int64_t value) {
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid);
    HeroInBattleStaisVO* record = hero ? Find(hero->hero_original_id) : nullptr;
    if (record) record->gold += value;
}

BigInt PlayerStatisVO::RateInWave(const BigInt& value, int32_t end) const {
    return RatePerSecond(value, end - current_wave_start_time_index_);
}

void PlayerStatisVO::UpdateWaveData(int32_t wave, int32_t time_index) {
    HeroStatisTable next;
    for (const auto& [original_id, hero] : *current_table_) {
        if (hero->end_index != 0) continue;
        hero->dps = RateInWave(hero->damage, time_index);
        next.Add(original_id, BeginAnew(*hero));
    }
    const std::lock_guard lock(mutex_);
    last_wave_ = current_wave_.Get();
    current_wave_ = wave;
    current_wave_start_time_index_ = time_index;
    // A wave that comes again, as in training, goes on with what it had, and with who has come since.
    current_table_ = &hero_in_battle_wave_list_[wave];
    for (const auto& [original_id, hero] : next) current_table_->Add(original_id, hero);
}

void PlayerStatisVO::SetDataWhenBattleResult(bool goes_on) {
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id);
    if (player) TakePlayerData(*player);

    const std::lock_guard lock(mutex_);
    hero_in_battle_dict_.Clear();
    const int32_t end = TimeUtils::GetCurrentTimeIndex();
    for (const auto& [wave, heroes] : hero_in_battle_wave_list_) {
        for (const auto& [original_id, hero] : heroes) {
            const bool fights = hero->end_index == 0;
            // The world boss rewards those who are still there.
            if (player && player->game_mode == GameMode::pve && !fights) continue;
            if (fights) {
                hero->end_index = end;
                // Those of earlier waves have theirs since their wave was over.
                if (wave == current_wave_) hero->dps = RateInWave(hero->damage, end);
            }
            AddToTotal(*hero);
            if (fights && goes_on) hero->end_index = 0;
        }
    }
    FindBestHero();
}

void PlayerStatisVO::TakePlayerData(const PlayerInGameVO& player) {
    battle_skill_id = player.player_skill.skill_id;
    power = player.power();
    equipment_count = player.equipment_count();
    gold_challenge_level = player.challengeLevels[0].level;
    soul_challenge_level = player.challengeLevels[2].level;
    equip_challenge_level = player.challengeLevels[3].level;
    dpg = damage / BigInt(std::max<int64_t>(1, gold));

    const PlayerPetInGameVO* pet = PlayerInGameManager::Instance()->GetPlayerPetInGameVO(session_id);
    if (!pet) return;
    pet_id = pet->pet_id;
    for (const BattlePetEquipVO& item : pet->equip_list.GetReadOnlyArray()) {
        used_equip_list.push_back(item.equip_id);
    }
}

void PlayerStatisVO::AddToTotal(const HeroInBattleStaisVO& of_wave) {
    Hero& total = hero_in_battle_dict_[of_wave.hero_smid];
    if (!total) {
        total = std::make_shared<HeroInBattleStaisVO>(of_wave);
        total->gold_boss_damage = 0;
        return;
    }
    total->star = of_wave.star;
    total->equipmentStaisVOs = of_wave.equipmentStaisVOs;
    total->alchemy_equipment_staisvos = of_wave.alchemy_equipment_staisvos;
    total->damage += of_wave.damage.Get();
    total->kill += of_wave.kill;
    total->control += of_wave.control;
    total->gold += of_wave.gold;
    total->end_index = of_wave.end_index;
}

void PlayerStatisVO::FindBestHero() {
    mvp_hero_ = std::make_shared<HeroInBattleStaisVO>();
    total_hero_ = std::make_shared<HeroInBattleStaisVO>();
    for (const auto& [smid, hero] : hero_in_battle_dict_) {
        hero->dps = RatePerSecond(hero->damage, hero->end_index - hero->born_index);
        if (hero->damage > mvp_hero_->damage) mvp_hero_ = hero;
        total_hero_->damage += hero->damage.Get();
        total_hero_->dps += hero->dps.Get();
        total_hero_->kill += hero->kill;
        total_hero_->control += hero->control;
    }
}

std::vector<StatisVO> PlayerStatisVO::GetHerosCurrentWaveDamageSTA() const {
    HeroStatisTable on_field;
    for (const auto& [original_id, hero] : GetHeroStaisVODictByWaveIndex(current_wave_)) {
        if (hero->end_index == 0) on_field.Add(original_id, hero);
    }
    return Rank(on_field, &HeroInBattleStaisVO::damage);
}
std::vector<StatisVO> PlayerStatisVO::GetHerosCurrentWaveKill() const {
    return Rank(GetHeroStaisVODictByWaveIndex(current_wave_), &HeroInBattleStaisVO::kill);
}
std::vector<StatisVO> PlayerStatisVO::GetHerosCurrentWavePreDamage() const {
    return Rank(GetHeroStaisVODictByWaveIndex(last_wave_), &HeroInBattleStaisVO::dps);
}
std::vector<StatisVO> PlayerStatisVO::GetHerosCurrentWaveControl() const {
    return Rank(GetHeroStaisVODictByWaveIndex(last_wave_), &HeroInBattleStaisVO::control);
}

std::vector<StatisVO> PlayerStatisVO::GetHerosTotalDamageSTA() const {
    tolvi::OrderedMap<int32_t, BigInt> sums;
    for (const int32_t wave : GetHeroInBattleWaveList()) {
        for (const auto& [original_id, hero] : GetHeroStaisVODictByWaveIndex(wave)) {
            if (hero->end_index == 0) sums[hero->hero_smid] += hero->damage;
        }
    }
    std::vector<StatisVO> rows;
    for (const auto& [smid, sum] : sums) rows.push_back({sum, smid});
    SortStatisVO(rows);
    return rows;
}

std::vector<int32_t> PlayerStatisVO::GetHeroInBattleWaveList() const {
    const std::lock_guard lock(mutex_);
    std::vector<int32_t> waves;
    for (const auto& [wave, heroes] : hero_in_battle_wave_list_) waves.push_back(wave);
    return waves;
}

HeroStatisTable PlayerStatisVO::GetHeroStaisVODictByWaveIndex(int32_t wave) const {
    const std::lock_guard lock(mutex_);
    const auto found = hero_in_battle_wave_list_.find(wave);
    return found == hero_in_battle_wave_list_.end() ? HeroStatisTable() : found->second;
}

HeroStatisTable PlayerStatisVO::GetHeroInBattleDict() const {
    const std::lock_guard lock(mutex_);
    return hero_in_battle_dict_;
}
PlayerStatisVO::Hero PlayerStatisVO::GetMvpHeroInBattleStaisVO() const {
    const std::lock_guard lock(mutex_);
    return mvp_hero_;
}
PlayerStatisVO::Hero PlayerStatisVO::GetTotalHeroInBattleStaisVO() const {
    const std::lock_guard lock(mutex_);
    return total_hero_;
}

void SortStatisVO(std::vector<StatisVO>& rows) {
    std::stable_sort(rows.begin(), rows.end(),
                     [](const StatisVO& a, const StatisVO& b) { return a.key > b.key; });
}

}  // namespace game
