#include "ui/battle/effects/battle_requests.h"

#include <algorithm>
#include <array>
#include <string_view>

#include "app/services/sound_play_manager.h"
#include "battle/combat/effect_events.h"
#include "battle/combat/soldiers/pvp_soldier_events.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/play_effect.h"
#include "battle/modes/pvp_random_events.h"
#include "battle/players/formation_events.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "config/constants/sound_define.h"
#include "config/constants/two_int.h"
#include "config/managers/heroes/magic_formation_config_manager.h"
#include "config/records/heroes.h"
#include "config/records/skills.h"
#include "ui/battle/effects/battle_effects.h"
#include "ui/battle/effects/drops.h"
#include "ui/battle/effects/effect_places.h"
#include "ui/battle/effects/flights.h"
#include "ui/battle/effects/view_random.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/field/range_events.h"
#include "ui/battle/units/hero_mode_manager.h"
#include "ui/battle/units/pet_model_manager.h"

namespace game {

using engine::Fixed;
using engine::FixedVec3;
using engine::Vec3;

namespace {

constexpr float usual_seconds = 2;
constexpr float above_ground = 1;

Vec3 World(FixedVec3 place) {
    return BattleField::Instance().ToWorld(place);
}
void Play(std::string_view address, Vec3 place, float seconds = usual_seconds) {
    BattleEffects::Instance().Play({.address = address, .place = place, .seconds = seconds});
}

// ---- somewhere

void PlayAt(std::string_view address, FixedVec3 place) {
    Play(address, World(place));
}
void PlayForTime(std::string_view address, FixedVec3 place, Fixed seconds) {
    constexpr Fixed flash = 1;
    BattleEffects::Instance().Play(
        {.address = address, .place = World(place), .seconds = seconds.ToFloat(), .lasts = seconds > flash});
}
void PlayOnTarget(std::string_view address, FixedVec3 place, int32_t target) {
    const Vec3 foot = FootOf(target).value_or(World(place));
    Play(address, {foot.x, above_ground, foot.z});
}
void PlayBond(int32_t color, FixedVec3 place) {
    SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_jibandacheng);
    constexpr std::array bonds = {"FX/Fetter/jiban_lan", "FX/Fetter/jiban_zi", "FX/Fetter/jiban_huang"};
    if (color < 0 || color >= static_cast<int32_t>(bonds.size())) return;
    Play(bonds[static_cast<size_t>(color)], World(place));
}
void PlayExchange(FixedVec3 place) {
    SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_jibandacheng);
    Play("FX/zhandou/hlkc_huanren_tx", World(place));
}
void PlayLevelUp(FixedVec3 place) {
    constexpr Vec3 above_pad = {0, 0.3f, 0};
    BattleEffects::Instance().Play(
        {.address = "FX/LevelUp/cj_shengxing", .place = World(place) + above_pad, .size = 1.3f});
}
void PlayGuide(FixedVec3 place, std::string_view address, bool lasts) {
    BattleEffects::Instance().Play({.address = address,
                                    .place = World(place),
                                    .seconds = lasts ? BattleEffects::for_ever : usual_seconds,
                                    .lasts = lasts,
                                    .tells = true});
}

// ---- on somebody

