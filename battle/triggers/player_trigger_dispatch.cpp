/*
 * Starts, feeds and ends the triggers of one player. Init builds a TriggerRuntime for each trigger
 * type and must come before anything else, since the type is the index into that list. Starting a
 * trigger splits it into pipelines and files each with the runtime of its type; battle events then
 * reach these through Raise, at once, or through RaiseNextFrame. The condition for placing heroes
 * and the skill actions go round the runtimes and run a pipeline instance on the spot. Runtimes,
 * skills and condition share one memory, and Clear empties it after it has stopped listening.
 */
#include "battle/triggers/player_trigger_dispatch.h"

#include <algorithm>
#include <string>
#include <utility>

#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_pet_in_game_vo.h"
#include "battle/triggers/trigger_game_manager.h"
#include "battle/triggers/trigger_runtime.h"
#include "config/managers/battles/trigger_config_manager_v2.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/core/world.h"

namespace game {

using engine::BigInt;
using engine::Fixed;

namespace {

// Calls use(pipeline) for those of the trigger that have an id, in their order.
template <class Use>
void ForEachPipeline(const TriggerDataConfigV2VO& trigger, const Use& use) {
    // The order comes from the list of ids. An id that has no pipeline in the config is skipped.
    for (const std::string& id : trigger.pipelines_ids) {
        const TriggerPipelineConfigV2VO* pipeline = trigger.pipelines.Find(id);
        if (pipeline && !pipeline->id.empty()) use(*pipeline);
    }
}

// A hero counts as on the field as long as BasicHeroManager still finds him.
bool IsOnField(int32_t hero_smid) {
    return BasicHeroManager::Instance().GetHero(hero_smid) != nullptr;
}

// The player's heroes on the field who are variants of one of these skins.
tolvi::FixedArray<int32_t> HeroesOf(const PlayerInGameVO& player, std::span<const int32_t> skins) {
    // Skins are compared by the original hero behind them. If skins 11 and 12 both belong to hero
    // 1, a hero on the field of original 1 matches whichever of the two is listed. A skin without
    // a config row matches nobody.
    return player.heroInBattleSMID.GetReadOnlyArray().FindFixedAll([&](int32_t smid) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        return hero && std::any_of(skins.begin(), skins.end(), [&](int32_t skin) {
                   const SkinDataVO* row = HeroConfigManager::Instance().GetSkinData(skin);
                   return row && row->hero_original_id == hero->hero_original_id;
               });
    });
}

// What a skill action is told. When nothing goes on with it, the next action takes its memory over.
struct SkillEvent {
    using Values = std::vector<TriggerValue>;
    // Holds one list of values between skill actions, so that a cast need not allocate a new one.
    struct Spare {
        std::shared_ptr<Values> values;
    };

    // Moving leaves the spare empty while this event is alive. A skill that is cast from within
    // another one therefore finds nothing there and makes its own list, instead of writing over
    // the values that the outer one still reads.
    std::shared_ptr<Values> values = std::move(engine::World::Own<Spare>().values);

    SkillEvent(int32_t hero_smid, int32_t target_id) {
        if (!values) values = std::make_shared<Values>();
        // Replaces whatever the last action left. The hero stands first and the target second, and
        // nodes read them by that order.
        values->assign({hero_smid, target_id});
    }
    ~SkillEvent() {
        // A count of 1 means that no pipeline has kept the values. If one has, it may still read
        // them later, so the list stays with it and the next event makes a new one.
        if (values.use_count() == 1) engine::World::Own<Spare>().values = std::move(values);
    }
    // A copy would raise the use count and hold the same list, so neither the test in the
    // destructor nor the reuse would work.
    SkillEvent(const SkillEvent&) = delete;
    SkillEvent& operator=(const SkillEvent&) = delete;
};

}  // namespace

// Memory and timer are made here because Init hands both on to the runtimes.
PlayerTriggerDispatch::PlayerTriggerDispatch()
    : memory_(std::make_shared<TriggerMemory>()),
      skill_cache_(std::make_shared<TriggerPipelineCache>()),
      pipeline_timer_(std::make_unique<TriggerPipelineTimer>()) {}
