#include "battle/combat/skills/skill_events.h"

#include <algorithm>
#include <cstddef>

#include "base/lazy_state_machine_guid_utils.h"
#include "battle/combat/attack/attack_commond_utils.h"
#include "battle/combat/effect_events.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/physics/mutlt_phyics_manager.h"
#include "battle/combat/skills/skill_in_game_manager.h"
#include "battle/combat/soldiers/soldier_system.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/show.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "config/constants/two_int.h"
#include "config/managers/heroes/skill_config_manager.h"

// What skills can do, by the kinds of the table at the end.
namespace game {

using engine::Fixed;
using engine::FixedVec2;
using engine::FixedVec3;
using Hero = engine::Shared<BasicHero>;
using UnitIds = engine::PoolVector<int32_t>;

namespace {

// Events that do one thing, once.

// Runs a skill action of the hero on each of them. Any may end with the hero's removal.
void DoOnAll(const SpellSkillVO& cast, int32_t skill_action, const UnitIds& targets) {
    for (const int32_t target : targets) {
        PlayerInGameVO* player = PlayerInGameManager::GetPlayer(cast.player_session_id);
        if (!cast.hero() || !player) return;
        player->trigger_dispatch.SkillEditorDoPipeline(skill_action, cast.hero_smid, target);
    }
}

void MakeDamage(const SpellSkillVO& cast, const SkillConfigActionVO&, const FSkillMakeDamageEventVO& vo) {
    DoOnAll(cast, vo.skill_damage_id, cast.GetSelectRange(vo.select_range_id));
}

void MakeBullet(const SpellSkillVO& cast, const SkillConfigActionVO&, const FSkillMakeBulletEventVO& vo) {
    const Hero hero = cast.hero();
    if (!hero) return;
    const int32_t target = hero->firstSkillEnemyTarget();
    if (target != -1 && ECSDataManager::Instance().unitTransformDataDict.ContainsKey(target)) {
        DoOnAll(cast, vo.skill_damage_id, {target});
    }
}

// The latest first. The table names units, not kinds of heroes: every client agrees on that.
UnitIds NamedHeroesAround(const BasicHero& hero, const FSkillAddBuffEventVO& vo) {
    UnitIds found;
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(hero.player_session_id);
    if (!player) return found;
    for (const int32_t smid : player->heroInBattleSMID.GetReadOnlyArray()) {
        const Hero other = BasicHeroManager::Instance().GetHero(smid);
        if (!other || !Has(vo.hero_ids, smid)) continue;
        const bool is_near = SquaredDistance(hero.hero_2dpos(), other->hero_2dpos()) <= vo.range * vo.range;
        if (vo.range == -1 || is_near) found.push_back(smid);
    }
    std::reverse(found.begin(), found.end());
    return found;
}

UnitIds BuffTargets(const SpellSkillVO& cast, const BasicHero& hero, const FSkillAddBuffEventVO& vo) {
    enum TargetType : int32_t { SELF, FIRST_TARGET, ALL_TARGETS, SELECTION, NAMED_HEROES, ALL_ENEMIES };
    switch (vo.target_type) {
        case SELF:
            return {cast.hero_smid};
        case FIRST_TARGET:
            if (const int32_t target = hero.firstSkillEnemyTarget(); target != -1) return {target};
            return {};
        case ALL_TARGETS:
            return {hero.attack_enemy_targets.begin(), hero.attack_enemy_targets.end()};
        case SELECTION:
            return cast.GetSelectRange(vo.select_range_id);
        case NAMED_HEROES:
            return NamedHeroesAround(hero, vo);
        case ALL_ENEMIES: {
            const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
            // Besiegers are out of reach.
            const SoldierSystem* soldiers =
                IsMode(mode, ModeFamily::bsyz) ? nullptr : SoldierSystem::Of(mode);
            if (!soldiers) return {};
            const auto enemies = soldiers->GetAllSoilder();
            return {enemies.begin(), enemies.end()};
        }
        default:
            return {};
    }
}

void AddBuff(const SpellSkillVO& cast, const SkillConfigActionVO&, const FSkillAddBuffEventVO& vo) {
    if (const Hero hero = cast.hero()) DoOnAll(cast, vo.buff_id, BuffTargets(cast, *hero, vo));
}

void Summon(const SpellSkillVO& cast, const SkillConfigActionVO&, const FSummonSoilderEventVO& vo) {
    if (const Hero hero = cast.hero()) hero->SummonBySkill(vo);
}

void SpellSkill(const SpellSkillVO& cast, const SkillConfigActionVO&, const FSkillSpellSkillVO& vo) {
    if (const Hero hero = cast.hero())
        SkillInGameManager::Instance().AutoSpellSkill(*hero, vo.skill_id, 1, -1);
}

void DoAction(const SpellSkillVO& cast, const SkillConfigActionVO&, const FSkillDoActionVO& vo) {
    constexpr int32_t shorten_cooldown = 0;
    const Hero hero = cast.hero();
    if (hero && vo.action_type == shorten_cooldown) hero->CDReduction(ItemAt(vo.action_args, 0));
}

void UseTrigger(const SpellSkillVO& cast, const SkillConfigActionVO&, const FSkillFUseTriggerEventVO& vo) {
    const Hero hero = cast.hero();
    PlayerInGameVO* player = hero ? PlayerInGameManager::GetPlayer(hero->player_session_id) : nullptr;
    if (player) player->trigger_dispatch.MakeHeroSkillUseTrigger(vo.trigger_id, cast.hero_smid);
}

// For the screens.

void PlayEffect(const SpellSkillVO& cast, const SkillConfigActionVO& config,
                const FSkillPlayEffectEventVO& vo) {
    ShowLive(EVENT_DEFINE::EVENT_SKILL_PLAY_SKILL_EFFECT, config, TableRow<FSkillPlayEffectEventVO>{&vo},
             cast.start_self_pos, cast.start_target_pos, cast.skill_start_frame,
             TwoInt{cast.hero_smid, cast.pos_target_id});
}

void PlayPartEffect(const SpellSkillVO& cast, const SkillConfigActionVO& config,
                    const FPlayDPEffectEventVO& vo) {
    ShowLive(EVENT_DEFINE::EVENT_SKILL_PLAY_DP_EFFECT, config, TableRow<FPlayDPEffectEventVO>{&vo},
             cast.skill_start_frame, cast.hero_smid);
}

void PlayBulletEffect(const SpellSkillVO& cast, const SkillConfigActionVO& config,
                      const FSkillBulletEffectEventVO& vo) {
    ShowLive(EVENT_DEFINE::EVENT_SKILL_PLAY_BULLET_EFFECT, config, TableRow<FSkillBulletEffectEventVO>{&vo},
             cast.pos_target_id, cast.start_self_pos, cast.start_target_pos, cast.skill_start_frame);
}

void PlaySoundFX(const SpellSkillVO&, const SkillConfigActionVO&, const FPlaySoundFXEventVO& vo) {
    ShowLive(EVENT_DEFINE::EVENT_SOUND_PLAY_SFX, vo.sound_fx_id);
}

template <auto Row, auto Do>
class OneTimeEvent final : public FSkillEventInstance {
  public:
    using FSkillEventInstance::FSkillEventInstance;

