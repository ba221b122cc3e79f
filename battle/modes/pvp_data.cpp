#include "battle/modes/pvp_data.h"

#include <algorithm>

#include "battle/combat/effect_events.h"
#include "battle/combat/soldiers/pvp_soldier_events.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/lasting_news.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/play_effect.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/modes/pvp_random_events.h"
#include "battle/modes/soul_bosses.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_events.h"
#include "battle/players/pvp_players.h"
#include "battle/robots/pvp_robot_manager.h"
#include "battle/statistics/statistics_exports.h"
#include "battle/units/ecs_data_manager.h"
#include "config/constants/battle_notice.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/items/shop_config_manager.h"

namespace game {

namespace {

constexpr int32_t population_wave = 21;

int32_t OwnSession() {
    return BattleUserDBManager::Instance().current_session_id;
}

}  // namespace

void DuelData::Init(const BattleStart& start) {
    is_blue_team_ = start.is_blue_team;
    pvp_check_first_blood_ = true;
    const bool votes_on_cards = start.random_event == static_cast<int32_t>(GameRandomEventType::card_pool);
    InitCardPool(CardPools::RedCards::ByTask, {},
                 votes_on_cards ? CardPools::Bans::Lifted : CardPools::Bans::Hold);
    InitHeroPool();
    Start(start.game_mode, start.battle_level, 0, start.season_heroes);
    InitHp();
    for (const int32_t session_id : BattleUserDBManager::Instance().userDB.sites) {
        InitPet(session_id, *start.map);
    }
    EVENT_DEFINE::PVP_PLAYER_UNDER_ATTACK_BY_ENEMY.Listen(
        engine::Bind<&DuelData::PvpPlayerUnderAttack>(this));
    EVENT_DEFINE::PVP_CARD_POOL_CHOSED.Listen(engine::Bind<&DuelData::ResetCardPool>(this));
    EVENT_DEFINE::UPDATE_ENEMY_ATTACK_BY_ENEMY_TYPE(static_cast<int32_t>(EnemyType::PVP_CHARGE_BOSS_BASE))
        .Listen(engine::Bind<&DuelData::PvpChargeEnemyNum>(this));
    PvpRobotManager::Instance().InitRobot(BattleUserDBManager::Instance().userDB.sites);
    Show(EVENT_DEFINE::INIT_CRYSTAL_HP_BAR);
}

// What the level gives, and what the guilds and the heroes of the players add to it.
void DuelData::InitHp() {
    const int32_t of_level =
        FieldOf(BattleConfigManager::Instance().GetBattleConfigVO(), &BattleConfigVO::hp);
    blue_hp_total = of_level;
    red_hp_total = of_level;
    const bool counts_heroes = AreHeroesEqual(game_mode_);
    for (const int32_t session_id : BattleUserDBManager::Instance().userDB.sites) {
        const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id);
        if (!player) continue;
        tolvi::Cell<int32_t>& total = player->is_blue_team ? blue_hp_total : red_hp_total;
        total += player->GetGuildSkillLevelEffect("guild_skill_4").ToInt();
        if (counts_heroes) {
            total += PvpBattleConfigManager::Instance().GetExtraHP(player->gve_hero_all_quality_level);
        }
        StatisticsManager::Instance().SetPlayerIsBlue(session_id, player->is_blue_team);
    }
    current_blue_hp = blue_hp_total;
    current_red_hp = red_hp_total;
}

void DuelData::InitHeroPool() {
    constexpr int32_t most_of_duel = 2;  // players
    const ShopConfigManager& shop = ShopConfigManager::Instance();
    const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
    const auto players =
        std::count_if(sites.begin(), sites.end(), [](int32_t session) { return session != 0; });
    const HeroShopPoolSetting* copies = shop.GetPVPHeroShopPoolSetting(players <= most_of_duel);
    const std::vector<std::vector<int32_t>>& heroes = shop.GetHeroIDs();
    for (size_t colour = 0; colour < heroes.size(); ++colour) {
        for (const int32_t hero : heroes[colour]) {
            hero_card_pool_.try_emplace(hero, ItemAt(FieldOf(copies, &HeroShopPoolSetting::colour), colour));
        }
    }
}

void DuelData::AddHeroInPool(int32_t skin_id, int32_t count) {
    hero_card_pool_[HeroUtils::GetHeroOriginalId(skin_id)] += count;
}

void DuelData::RemoveHeroInPool(int32_t skin_id) {
    const auto hero = hero_card_pool_.find(HeroUtils::GetHeroOriginalId(skin_id));
    if (hero != hero_card_pool_.end() && hero->second > 0) --hero->second;
}