PlayerTriggerDispatch::~PlayerTriggerDispatch() = default;

void PlayerTriggerDispatch::Init(int32_t session_id, PlayerInGameVO& player) {
    session_id_ = session_id;
    game_mode_ = player.game_mode;
    // The player's session id serves as the source of several triggers below, so it is registered
    // before one can be started.
    TriggerGameManager::Instance().AddSourceDB(session_id);
    // Shared by the runtimes that are built below. The timer is a plain pointer and stays owned by
    // this dispatch, so it must outlive their use of it. The limits belong to the world, not to
    // this player.
    const TriggerOwner owner{.game_mode = game_mode_,
                             .session_id = session_id,
                             .memory = memory_,
                             .timer = pipeline_timer_.get(),
                             .limits = &engine::World::Own<TriggerRunLimits>()};
    runtime_list_.reserve(TriggerType::COUNT);
    // GetRuntime takes the type as an index, so the entries have to go in by number, from 0 and
    // without gaps.
    for (int32_t type = 0; type < TriggerType::COUNT; ++type) {
        runtime_list_.emplace_back(static_cast<TriggerType::Type>(type), owner);
    }
    // The two bindings hold a plain pointer to this dispatch, so it must stay at its address and
    // live until Clear has taken them out again.
    EVENT_DEFINE::WAVE_CHANAGED.Listen(engine::Bind<&PlayerTriggerDispatch::DoPlayerOnWave>(this));
    BuffManagerV2::Instance().RegisterBuffEvent(
        TriggerBuffType::population_max_limit_up,
        engine::Bind<&PlayerTriggerDispatch::OnPopulationLimit>(this));
}

// Timers first, then what was started since the last tick, then what is over.
void PlayerTriggerDispatch::OnFrameUpdate() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    // These types are driven by time, so they get a tick each frame. The order counts: the
    // runtimes share one memory, and what an earlier type stores there can be seen by a later one
    // in the same frame.
    for (const TriggerType::Type type :
         {TriggerType::HERO_TIMER, TriggerType::PLAYER_TIMER, TriggerType::ENEMY_TIMER,
          TriggerType::ENEMY_PASSIVE, TriggerType::PLAYER_PASSIVE}) {
        if (TriggerRuntime* runtime = GetRuntime(type)) runtime->OnFrameUpdate(now);
    }
    pipeline_timer_->FrameUpdate();
}

// Listening ends first, so no wave or buff event can start something while the rest is being
// emptied. The bindings have to match those made in Init.
void PlayerTriggerDispatch::Clear() {
    EVENT_DEFINE::WAVE_CHANAGED.Ignore(engine::Bind<&PlayerTriggerDispatch::DoPlayerOnWave>(this));
    BuffManagerV2::Instance().UnRegisterBuffEvent(
        TriggerBuffType::population_max_limit_up,
        engine::Bind<&PlayerTriggerDispatch::OnPopulationLimit>(this));
    // The runtimes are emptied but stay in the list, so GetRuntime still finds them afterwards.
    for (TriggerRuntime& runtime : runtime_list_) runtime.Clear();
    memory_->Clear();
    skill_cache_->Clear();
    pipeline_timer_->Clear();
    BattleConditionClear();
}

// Adds the runtimes in the order of their types and then the timer. Another order would give
// another digest for the same state.
void PlayerTriggerDispatch::AddTo(StateDigest& digest) const {
    for (const TriggerRuntime& runtime : runtime_list_) runtime.AddTo(digest);
    pipeline_timer_->AddTo(digest);
}

// Starting and ending.

