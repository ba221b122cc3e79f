#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "base/cell.h"
#include "base/concurrent_list.h"
#include "base/ordered_map.h"
#include "base/ordered_set.h"
#include "base/published.h"
#include "battle/players/player_items.h"
#include "battle/statistics/statis_records.h"
#include "engine/core/ref.h"

namespace game {

class BasicHero;
class PlayerInGameVO;

// What a player did in a battle. The battle counts; screens read cells, and ask for copies of lists. Sums are
// exact, rates are whole numbers a second.
class PlayerStatisVO : public engine::Referable {
  public:
    using Tally = tolvi::OrderedMap<int32_t, int32_t>;  // how often, by id
    using RoomInfo = engine::Shared<const PlayerRoomInfoVO>;
    using Hero = std::shared_ptr<HeroInBattleStaisVO>;

    // Without a RoomInfo, for somebody who did not start the battle, it hears nothing of heroes.
    explicit PlayerStatisVO(const RoomInfo& info);

    const int32_t session_id;
    tolvi::Published<RoomInfo> info;
    tolvi::Cell<bool> is_blue = true;

    // Money, in whole units. What came in counts even if it could not be kept.
    tolvi::Cell<int64_t> gold = 0, soul = 0;
    tolvi::Cell<int64_t> total_spend_gold = 0, use_soul_num = 0;
    tolvi::Cell<int64_t> extra_add_gold = 0;  // by triggers
    tolvi::Cell<int32_t> refresh_shop_cost_gold = 0, buy_hero_cost_gold = 0;
    tolvi::Cell<int32_t> gacha_count = 0;  // how often the shop was refreshed
    tolvi::Cell<int32_t> population_level = 0, pop_limit = 0;

    // Fighting.
    tolvi::Cell<engine::BigInt> damage;  // without that to gold and charging bosses
    tolvi::Cell<engine::BigInt> critical_damage, gold_boss_damage, final_boss_damage;
    tolvi::Cell<int64_t> control = 0;  // frames that enemies were stunned
    tolvi::Cell<int32_t> kill_count = 0;
    tolvi::Cell<int32_t> kill_monster_num = 0, kill_boss_num = 0, kill_equip_boss_num = 0;
    tolvi::Cell<int64_t> kill_other_player_enemy_count = 0;
    tolvi::ConcurrentList<BossVO> boss_list;
    std::set<std::string, std::less<>> enemy_prefabs;
    tolvi::Cell<bool> fail_by_final_boss = false;
    tolvi::Cell<bool> never_reached_monster_num_limit = true;
    tolvi::Cell<int32_t> player_hp = 0, total_hp = 0;  // of the player's side
    tolvi::Cell<int32_t> place_monster_num = 0;

    // Heroes.
    tolvi::Cell<int32_t> wish_list_times = 0;
    tolvi::Cell<int32_t> hero_starup_count = 0, full_star_hero_num = 0;
    tolvi::Cell<int32_t> use_blue_hero_count = 0, use_purple_hero_count = 0, use_orange_hero_count = 0;
    tolvi::Cell<int32_t> use_hero_skill_count = 0;
    tolvi::OrderedSet<int32_t> used_fetters_list;  // bonds by index

    // Sharing with others.
    tolvi::Cell<int32_t> share_hero_shop = 0, share_hero_backpack = 0;
    tolvi::Cell<int32_t> buy_teammate_hero_times = 0, teammate_buy_your_orange_hero_num = 0;
    Tally share_hero_success, buy_share_hero, share_equip_success;

    // Equipment, buffs and items.
    std::vector<int32_t> obtain_equip, used_equip_combine_list;
    tolvi::Cell<int32_t> buy_equip_count = 0, synthesis_equip_num = 0;
    Tally alchemy_obtain_map, buy_soul_buff_num, use_item_dict;
    Tally equips_show, equips_select, equips_sell;
    tolvi::OrderedSet<int32_t> activated_anima;
    tolvi::OrderedMap<int32_t, tolvi::OrderedSet<int32_t>> activated_formation;  // animas by formation
    tolvi::OrderedMap<int32_t, int32_t> use_formation;  // the first trigger by formation