bool DuelData::HasHeroInPool(int32_t skin_id) const {
    const auto hero = hero_card_pool_.find(HeroUtils::GetHeroOriginalId(skin_id));
    return hero != hero_card_pool_.end() && hero->second > 0;
}

BaseGameDataInBattleManager::CardTiers DuelData::GetCardPool(int32_t session_id) const {
    CardTiers cards = BaseGameDataInBattleManager::GetCardPool(session_id);
    for (std::vector<int32_t>& tier : cards) {
        std::erase_if(tier, [this](int32_t card) { return !HasHeroInPool(card); });
    }
    return cards;
}

// Training has no waves, and no end but that the player leaves.
void DuelData::FrameUpdate() {
    if (game_mode_ != GameMode::pvp_train) BaseGameDataInBattleManager::FrameUpdate();
}

void DuelData::OnFrameUpdateCustom(int32_t time_index) {
    constexpr int32_t opening = 45;  // frames
    const std::optional<int32_t> time = SoulStateBehaviorData::Instance().GetSummonStateTime(time_index);
    if (!time) return;
    Show(EVENT_DEFINE::PVP_STATE_SET_TIME, time_index + *time);
    for (const bool is_blue : {true, false}) {
        ShowFor(*time - opening,
                [is_blue](int32_t left) { EVENT_DEFINE::PVP_DOOR_EFFECT_SHOW.Queue(is_blue, left); });
    }
}

void DuelData::OnWaveStart(int32_t wave, int32_t) {
    HykesInGameManager::Instance().SetWave(wave);
    PvpRandomEventsManager::Instance().SetWave(wave);
    BringRewards(wave);
}

void DuelData::BringRewards(int32_t wave) const {
    auto& players = *PlayerInGameManager::GetInstance<PvpPlayerInGameManager>();
    if (wave == population_wave) players.RefreshPopulationData();
    if (wave == ShopConfigManager::Instance().GetFinalRewardWave()) players.PopupFinalReward();
}

// An enemy that had to die in time breaks the crystal of whoever should have killed it.
void DuelData::OnGameOverTimeReached() {
    const ECSDataManager& units = ECSDataManager::Instance();
    bool is_late[2] = {false, false};
    for (const int32_t smid : EnemiesOutOfTime(TimeUtils::GetCurrentTimeIndex())) {
        const EnemyConfigComponent* enemy = units.soliderConfigDataDict.TryGetRefValue(smid);
        if (enemy) is_late[enemy->group == EnemyConfigComponent::BLUE_GROUP] = true;
    }
    if (is_late[true]) PvpPlayerUnderAttack(true, current_blue_hp);
    if (is_late[false]) PvpPlayerUnderAttack(false, current_red_hp);
}

void DuelData::PvpPlayerUnderAttack(bool is_blue, int32_t attacked_hp) {
    const int32_t last_blue_hp = current_blue_hp, last_red_hp = current_red_hp;
    if (is_blue != is_blue_team_ && pvp_check_first_blood_) {
        constexpr int32_t cheer = 1;
        pvp_check_first_blood_ = false;
        ShowLive(EVENT_DEFINE::BATTLE_SEND_EMOJI_INDEX(OwnSession()), cheer);
    }
    tolvi::Cell<int32_t>& hp = is_blue ? current_blue_hp : current_red_hp;
    hp -= attacked_hp;
    StatisticsManager::Instance().SetPlayerHP(OwnSession(), is_blue, hp,
                                              is_blue ? blue_hp_total : red_hp_total);
    EVENT_DEFINE::PVP_BASE_UNDER_ATTACK.Raise(is_blue);
    if (hp < 1) Gameover(!is_blue);
    CheckHpTip(last_blue_hp, last_red_hp);
    Show(EVENT_DEFINE::PVP_HP_CHANGE_UI);
}