void PlayOnSoldier(std::string_view address, int32_t smid, Fixed seconds) {
    const std::optional<Vec3> chest = ChestOf(smid);
    if (!chest) return;
    if (EffectLook::Of(address).shape == EffectLook::Shape::Coins) {
        Drops::Instance().Add(Drops::Kind::Coin, *chest, 0);
    } else {
        Play(address, *chest, seconds.ToFloat());
    }
}
void PlayAction(const PlayEffectStruct& effect) {
    // An effect may only last for ever when it follows a unit, and so ends with it.
    const float endless = effect.follow ? BattleEffects::for_ever : usual_seconds;
    BattleEffects::Instance().Play(
        {.address = effect.effect_prefab_path,
         .place = World(effect.transform.Position.Get()),
         .seconds = effect.effect_duration < 0 ? endless : BattleEffects::SecondsOf(effect.effect_duration),
         .follows = effect.follow ? std::optional(effect.target_smid) : std::nullopt,
         .lasts = true});
}
void PlayCharge(const PlayEffectStruct& effect) {
    BattleEffects::Instance().Play(
        {.address = "fx/enemy/cng_zhaohuan_chongneng/cng_zhaohuan_chongneng.prefab",
         .place = World(effect.transform.Position.Get()),
         .seconds = BattleEffects::SecondsOf(effect.effect_duration),
         .follows = effect.target_smid});
}
// The charging effect follows the boss that is charged.
void PlayCharging(const PlayChongnengEffect& charge) {
    const std::optional<Vec3> foot = FootOf(charge.target_smid);
    if (!foot) return;
    BattleEffects::Instance().Play({.address = "fx/enemy/ChongnengEffect/ChongnengEffect.prefab",
                                    .place = *foot,
                                    .seconds = BattleEffects::for_ever,
                                    .follows = charge.target_smid,
                                    .lasts = true,
                                    .waits_for = charge.player_session_id});
}
void PlayFrozen(int32_t smid, std::string_view lasting, std::string_view at_the_end, FixedVec3 place) {
    BattleEffects::Instance().Play({.address = lasting,
                                    .place = World(place),
                                    .seconds = BattleEffects::for_ever,
                                    .follows = smid,
                                    .lasts = true,
                                    .ends_with = at_the_end});
}
void PlayCannonEnemy(int32_t smid) {
    const std::optional<Vec3> foot = FootOf(smid);
    if (foot) Play("fx/hero_skill/common/zhaohuanhuwei_skill.prefab", *foot);
}
// The halo lasts as long as the player reads the description of it.
constexpr std::string_view halo = "fx/buff/zd_buff.prefab";
void PlayHalo(int32_t smid, int32_t, FixedVec3 place) {
    constexpr Vec3 above_head = {0, 1.27f, 0};
    const HeroModel* hero = HeroModeManager::Instance().GetModel(smid);
    BattleEffects::Instance().Play({.address = halo,
                                    .place = (hero ? hero->Head() : World(place)) + above_head,
                                    .seconds = BattleEffects::for_ever,
                                    .follows = smid,
                                    .lasts = true,
                                    .tells = true});
}
void EndHalos() {
    BattleEffects::Instance().End(halo);
}
// ---- on pads

void PlayPadEvent(int32_t pad, std::string_view address, int32_t) {
    BattleEffects::Instance().PlayOnPad(address, pad);
}
void PlayFormation(const MagicFormation& formation) {
    constexpr std::array glows = {"fx/zhen_fa/zhenfa_zi.prefab", "fx/zhen_fa/zhenfa_jin.prefab",
                                  "fx/zhen_fa/zhenfa_hong.prefab"};
    if (!formation) return;
    for (const Anima& anima : formation->animas) {
        const BattleField::Pad* pad = BattleField::Instance().FindPad(anima->ditai_index);
        const MagicAnimaVO* row = MagicFormationConfigManager::Instance().TryGetAnimaVO(anima->config_id);
        if (!pad || !row) continue;
        const Vec3 place = pad->place + Vec3(0, 0.3f, 0);
        Play(row->effect, place);
        if (row->lv >= 0 && row->lv < static_cast<int32_t>(glows.size())) {
            Play(glows[static_cast<size_t>(row->lv)], place);
        }
    }
}
// The more formations work there, the stronger it glows.
void PlayFormationPad(int32_t pad, bool) {
    constexpr std::array glows = {"fx/zhen_fa/quan_02.prefab", "fx/zhen_fa/quan_03.prefab",
                                  "fx/zhen_fa/quan_04.prefab", "fx/zhen_fa/quan_05.prefab"};
    const PlayerInGameVO* player =
        PlayerInGameManager::GetPlayer(BattleUserDBManager::Instance().current_session_id);
    const DiTaiBuff* buffs = player ? player->ditai_has_buff_dict.TryGetRefValue(pad) : nullptr;
    const size_t count = buffs && *buffs ? (*buffs)->magic_formation_buff_list.Count() : 0;
    BattleEffects::Instance().PlayOnPad(count == 0 ? "empty" : glows[(count - 1) % glows.size()], pad);
}

// ---- what flies

