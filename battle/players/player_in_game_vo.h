#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "base/cell.h"
#include "base/concurrent_list.h"
#include "base/concurrent_ref_dictionary.h"
#include "base/published.h"
#include "battle/combat/skills/emitters.h"
#include "battle/loop/state_digest.h"
#include "battle/players/player_bonds.h"
#include "battle/players/player_items.h"
#include "battle/players/player_skill_vo.h"
#include "battle/players/refusal.h"
#include "battle/triggers/player_trigger_dispatch.h"
#include "config/constants/game_mode.h"
#include "config/constants/trigger_buff_type.h"
#include "engine/core/ref.h"

namespace game {

struct HeroInfoVO;
struct PopulationShop;

// What players of some modes have of alchemy.
struct PlayerAlchemy {
    tolvi::ConcurrentList<Equipment> alchemy_equipment_backpack;
    tolvi::Cell<int32_t> max_value = 0;                              // of an item that the player can make
    tolvi::ConcurrentList<int32_t> has_synthesis_alchemy_equipment;  // each once
    int32_t alchemy_level = 0;
    int32_t enemy_extra_count = 0;  // in each challenge for equipment of alchemy
};

// What an awakened skill of the player's own offers in place of a card on the bench. Nothing when there is
// nobody to choose.
struct HeroReplacement {
    int32_t place = -1;           // on the bench
    int32_t card = -1;            // the skin that lay there
    std::vector<int32_t> heroes;  // skins, of which one may come
};

// What a battle knows of a player at its start. A mode leaves out what it has not.
struct PlayerStart {
    int32_t battle_level = 0;
    GameMode game_mode = GameMode::no_in_game;
    int32_t session_id = 0;
    std::string name;
    int32_t player_level = 0;
    S2C_ImageInfo image;
    S2C_SkillInfo skill_info{.id = -1, .level = -1, .is_skill_card = true, .is_break = true};
    bool is_blue_team = true;
    tolvi::OrderedMap<int32_t, D2D_LineHeroInfo> lineup_hero_info_map;
    tolvi::OrderedMap<int32_t, S2C_AccompanyOrnament> ornament_map;
    tolvi::OrderedMap<int32_t, S2C_BattleHeroInfo> gve_hero_map;
    int32_t total_quality = 0;
    int32_t robot_level = 0;
    std::vector<S2C_EquipCombineInfo> equip_combine_list;
    bool vip_privilege = false;
    tolvi::OrderedMap<int32_t, int32_t> endless_skill_map;
    bool hero_soul_unlock = false;
    tolvi::OrderedMap<int32_t, S2C_HeroSoulBattleItem> hero_soul_map;
    std::vector<int32_t> ornament_triggers;
    S2C_FormationEquipCombineBattleInfo formation_info;
    int32_t wealth_warehouse_level = -1;
};

// A player in a battle: money, population, shop, bench, field and equipment. Only the battle changes it;
// screens read cells and snapshots meanwhile. Modes derive from it and override what is virtual. Made with
// Make, since building one calls what a mode overrides.
class PlayerInGameVO : public engine::Referable {
  public:
    using IntList = tolvi::ConcurrentList<int32_t>;
    using IntMap = tolvi::ConcurrentRefDictionary<int32_t, tolvi::Cell<int32_t>>;

    static constexpr int32_t no_condition_yet = 2147483647;
    static constexpr int32_t most_wishes = 5;
    static constexpr int32_t most_equipment = 200;
    static constexpr size_t soul_offers = 6;
    static constexpr int32_t soul_interval = 300;  // frames between two incomes of souls
    static constexpr int32_t empty_place = -1;     // of the bench

    void Construct(const PlayerStart& start);
    virtual ~PlayerInGameVO() = default;

    // What never changes during a battle.
    int32_t battle_level = 0;
    GameMode game_mode = GameMode::no_in_game;
    int32_t session_id = 0;
    int32_t player_level = 0;
    std::string name;
    S2C_ImageInfo image;
    tolvi::OrderedMap<int32_t, S2C_AccompanyOrnament> ornament_map;
    bool is_blue_team = false;
    int32_t robot_level = -1;
    tolvi::OrderedMap<int32_t, D2D_LineHeroInfo> lineup_hero_info_map;
    int32_t gve_hero_all_quality_level = 0;
    // The heroes that the player has grown, by base hero. Only a tutorial changes them.
    using GrownHeroes = tolvi::OrderedMap<int32_t, std::shared_ptr<const HeroInfoVO>>;
    tolvi::Published<GrownHeroes> gve_hero_map;
    int32_t wealth_warehouse_level = -1;