// Tells when a crystal comes down to 10 or to 5. How, depends on that of the other side.
void DuelData::CheckHpTip(int32_t last_blue_hp, int32_t last_red_hp) const {
    const int32_t own = is_blue_team_ ? current_blue_hp : current_red_hp;
    const int32_t own_last = is_blue_team_ ? last_blue_hp : last_red_hp;
    const int32_t enemy = is_blue_team_ ? current_red_hp : current_blue_hp;
    const int32_t enemy_last = is_blue_team_ ? last_red_hp : last_blue_hp;
    const auto falls_to = [](int32_t limit, int32_t now, int32_t last) {
        return now <= limit && last > limit;
    };
    const auto tell = [](int32_t tip) { ShowLive(EVENT_DEFINE::COMMON_ANI_TIPS(OwnSession()), tip); };
    const bool own_5 = falls_to(5, own, own_last), own_10 = falls_to(10, own, own_last);
    const bool enemy_5 = falls_to(5, enemy, enemy_last), enemy_10 = falls_to(10, enemy, enemy_last);
    if (own > 10 && own_last > 10) {
        if (enemy_5 || enemy_10) tell(enemy_5 ? BattleNotice::other_has_5 : BattleNotice::other_has_10);
    } else if (own >= 1 && own <= 10 && (enemy_5 || enemy_10)) {
        tell(enemy_5 ? BattleNotice::other_has_5_too : BattleNotice::other_has_10_too);
    } else if (enemy > 10 && (own_5 || own_10)) {
        return tell(own_5 ? BattleNotice::own_has_5 : BattleNotice::own_has_10);
    }
    if (enemy >= 1 && enemy <= 10 && own_5) {
        tell(BattleNotice::both_have_5);
    } else if (enemy >= 7 && enemy <= 10 && own_10) {
        tell(BattleNotice::both_have_10);
    }
}

// What such a boss loses, the pet of the player on whose side it walks gets as energy.
void DuelData::PvpChargeEnemyNum(int32_t boss_smid, const engine::BigInt&, const engine::BigInt&,
                                 const engine::BigInt&, bool, const engine::BigInt& damage) {
    constexpr int32_t shown_every = 5, two_seconds = 60;  // hits, frames
    hits_of_bosses_.TryAdd(boss_smid, 0);
    const int32_t hits = *hits_of_bosses_.TryGetRefValue(boss_smid) + 1;
    hits_of_bosses_.TrySet(boss_smid, hits);
    const ECSDataManager& units = ECSDataManager::Instance();
    const EnemyConfigComponent* boss = units.soliderConfigDataDict.TryGetRefValue(boss_smid);
    if (boss) EVENT_DEFINE::PVP_CHARGING(boss->owner_smid).Queue(damage);
    const UnitTransform* transform = units.unitTransformDataDict.TryGetRefValue(boss_smid);
    if ((hits != 1 && hits % shown_every != 0) || !transform) return;
    EVENT_DEFINE::EFFECT_CHONGNENG_ADD_HP.Queue(
        {.effect_duration = two_seconds, .target_smid = boss_smid, .transform = *transform});
    if (boss) EVENT_DEFINE::SHOW_PET_CHARGE.Queue(boss->owner_smid, transform->Position.Get());
}

void DuelData::Gameover(bool is_blue_win) {
    if (!End()) return;
    StatisticsManager& statistics = StatisticsManager::Instance();
    statistics.SetDataWhenBattleResult();
    C2S_PVPBattleStatistics result;
    result.is_blue_win_team = is_blue_win;
    result.statistics = StatisticsExports::OfAll(StatisticsExports::ExportFightStatistics);
    if (const engine::Shared<PlayerStatisVO> own = statistics.GetPlayerStaisVO(OwnSession())) {
        result.honor_statistics = StatisticsExports::ExportPVPHonorStatistics(*own);
    }
    result.used_items = StatisticsExports::OfAll(StatisticsExports::ExportUseItemStatistics);
    result.end_frame = TimeUtils::GetCurrentTimeIndex();
    EVENT_DEFINE::PVP_BATTLE_RESULT.Raise(result);
}

// The others fight on: their result tells how it ended.
void DuelData::QuitGame() {
    if (game_mode_ == GameMode::pvp_train) return Gameover(true);
    End();
}

void DuelData::Clear() {
    EVENT_DEFINE::PVP_CARD_POOL_CHOSED.Ignore(engine::Bind<&DuelData::ResetCardPool>(this));
    EVENT_DEFINE::UPDATE_ENEMY_ATTACK_BY_ENEMY_TYPE(static_cast<int32_t>(EnemyType::PVP_CHARGE_BOSS_BASE))
        .Ignore(engine::Bind<&DuelData::PvpChargeEnemyNum>(this));
    hits_of_bosses_.Clear();
    EVENT_DEFINE::PVP_PLAYER_UNDER_ATTACK_BY_ENEMY.Ignore(
        engine::Bind<&DuelData::PvpPlayerUnderAttack>(this));
    hero_card_pool_.clear();
    BaseGameDataInBattleManager::Clear();
}

void DuelData::AddTo(StateDigest& digest) const {
    BaseGameDataInBattleManager::AddTo(digest);
    digest.AddAll(current_blue_hp, current_red_hp);
    for (const auto& [hero, count] : hero_card_pool_) digest.AddAll(hero, count);
}

}  // namespace game

INSTANCE(game::PVPGameDataInBattleManager)