// A shot that springs on belongs to its hero, too, but doesn't leave from him.
void Shoot(bool is_hero_make, FixedVec3 from, FixedVec3 to, TableRow<BulletConfigVO> bullet, int32_t source,
           int32_t target) {
    const HeroModel* hero = is_hero_make ? HeroModeManager::Instance().GetModel(source) : nullptr;
    Flights::Instance().ECSInstantiateBullet(*bullet, hero ? hero->GetAttackPosition() : World(from),
                                             World(to), Distance(from, to).ToFloat(), source, target);
}
void PlayLaser(std::string_view address, FixedVec3 from, FixedVec3 to) {
    constexpr Vec3 up = {0, 0.5f, 0};
    Flights::Instance().Launch({.from = World(from) + up,
                                .to = World(to) + up,
                                .curve = Flight::Curve::Beam,
                                .seconds = 1,
                                .color = EffectLook::Of(address).color});
}
// In duels of two and in the abyss the crystal of the castle strikes whoever has reached it.
void PlayCrystal(int32_t, FixedVec3 soldier) {
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    const bool is_duel = battle.is_pvp() && !AreHeroesEqual(battle.current_game_mode) &&
                         GameRandomEventType{battle.pvp_random_event_id} != GameRandomEventType::jing_dian_2;
    if (!is_duel && !battle.is_endless()) return;
    const Vec3 place = World(soldier);
    const auto& castles = BattleField::Instance().Castles();
    const auto nearest = std::ranges::min_element(
        castles, {}, [&](const BattleField::Gate& castle) { return Distance(castle.place, place); });
    if (nearest == castles.end()) return;
    Flights::Instance().Launch(
        {.from = nearest->place + BattleField::castle_crystal,
         .to = place + Vec3(0, above_ground, 0),
         .curve = Flight::Curve::Beam,
         .seconds = 1,
         .color = EffectLook::Of("crystal/blue").color,
         .arrived = [](Vec3 end) { Play("fx/changjing/cj_shuijing_lan_jiguang_hit.prefab", end, 1); }});
}

constexpr Vec3 up = {0, above_ground, 0};
// What is left of an enemy flies to the door on the other side, whose colour it takes there.
void PvpEnemyDeadSoul(const PVP_ENEMY_DEAD_SOULVO& soul) {
    Flights::Instance().Launch(
        {.from = World(soul.start_pos) + up,
         .to = World(soul.end_pos) + up,
         .bend = {0, 15, 0},
         .seconds = 1,
         .color =
             EffectLook::Of(soul.is_blue ? "FX/PvpDead/cj_linghun_lan" : "FX/PvpDead/cj_linghun_hong").color,
         .size = 1.3f,
         .arrived = [is_blue = soul.is_blue](Vec3 end) {
             Play(is_blue ? "FX/PvpDead/cj_fh_hong" : "FX/PvpDead/cj_fh_lan", end - up);
         }});
}
// Straight from one place to another.
void SoulFlying(FixedVec3 from, FixedVec3 to, float waits, float seconds) {
    Flights::Instance().Launch({.from = World(from) + up,
                                .to = World(to) + up,
                                .seconds = seconds,
                                .waits = waits,
                                .color = EffectLook::Of("FX/Soul_eater/chongneng_faqiu").color});
}
// Souls fly to the boss at different times, so that he eats one after the other.
void PvpBossSoulSkill(int32_t frames, const PVP_ENEMY_DEAD_SOULVO& soul) {
    const int32_t waits = frames < 2 ? 0 : RandomUtils::Instance().NextInt(frames / 4, frames);
    SoulFlying(soul.start_pos, soul.end_pos, BattleEffects::SecondsOf(waits), 0.5f);
}
void ChargePet(int32_t session_id, FixedVec3 place) {
    const PetModelManager::PetModel* pet = PetModelManager::Instance().GetModel(session_id);
    if (!pet) return;
    Flights::Instance().Launch({.from = World(place),
                                .to = pet->place + Vec3(0, above_ground, 0),
                                .bend = {0, 4, 0},
                                .seconds = 1.5f,
                                .color = EffectLook::Of("FX/chongneng_faqiu").color,
                                .tells = true,
                                .arrived = [session_id](Vec3) {
                                    EVENT_DEFINE::PET_SET_LOCALSCALE(session_id).Raise();
                                    if (const PlayerInGameVO* owner =
                                            PlayerInGameManager::GetPlayer(session_id))
                                        EVENT_DEFINE::PET_UI_SHOW_SHANDIAN.Queue(owner->is_blue_team);
                                }});
}

