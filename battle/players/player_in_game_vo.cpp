/*
 * Builds a battle player from its start data, starts its triggers, advances them frame by frame
 * and takes them down again. Construct fills the lists, source ids and skill that
 * OtherPlayerAddBuff, through InitTrigger, later hands to trigger_dispatch, so it has to run
 * first. From then on UpdateTriggertDisplatch drives the emitters, the triggers and the bonds.
 * Clear ends the listening that Construct began. AddTo only reads this state and feeds it to a
 * digest.
 */
#include "battle/players/player_in_game_vo.h"

#include <algorithm>

#include "base/lazy_state_machine_guid_utils.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/players/hero_info_vo.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/triggers/trigger_game_manager.h"
#include "config/constants/define.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lobby/system_config_manager.h"

namespace game {

// Takes the next id of a series that players share, so the order of the calls decides which source
// gets which id.
int32_t PlayerInGameVO::DrawSource() {
    return tolvi::LazyStateMachineGuidUtils::GetGUID(tolvi::GUID_TYPE_DEFINE::GUID_TYPE_PLAYER);
}

// Runs on a finished object, so the virtual calls below reach the overrides of the mode. Whatever
// such an override reads has to be set above the call.
void PlayerInGameVO::Construct(const PlayerStart& start) {
    battle_level = start.battle_level;
    game_mode = start.game_mode;
    session_id = start.session_id;
    player_level = start.player_level;

    const SystemConfigManager& settings = SystemConfigManager::Instance();
    // Without the setting the default of max_gold stays.
    if (const SystemVO* most = settings.GetSystemVOByIndex(SYSTEMCONFIG_ID::GVE_MAX_GOLD)) {
        max_gold = most->intvalue;
    }
    enable_red_card_reserve_refresh =
        FieldOf(settings.GetSystemVOByIndex(SYSTEMCONFIG_ID::ENABLE_RED_CARD_RESERVE_REFRESH),
                &SystemVO::intvalue) == 1;

    TriggerGameManager& triggers = TriggerGameManager::Instance();
    endless_skills_caster_id = DrawSource();
    map_skin_caster_id = DrawSource();
    pet_caster_id = DrawSource();
    buff_shop_caster_id = DrawSource();
    // One source for each bond, drawn without gaps, because a bond finds its source by index. With
    // 3 bonds the player draws 4 + 3 = 7 ids, and the bond with index 2 gets the seventh.
    for (size_t bond = 0; bond < HeroConfigManager::Instance().GetFetters().Count(); ++bond) {
        const int32_t caster = DrawSource();
        fetter_catser_ids.push_back(caster);
        triggers.AddSourceDB(caster);
    }
    triggers.AddSourceDB(endless_skills_caster_id);
    triggers.AddSourceDB(map_skin_caster_id);

    // The shop gets all its places here, still empty: 5 from the user data and 1 for the privilege
    // make 6.
    const int32_t more_places =
        start.vip_privilege ? ShopConfigManager::Instance().GetVipPrivilegeHeroShopNum() : 0;
    const int32_t places = BattleUserDBManager::Instance().userDB.hero_shop_num + more_places;
    for (int32_t i = 0; i < places; ++i) hero_shop.Add({});
    name = start.name;
    image = start.image;
    ornament_map = start.ornament_map;
    is_blue_team = start.is_blue_team;
    trigger_dispatch.Init(session_id, *this);
    bulletEmitterManager.Init(session_id);
    skillEmitterManager.Init(session_id);
    player_skill = PlayerSkillVO(start.skill_info.id, start.skill_info.level, start.skill_info.is_break);
    // IsSkill reads player_skill, so that must be assigned first. A skill has one type, hence at
    // most one of the two is set up.
    if (IsSkill(PlayerSkillVO::SKILL_TYPE::Soul_HUO_QU)) InitSkillSoul_HUO_QU();
    if (IsSkill(PlayerSkillVO::SKILL_TYPE::ZI_YUAN_HUO_QU)) InitSkillZI_YUAN_HUO_QU();
    robot_level = start.robot_level;
    max_population_level = BattleConfigManager::Instance().GetPopulationMaxLevel();
    SetSoul(soul() + GetGuildSkillLevelEffect("guild_skill_3").ToInt());
    SetPopulationData();

    // Sorted, so that the order of the skills depends on their ids alone and not on how the map
    // was filled. Levels of 0 or less are left out: {7: 1, 3: 2, 5: 0} gives 3, 7.
    std::vector<int32_t> skills = start.endless_skill_map.Keys();
    std::sort(skills.begin(), skills.end());
    for (const int32_t skill : skills) {
        if (start.endless_skill_map.At(skill) > 0) endless_skill_ids.Add(skill);
    }
    lineup_hero_info_map = start.lineup_hero_info_map;
    SetGrownHeroes(start);
    gve_hero_all_quality_level = start.total_quality;
    for (const S2C_EquipCombineInfo& formula : start.equip_combine_list) {
        equip_formula_dict.TrySet(formula.id, formula.level);
    }
    ornament_trigger_list.AddRange(start.ornament_triggers);
    // The first income of souls is a full interval away: a player built in frame 40 gets 340 here.
    can_add_soul_time = TimeUtils::GetCurrentTimeIndex() + soul_interval;
    wealth_warehouse_level = start.wealth_warehouse_level;
    InitMagicFormation(start.formation_info);
    player_trigger_list =
        BattleConfigManager::Instance().GetWealthWarehouseTrigger(start.wealth_warehouse_level);
    // Tied to session_id, which must stay the same until Clear stops the listening with the same
    // event and the same binding.
    EVENT_DEFINE::POPULATION_DATA_UPDATE(session_id)
        .Listen(engine::Bind<&PlayerInGameVO::UpdatePopulationData>(this));
}

// Files each hero under its base hero, whatever its skin; of two with the same base hero the later
// one stays. The map is filled aside and published in one go, so a reader never meets a
// half-filled one.
void PlayerInGameVO::SetGrownHeroes(const PlayerStart& start) {
    GrownHeroes heroes;
    for (const auto& [key, hero] : start.gve_hero_map) {
        const int32_t original_id = HeroUtils::GetHeroOriginalId(hero.id);
        auto grown = std::make_shared<HeroInfoVO>(hero);
        const S2C_HeroSoulBattleItem* soul = start.hero_soul_map.Find(original_id);
        // Every hero gets the base data, with 0 for the slots when it has no soul; only the
        // details need one.
        grown->SetHeroSoulBaseInfo(start.hero_soul_unlock, soul ? soul->slot_unlock : 0);
        if (soul) grown->SetHeroSoulInfo(start.hero_soul_unlock, *soul);
        heroes[original_id] = std::move(grown);
    }
    gve_hero_map.Set(std::move(heroes));
}

void PlayerInGameVO::OtherPlayerAddBuff() {
    InitTrigger();
    SetTitleBuffData();
    SetGuildBuffData();
}

void PlayerInGameVO::InitTrigger() {
    trigger_dispatch.MakePlayerCardAllLevelPipeline(DEFINE::HERO_FINAL_DAMAGE_BUFF_ID);
    trigger_dispatch.MakeEndlessSkillPipeline(endless_skill_ids.GetReadOnlyArray(), endless_skills_caster_id);
    // Needs a current manager, and the player's pet already added to it. In modes without pets the
    // pipeline is given null.
    trigger_dispatch.MakePetEquipPipeline(PlayerInGameManager::Instance()->GetPlayerPetInGameVO(session_id),
                                          pet_caster_id);
    if (HasHeroCondition()) trigger_dispatch.BattleConditionInit(current_battle_condition_id());
    trigger_dispatch.MakeOrnamentBuffPipeline(ornament_trigger_list.GetReadOnlyArray());
    for (const int32_t trigger : player_trigger_list) {
        trigger_dispatch.AddTriggerRunTime(session_id, session_id, trigger);
    }
}

// The order counts: triggers run after the emitters have moved on in this frame, and bonds come
// last.
void PlayerInGameVO::UpdateTriggertDisplatch() {
    bulletEmitterManager.FrameUpdate();
    skillEmitterManager.FrameUpdate();
    trigger_dispatch.OnFrameUpdate();
    bonds.FrameUpdate();
}

// Stops listening first, so that a change of population no longer reaches a player whose triggers
// are being cleared.
void PlayerInGameVO::Clear() {
    EVENT_DEFINE::POPULATION_DATA_UPDATE(session_id)
        .Ignore(engine::Bind<&PlayerInGameVO::UpdatePopulationData>(this));
    bulletEmitterManager.Clear();
    skillEmitterManager.Clear();
    trigger_dispatch.Clear();
}

// State that is not added here, or by the parts called at the end, cannot show up as a difference
// in the digest.
void PlayerInGameVO::AddTo(StateDigest& digest) const {
    digest.AddAll(session_id, gold_, soul_, population, population_limit, population_level_, current_pop_exp,
                  enemy_count, current_wave, soul_shop_level, gold_tower_level, next_do_pay_index,
                  next_do_pay_time_index, can_add_soul_time, next_refresh_soul_shop_index,
                  refresh_shop_is_free, population_rebate_gold, killed_monsters_number,
                  special_hero_shop_used, next_change_pos_time_index, bought_equipment,
                  player_skill.next_can_use_time_index, player_skill.ZHAO_BING_count);
    // A sorted set, so the order in which the wishes were made does not matter.
    digest.AddList(*need_heros.Get());
    for (const IntList* list : {&special_hero_shop, &vip_add_heros, &vip_type_list, &bought_vip_list}) {
        digest.AddList(list->GetReadOnlyArray());
    }
    digest.AddList(challengeLevels.GetReadOnlyArray(), [&](const ChallengeLevel& challenge) {
        digest.AddAll(challenge.level, challenge.last_challenge_time_index);
    });
    digest.AddList(soul_buff.GetReadOnlyArray(), [&](const SoulBuffVO& buff) {
        digest.AddAll(buff.soul_buff_index, buff.soul_buff_level, buff.soul_buff_count);
    });
    for (const auto* by_wave :
         {&vip_add_equip_by_wave, &vip_add_exclusive_equip_by_wave, &vip_add_hero_by_wave}) {
        for (const auto& [wave, grade] : *by_wave) digest.AddAll(wave, grade);
    }
    digest.AddList(red_card_reserve_pool.GetReadOnlyArray());
    digest.AddList(soul_buff_shop.GetReadOnlyArray());
    digest.AddList(equipment_key.GetReadOnlyArray());
    digest.AddList(hero_shop.GetReadOnlyArray(), [&](const HeroShopVO& place) {
        digest.AddAll(place.hero_skin_id, place.skill_add_hero_id, place.skill_add_fettrs_hero_id,
                      place.half_fare);
    });
    digest.AddAll(is_filter, shop_share_index);
    digest.AddList(hero_backpack.GetReadOnlyArray());
    // Place and card count only while there is something to choose; what an earlier offer left in
    // them is ignored.
    if (!hero_replacement.heroes.empty()) {
        digest.AddAll(hero_replacement.place, hero_replacement.card);
        digest.AddList(hero_replacement.heroes);
    }
    // Follows the list of heroes and looks up each one's pad. The pad may already belong to
    // another hero: if hero 12 names pad 4 and the map has 15 there, 12 and 15 are added. A hero
    // that is not found adds just its smid.
    for (const int32_t smid : heroInBattleSMID.GetReadOnlyArray()) {
        digest.Add(smid);
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        const auto* on_pad = hero ? heroInBattleDitaiIndex.TryGetRefValue(hero->ditai_index) : nullptr;
        if (on_pad) digest.Add(*on_pad);
    }
    // Items enter by smid alone, in the order of their list; a change inside an item does not show
    // here.
    const auto add_item = [&](const Equipment& item) { digest.Add(item->smid); };
    digest.AddList(equipment_backpack.GetReadOnlyArray(), add_item);
    digest.AddList(hykes_equip.GetReadOnlyArray(), add_item);
    digest.AddList(equipment_recast_list.GetReadOnlyArray(), add_item);
    digest.Add(recast_equipment);
    digest.AddList(anima_backpack.GetReadOnlyArray(), [&](const Anima& anima) { digest.Add(anima->sm_id); });
    if (alchemy) digest.AddList(alchemy->alchemy_equipment_backpack.GetReadOnlyArray(), add_item);
    for (const std::string& bond : *all_ready_fetter_list.Get()) digest.Add(bond);
    bulletEmitterManager.AddTo(digest);
    skillEmitterManager.AddTo(digest);
    trigger_dispatch.AddTo(digest);
}

void PlayerInGameVO::RefreshScreen() const {
    Show(EVENT_DEFINE::REFRESH_PLAYER_IN_DATA_VO(session_id));
}

}  // namespace game