int32_t PlayerTriggerDispatch::AddTriggerRunTime(int32_t source_id, int32_t target_id, int32_t trigger_id,
                                                 int32_t dict_key) {
    // An unknown trigger ends here with -1, before a new id is taken.
    const TriggerDataConfigV2VO* trigger = TriggerConfigManagerV2::Instance().GetTriggerConfigVO(trigger_id);
    if (!trigger) return -1;
    // One id stands for the whole trigger: three pipelines make three entries with the same
    // trigger_smid. The caller needs it, together with trigger_id, to remove them again.
    const int32_t trigger_smid = NewTriggerId();
    ForEachPipeline(*trigger, [&](const TriggerPipelineConfigV2VO& pipeline) {
        // A pipeline gets a cache of its own, while the memory is the one that the runtimes share.
        // The key is set by starters that belong to a hero or an enemy; the others leave it at its
        // default.
        AddRunTime(pipeline.trigger_type_id, {.caches = std::make_shared<TriggerPipelineCache>(),
                                              .trigger_smid = trigger_smid,
                                              .source = source_id,
                                              .target = target_id,
                                              .dict_key = dict_key,
                                              .trigger_config_id = trigger_id,
                                              .node_index = pipeline.event_node_index});
    });
    return trigger_smid;
}

// Gives -1 when there is no runtime for the type, otherwise what the runtime answers.
// AddTriggerRunTime ignores the result, so one pipeline that cannot be filed does not stop the
// next.
int32_t PlayerTriggerDispatch::AddRunTime(int32_t pipeline_type, const PipelineRequest& request) {
    TriggerRuntime* runtime = GetRuntime(pipeline_type);
    return runtime ? runtime->AddTriggerRuntime(request) : -1;
}

// trigger_id must be the one that the trigger was started with: its pipelines tell which runtimes
// to ask. Those then look for trigger_smid, so other starts of the same trigger stay.
void PlayerTriggerDispatch::RemoveTriggerRunTime(int32_t trigger_smid, int32_t trigger_id) {
    const TriggerDataConfigV2VO* trigger = TriggerConfigManagerV2::Instance().GetTriggerConfigVO(trigger_id);
    if (!trigger) return;
    ForEachPipeline(*trigger, [&](const TriggerPipelineConfigV2VO& pipeline) {
        TriggerRuntime* runtime = GetRuntime(pipeline.trigger_type_id);
        if (runtime) runtime->RemoveTriggerRuntimeByTriggerID(trigger_smid);
    });
}

// Takes out a single pipeline by its own id, not by that of its trigger, so the type has to be
// given to find the runtime.
void PlayerTriggerDispatch::RemoveRunTime(int32_t ppline_smid, int32_t trigger_type) {
    if (TriggerRuntime* runtime = GetRuntime(trigger_type)) runtime->RemoveTriggerRuntime(ppline_smid);
}

// The player's session is source and target at once, for a trigger that belongs to the player and
// not to one hero.
void PlayerTriggerDispatch::MakePlayerCardAllLevelPipeline(int32_t trigger_id) {
    AddTriggerRunTime(session_id_, session_id_, trigger_id);
}

void PlayerTriggerDispatch::MakeEndlessSkillPipeline(std::span<const int32_t> endless_skills,
                                                     int32_t caster_id) {
    // One skill can bring several triggers. Their ids are dropped, so the caller gets nothing to
    // remove them by.
    for (const int32_t skill : endless_skills) {
        for (const int32_t trigger :
             BattleConfigManager::Instance().GetSecretDictionTalentInBattleTriggers(skill)) {
            AddTriggerRunTime(caster_id, caster_id, trigger);
        }
    }
}

void PlayerTriggerDispatch::MakePetEquipPipeline(const PlayerPetInGameVO* pet, int32_t pet_caster_id) {
    if (!pet) return;
    // The base trigger of a piece goes before its other one, and the suit triggers follow after
    // the pieces. An id that has no config starts nothing and does not stop the rest.
    for (const BattlePetEquipVO& equipment : pet->equip_list.GetReadOnlyArray()) {
        AddTriggerRunTime(pet_caster_id, pet_caster_id, equipment.base_trigger_id);
        AddTriggerRunTime(pet_caster_id, pet_caster_id, equipment.trigger_id);
    }
    for (const int32_t trigger : pet->equip_suit_buff_list.GetReadOnlyArray()) {
        AddTriggerRunTime(pet_caster_id, pet_caster_id, trigger);
    }
}