void DropEquipment(int32_t, const DropEquipVO& items, FixedVec3 place) {
    const bool is_offer = items.sm_ids.size() > 1;
    Drops::Instance().Add(is_offer ? Drops::Kind::Offer : Drops::Kind::Equipment, World(place),
                          items.max_level);
}
void DropAlchemy(int32_t, const DropEquipVO& items, FixedVec3 place) {
    Drops::Instance().Add(Drops::Kind::Alchemy, World(place), items.max_level);
}
void DropAnima(int32_t, const DropEquipVO& items, FixedVec3 place) {
    // The levels of anima begin with the quality that is purple.
    constexpr int32_t purple = 2;
    Drops::Instance().Add(Drops::Kind::Anima, World(place), items.max_level + purple);
}

// ---- of skills

float LengthOf(const SkillConfigActionVO& action) {
    return BattleEffects::SecondsOf(std::max(1, action.end_frame - action.start_frame));
}
void PlaySkill(const SkillConfigActionVO& action, TableRow<FSkillPlayEffectEventVO> effect, FixedVec3 hero,
               FixedVec3 target, int32_t, const TwoInt& hero_and_target) {
    const Vec3 offset = {effect->effect_offset_x, effect->effect_offset_y, effect->effect_offset_z};
    const Vec3 place = effect->fellow_target ? FootOf(hero_and_target.value2).value_or(World(target))
                                             : FootOf(hero_and_target.value1).value_or(World(hero));
    BattleEffects::Instance().Play({.address = effect->effect_prefab_path,
                                    .place = place + offset,
                                    .seconds = LengthOf(action),
                                    .size = 1.8f});
}
void PlayOnCaster(const SkillConfigActionVO& action, TableRow<FPlayDPEffectEventVO> effect, int32_t,
                  int32_t hero) {
    const std::optional<Vec3> foot = FootOf(hero);
    if (!foot) return;
    const Vec3 offset = {effect->effect_dp_offset_x, effect->effect_dp_offset_y, effect->effect_dp_offset_z};
    BattleEffects::Instance().Play({.address = effect->effect_prefab_path,
                                    .place = *foot + offset,
                                    .seconds = LengthOf(action),
                                    .follows = hero});
}
void ShootSkill(const SkillConfigActionVO& action, TableRow<FSkillBulletEffectEventVO> effect, int32_t target,
                FixedVec3 hero, FixedVec3 aimed, int32_t) {
    enum MoveType : int32_t { Straight, SetDistance, Curved };
    const Vec3 offset = {effect->effect_offset_x, effect->effect_offset_y, effect->effect_offset_z};
    const Vec3 from =
        World(hero) + offset + Vec3(effect->start_offset_x, effect->start_offset_y, effect->start_offset_z);
    const Vec3 beside = offset + Vec3(effect->end_offset_x, effect->end_offset_y, effect->end_offset_z);
    Vec3 to = World(aimed) + beside;
    if (effect->move_type == SetDistance) to = from + Normalized(to - from) * effect->distance_value + beside;
    const bool is_curved = effect->move_type == Curved;
    const EffectLook& look = EffectLook::Of(effect->effect_prefab_path);
    if (look.shape == EffectLook::Shape::None || (is_curved && target == -1)) return;
    const float seconds = std::max(BattleEffects::SecondsOf(effect->bullet_fly_time), 0.1f);
    Flights::Instance().Launch(
        {.from = from,
         .to = to,
         .follows = target == -1 ? std::nullopt : std::optional(target),
         .ends_with_target = is_curved,
         .above_foot = beside,
         .bend = is_curved ? Vec3(effect->p1_offset_x, effect->p1_offset_y, effect->p1_offset_z) : Vec3(),
         .seconds = seconds,
         .stays = std::max(LengthOf(action) - seconds, 0.0f),
         .ease = static_cast<tolvi::MathEaseType>(effect->ease_type),
         .color = look.color,
         .size = 1.6f});
}