    // Money.
    tolvi::Cell<engine::Fixed> max_gold = 9999999;
    tolvi::Cell<engine::Fixed> additional_interest_gold;  // all gold that ever came in
    tolvi::Cell<int32_t> can_add_soul_time = 0;           // frame
    tolvi::Cell<int32_t> next_do_pay_index = 0;
    tolvi::Cell<int32_t> next_do_pay_time_index = 0;  // frame; 0 never
    tolvi::Cell<int32_t> gold_tower_level = -1;
    tolvi::Cell<int32_t> killed_monsters_number = 0;  // to go until the gold tower pays

    // The player's own skill, and what it has raised so far.
    PlayerSkillVO player_skill;
    HeroReplacement hero_replacement;
    tolvi::Cell<int32_t> gold_min = 0, gold_max = 0;
    tolvi::Cell<int32_t> soul_min = 0, soul_max = 0;
    std::map<std::string, int32_t, std::less<>> guild_skills;  // levels

    // VIP cards. What they bring in a wave waits for it: a level of equipment, or a colour of heroes.
    IntList vip_type_list, bought_vip_list;
    tolvi::Published<std::map<VIP_PRIVILEGE_TYPE, std::vector<engine::Fixed>>> vip_type_value_dict;
    std::map<int32_t, int32_t> vip_add_equip_by_wave, vip_add_exclusive_equip_by_wave, vip_add_hero_by_wave;
    IntList vip_add_heros;  // to be taken

    // Population.
    tolvi::Cell<int32_t> population = 0;  // free
    tolvi::Cell<int32_t> population_limit = 0;
    tolvi::Cell<int32_t> max_population_level = -1;
    tolvi::Cell<int32_t> current_pop_exp = 0;
    tolvi::Cell<int32_t> pop_add_exp = 0, pop_wave_add_exp = 0;
    tolvi::Cell<int32_t> add_exp_cost_gold = 0, add_exp_cost_soul = 0;
    tolvi::Cell<int32_t> population_rebate_gold = 0;

    // Shops.
    tolvi::ConcurrentList<HeroShopVO> hero_shop;
    tolvi::Cell<bool> refresh_shop_is_free = false;
    tolvi::Cell<bool> is_filter = false;
    tolvi::Cell<int32_t> shop_share_index = -1;
    IntList special_hero_shop;
    bool special_hero_shop_used = false;
    IntList red_card_reserve_pool;
    bool enable_red_card_reserve_refresh = false;
    tolvi::Cell<int32_t> soul_shop_level = 0;
    tolvi::Cell<int32_t> soul_shop_level_limit = 11;
    IntList soul_buff_shop{{-1, -1, -1, -1, -1, -1}};
    tolvi::ConcurrentList<SoulBuffVO> soul_buff;
    tolvi::Cell<int32_t> next_refresh_soul_shop_index = 0;           // frame
    tolvi::Cell<int32_t> next_change_pos_time_index = 0;             // frame
    tolvi::Cell<int32_t> next_equipment_replacement_time = -1;       // frame
    tolvi::Cell<int32_t> next_equipment_waste_processing_time = -1;  // frame

    // Heroes on the bench and on the field.
    IntList hero_backpack{{-1, -1, -1, -1, -1, -1}};
    IntList heroInBattleSMID;
    IntMap heroInBattleDitaiIndex;  // by pad
    tolvi::Cell<int32_t> same_hero_can_battle_count = 1;
    tolvi::Published<std::set<int32_t>> need_heros;  // wishes
    IntList hand_use_skill_hero_list, hand_use_spell_skill_hero_list;
    IntMap hero_spell_skill_to_ground, hero_spell_skill_to_ditai_ground;
    std::set<int32_t> orange_hero_spell_skill_list;
    tolvi::Cell<int32_t> enemy_count = 0;
    static constexpr size_t challenge_types = 4;
    tolvi::ConcurrentList<ChallengeLevel> challengeLevels{std::vector<ChallengeLevel>(challenge_types)};
    tolvi::Cell<int32_t> current_wave = -1;

