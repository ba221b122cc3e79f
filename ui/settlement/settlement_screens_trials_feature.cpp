// For --screen: results of battles.
#include <array>
#include <memory>

#include "app/feature.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "net/messages/battle_records.h"
#include "ui/settlement/battle_result_ui.h"
#include "ui/settlement/settlement_events.h"
#include "ui/settlement/settlement_final_damage_rank_ui.h"
#include "ui/settlement/settlement_gve_rank_tips_ui.h"
#include "ui/settlement/settlement_hero_level_up_ui.h"
#include "ui/settlement/settlement_pop_ups.h"
#include "ui/settlement/settlement_ui.h"

namespace game {

namespace {

template <bool is_win>
void ShowBanner(BattleResultUI& banner) {
    banner.Open(is_win);
}

BattleEnd SomeBattle(ExitGameType exit) {
    struct Deed {
        int32_t skin, star;
        int64_t damage, kill;
    };
    constexpr std::array deeds = {Deed{601700, 4, 486'200, 94}, Deed{601900, 3, 392'750, 71},
                                  Deed{602800, 2, 248'900, 58}, Deed{601400, 1, 156'450, 40},
                                  Deed{604100, 0, 12'300, 6}};
    const auto all = std::make_shared<HeroInBattleStaisVO>();
    BattleEnd end{.mode = GameMode::single_prologue,
                  .level = 1,
                  .level_name = "雾岭关",
                  .exit = exit,
                  .wave = exit == ExitGameType::Win ? 15 : 14,
                  .frames = 15'660,
                  .all_heroes = all};
    for (const Deed& deed : deeds) {
        const auto hero = std::make_shared<HeroInBattleStaisVO>();
        hero->skin_id = deed.skin;
        hero->star = deed.star;
        hero->damage = deed.damage;
        hero->kill = deed.kill;
        all->damage += deed.damage;
        all->kill += deed.kill;
        end.heroes.push_back(hero);
    }
    return end;
}

void ShowGain(BattleCleanUI& panel) {
    panel.UpdateReward({.rewards = {ItemAnyInfo::OfResource(0, 2400), ItemAnyInfo::OfResource(1, 60),
                                    ItemAnyInfo::OfItem(602300, 1, {1}), ItemAnyInfo::OfItem(100001, 3),
                                    ItemAnyInfo::OfItem(100002, 1), ItemAnyInfo::OfItem(100003, 2)},
                        .exp = 100});
    panel.SetContinue(true);
}
void ShowVictory(BattleCleanUI& panel) {
    BattleEnd end = SomeBattle(ExitGameType::Win);
    end.hp = 18;
    end.hp_total = 20;
    panel.Open(end, true);
    ShowGain(panel);
}
void ShowDefeat(BattleCleanUI& panel) {
    panel.Open(SomeBattle(ExitGameType::Lose), true);
    panel.UpdateReward({});
    panel.Advise("三张同样的卡合成五星");
    panel.SetContinue(true);
}

void ShowOnlyExperience(BattleCleanUI& panel) {
    panel.Open(SomeBattle(ExitGameType::Lose), true);
    panel.UpdateReward({.exp = 60, .why_nothing = TextOf("ENDLESS_PAID_TODAY")});
    panel.SetContinue(true);
}

// The end of the recorded battle behind the screen, which has all statistics.
BattleEnd EndOfBattle() {
    StatisticsManager::Instance().SetDataWhenBattleResult();
    BattleEnd end{.level_name = "雾岭关", .exit = ExitGameType::Win};
    end.TakeStatistics();
    return end;
}
void ShowSettlement(SettlementUI& screen) {
    screen.OpenWaiting(EndOfBattle());
    ShowGain(*screen.battleCleanUI);
}
void ShowPlayers(SettlementUI& screen) {
    screen.OpenWaiting(EndOfBattle());
    screen.OpenResult({.is_win = true, .players = StatisticsManager::Instance().GetPlayerStaisSmids()});
}
template <bool is_rank>
void ShowDuel(SettlementUI& screen) {
    screen.OpenWaiting(EndOfBattle());
    const int32_t self = BattleUserDBManager::Instance().current_session_id;
    std::vector<int32_t> others = StatisticsManager::Instance().GetPlayerStaisSmids();
    std::erase(others, self);
    screen.OpenPvpResult({.is_rank = is_rank,
                          .is_blue_team_win = true,
                          .blue_players = {self},
                          .red_players = others,
                          .guild_pvp_score = 12,
                          .rank_level_info = {.rank_level = 3, .rank_star = 1},
                          .protect_point_add_types = {{1, 24}, {2, 6}},
                          .keep_win_count = 3,
                          .pre_rank_level_info = {.rank_level = 2, .rank_star = 4},
                          .pre_protect_point = 70});
}
void ShowWatchedDuel(SettlementUI& screen) {
    screen.OpenWaiting(EndOfBattle());
    const std::vector<int32_t> players = StatisticsManager::Instance().GetPlayerStaisSmids();
    screen.OpenPvpReplayResult({.blue_players = {players.front()}, .red_players = {players.back()}});
}
void ShowHeroes(SettlementUI& screen) {
    ShowSettlement(screen);
    EVENT_DEFINE::SETTLEMENT_OPEN_HERO.Raise(BattleUserDBManager::Instance().current_session_id);
}

// Shows three heroes: one who has risen a level, one who is far from the next, and one at the highest.
void ShowLevelUps(SettlementHeroLevelUpUI& screen) {
    std::vector<S2C_HeroLevelUpInfo> heroes;
    for (int32_t i = 0; i < 14; ++i)
        heroes.push_back(
            {.hero_id = 600100 + 300 * i, .hero_level = i % 5, .hero_exp = 40, .use_exp = 60 * i});
    heroes.push_back({.hero_id = 604800, .hero_level = 500, .use_exp = 10});
    screen.SetHeroData(std::move(heroes));
    screen.Open();
}

void ShowFinalDamage(SettlementFinalDamageRankUI& screen) {
    screen.Open({{.current_damage = 1'250'000, .session_id = 90'001, .name = "青山不改"},
                 {.current_damage = 640'000, .name = "晨星"},
                 {.current_damage = 320'000, .session_id = 90'003, .name = "绿水长流"},
                 {.current_damage = 8'000, .session_id = 90'004, .name = "一个名字很长很长的守关人"}});
}

void ShowRankUp(SettlementGveRankTipsUI& screen) {
    constexpr std::array names = {"青山不改", "晨星", "绿水长流", "一个名字很长很长的守关人",
                                  "云外",     "小石", "阿照"};
    S2C_GVERankUpListInfo rank{.cur_self_rank = 2, .last_self_rank = 9};
    for (int32_t i = 0; i < static_cast<int32_t>(names.size()); ++i) {
        const int32_t id = i == 1 ? Store<UserCurrentDBVO>().session_id : 90'001 + i;
        rank.info_list.push_back({.session_id = id,
                                  .name = names[static_cast<size_t>(i)],
                                  .wave_index = 30 - i,
                                  .waste_time = 754'000 + i * 31'000,
                                  .level = 30 - i,
                                  .player_arr = {{.session_id = id, .damage = 1'250'000 - i * 90'000}},
                                  .result_time = Server::Now() - i * 86'400'000,
                                  .is_win = i < 3,
                                  .cur_rank = i + 1});
    }
    screen.Open(rank, 1);
}

void ShowOffer(BattleAdvertisePopUI& pop_up) {
    pop_up.Open({});
}
void ShowRewards(SettlementRewardUI& pop_up) {
    pop_up.Open({.resources = {{.type = 0, .count = 2400}, {.type = 1, .count = 60}}},
                {.items = {{.id = 100'001, .count = 3}, {.id = 602'300, .count = 1}}});
}

void ShowWornItem(SettlementEquipmentDescUI& tip) {
    constexpr int32_t some_sword = 104;
    tip.SetData(EquipmentLook::OfConfig(some_sword));
}

constexpr TrialRow trials[] = {
    Trial<SettlementFinalDamageRankUI, ShowFinalDamage>("test/final_damage"),
    Trial<SettlementUI, ShowSettlement>("test/settlement", "single_prologue"),
    Trial<SettlementUI, ShowPlayers>("test/settlement_players", "gve_won"),
    Trial<SettlementUI, ShowDuel<true>>("test/settlement_rank", "pvp_won"),
    Trial<SettlementUI, ShowDuel<false>>("test/settlement_duel", "pvp_won"),
    Trial<SettlementUI, ShowWatchedDuel>("test/settlement_replay", "pvp_won"),
    Trial<SettlementUI, ShowHeroes>("test/settlement_heroes", "single_prologue"),
    Trial<SettlementHeroLevelUpUI, ShowLevelUps>("test/hero_level_up"),
    Trial<SettlementGveRankTipsUI, ShowRankUp>("test/rank_up"),
    Trial<BattleAdvertisePopUI, ShowOffer>("test/battle_advertise"),
    Trial<SettlementEquipmentDescUI, ShowWornItem>("test/settlement_equipment"),
    Trial<SettlementRewardUI, ShowRewards>("test/settlement_reward"),
    Trial<BattleResultUI, ShowBanner<true>>("test/banner"),
    Trial<BattleResultUI, ShowBanner<false>>("test/banner_lost"),
    Trial<BattleCleanUI, ShowVictory>("test/end_panel"),
    Trial<BattleCleanUI, ShowDefeat>("test/end_panel_lost"),
    Trial<BattleCleanUI, ShowOnlyExperience>("test/end_panel_paid"),
};

}  // namespace

namespace features {
extern const Feature settlement_screens_trials{.trials = trials};
}

}  // namespace game