// The starters for pet, buff shop, map skin and guild work alike: the caster is source and target,
// no key is given, and the id of the started trigger is dropped.
void PlayerTriggerDispatch::MakePetPassiveBuffPipeline(int32_t trigger_id, int32_t pet_caster_id) {
    AddTriggerRunTime(pet_caster_id, pet_caster_id, trigger_id);
}

// Ornaments have no caster of their own, so the session takes that place.
void PlayerTriggerDispatch::MakeOrnamentBuffPipeline(std::span<const int32_t> triggers) {
    for (const int32_t trigger : triggers) AddTriggerRunTime(session_id_, session_id_, trigger);
}

void PlayerTriggerDispatch::MakeBuffShopPipeline(int32_t trigger_id, int32_t buff_shop_caster_id) {
    AddTriggerRunTime(buff_shop_caster_id, buff_shop_caster_id, trigger_id);
}

void PlayerTriggerDispatch::MakeMapSkinBuffPipeline(int32_t trigger_id, int32_t map_skin_caster_id) {
    AddTriggerRunTime(map_skin_caster_id, map_skin_caster_id, trigger_id);
}

void PlayerTriggerDispatch::MakeGuildBuffPipeline(int32_t trigger_id, int32_t guild_caster_id) {
    AddTriggerRunTime(guild_caster_id, guild_caster_id, trigger_id);
}

// An id below 1 means that there is no trigger and gives -1 without a lookup. Here source and
// target differ: the caster gives it and the player receives it.
int32_t PlayerTriggerDispatch::MakeHykesPipeline(int32_t trigger_id, int32_t hykes_caster_id) {
    return trigger_id < 1 ? -1 : AddTriggerRunTime(hykes_caster_id, session_id_, trigger_id);
}

// The caster is also the key, which sets this apart from the starters for the player as a whole.
void PlayerTriggerDispatch::MakeEnemyAddPipeline(int32_t trigger_id, int32_t caster_id) {
    AddTriggerRunTime(caster_id, caster_id, trigger_id, caster_id);
}

int32_t PlayerTriggerDispatch::MakeLoadEquipmentPipeline(int32_t trigger_id, int32_t source_id,
                                                         int32_t hero_smid) {
    // Registered before the start, so the source is known by the time a pipeline of the equipment
    // can ask for it.
    TriggerGameManager::Instance().AddSourceDB(source_id);
    return AddTriggerRunTime(source_id, hero_smid, trigger_id, hero_smid);
}

// Starts just as equipment does, with the hero as target and key, but does not register the
// source. The caller must keep the returned id to remove the trigger later.
int32_t PlayerTriggerDispatch::MakeHeroPassiveSkillPipeline(int32_t trigger_id, int32_t source_id,
                                                            int32_t hero_smid) {
    return AddTriggerRunTime(source_id, hero_smid, trigger_id, hero_smid);
}

int32_t PlayerTriggerDispatch::MakeHeroFetterTriggerPipeline(int32_t trigger_id, int32_t source_id,
                                                             int32_t hero_smid) {
    return AddTriggerRunTime(source_id, hero_smid, trigger_id, hero_smid);
}

// The hero is source, target and key in one, and the id is dropped.
void PlayerTriggerDispatch::MakeHeroBornBuffPipeline(int32_t trigger_id, int32_t hero_smid) {
    AddTriggerRunTime(hero_smid, hero_smid, trigger_id, hero_smid);
}

void PlayerTriggerDispatch::MakeHeroSkillUseTrigger(int32_t trigger_id, int32_t hero_smid) {
    AddTriggerRunTime(hero_smid, hero_smid, trigger_id, hero_smid);
}

// Events. Each brings the values that its nodes read by their ports.

TriggerRuntime* PlayerTriggerDispatch::GetRuntime(int32_t type) {
    // A negative type becomes a very large number, -1 for instance 4294967295, so one comparison
    // covers both ends. Before Init the list is empty and no type is found.
    const auto at = static_cast<uint32_t>(type);
    return at < runtime_list_.size() ? &runtime_list_[at] : nullptr;
}