    // Equipment.
    tolvi::ConcurrentList<Equipment> equipment_backpack;
    tolvi::ConcurrentList<Equipment> equipment_recast_list;  // to choose from,
    int32_t recast_equipment = -1;                           // in place of this one (smid)
    tolvi::ConcurrentList<Equipment> hykes_equip;
    int32_t bought_equipment = 0;  // items in this battle
    IntMap equip_formula_dict;
    IntList equipment_key;  // what was dropped to choose from, four at a time; -1 fills up
    tolvi::ConcurrentRefDictionary<int32_t, Equipment> equipment_dict;
    tolvi::ConcurrentList<Anima> anima_backpack;
    tolvi::ConcurrentRefDictionary<int32_t, MagicFormation> magic_formation_backpack;
    std::unique_ptr<PlayerAlchemy> alchemy;  // null: the mode has none

    // Bonds.
    PlayerBonds bonds{*this};
    std::vector<int32_t> fetter_catser_ids;  // by index of the bond
    tolvi::Published<std::set<std::string>> has_compose_fetter_list, all_ready_fetter_list;

    // Where buffs come from.
    int32_t endless_skills_caster_id = 0;
    int32_t map_skin_caster_id = 0;
    int32_t pet_caster_id = 0;
    int32_t buff_shop_caster_id = 0;
    std::vector<int32_t> guild_caster_ids;
    IntList endless_skill_ids;
    IntList ornament_trigger_list;
    std::vector<int32_t> player_trigger_list;
    IntList key_enemy_trigger_list;
    IntMap hykes_trigger_smid;  // by perk
    int32_t additional_interest_buff_trigger_id = -1;
    tolvi::ConcurrentRefDictionary<int32_t, DiTaiBuff> ditai_has_buff_dict;  // by pad
    std::vector<PlayerIngameBuffVO> basic_buff_list;
    tolvi::ConcurrentList<PlayerIngameBuffVO> soul_buff_list;
    int32_t achivement_title_id = -1;
    tolvi::Cell<int32_t> battle_condition_id = no_condition_yet;  // the player's own

    BulletEmitterManager bulletEmitterManager;
    SkillEmitterManager skillEmitterManager;
    PlayerTriggerDispatch trigger_dispatch;

    // The total of the player's own buffs. False, and 0, without any.
    bool GetBuffValue(TriggerBuffType type, engine::Fixed& value) const;
    engine::Fixed GetBuffValue(TriggerBuffType type) const;
    // Draws by the chance that a buff gives. Without it nothing is drawn.
    bool IsInBuffChance(TriggerBuffType type) const;
    // The first value of a VIP privilege.
    std::optional<engine::Fixed> GetVipPrivilegeValue(VIP_PRIVILEGE_TYPE type) const;

    // More than max_gold, and less than nothing, is cut off.
    engine::Fixed gold() const { return gold_; }
    virtual void SetGold(engine::Fixed value);
    engine::Fixed soul() const { return soul_; }
    virtual void SetSoul(engine::Fixed value);
    // Souls are whole, gold is not. Other currencies are nothing.
    void SetRes(BattleCurrencyType res_type, engine::Fixed res_value);
    void AddRes(BattleCurrencyType res_type, engine::Fixed res_value);
    // False, and nothing changes, when the player has less. Only gold and soul buy anything.
    bool HasRes(int32_t res_type, engine::Fixed price) const;
    bool Pay(int32_t res_type, engine::Fixed price);
    // For drawing new heroes for the shop.
    int32_t GetRefreshShopPrice() const;
    virtual bool HasEnoughRes();
    engine::Fixed GetGuildSkillLevelEffect(std::string_view guild_skill_id) const;  // 0 without it
    // After each enemy that the player has killed.
    void CheckGoldTower();

    int32_t population_level() const { return population_level_; }
    // Works out the population from the level, and from the heroes on the field.
    virtual void SetPopulationData();
    virtual int32_t FullPopulationLevelLimit();
    // At most one level at a time.
    virtual void AddPopExp(int32_t exp);
    // What the next experience costs; absent at the highest level.
    struct PopulationPrice {
        int32_t gold = 0, soul = 0;
    };
    std::optional<PopulationPrice> NextPopulationPrice() const;
    // Buys experience.
    virtual Refusal PopLevelUp();