  private:
    void OnTrigger() override {
        if (const auto* vo = (SkillConfigManager::Instance().*Row)(config.event_array_index)) {
            Do(Owner, config, *vo);
        }
    }
};

// Events that last.

// Holds whoever is in an area, from the second frame after its begin on.
class FSelectRangeInstance final : public FSkillEventInstance {
  public:
    FSelectRangeInstance(SpellSkillVO& owner, const SkillConfigActionVO& config)
        : FSkillEventInstance(owner, config),
          range_smid_(tolvi::LazyStateMachineGuidUtils::GetGUID(tolvi::GUID_TYPE_DEFINE::GUID_TYPE_HYKES)),
          event_vo_(SkillConfigManager::Instance().GetSelectRangeVO(config.event_array_index)) {
        if (const Hero hero = owner.hero()) is_blue_team_ = hero->is_blue_team;
    }

  private:
    void OnTrigger() override {
        if (!event_vo_ || !Owner.hero()) return;
        EVENT_DEFINE::ON_COLLISION_SKILL(range_smid_)
            .Listen(engine::Bind<&FSelectRangeInstance::OnCollision>(this));
        EVENT_DEFINE::ON_SEPARATION_SKILL(range_smid_)
            .Listen(engine::Bind<&FSelectRangeInstance::OnSeparation>(this));
        MakeArea();
        Owner.SetSelectRange(event_vo_->range_id, enemy_targets_);
        is_watching_ = true;
    }

    void MakeArea() const {
        enum RangeType : int32_t { CIRCLE, SECTOR, RECTANGLE };
        const FixedVec2 forward = Normalized(Owner.start_target_pos - Owner.start_self_pos).XZ();
        const FixedVec3 from = event_vo_->fellow_target ? Owner.start_target_pos : Owner.start_self_pos;
        const FixedVec2 start = from.XZ() + FixedVec2{event_vo_->offset_x, event_vo_->offset_z};
        const Fixed first = ItemAt(event_vo_->args, 0);
        const Fixed second = ItemAt(event_vo_->args, 1);
        const CustomUserData user_data{range_smid_, CustomUserData::TYPE_SKILL_MANAGER, is_blue_team_};
        MutltPhyicsManager& physics = MutltPhyicsManager::Instance();
        switch (event_vo_->range_type) {
            case CIRCLE:
                return physics.CreatorCircleBody(first, start, user_data, false);
            case SECTOR:
                return physics.CreatorSectorBody(second, first, start, forward, user_data);
            case RECTANGLE:
                return physics.CreatorRectBody(first, second, start + forward * (first / 2), forward,
                                               user_data);
            default:
                return;
        }
    }