// Runs the pipelines of a type at once. key_unit is the hero or enemy that the event is filed
// under, or -1 when it concerns the player as a whole. The order of the values is the order of the
// ports, so changing it in a caller changes what existing graphs read.
template <class... Values>
void PlayerTriggerDispatch::Raise(TriggerType::Type type, int32_t key_unit, const Values&... values) {
    if (TriggerRuntime* runtime = GetRuntime(type)) runtime->OnTriggerRun(key_unit, values...);
}

template <class... Values>
void PlayerTriggerDispatch::RaiseNextFrame(TriggerType::Type type, int32_t key_unit,
                                           const Values&... values) const {
    // The values are copied, because the references would be gone by the next frame. Instead of
    // this dispatch the session id is kept, and the player is looked up again then, so nothing
    // happens if he has left.
    DelayFrameManager::Instance().AddAction(TimeUtils::GetCurrentTimeIndex() + 1, [=, id = session_id_] {
        if (PlayerInGameVO* player = PlayerInGameManager::GetPlayer(id)) {
            player->trigger_dispatch.Raise(type, key_unit, values...);
        }
    });
}

// Filed under the attacking hero, though the target comes first among the values.
void PlayerTriggerDispatch::DoTriggerHeroOnMakeDamage(int32_t hero_smid, int32_t target_smid,
                                                      const BigInt& target_config_hp, const BigInt& damage,
                                                      int32_t commond_type_value, int32_t attack_count) {
    Raise(TriggerType::HERO_AFTER_MAKE_DAMAGE, hero_smid, target_smid, target_config_hp, damage, hero_smid,
          commond_type_value, attack_count);
}

// A hero who has left the field by now raises nothing.
void PlayerTriggerDispatch::DoHeroOnSpellSkill(int32_t hero_smid) {
    if (IsOnField(hero_smid)) Raise(TriggerType::HERO_SPELL_SKILL, hero_smid, hero_smid);
}

void PlayerTriggerDispatch::DoHeroOnDoAttack(int32_t hero_smid, const BigInt& damage, int32_t target_smid) {
    Raise(TriggerType::HERO_NORMAL_ATTACK, hero_smid, hero_smid, target_smid, damage);
}

void PlayerTriggerDispatch::DoHeroOnKillEnemy(int32_t hero_smid, int32_t attack_type, int32_t enemy_smid) {
    Raise(TriggerType::HERO_KILL_ENEMY, hero_smid, hero_smid, enemy_smid, attack_type);
}

// Filed under the enemy that died, not under the hero who killed it; the hero comes first among
// the values.
void PlayerTriggerDispatch::DoTriggerEnemyDead(int32_t hero_smid, int32_t enemy_smid, int32_t enemy_type,
                                               int32_t gold, int32_t soul) {
    Raise(TriggerType::ENEMY_DEAD, enemy_smid, hero_smid, enemy_smid, enemy_type, gold, soul);
}

void PlayerTriggerDispatch::DoTriggerHeroOnGround(int32_t hero_smid) {
    RaiseNextFrame(TriggerType::HERO_ON_GROUND, hero_smid, hero_smid, true);
}

// Leaving uses the same type as arriving and differs in the last value, false instead of true.
// Both wait a frame, so they keep the same delay.
void PlayerTriggerDispatch::DoTriggerHeroOutGround(int32_t hero_smid) {
    RaiseNextFrame(TriggerType::HERO_ON_GROUND, hero_smid, hero_smid, false);
}

void PlayerTriggerDispatch::DoFetterOnActive(int32_t fetter_id, std::span<const int32_t> hero_compose,
                                             bool is_ready) {
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id_);
    if (!player) return;
    const FettersDataVO* bond = HeroConfigManager::Instance().GetFettersDataVOByIndex(fetter_id);
    // A bond without config still raises the event, with colour 0. The list of heroes is taken
    // now, from those who are on the field at this moment.
    Raise(TriggerType::FETTER_ON_READY, -1, fetter_id, bond ? bond->fetters_colour : 0, session_id_,
          HeroesOf(*player, hero_compose), is_ready);
}

