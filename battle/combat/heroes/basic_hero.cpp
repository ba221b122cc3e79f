/*
 * Runs one hero of a fight, from its start values to its removal. MakeHero creates it and Begin
 * loads its config, places its range bodies and subscribes its handlers; from then on Update
 * drives the state machine, its mp and its properties, while collision events fill the two sets of
 * enemies in reach. Range bodies and subscriptions are keyed by ids that must stay the same until
 * Clear has undone them. An SMID of -1 marks a hero that is cleared.
 */
#include "battle/combat/heroes/basic_hero.h"

#include <algorithm>

#include "base/lazy_state_machine_guid_utils.h"
#include "base/make.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/ditai_manager.h"
#include "battle/combat/heroes/hero_states.h"
#include "battle/combat/physics/mutlt_phyics_manager.h"
#include "battle/combat/skills/skill_in_game_manager.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/players/hero_info_vo.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/triggers/trigger_game_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/lobby/system_config_manager.h"

namespace game {

using engine::Fixed;
using engine::FixedVec3;
using tolvi::LazyStateMachineGuidUtils;

namespace {

// The values of mp_type in the hero's config. They decide how the one number current_mp_ moves: MP
// regains a share of its limit, RAGE falls unless it is fed, ENERGY rises by a fixed step.
enum MpType : int32_t { MP = 0, RAGE = 1, ENERGY = 2 };

constexpr int32_t recovery_interval = 30;      // frames
// Counted from the last gain or the last loss, whichever came later.
constexpr int32_t reduce_rage_interval = 150;  // frames
constexpr int32_t step = 5;                    // of rage and energy

int32_t DrawId() {
    return LazyStateMachineGuidUtils::GetGUID(tolvi::GUID_TYPE_DEFINE::GUID_TYPE_INIT_HERO_BATTLE);
}

// Null for an index outside the list, so callers may pass a slot that holds nothing.
Equipment ItemIn(const tolvi::ConcurrentList<Equipment>& worn, int32_t index) {
    const auto items = worn.GetReadOnlyArray();
    return index >= 0 && index < items.Count() ? items[index] : nullptr;
}
Equipment ItemWith(const tolvi::ConcurrentList<Equipment>& worn, int32_t smid) {
    return worn.GetReadOnlyArray().Find([&](const Equipment& item) { return item->smid == smid; });
}
// -1 when nothing is stored for this trigger.
int32_t RunningFor(const BasicHero::IntMap& triggers, int32_t trigger_id) {
    const tolvi::Cell<int32_t>* trigger = triggers.TryGetRefValue(trigger_id);
    return trigger ? trigger->Get() : -1;
}

// A skin that the player does not have brings what the player's other skin of this hero has gained.
std::shared_ptr<const HeroInfoVO> ProfileOf(const PlayerInGameVO& player, const HeroStart& start) {
    // The player's own profile is shared, not copied. Otherwise a new one takes id, level and
    // quality from the start values.
    if (std::shared_ptr<const HeroInfoVO> own = player.GetHeroInfoVO(start.hero_id)) return own;
    auto made = std::make_shared<HeroInfoVO>(start.hero_id, start.level, start.quality_level);
    if (const auto other = player.FindGrownHero(start.hero_id)) {
        // The cast limits the copy to the HeroGrowth part, so the rest of the new profile is not
        // overwritten by that of the other skin.
        static_cast<HeroGrowth&>(*made) = *other;
    }
    return made;
}

}  // namespace

engine::Shared<BasicHero> BasicHero::MakeHero(const HeroStart& start) {
    const int32_t smid = LazyStateMachineGuidUtils::GetGUID(0);
    engine::Shared<BasicHero> hero = tolvi::Make<BasicHero>(smid);
    // Begin needs the id that Make was given: its events and trigger sources are keyed by SMID().
    hero->Begin(start);
    return hero;
}

void BasicHero::OnRegister() {
    EVENT_DEFINE::HERO_SYSTEM.Raise(engine::Ref<BasicHero>(this), true);
    // The states must be registered before SetState below can choose one of them.
    RegisterState(std::make_unique<HeroStateStand>(*this));
    RegisterState(std::make_unique<HeroStateAttack>(*this));
    RegisterState(std::make_unique<HeroStateSkill>(*this));
    RegisterState(std::make_unique<HeroStateInit>(*this));
    RegisterState(std::make_unique<HeroStateVertigo>(*this));
    RegisterState(std::make_unique<HeroStateFreeze>(*this));
    RegisterState(std::make_unique<HeroStateJump>(*this));
    SetState(HERO_STATE_INIT);
}

void BasicHero::Begin(const HeroStart& start) {
    playerTriggerDispatch = start.playerTriggerDispatch;
    player_session_id = start.player_session_id;
    is_blue_team = start.is_blue_team;
    game_mode = start.game_mode;
    ditai_index = start.ditai_index;
    // An index without a pad leaves hero_pos as it was.
    if (const DiTaiConfigVO* pad = DitaiManager::Instance().GetDitaiConfigVO(start.ditai_index)) {
        hero_pos = FixedVec3{pad->pos_x, pad->pos_y, pad->pos_z};
    }
    // This comes first because the lines after it depend on it: GetSkillID reads the skin row,
    // while UpdatePhyics and ForEachHandler use the range ids drawn here.
    InitHeroInBattleVO(start);
    skill_cost_mp = FieldOf(HeroConfigManager::Instance().GetSkillDataVOByID(GetSkillID()), &SkillDataVO::mp);
    UpdatePhyics();
    ForEachHandler([](const auto& event, const auto& handler) { event.Listen(handler); });
}

void BasicHero::InitHeroInBattleVO(const HeroStart& start) {
    // These ids are drawn ahead of the early return below, so a hero without config has them too.
    passive_buff_caster_id = DrawId();
    mp_add_buff_sm_id = DrawId();
    wind_of_recovery_0_add_buff_sm_id = DrawId();
    wind_of_recovery_1_add_buff_sm_id = DrawId();
    skin_id = start.hero_id;
    level = start.level;
    quality_level = start.quality_level;
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(player_session_id);
    const HeroConfigManager& heroes = HeroConfigManager::Instance();
    heroConfigData = heroes.GetHeroData(skin_id);
    heroSkinData = heroes.GetSkinData(skin_id);
    // Without its player or its config rows the hero keeps its ids, level and quality, but gets no
    // profile, no range ids and no trigger sources here.
    if (!player || !heroConfigData || !heroSkinData) return;

    hero_original_id = heroSkinData->hero_original_id;
    heroInfoVO = ProfileOf(*player, start);
    heroLevelProperty = CardConfigManager::Instance().GetHeroProperty(skin_id);
    heroAttackHitSfx = heroConfigData->attack_hit_sfx;
    bullet_id = FieldOf(QualityRow(), &GveHeroDataPropertyVO::bullet_id);
    // A range of 0 gets no id, and UpdatePhyics makes no body for an id of -1.
    if (heroConfigData->attack_range > 0) phyics_attack_range_smid_ = DrawId();
    if (heroConfigData->skill_range > 0) phyics_skill_range_smid_ = DrawId();
    AddMPToLimit();
    TriggerGameManager& triggers = TriggerGameManager::Instance();
    triggers.AddSourceDB(SMID());
    triggers.AddSourceDB(passive_buff_caster_id);
    spell_orange_skin_skill = start.spell_orange_skin_skill;
    main_attribute_correction_ = SystemConfigManager::Instance().GetMainAttributeCoefficient();
    first_skill_type = FieldOf(heroes.GetSkillDataVOByID(GetSkillID()), &SkillDataVO::skill_type);
    // Comes after the level table is set, since SetStar fills mp up to a limit that is worked out
    // from the hero's stats.
    SetStar(start.star);
    SyncProperty();
}

// Null when the skin has no level table, so callers read the row through FieldOf.
const GveHeroDataPropertyVO* BasicHero::QualityRow() const {
    return heroLevelProperty ? NearestRow(heroLevelProperty->property, quality_level) : nullptr;
}

// Any step may end with the hero's removal.
void BasicHero::Update() {
    // The id is asked again before each later step, because a removed hero has lost its bodies,
    // triggers and handlers and must not go on.
    LazyStateMachine::Update();
    if (SMID() != -1) UpdateMp();
    if (SMID() != -1) UpdateState();
    if (SMID() != -1) SyncProperty();
}

void BasicHero::Clear() {
    // Kept in a local because the base class is cleared at the end, while the calls before it
    // still need the id. A second Clear finds -1 and does nothing.
    const int32_t smid = SMID();
    if (smid == -1) return;
    ClearPhyics();
    TriggerGameManager::Instance().RemoveSourceDB(smid);
    equipment_backpack.Clear();
    for (IntMap* triggers : {&fetter_trigger_smid, &passive_skill_trigger_smid, &equipment_trigger_smid}) {
        triggers->Clear();
    }
    currentRemoveSummonNumber = 0;
    ClearTargets();
    SkillInGameManager::Instance().StopSkill(smid);
    Show(EVENT_DEFINE::HERO_MODE_DELETE, smid);
    // Listeners get the hero while it still has its id, so they can look it up in their own
    // records.
    EVENT_DEFINE::HERO_SYSTEM.Raise(engine::Ref<BasicHero>(this), false);
    // Must run before the base class is cleared: the event keys are built from SMID() again and
    // have to equal those that Begin listened to.
    ForEachHandler([](const auto& event, const auto& handler) { event.Ignore(handler); });
    LazyStateMachine::Clear();
}

void BasicHero::AddTo(StateDigest& digest) const {
    // Values are added in a fixed order, so two runs can be compared only if both use the same
    // order. A new field that affects the fight belongs here too.
    digest.AddAll(SMID(), CurrentStateName(), skin_id, star, level, quality_level, ditai_index, hero_pos,
                  forward, current_mp_, last_attack_index_time, last_skill_index_time, vertigo_finish_time,
                  silence_finish_time, freeze_target_id, is_auto_use_skill, attack_count, attack_speed,
                  skill_speed, strength, agility, intelligence, attack, currentSummonNumber);
    digest.AddAll(strength_offset, agility_offset, intelligence_offset, basic_attack_offset,
                  equipment_strength, equipment_agility, equipment_intelligence, last_recovery_time_,
                  next_reduce_rage_time_, skill_cost_mp, currentRemoveSummonNumber, hand_skill_target_pos,
                  is_ready_to_kill_angel_and_demons, equip_expand);
    digest.AddList(attack_enemy_targets);
    digest.AddList(skill_enemy_targets);
    for (const auto* worn : {&equipment_backpack, &alchemy_equipment_backpack}) {
        // Items count by their id, as the address behind the pointer would differ from run to run.
        digest.AddList(worn->GetReadOnlyArray(), [&](const Equipment& item) { digest.Add(item->smid); });
    }
}

// Where it stands.

void BasicHero::UpdatePos(Fixed x, Fixed z) {
    // The height stays that of the pad. Targets seen from the old place are dropped before the
    // range bodies are made anew around the new one, and collisions then fill the sets again.
    hero_pos = FixedVec3{x, hero_pos->y, z};
    ClearTargets();
    UpdatePhyics();
}

void BasicHero::SetForward(FixedVec3 target_pos) {
    // Height counts too, so a target that stands higher tilts the direction upwards.
    forward = Normalized(target_pos - hero_pos.Get());
    ShowLive(EVENT_DEFINE::HERO_MODE_SET_FORWARD(SMID()), forward.Get());
}

void BasicHero::UpdatePhyics() {
    // The new bodies reuse the ids of the old ones, which therefore have to go first. Radius and
    // place are read at this moment only, so a change of either takes effect with the next call.
    ClearPhyics();
    const auto create = [&](int32_t smid, CustomUserData::Type type, Fixed radius) {
        // -1 stands for a range that the hero does not have.
        if (smid == -1) return;
        MutltPhyicsManager::Instance().CreatorCircleBody(radius, hero_2dpos(), {smid, type, is_blue_team},
                                                         false);
    };
    create(phyics_attack_range_smid_, CustomUserData::TYPE_HERO_ATTACK_RANG, attack_range());
    create(phyics_skill_range_smid_, CustomUserData::TYPE_HERO_SKILL_RANG, skill_range());
}

void BasicHero::ClearPhyics() {
    for (const int32_t smid : {phyics_attack_range_smid_, phyics_skill_range_smid_}) {
        // The team is passed as it was when the body was made, so is_blue_team must not change
        // while bodies exist.
        if (smid != -1) MutltPhyicsManager::Instance().RemoveBody(smid, is_blue_team);
    }
}

// The enemies in reach. The one that came first has the smallest id.

int32_t BasicHero::firstAttackEnemyTarget() const {
    // The flag only hides the targets. The set is still kept up to date by collisions, so they
    // show again as soon as the flag is off.
    const bool has_none = is_ready_to_kill_angel_and_demons || attack_enemy_targets.empty();
    return has_none ? -1 : *attack_enemy_targets.begin();
}

int32_t BasicHero::firstSkillEnemyTarget() const {
    const bool has_none = is_ready_to_kill_angel_and_demons || skill_enemy_targets.empty();
    return has_none ? -1 : *skill_enemy_targets.begin();
}

void BasicHero::ClearTargets() {
    hand_skill_target_pos = {};
    record_hand_skill_target_pos = engine::FixedVec3();
    // Only the hero's own record is emptied; the bodies stay, and an enemy that remains inside is
    // not added again by this call.
    attack_enemy_targets.clear();
    skill_enemy_targets.clear();
}

void BasicHero::OnAttackCollision(int32_t enemy_smid) {
    const EnemyConfigComponent* enemy =
        ECSDataManager::Instance().soliderConfigDataDict.TryGetRefValue(enemy_smid);
    // A near attacker takes only enemies of move_type 0. An enemy without a config entry is
    // ignored, since its way of moving cannot be checked.
    if (!enemy || (is_near_attack() && enemy->config->move_type != 0)) return;
    // An enemy that is reported twice changes nothing, so the summon target is marked for a new
    // choice only when the set has grown.
    if (attack_enemy_targets.insert(enemy_smid).second) is_summon_target_dirty = true;
}

void BasicHero::OnAttackSeparation(int32_t enemy_smid) {
    attack_enemy_targets.erase(enemy_smid);
    // Marked even if the enemy was never in the set, as with one that OnAttackCollision turned
    // away.
    is_summon_target_dirty = true;
}

void BasicHero::OnSkillCollision(int32_t enemy_smid) {
    // No test of move_type here: a near attacker's skill can hold enemies that its attack leaves
    // out.
    skill_enemy_targets.insert(enemy_smid);
}

void BasicHero::OnSkillSeparation(int32_t enemy_smid) {
    skill_enemy_targets.erase(enemy_smid);
}

// What others tell it.

template <class Use>
void BasicHero::ForEachHandler(const Use& use) {
    using namespace EVENT_DEFINE;
    // One list serves both Listen and Ignore, so the two cannot drift apart. A handler added here
    // is subscribed by Begin and released by Clear without further work.
    const int32_t smid = SMID();
    use(ENEMY_DEAD_CALL_BACK(smid), engine::Bind<&BasicHero::OnEnemyDeadCallBack>(this));
    use(HERO_SUMMON_COUNT_CHANGE(smid), engine::Bind<&BasicHero::OnSummonCountChanageCallBack>(this));
    use(SUMMON_DEAD_CALL_BACK(smid), engine::Bind<&BasicHero::OnSummonDeadCallBack>(this));
    use(ENEMY_DIZZY_HERO_CALL_BACK(smid), engine::Bind<&BasicHero::HeroBeVertigo>(this));
    use(ENEMY_FREEZE_HERO_CALL_BACK(smid), engine::Bind<&BasicHero::HeroBeFreeze>(this));
    use(ENEMY_AB_MP_HERO_CALL_BACK(smid), engine::Bind<&BasicHero::OnEnemyABMpCallBack>(this));
    use(EVENT_SILENCE_HERO_CALL_BACK(smid), engine::Bind<&BasicHero::HeroBeSilence>(this));
    if (HasAttackRange()) {
        // Range events are keyed by the id of the body, not by that of the hero, which keeps
        // attack and skill range apart.
        const int32_t range = phyics_attack_range_smid_;
        use(ON_COLLISION_ATTACK_RANGE(range), engine::Bind<&BasicHero::OnAttackCollision>(this));
        use(ON_SEPARATION_ATTACK_RANGE(range), engine::Bind<&BasicHero::OnAttackSeparation>(this));
    }
    if (HasSkillRange()) {
        const int32_t range = phyics_skill_range_smid_;
        use(ON_COLLISION_SKILL_RANGE(range), engine::Bind<&BasicHero::OnSkillCollision>(this));
        use(ON_SEPARATION_SKILL_RANGE(range), engine::Bind<&BasicHero::OnSkillSeparation>(this));
    }
}

void BasicHero::OnEnemyDeadCallBack(int32_t enemy_smid, int32_t enemy_type, int32_t gold, int32_t soul) {
    if (playerTriggerDispatch) {
        playerTriggerDispatch->DoTriggerEnemyDead(SMID(), enemy_smid, enemy_type, gold, soul);
    }
}

void BasicHero::OnSummonCountChanageCallBack(int32_t summon_number) {
    // The argument is a change and not a total, so a negative one lowers the count.
    currentSummonNumber += summon_number;
}

void BasicHero::OnSummonDeadCallBack(int32_t summon_smid) {
    if (playerTriggerDispatch) playerTriggerDispatch->DoTriggerSummonDead(SMID(), summon_smid);
}

// Rage and energy cannot be drained.
void BasicHero::OnEnemyABMpCallBack(Fixed part) {
    if (part != 0 && heroConfigData && heroConfigData->mp_type == MP) {
        // The part is a share of the limit, not of what is left: with a limit of 200, a part of
        // 0.1 takes 20. A hero with 15 left ends at 0, because SetCurrentMp does not go below it.
        SetCurrentMp(current_mp() - mp_limit() * part);
    }
}

// Mp, rage or energy.

Fixed BasicHero::mp_limit() const {
    Fixed more;
    // The kind of resource picks which buff raises the limit. Without config the -1 matches no
    // case, and only the base stat counts.
    switch (FieldOr(heroConfigData, &HeroDataVO::mp_type, -1)) {
        case MP:
            more = GetBuffValue(TriggerBuffType::add_mp_limit);
            break;
        case RAGE:
            more = GetBuffValue(TriggerBuffType::add_rage_limit);
            break;
        case ENERGY:
            more = GetBuffValue(TriggerBuffType::add_energy_limit);
            break;
        default:
            break;
    }
    return more + Stat(&HeroStats::mp);
}

void BasicHero::SetCurrentMp(Fixed value) {
    if (value == current_mp()) return;
    // The wanted value is compared before it is cut to the limit. A gain at full rage, such as 105
    // with a limit of 100, adds nothing but still puts off the next loss by 150 frames.
    if (value > current_mp() && FieldOf(heroConfigData, &HeroDataVO::mp_type) == RAGE) {
        next_reduce_rage_time_ = TimeUtils::GetCurrentTimeIndex() + reduce_rage_interval;
    }
    // Values outside the range are cut to 0 or to the limit, so callers may add and subtract
    // without checking first.
    current_mp_ = std::max<Fixed>(0, std::min(value, mp_limit()));
}

void BasicHero::UpdateMp() {
    if (!heroConfigData) return;
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    if (heroConfigData->mp_type == RAGE) {
        // SetCurrentMp moves this time forward with each gain, so rage starts to fall only after
        // 150 frames without one.
        if (now < next_reduce_rage_time_) return;
        SetCurrentMp(current_mp() - step);
        // Set here because SetCurrentMp moves the time for gains only. Without it rage would lose
        // a step in every frame from now on.
        next_reduce_rage_time_ = now + reduce_rage_interval;
        return;
    }
    // Energy and mp share this clock. It is reset to the current frame, so a late update is not
    // made up for with extra steps.
    if (now - last_recovery_time_ < recovery_interval) return;
    last_recovery_time_ = now;
    if (heroConfigData->mp_type == ENERGY) {
        SetCurrentMp(current_mp() + step);
    } else if (heroConfigData->mp_type == MP) {
        // The buff is a percentage of the fastest recovery, which is a twentieth of the limit
        // every 30 frames. A buff of 40 gives 0.4 / 20 = 0.02, or 10 of a limit of 500; above 100
        // it gains no more, and below 0 it drains nothing.
        const Fixed part = std::clamp<Fixed>(GetBuffValue(TriggerBuffType::add_mp_recovery) / 100, 0, 1) / 20;
        SetCurrentMp(current_mp() + part * mp_limit());
    }
}

void BasicHero::SetStar(int32_t value) {
    star = std::clamp(value, 0, BATTLE_DEFINE::HERO_MAX_STAR);
    // Read after the star is set, so that the limit can follow it. Rage and energy are filled as
    // well, and the write goes past SetCurrentMp, so it does not delay the loss of rage.
    current_mp_ = mp_limit();
}

// What it brings along, and wears.

void BasicHero::InitBornBuff() {
    PlayerInGameVO* player = PlayerInGameManager::GetPlayer(player_session_id);
    if (!player || !heroInfoVO || !heroConfigData) return;
    // The id is taken once, because SMID() would change if a trigger removed the hero on the way.
    const int32_t smid = SMID();
    const std::shared_ptr<const HeroInfoVO> profile = heroInfoVO;  // a trigger may remove the hero
    for (const int32_t trigger : FieldOf(QualityRow(), &GveHeroDataPropertyVO::born_trigger_id)) {
        player->trigger_dispatch.MakeHeroBornBuffPipeline(trigger, smid);
    }
    const auto start_trigger = [&](int32_t trigger) {
        // -1 stands for no trigger. The hero is given as its own source and target.
        if (trigger != -1) player->trigger_dispatch.AddTriggerRunTime(smid, smid, trigger, smid);
    };
    for (const BattleHeroEquipVO& equip : profile->equip_list) {
        start_trigger(equip.base_trigger_id);
        start_trigger(equip.trigger_id);
    }
    for (const int32_t trigger : profile->equip_suit_buff_list) start_trigger(trigger);
    for (const int32_t trigger : profile->hero_trigger_list) start_trigger(trigger);

    const auto add_buffs = [&](const std::vector<HeroSoulBuffVO>& buffs) {
        for (const HeroSoulBuffVO& buff : buffs) {
            // Source and target are both the hero, so these buffs act on it alone.
            BuffManagerV2::Instance().AddBuff({.source = smid,
                                               .target = smid,
                                               .ppline_id = -1,
                                               .type = buff.trigger_type,
                                               .BuffValue = buff.buff_value});
        }
    };
    add_buffs(profile->hero_soul_buff_list);
    add_buffs(profile->hero_accessories_buff_list);
    add_buffs(profile->hero_rune_buff_list);
    for (const auto& [style, buffs] : profile->equip_custom_buff_dict) {
        // The key is the position of a bit: style 2 becomes the mask 4. The bounds are tested
        // first, since a shift by a negative or too large number is undefined.
        if (style >= 0 && style < hero_styles && IsStyleMatchedBy(1 << style)) add_buffs(buffs);
    }
}

const std::string& BasicHero::GetSkillID() const {
    // Static, because the function returns a reference that has to outlive the call.
    static const std::string none = "empty";
    return heroSkinData ? heroSkinData->skill_id : none;
}

void BasicHero::SetEquipmentValue() {
    // The sums start from zero each time, so the call can be repeated after any change of items
    // without counting one twice. Items in both packs count.
    Fixed more_strength, more_agility, more_intelligence;
    for (const auto* items : {&equipment_backpack, &alchemy_equipment_backpack}) {
        for (const Equipment& item : items->GetReadOnlyArray()) {
            more_strength += item->strength;
            more_agility += item->agility;
            more_intelligence += item->intelligence;
        }
    }
    equipment_strength = more_strength;
    equipment_agility = more_agility;
    equipment_intelligence = more_intelligence;
}

bool BasicHero::HasEquipmentByConfigId(int32_t config_id) const {
    // Looks only at equipment_backpack; an item in the alchemy pack does not count.
    return equipment_backpack.GetReadOnlyArray().FindIndex(
               [&](const Equipment& item) { return item->equipment_config_id == config_id; }) != -1;
}

Equipment BasicHero::GetEquipmentBackpackByIndex(int32_t index) const {
    return ItemIn(equipment_backpack, index);
}
Equipment BasicHero::GetAlchemyEquipmentBackpackByIndex(int32_t index) const {
    return ItemIn(alchemy_equipment_backpack, index);
}
Equipment BasicHero::GetEquipmentBySmid(int32_t smid) const {
    return ItemWith(equipment_backpack, smid);
}
Equipment BasicHero::GetAlchemyEquipmentBySmid(int32_t smid) const {
    return ItemWith(alchemy_equipment_backpack, smid);
}

int32_t BasicHero::GetFetterTriggerSmid(int32_t trigger_id) const {
    return RunningFor(fetter_trigger_smid, trigger_id);
}
int32_t BasicHero::GetPassiveSkillTriggerSmid(int32_t trigger_id) const {
    return RunningFor(passive_skill_trigger_smid, trigger_id);
}
int32_t BasicHero::GetEquipmentTriggerSmid(int32_t trigger_id) const {
    return RunningFor(equipment_trigger_smid, trigger_id);
}

int32_t BasicHero::GetFetterTriggerId(int32_t index) const {
    const std::vector<int32_t>& triggers = FieldOf(QualityRow(), &GveHeroDataPropertyVO::fetters_trigger_id);
    // The sign is tested before the cast, which would turn -1 into a huge index. An index past the
    // end gives -1 as well.
    return index >= 0 && static_cast<size_t>(index) < triggers.size() ? triggers[static_cast<size_t>(index)]
                                                                      : -1;
}

bool BasicHero::IsStyleMatchedBy(int32_t style_mask) const {
    // One common bit is enough: a style of 6 matches the mask 4 but not 8, and a mask of 0 matches
    // nothing.
    return (FieldOf(heroConfigData, &HeroDataVO::hero_style) & style_mask) != 0;
}

// What the screens see.

void BasicHero::PlayAnimation(std::string_view name, Fixed speed) const {
    // A speed of 0 means that the current one is kept, not that the animation stands still. A new
    // speed is sent ahead of the start, so the animation begins with it.
    if (speed != 0) {
        ShowLive(EVENT_DEFINE::HERO_MODE_SET_ANIMATION_SPEED(SMID()), name, speed.ToFloat());
    }
    ShowLive(EVENT_DEFINE::HERO_MODE_PLAY_ANIMATION(SMID()), name);
}

void BasicHero::StopAnimation(std::string_view name) const {
    ShowLive(EVENT_DEFINE::HERO_MODE_STOP_ANIMATION(SMID()), name);
}

void BasicHero::PlaySound(Sound sound) const {
    // The event carries a plain number, so the order of the Sound values matters to whoever
    // listens.
    ShowLive(EVENT_DEFINE::HERO_MODE_PLAY_SOUND(SMID()), static_cast<int32_t>(sound));
}

}  // namespace game