    void OnFinish() override { Clear(); }
    void OnStop() override { Clear(); }
    void Clear() {
        if (!is_watching_) return;
        EVENT_DEFINE::ON_COLLISION_SKILL(range_smid_)
            .Ignore(engine::Bind<&FSelectRangeInstance::OnCollision>(this));
        EVENT_DEFINE::ON_SEPARATION_SKILL(range_smid_)
            .Ignore(engine::Bind<&FSelectRangeInstance::OnSeparation>(this));
        MutltPhyicsManager::Instance().RemoveBody(range_smid_, is_blue_team_);
        Owner.ClearSelectRange(event_vo_->range_id);
    }

    void OnCollision(int32_t smid) { enemy_targets_->insert(smid); }
    void OnSeparation(int32_t smid) { enemy_targets_->erase(smid); }

    const int32_t range_smid_;
    const FSelectRangeEventVO* const event_vo_;
    const SpellSkillVO::Targets enemy_targets_ = engine::MakePooled<SpellSkillVO::TargetIds>();
    bool is_blue_team_ = true;
    bool is_watching_ = false;
};

// Holds whom the skill was cast at.
class FSelectTargetInstance final : public FSkillEventInstance {
  public:
    using FSkillEventInstance::FSkillEventInstance;

  private:
    int32_t SelectedId() const {
        const auto* vo = SkillConfigManager::Instance().GetSelectTargetVO(config.event_array_index);
        return FieldOf(vo, &FSelectTargetEventVO::range_id);
    }
    void OnTrigger() override {
        const int32_t target = Owner.custom_target_id;
        if (target < 1 || !ECSDataManager::Instance().soliderHpDataDict.ContainsKey(target)) return;
        Owner.SetSelectRange(SelectedId(),
                             engine::MakePooled<SpellSkillVO::TargetIds>(SpellSkillVO::TargetIds{target}));
    }
    void OnFinish() override { Owner.ClearSelectRange(SelectedId()); }
};

// A hero who casts does nothing else until this ends. When the cast is stopped, somebody else decides what
// the hero does.
class FMakePlayAnimationInstance final : public FSkillEventInstance {
  public:
    using FSkillEventInstance::FSkillEventInstance;

  private:
    const std::string& AnimationName() const {
        return FieldOf(SkillConfigManager::Instance().GetPlayAnimationVO(config.event_array_index),
                       &FSkillPlayAnimationEventVO::animation_name);
    }
    void OnTrigger() override {
        std::string name = AnimationName();
        for (char& letter : name) {
            if (letter >= 'A' && letter <= 'Z') letter = static_cast<char>(letter - 'A' + 'a');
        }
        const Hero hero = Owner.hero();
        if (hero && name != "empty") hero->PlayAnimation(name);
    }
    void OnFinish() override {
        const Hero hero = Owner.hero();
        if (!hero) return;
        hero->StopAnimation(AnimationName());
        hero->SetState(BasicHero::HERO_STATE_STAND);
    }
};

template <class Event>
std::unique_ptr<FSkillEventInstance> Make(SpellSkillVO& owner, const SkillConfigActionVO& config) {
    return std::make_unique<Event>(owner, config);
}
template <auto Row, auto Do>
constexpr auto Once = &Make<OneTimeEvent<Row, Do>>;

using Table = SkillConfigManager;
constexpr decltype(&Make<FSelectRangeInstance>) kinds[] = {
    Once<&Table::GetMakeDamageVO, MakeDamage>,
    Make<FSelectRangeInstance>,
    Make<FMakePlayAnimationInstance>,
    Once<&Table::GetPlayEffectVO, PlayEffect>,
    Once<&Table::GetSummonSoilderVO, Summon>,
    Once<&Table::GetAddBuffVO, AddBuff>,
    Once<&Table::GetMakeBulletVO, MakeBullet>,
    nullptr,
    nullptr,
    Once<&Table::GetPlayDPEffectVO, PlayPartEffect>,
    Once<&Table::GetSkillBulletEffectVO, PlayBulletEffect>,
    Once<&Table::GetSpellSkillVO, SpellSkill>,
    Once<&Table::GetDoActionSkillVO, DoAction>,
    Once<&Table::GetFSkillFUseTriggerEventVO, UseTrigger>,
    Once<&Table::GetFPlaySoundFXEventVO, PlaySoundFX>,
    Make<FSelectTargetInstance>,
};

}  // namespace

std::unique_ptr<FSkillEventInstance> MakeSkillEvent(int32_t type, SpellSkillVO& owner,
                                                    const SkillConfigActionVO& config) {
    const auto kind = static_cast<size_t>(type);
    return kind < std::size(kinds) && kinds[kind] ? kinds[kind](owner, config) : nullptr;
}

}  // namespace game