    // Perks.
    tolvi::Published<tolvi::OrderedMap<int32_t, int32_t>> hykes_dict;  // buff by perk; -1 none
    Tally hykes_show, hykes_select;

    // Known once the battle is decided.
    tolvi::Cell<bool> is_mvp = true;
    tolvi::Cell<int64_t> power = 0, equipment_count = 0;  // of the heroes on the field
    tolvi::Cell<int32_t> battle_skill_id = 0;             // of the player
    tolvi::Cell<int32_t> pet_id = 0;
    std::vector<int32_t> used_equip_list;  // of the pet
    tolvi::Cell<engine::BigInt> dpg;       // damage for each gold
    tolvi::Cell<int32_t> gold_challenge_level = 0, soul_challenge_level = 0, equip_challenge_level = 0;

    // No longer hears of heroes.
    void Clear();
    // For training: heroes begin anew, what the player has is kept.
    void TrainClear();

    void AddLog(int32_t hero_smid, const engine::BigInt& value, bool is_critical, bool is_killed,
                int32_t owner_player_session_id, int32_t enemy_type);
    void AddCtrlTime(int32_t hero_original_id, int32_t frames);
    void AddHeroGold(int32_t hero_smid, int64_t value);
    // A wave has started.
    void UpdateWaveData(int32_t wave, int32_t time_index);
    // Adds up what each hero did in all waves. Nobody fights any more, unless the battle goes on.
    void SetDataWhenBattleResult(bool goes_on);

    // The greatest first. Of the present wave, of the one before, of all.
    std::vector<StatisVO> GetHerosCurrentWaveDamageSTA() const;
    std::vector<StatisVO> GetHerosCurrentWaveKill() const;
    std::vector<StatisVO> GetHerosCurrentWavePreDamage() const;
    std::vector<StatisVO> GetHerosCurrentWaveControl() const;
    std::vector<StatisVO> GetHerosTotalDamageSTA() const;

    std::vector<int32_t> GetHeroInBattleWaveList() const;
    HeroStatisTable GetHeroStaisVODictByWaveIndex(int32_t wave) const;
    // What SetDataWhenBattleResult has added up: by hero, the best one, and all together. Null before it.
    HeroStatisTable GetHeroInBattleDict() const;
    Hero GetMvpHeroInBattleStaisVO() const;
    Hero GetTotalHeroInBattleStaisVO() const;

  private:
    // Calls it with the name and the handler of each event about heroes.
    template <class Use>
    void ForEachHandler(const Use& use);
    void HeroInBattleGround(engine::Ref<BasicHero> hero);
    void HeroOutBattleGround(engine::Ref<BasicHero> hero);
    void RefreshEquip(engine::Ref<BasicHero> hero);
    void RefreshAlchemyEquip(engine::Ref<BasicHero> hero);
    void RefreshHeroStar(engine::Ref<BasicHero> hero);

    // In the present wave. Null for a hero that was not there.
    HeroInBattleStaisVO* Find(int32_t hero_original_id) const;
    engine::BigInt RateInWave(const engine::BigInt& value, int32_t end) const;
    void TakePlayerData(const PlayerInGameVO& player);
    void AddToTotal(const HeroInBattleStaisVO& of_wave);
    void FindBestHero();

    // The battle changes the tables, and reads them without locking.
    mutable std::mutex mutex_;
    std::map<int32_t, HeroStatisTable> hero_in_battle_wave_list_;
    HeroStatisTable* current_table_;
    tolvi::Cell<int32_t> last_wave_ = -1;
    tolvi::Cell<int32_t> current_wave_ = 0;
    int32_t current_wave_start_time_index_;  // frame
    HeroStatisTable hero_in_battle_dict_;
    Hero mvp_hero_, total_hero_;
};

}  // namespace game