void PlayerTriggerDispatch::DoHeroOnHeroEquipmentItem(int32_t hero_smid, int32_t item_smid,
                                                      int32_t item_level, int32_t item_config_id) {
    // Putting on waits for the next frame, while taking off is raised at once. In a swap at frame
    // 10 the graphs hear of the old item leaving in frame 10 and of the new one in frame 11.
    RaiseNextFrame(TriggerType::EQUIP_ITEM, hero_smid, item_smid, item_level, hero_smid, true,
                   item_config_id);
}

void PlayerTriggerDispatch::DoHeroOnHeroUnEquipmentItem(int32_t hero_smid, int32_t item_smid,
                                                        int32_t item_level, int32_t item_config_id) {
    Raise(TriggerType::EQUIP_ITEM, hero_smid, item_smid, item_level, hero_smid, false, item_config_id);
}

// Called by the wave event that Init listens to. The wave comes before the session among the
// values, unlike in the other events of the player.
void PlayerTriggerDispatch::DoPlayerOnWave(int32_t wave) {
    Raise(TriggerType::BATTLE_WAVE, -1, wave, session_id_);
}

// Filed under the enemy that was hurt, as its death is, so what waits for one enemy is kept apart
// by its id.
void PlayerTriggerDispatch::DoEnemyHurt(int32_t hero_smid, int32_t enemy_smid, const BigInt& damage,
                                        int32_t attack_type) {
    Raise(TriggerType::ENEMY_HURT, enemy_smid, hero_smid, enemy_smid, damage, attack_type);
}

void PlayerTriggerDispatch::DoHeroUpLevel(int32_t hero_smid) {
    Raise(TriggerType::HERO_LEVEL_UP, hero_smid, hero_smid);
}

void PlayerTriggerDispatch::DoPlayerHeroShopRefresh() {
    Raise(TriggerType::PLAYER_REFRESH_HERO_SHOP, -1, session_id_);
}

void PlayerTriggerDispatch::DoPlayerPopulationExpChanged(int32_t exp, int32_t soul) {
    Raise(TriggerType::PLAYER_POPULATION_EXP, -1, session_id_, exp, soul);
}

void PlayerTriggerDispatch::DoPlayerPvpHpChanged() {
    Raise(TriggerType::PLAYER_PVP_HP, -1, session_id_);
}

// Filed under the hero who owns the summon. Up to the damage the values match those of a hero's
// own hit; then the summon is put in, so counted from 0 the hero moves from 3 to 4, the attack
// type from 4 to 5 and the attack count from 5 to 6.
void PlayerTriggerDispatch::DoTriggerSummonAfterMakeDamage(int32_t hero_smid, int32_t summon_smid,
                                                           int32_t target_smid,
                                                           const BigInt& target_config_hp,
                                                           const BigInt& damage, int32_t commond_type_value,
                                                           int32_t attack_count) {
    Raise(TriggerType::SUMMON_AFTER_MAKE_DAMAGE, hero_smid, target_smid, target_config_hp, damage,
          summon_smid, hero_smid, commond_type_value, attack_count);
}

// The key is the hero, so it is his triggers that hear of it; the summon is just a value.
void PlayerTriggerDispatch::DoTriggerSummonDead(int32_t hero_smid, int32_t summon_smid) {
    Raise(TriggerType::SUMMON_DEAD, hero_smid, hero_smid, summon_smid);
}

void PlayerTriggerDispatch::DoPlayerBuyBlackStoreEquipment(int32_t equip_item_smid, int32_t item_level,
                                                           int32_t item_config_id, int32_t use_gold) {
    Raise(TriggerType::PLAYER_BUY_EQUIP, -1, session_id_, equip_item_smid, item_level, item_config_id,
          use_gold);
}

