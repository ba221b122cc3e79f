// For --screen: the tower's screens in the middle of a climb.
#include "app/feature.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/store.h"
#include "app/stores/tower/tower_db_manager.h"
#include "app/stores/tower/tower_events.h"
#include "app/text/text_of.h"
#include "battle/statistics/statistics_manager.h"
#include "config/constants/game_function.h"
#include "config/managers/levels/tower_config_manager.h"
#include "net/messages/battle.h"
#include "net/messages/tower.h"
#include "ui/tower/home/tower_enter_ui.h"
#include "ui/tower/rooms/tower_room_player_ui.h"
#include "ui/tower/rooms/tower_rooms.h"
#include "ui/tower/run/tower_bars.h"
#include "ui/tower/run/tower_settlement_ui.h"
#include "ui/tower/tower_main_ui.h"
#include "ui/tower/tower_ui_events.h"

namespace game {

namespace {

// A climb half way through the first chapter, with some of everything.
S2C_TowerInfo HalfWay() {
    S2C_TowerInfo climb{.buffs = {61},
                        .gold = 85,
                        .soul = 3,
                        .hp = 17,
                        .chapter = 1,
                        .chapter_level = 2,
                        .level = 2,
                        .exp = 45,
                        .collections = {{.collection_id = 1}, {.collection_id = 3}},
                        .difficulty = 1,
                        .start_sign = true};
    const TowerConfigManager& table = TowerConfigManager::Instance();
    int32_t type = 0;
    for (const TowerNextStepPathVO* node : table.GetTowerNextStepPath(climb.difficulty, climb.chapter)) {
        if (node->level > 3) continue;
        climb.all_step_events[climb.chapter].chapter_all_step_events[node->choose_id] = 1 + type++ % 8;
    }
    climb.step_choose_history[climb.chapter].int_arr = {111, 122};
    for (const int32_t hero : {604100, 603600, 602800, 603500, 602000})
        climb.choosed_heroes[hero] = {.star = 1};
    for (const int32_t hero : {604100, 603600, 602800, 603500, 602000, 604300, 604000, 602900, 603000})
        climb.owned_heroes[hero] = {.id = hero, .max_level = 3, .quality = 1};
    S2C_TowerOwnedHeroInfo& first = climb.owned_heroes[604100];
    first.soul_info.pos_map[0] = {.unlock = 0b111, .buffs = {{1, 350000, 520}, {4, 50000, 1000}}};
    climb.choosed_heroes[602000].wearing_equips[0] = 102;
    climb.equips = {{101, 3}, {201, 1}, {302, 1}, {501, 1}, {804, 1}};
    climb.hero_substitution_times = {{0, 2}, {1, 2}, {2, 1}, {3, 1}};
    climb.current_event.passed = true;
    return climb;
}

void Tell(const S2C_TowerInfo& climb = HalfWay()) {
    TowerDBManager::Instance().UpdateTowerInfo(climb);
}

// ---- at home

void ShowHome(TowerHomeUI& home, bool has_climb) {
    home.Open();
    const S2C_TowerChallengeInfo info{.score = 340,
                                      .has_single_progress = has_climb,
                                      .team_infos = {{.index = 1,
                                                      .teammate_name = "山下的守夜人",
                                                      .chapter = 2,
                                                      .teammate_state = 1,
                                                      .difficulty = 2,
                                                      .teammate_online_state = 1}},
                                      .coin = 55,
                                      .unlock_difficultys = {1, 2},
                                      .rotate_buff_id = 1};
    TowerDBManager::Instance().UpdateChallengeInfo(info);
    home.TakeSummary(info);
}
void ShowBusyHome(TowerHomeUI& home) {
    ShowHome(home, true);
}
void AskAboutClimb(TowerHomeUI& home) {
    ShowHome(home, true);
    home.single_new_challenge_button->clicked.Raise();
}
void ChooseDifficulty(TowerHomeUI& home) {
    ShowHome(home, false);
    home.single_new_challenge_button->clicked.Raise();
}
void ShowArchives(TowerHomeUI& home) {
    ShowHome(home, false);
    home.OpenArchives();
}

// ---- before the first floor

void ShowPerks(TowerPrepareUI& screen) {
    S2C_TowerInfo climb = HalfWay();
    climb.start_sign = false;
    climb.start_buffs = {61, 62, 64};
    Tell(climb);
    screen.Open();
}
void ShowPerk(HykesTipsUI& tips) {
    tips.Open(61);
}
void ShowFirstHeroes(TowerPrepareUI& screen) {
    Tell();
    screen.Open();
}
template <TowerHeroInfoUI::Page page>
void ShowHeroInfo(TowerPrepareUI& screen) {
    Store<FunctionOpening>().function_off = std::vector<int32_t>{GameFunction::solar_terms};
    ShowFirstHeroes(screen);
    screen.initHeroUI->ChooseHero(604100);
    screen.initHeroUI->heroInfoUI->SetPage(page);
}
void ShowSoulBuffs(TowerHeroSoulBuffDetailUI& screen) {
    screen.SetData(
        {{.buff_value = 12, .is_number = true, .trigger_type = 1}, {.buff_value = 8, .trigger_type = 5}},
        {{.buff_value = 90, .is_number = true, .trigger_type = 15}});
}
void ShowStrength(TowerHeroStrengthenUI& screen) {
    Tell();
    screen.Open(604100);
}
void ShowCoupons(TowerPrepareUI& screen) {
    ShowFirstHeroes(screen);
    screen.initHeroUI->Close();
    screen.couponGetUI->Open({1});
}
void ShowCouponPlaces(TowerPrepareUI& screen) {
    ShowFirstHeroes(screen);
    EVENT_DEFINE::TOWER_PREPARE_CHOOSE_RECRUIT_COUPON.Raise(1);
    EVENT_DEFINE::TOWER_USE_RECRUIT_HERO.Raise(1, 0);
    screen.recruitHeroUI->Close();
    EVENT_DEFINE::TOWER_RECRUIT_HERO.Raise(0, 604300);
}

// ---- on the way

void ShowMap(TowerMapUI& map) {
    Tell();
    map.Open(false);
}
void ShowPlace(TowerMapUI& map) {
    ShowMap(map);
    map.nodeDetailUI->Open(112);
}
// Two who climb together. A mate stands on one of the first places, and in the next chapter.
template <int32_t chapter>
void ShowMate(TowerMapUI& map) {
    TowerDBManager::Instance().UpdateTeamTowerInfo(
        {.tower_info = HalfWay(),
         .teammate_progress = {
             .teammate_chapter = chapter, .teammate_chapter_level = 1, .teammate_choose_id = 111}});
    map.Open(false);
}
void ShowRecruits(TowerMapUI& map) {
    ShowMap(map);
    map.recruitHeroUI->Open(0, false);
}
void ShowNode(TowerMapUI& map, const S2C_TowerCurrentEvent& event) {
    S2C_TowerInfo climb = HalfWay();
    climb.current_event = event;
    Tell(climb);
    map.Open(false);
    map.ChoosePathFinish();
}
void ShowShop(TowerMapUI& map) {
    ShowNode(map, {.event_type = 5, .shop_event = {.goods_ids = {1, 5, 7, 8, 10, 12}, .bought_ids = {8}}});
}
void ShowEvent(TowerMapUI& map) {
    ShowNode(map, {.event_type = 8, .options_event = {.option_ids = {3101, 3102, 3103}}});
}
void ShowGamble(TowerMapUI& map) {
    ShowNode(map, {.event_type = 6, .gamble_event = {.gamble_id = 1}});
}
void ShowRelics(TowerCollectUI& screen) {
    Tell();
    screen.Open(TowerDBManager::Instance().towerInfo.collects);
}
void ShowHeroes(TowerWarHeroUI& screen) {
    Tell();
    screen.Open(true);
}
void ShowLineUp(TowerWarHeroUI& screen) {
    Store<HeroCollection>().all_hero_list = {603000, 603100, 604400, 603800, 603900};
    S2C_TowerInfo climb = HalfWay();
    for (const int32_t hero : {603100, 604400}) climb.choosed_heroes[hero] = {.star = 0};
    climb.battle_array = {604100, 603100, 602000, 603600};
    Tell(climb);
    screen.Open(false);
    screen.heroTeamUI->Open();
    screen.heroTeamUI->ChooseRightHero(603100);
}
void ShowTeamBonds(TowerWarHeroUI& screen) {
    ShowLineUp(screen);
    screen.heroTeamUI->teamInfoPopUI->OpenUI();
}

// Just at the highest level, where heroes already have all stars.
void ShowSpoils(TowerBattleResultUI& screen) {
    Tell();
    screen.Open();
    screen.BattleResult({.is_win = true,
                         .rewards = {{.rewards = {{.resource_type = 1, .resource_id = 1, .num = 40}}},
                                     {.rewards = {{.resource_type = 2, .resource_id = 1, .num = 1}}},
                                     {.rewards = {{.resource_type = 4, .resource_id = 103, .num = 1}}}},
                         .current_hp = 17,
                         .deduct_hp = 3,
                         .current_level = 6,
                         .current_exp = 290,
                         .archive_index = TowerDBManager::alone,
                         .gold = 130,
                         .soul = 4,
                         .exp_reward = {.resource_type = 1, .resource_id = 4, .num = 45}});
}
void ShowLevelUp(TowerItemChangeUI& screen) {
    Tell();
    screen.ChangeTip({TowerItemType::resource, static_cast<int32_t>(TowerResourceType::exp), 1});
}
// With all that counts.
void ShowEndOfClimb(TowerBattleFinishUI& screen) {
    screen.Open();
    screen.BattleResult({.score_addition = 345,
                         .coin_addition = 69,
                         .achivements = {{1, 10}, {2, 4}, {3, 2}, {4, 2}, {5, 5}},
                         .difficulty = 1});
}
// The end of the recorded battle behind the screen.
void ShowResult(TowerSettlementUI& screen) {
    StatisticsManager::Instance().SetDataWhenBattleResult();
    BattleEnd end{.level_name = TextOf("TOWER_TITLE"), .exit = ExitGameType::Win};
    end.TakeStatistics();
    screen.battleCleanUI->Open(end, true);
    screen.battleCleanUI->SetContinue(true);
}
void ShowEntry(TowerEnterUI& screen) {
    screen.Object().SetActive(true);
    screen.Open();
}

void ShowWaysToClimb(TowerRoomUI& screen) {
    screen.Open();
}

void ShowRoom(TowerRoomPlayerUI& screen) {
    screen.Open(tower_team_room);
    screen.UpdatePlayerUI(
        ViewOf(S2C_TowerTeamRoomInfo{
            .room_id = 7,
            .leader_id = 5,
            .difficulty = 2,
            .players = {{.session_id = 5, .name = "北辰有酒", .level = 12, .is_ready = true},
                        {.session_id = 812, .name = "晨星", .level = 9}}}),
        false);
}

constexpr TrialRow trials[] = {
    Trial<TowerRoomUI, ShowWaysToClimb>("test/tower_ways"),
    Trial<TowerHomeUI, ShowBusyHome>("test/tower_home"),
    Trial<TowerHomeUI, AskAboutClimb>("test/tower_home_continue"),
    Trial<TowerHomeUI, ChooseDifficulty>("test/tower_difficulty"),
    Trial<TowerHomeUI, ShowArchives>("test/tower_archives"),
    Trial<TowerEnterUI, ShowEntry>("test/tower_enter"),
    Trial<TowerPrepareUI, ShowPerks>("test/tower_perks"),
    Trial<HykesTipsUI, ShowPerk>("test/tower_perk"),
    Trial<TowerPrepareUI, ShowFirstHeroes>("test/tower_first_heroes"),
    Trial<TowerPrepareUI, ShowHeroInfo<TowerHeroInfoUI::skills>>("test/tower_hero_skills"),
    Trial<TowerPrepareUI, ShowHeroInfo<TowerHeroInfoUI::accessories>>("test/tower_hero_accessories"),
    Trial<TowerPrepareUI, ShowHeroInfo<TowerHeroInfoUI::souls>>("test/tower_hero_souls"),
    Trial<TowerHeroStrengthenUI, ShowStrength>("test/tower_hero_strength"),
    Trial<TowerHeroSoulBuffDetailUI, ShowSoulBuffs>("test/tower_soul_buffs"),
    Trial<TowerPrepareUI, ShowCoupons>("test/tower_coupons"),
    Trial<TowerPrepareUI, ShowCouponPlaces>("test/tower_coupon"),
    Trial<TowerMapUI, ShowMap>("test/tower_map"),
    Trial<TowerMapUI, ShowPlace>("test/tower_place"),
    Trial<TowerMapUI, ShowMate<1>>("test/tower_mate"),
    Trial<TowerMapUI, ShowMate<2>>("test/tower_mate_ahead"),
    Trial<TowerMapUI, ShowRecruits>("test/tower_recruits"),
    Trial<TowerMapUI, ShowShop>("test/tower_shop"),
    Trial<TowerMapUI, ShowEvent>("test/tower_event"),
    Trial<TowerMapUI, ShowGamble>("test/tower_gamble"),
    Trial<TowerCollectUI, ShowRelics>("test/tower_relics"),
    Trial<TowerWarHeroUI, ShowHeroes>("test/tower_heroes"),
    Trial<TowerWarHeroUI, ShowLineUp>("test/tower_line_up"),
    Trial<TowerWarHeroUI, ShowTeamBonds>("test/tower_bonds"),
    Trial<TowerBattleResultUI, ShowSpoils>("test/tower_spoils"),
    Trial<TowerItemChangeUI, ShowLevelUp>("test/tower_level"),
    Trial<TowerBattleFinishUI, ShowEndOfClimb>("test/tower_end"),
    Trial<TowerSettlementUI, ShowResult>("test/tower_settlement", "tower_won"),
    Trial<TowerRoomPlayerUI, ShowRoom>("test/tower_room"),
};

}  // namespace

namespace features {
extern const Feature tower_trials{.trials = trials};
}

}  // namespace game