template <const auto& event, auto show>
constexpr BattleRequest when = {[] { event.Listen(engine::Bind<show>()); },
                                [] { event.Ignore(engine::Bind<show>()); }};

constexpr BattleRequest requests[] = {
    when<EVENT_DEFINE::BATTLE_PLAY_EFFECT, &PlayOnTarget>,
    when<EVENT_DEFINE::BATTLE_PLAY_FETTER_EFFECT, &PlayBond>,
    when<EVENT_DEFINE::BATTLE_PLAY_JSKP_EFFECT, &PlayExchange>,
    when<EVENT_DEFINE::BATTLE_SUMMON_PLAYER_EFFECT, &PlayAt>,
    when<EVENT_DEFINE::BATTLE_CNG_SUMMON_PLAYER_EFFECT, &PlayAt>,
    when<EVENT_DEFINE::HERO_LEVEL_UP_PLAY_EFFECT, &PlayLevelUp>,
    when<EVENT_DEFINE::PLAY_EFFECT_TIME, &PlayForTime>,
    when<EVENT_DEFINE::TUTORIAL_SHOW_EFFECT, &PlayGuide>,

    when<EVENT_DEFINE::EFFECT_SOLDIER_SELF, &PlayOnSoldier>,
    when<EVENT_DEFINE::EFFECT_SOLDIER_ACTION_PLAY, &PlayAction>,
    when<EVENT_DEFINE::EFFECT_CHONGNENG_ADD_HP, &PlayCharge>,
    when<EVENT_DEFINE::EFFECT_SOLDIER_CHONGNENG_ACTION_PLAY, &PlayCharging>,
    when<EVENT_DEFINE::EFFECT_FREEZE_TARGET_VIRTUAL_ENEMY, &PlayFrozen>,
    when<EVENT_DEFINE::RAID_SHOW_CANNON_ENEMY_EFFECT, &PlayCannonEnemy>,
    when<EVENT_DEFINE::SHOW_HERO_HALO_EFFECT, &PlayHalo>,
    when<EVENT_DEFINE::CLOSE_SKILL_SHOW_RANGE, &EndHalos>,

    when<EVENT_DEFINE::BATTLE_PLAY_DITAI_EFFECT, &PlayPadEvent>,
    when<EVENT_DEFINE::MAGIC_FORMATION_PLAY_EFFECT, &PlayFormation>,
    when<EVENT_DEFINE::MAGIC_FORMATION_DITAI_EFFECT, &PlayFormationPad>,

    when<EVENT_DEFINE::EVENT_SHOW_BULLET_EFFECT, &Shoot>,
    when<EVENT_DEFINE::PLAY_LASER_EFFECT, &PlayLaser>,
    when<EVENT_DEFINE::PVP_SOLDIER_ATTACK_CRYSTAL, &PlayCrystal>,
    when<EVENT_DEFINE::PVP_ENEMY_DEAD_SOUL, &PvpEnemyDeadSoul>,
    when<EVENT_DEFINE::PVP_ENEMY_DEAD_SOUL_BOSS, &PvpBossSoulSkill>,
    when<EVENT_DEFINE::SHOW_PET_CHARGE, &ChargePet>,
    when<EVENT_DEFINE::SHOW_DROP_EQUIP, &DropEquipment>,
    when<EVENT_DEFINE::SHOW_DROP_ALCHEMY_EQUIP, &DropAlchemy>,
    when<EVENT_DEFINE::SHOW_DROP_ANIMA, &DropAnima>,

    when<EVENT_DEFINE::EVENT_SKILL_PLAY_SKILL_EFFECT, &PlaySkill>,
    when<EVENT_DEFINE::EVENT_SKILL_PLAY_DP_EFFECT, &PlayOnCaster>,
    when<EVENT_DEFINE::EVENT_SKILL_PLAY_BULLET_EFFECT, &ShootSkill>,
};

}  // namespace

std::span<const BattleRequest> AllBattleRequests() {
    return requests;
}

}  // namespace game