void PlayerTriggerDispatch::DoHeroOnSpellSkillToGround(int32_t hero_smid, int32_t ditai_index,
                                                       bool target_has_hero, int32_t target_hero_smid) {
    // The same rule as in DoHeroOnSpellSkill: without the casting hero on the field there is no
    // event.
    if (!IsOnField(hero_smid)) return;
    Raise(TriggerType::HERO_SPELL_SKILL_TO_GROUND, hero_smid, hero_smid, ditai_index, target_has_hero,
          target_hero_smid);
}

// Called by the buff manager when the population buff changes. It runs no trigger and just tells
// the listeners of the target to update; the unnamed parameters are there to fit the callback.
void PlayerTriggerDispatch::OnPopulationLimit(int32_t, int32_t target_smid, Fixed, bool) {
    EVENT_DEFINE::POPULATION_DATA_UPDATE(target_smid).Raise();
}

// Reads from the memory that the pipelines write to. A value is found by trigger and memory id
// together, so triggers can use the same memory id without mixing.
bool PlayerTriggerDispatch::TryGetMemoryStorage(int32_t trigger_smid, int32_t memory_id, Fixed& value) const {
    return memory_->TryGetMemoryStorage(trigger_smid, memory_id, value);
}

// The condition for placing heroes.

void PlayerTriggerDispatch::BattleConditionInit(int32_t ppline_id) {
    // Drops the old condition with its cache and its remembered question, or an answer for the old
    // one could be taken for the new.
    BattleConditionClear();
    battle_condition_cache_ = std::make_shared<TriggerPipelineCache>();
    battle_condition_id_ = ppline_id;
    const TriggerDataConfigV2VO* trigger = TriggerConfigManagerV2::Instance().GetTriggerConfigVO(ppline_id);
    if (!trigger) return;
    ForEachPipeline(*trigger, [&](const TriggerPipelineConfigV2VO& pipeline) {
        const bool is_condition = pipeline.trigger_type_id == TriggerType::HERO_BEFORE_ON_GROUND;
        // The first pipeline of this type wins and later ones are ignored. The pointer looks into
        // the config, which therefore has to stay loaded.
        if (is_condition && !battle_condition_.Get()) battle_condition_ = &pipeline;
    });
    // The trigger is also started in the usual way, so its other pipelines get their events.
    AddTriggerRunTime(session_id_, session_id_, ppline_id);
}

// Builds what a real run and a preview have in common. Caches, memory and limits are left unset,
// and the caller must fill them in before it runs the pipeline. The ids are fixed ones, so the
// answer lies at a known place in the memory and asking takes no new id.
PipelineStart PlayerTriggerDispatch::ConditionStart(const TriggerPipelineConfigV2VO& condition,
                                                    int32_t skin_id, const HeroDataVO& hero) const {
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id_);
    // Without a player the condition sees level and quality 0.
    const int32_t level = player ? player->GetHeroLevel(skin_id) : 0;
    const int32_t quality = player ? player->GetHeroQuality(skin_id) : 0;
    return {.kind = PipelineStart::Kind::Once,
            .game_mode = game_mode_,
            .session_id = session_id_,
            .trigger_type = TriggerType::HERO_BEFORE_ON_GROUND,
            .smid = BATTLE_CONDITION_INIT_SMID,
            .trigger_smid = BATTLE_CONDITION_SMID,
            .trigger_config_id = battle_condition_id_,
            .pipeline_target_smid = session_id_,
            .node_index = condition.event_node_index,
            .source_data = std::make_shared<std::vector<TriggerValue>>(
                std::vector<TriggerValue>{session_id_, skin_id, hero.hero_style,
                                          NormalAttackBits(hero.attack_type), level, quality, hero.colour})};
}