    // The player's hero of this kind, whatever its skin; null without one.
    std::shared_ptr<const HeroInfoVO> FindGrownHero(int32_t skin_id) const;
    // The one that lends its profile to this skin as it is. Skins whose hero differs from the base hero have
    // none.
    std::shared_ptr<const HeroInfoVO> GetHeroInfoVO(int32_t skin_id) const;
    // Of the player's card of this hero; 0 without one.
    int32_t GetHeroLevel(int32_t skin_id) const;
    int32_t GetHeroQuality(int32_t skin_id) const;
    // The skin that the player has of this hero, or the hero itself.
    int32_t GetCurrentHeroIDBySkinID(int32_t skin_id) const;
    // The pad for this hero in the player's line-up; -1 none.
    int32_t GetTargetDitaiIndex(int32_t skin_id) const;

    // Starts what a player brings along. Once, when all players are there.
    void OtherPlayerAddBuff();
    virtual void InitTrigger();
    // In every frame.
    virtual void UpdateTriggertDisplatch();
    virtual void UpdateSoul();
    int32_t SoulIncome() const;  // each time
    virtual void UpdateSpecialHeroShop();
    void UpdateDoPay();
    // When a wave starts.
    virtual void UpdateWave(int32_t wave);
    void AddResByWave(int32_t wave);

    // The hero shop, the bench and the wishes.
    HeroShopVO GetHeroShopVO(int32_t skin_id) const;  // an empty place when the hero is not offered
    virtual bool HeroBackpackIsFull() const;
    std::vector<int32_t> HeroesOnBench() const;
    // Onto the first free place. False when there is none.
    virtual bool AddToHeroBackpack(int32_t skin_id);
    // The chances of the colours, when so many orange cards are left.
    virtual std::vector<int32_t> GetProbabilityCorrection(int32_t pop_level, int32_t orange_num) const;
    // A lucky find in the first place of the shop, once for each draw of heroes; -1 without one.
    virtual int32_t UpdateLucky(int32_t /*pop_level*/) { return -1; }
    // Whether team mates can leave this hero to the player.
    virtual bool MayTakeFromMates(int32_t /*skin_id*/) const { return true; }
    void AddNeedHero(int32_t hero_config_id);
    void RemoveNeedHero(int32_t hero_config_id);
    bool IsNeedHero(int32_t hero_config_id) const;
    // The cards that the player can still draw, by colour; none in other modes than these (ModeFamily).
    std::vector<std::vector<int32_t>> GetCardPool(uint32_t modes) const;

    // The player's own skill. Graded draws answer -1 without one, or when no grade is left for the wave.
    void InitSkillZI_YUAN_HUO_QU();
    void UseSkillZI_YUAN_HUO_QU();
    void InitSkillSoul_HUO_QU();
    void UseSkillSoul_HUO_QU();
    int32_t UseSkillXUN_BAO(int32_t wave) const { return DrawGrade(wave); }
    int32_t UseSkill_ZHAO_BING(int32_t wave) const { return DrawGrade(wave); }
    int32_t GetSkillCount() const;  // how many heroes or items it is for

    void AddVipType(const std::vector<int32_t>& vip_types);
    void AddBoughtVips(const std::vector<int32_t>& vips);

    // Items of a level that the player can draw. Some modes have lists of their own for each player.
    virtual const std::vector<int32_t>& GetEquipPool(int32_t item_level) const;
    // The same of perks; null in modes that offer the same ones to everybody.
    virtual std::vector<int32_t>* GetHykesPool(int32_t /*level*/) { return nullptr; }
    // No more items then, but for those that heroes take off.
    bool EquipmentIsFull() const { return equipment_backpack.Count() >= most_equipment; }
    void RefreshEquipment() const;  // for the player's screens
    // What equipment is good for.
    void CreatEquipsByHykes(int32_t hykes_id);
    // The highest level of an item, not above this one, that can be smelted with what is in the backpack; -1.
    int32_t GetSmeltFormulaLevel(int32_t equip_config_id, int32_t formula_id, int32_t level) const;
    // The lowest level of this kind in the backpack that the formula takes; 999 without one.
    int32_t GetSmeltEquipLevel(int32_t formula_id, int32_t equip_index, int32_t least_level) const;
    // Of these items, how many can be merged, three at a time.
    int32_t CanAutoSynthesisAllEquipment(const std::vector<int32_t>& equip_smids) const;
    bool IsSameEquip(const std::vector<int32_t>& equip_smids) const;
    Equipment GetRecastEquipment(int32_t equip_smid) const;  // null when it is not offered
    int32_t GetHykesTriggerSmid(int32_t hykes_id) const;     // -1 without one

    // Titles, pets and bought soul buffs.
    engine::Fixed GetTitleEffectValue(TitleEffectType effect_type) const;
    void SetPetBuffData(int32_t pet_id);
    void SetPetBuffToHero(int32_t hero_smid, int32_t skin_id);
    void UpdateSoulBuffList();

    virtual bool CanMakeDamage(int32_t, int32_t) { return true; }
    virtual void Clear();
    virtual void AddTo(StateDigest& digest) const;

    // Which heroes stand where. A pad that another hero has taken meanwhile keeps it.
    void AddHeroInBattleDitaiIndex(int32_t ditai_index, int32_t hero_smid);
    void RemoveHeroInBattleDitaiIndex(int32_t ditai_index, int32_t hero_smid);
    // What lies on a pad works on whoever stands there. A source of -1 stands for that hero.
    void AddDiTaiBuff(int32_t ditai_index, int32_t trigger_id, int32_t source_id);
    void AddMagicFormationDiTaiBuff(int32_t ditai_index, int32_t trigger_id, int32_t magic_formation_id,
                                    int32_t source_id);
    void AddAnimaDiTaiBuff(int32_t ditai_index, const PlayerInBattleAnimaVO& anima, int32_t source_id);
    void RemoveDiTaiBuff(int32_t ditai_index, int32_t source_id, bool is_magic_formation_buff);
    std::vector<int32_t> GetDiTaiFormationList(int32_t ditai_index) const;
    std::vector<int32_t> GetDiTaiAnimaList(int32_t ditai_index) const;  // sources

    // The first hero of this kind on the field, whatever its skin; -1 without one.
    int32_t GetHeroSmidInBattle(int32_t skin_id) const;
    bool HasHeroInBattleFiled(int32_t skin_id) const { return GetHeroSmidInBattle(skin_id) != -1; }
    int32_t power() const;            // of all heroes on the field
    int32_t equipment_count() const;  // that they wear
    bool HasFetterByIndex(int32_t index) const;
    // Whether the player may move a hero now, and the price of it.
    Refusal WhyNotChangePos() const;
    bool CanUseChangePos() const { return WhyNotChangePos() == Refusal::none; }
    void UseChangePos();

    // The condition that the player or the level sets for heroes; -1 none.
    int32_t current_battle_condition_id() const;
    bool HasHeroCondition() const { return current_battle_condition_id() != -1; }
    bool IsHeroCanPut(int32_t skin_id);

    // Tells the player's screens, unless nothing is shown.
    void RefreshScreen() const;

  private:
    static int32_t DrawSource();  // a new id for where buffs come from
    void SetGrownHeroes(const PlayerStart& start);
    bool IsSkill(PlayerSkillVO::SKILL_TYPE kind) const {
        return player_skill.skill_type == static_cast<int32_t>(kind);
    }

    int32_t PopulationBonus() const;
    void UpdatePopulationData();

    int32_t DrawGrade(int32_t wave) const;
    void AddVipEquip();
    void AddVipExclusiveEquip();
    void AddVipHero();

    void InitMagicFormation(const S2C_FormationEquipCombineBattleInfo& info);
    void SetTitleBuffData();
    void SetGuildBuffData();
    // Changes what lies on a pad.
    template <class Changer>
    void ChangePad(int32_t ditai_index, Changer&& changer);
    void StartOnPad(int32_t ditai_index, int32_t trigger_id, int32_t source_id);

  protected:
    const PopulationShop* PopulationRow() const;  // null above the highest level
    void SetPopulationLevel(int32_t level);
    // All heroes on the field take their part of it.
    void SetPopulationLimit(int32_t limit);
    void RefreshMoney() const;
    // For who teaches the player.
    void SendGuidePopulation(bool islevelup) const;
    void SendGuideRefreshResources() const;

    tolvi::Cell<engine::Fixed> gold_;
    tolvi::Cell<engine::Fixed> soul_;
    tolvi::Cell<int32_t> population_level_ = 0;
};

}  // namespace game