// The result is not the answer but the id under which to look it up in the memory. The list of
// heroes is not passed to the pipeline; it just shows whether the field has changed since the last
// question.
int32_t PlayerTriggerDispatch::BattleConditionDoPipeline(int32_t skin_id,
                                                         const tolvi::FixedArray<int32_t>& hero_list) {
    // For the same skin and the same heroes the pipeline is not run again, as the earlier answer
    // is still in the memory.
    if (skin_id == last_skin_id_ && hero_list.IsSame(cache_hero_list_)) return BATTLE_CONDITION_SMID;
    last_skin_id_ = skin_id;
    cache_hero_list_ = hero_list;
    const TriggerPipelineConfigV2VO* condition = battle_condition_;
    if (!condition) return BATTLE_CONDITION_SMID;
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(skin_id);
    if (!hero) return -1;

    PipelineStart start = ConditionStart(*condition, skin_id, *hero);
    // The real run works on the lasting cache, the shared memory and the limits of the world, so
    // it leaves its traces there.
    start.caches = battle_condition_cache_;
    start.memory = memory_;
    start.limits = &engine::World::Own<TriggerRunLimits>();
    std::make_shared<TriggerPipelineInstanceV2>(start)->DoPipeline();
    return BATTLE_CONDITION_SMID;
}

// Asks the condition without touching the state of the battle. No condition and an unknown skin
// also give false, so the result does not tell these from a refusal.
bool PlayerTriggerDispatch::PreviewBattleCondition(int32_t skin_id) const {
    const TriggerPipelineConfigV2VO* condition = battle_condition_;
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(skin_id);
    if (!condition || !hero) return false;

    // The pipeline gets the address of this local, so a preview must be over when the method
    // returns.
    TriggerRunLimits limits;
    PipelineStart start = ConditionStart(*condition, skin_id, *hero);
    start.kind = PipelineStart::Kind::Preview;
    start.caches = std::make_shared<TriggerPipelineCache>();
    // A memory of its own, made from the real one, takes what the pipeline stores, and the answer
    // is read from there below.
    start.memory = std::make_shared<TriggerMemory>(memory_.get());
    start.limits = &limits;
    std::make_shared<TriggerPipelineInstanceV2>(start)->DoPipeline();
    Fixed answer;
    start.memory->TryGetMemoryStorage(BATTLE_CONDITION_SMID, BATTLE_CONDITION_MEM_KEY, answer);
    // Exactly 1 means yes; another number counts as no.
    return answer == 1;
}

void PlayerTriggerDispatch::BattleConditionClear() {
    battle_condition_ = nullptr;
    // Resetting the last skin and the list makes the next question run anew.
    battle_condition_id_ = -1;
    battle_condition_cache_.reset();
    last_skin_id_ = -1;
    cache_hero_list_ = {};
}

void PlayerTriggerDispatch::SkillEditorDoPipeline(int32_t skill_ppline_id, int32_t hero_smid,
                                                  int32_t target_id) {
    // A skill without an action has -1 here.
    if (skill_ppline_id == -1) return;
    const TriggerPipelineConfigV2VO* action =
        TriggerConfigManagerV2::Instance().GetSkillActionConfigVO(skill_ppline_id);
    if (!action) return;
    // Taken after the checks, so a skill without an action uses up no ids. A new trigger id for
    // each cast keeps its values in the shared memory apart from those of earlier ones.
    const int32_t smid = NewTriggerId();
    const int32_t trigger_smid = NewTriggerId();
    // One cache serves the skill actions of this player, so what the last one left has to go
    // before this one reads.
    skill_cache_->Clear();
    // Has to outlive the pipeline below. That is a temporary and gives up its hold on the values
    // at the end of its statement, so the event can then see whether something else still keeps
    // them.
    const SkillEvent event(hero_smid, target_id);
    TriggerPipelineInstanceV2({.kind = PipelineStart::Kind::Once,
                               .game_mode = game_mode_,
                               .session_id = session_id_,
                               .trigger_type = TriggerType::SKILL_EDITOR,
                               .smid = smid,
                               .trigger_smid = trigger_smid,
                               .trigger_config_id = skill_ppline_id,
                               .pipeline_target_smid = target_id,
                               .node_index = action->event_node_index,
                               .source_data = event.values,
                               .caches = skill_cache_,
                               .memory = memory_,
                               .limits = &engine::World::Own<TriggerRunLimits>()})
        .DoPipeline();
}

}  // namespace game
