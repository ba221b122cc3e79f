#include <array>
#include <gmock/gmock.h>

#include "app/chat/chat_data_manager.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/store.h"
#include "app/trials/hear.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/lobby/player_config_manager.h"
#include "engine/ui/list_view.h"
#include "engine/ui/pointer.h"
#include "net/messages/battle_records.h"
#include "net/messages/honours.h"
#include "net/messages/mgve_records.h"
#include "net/messages/pvp_records.h"
#include "net/messages/shared_records.h"
#include "net/messages/win_or_die_records.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/hall_screens.h"
#include "ui/settlement/settlement_events.h"
#include "ui/settlement/settlement_gve_rank_tips_ui.h"
#include "ui/settlement/settlement_hero_level_up_ui.h"
#include "ui/settlement/settlement_pop_ups.h"
#include "ui/settlement/settlement_report_ui.h"
#include "ui/settlement/settlement_ui.h"

namespace game {
namespace {

using testing::ElementsAre;

TEST(LevelUpBar, GoesThroughAllLevelsThatWereGained) {
    using Steps = std::vector<HeroLvUpVO>;
    const struct {
        const char* name;
        int32_t level;
        int64_t exp, gained;
        Steps steps;
    } cases[] = {
        {"none", 4, 50, 20, {{4, 4, 30, 50, 80}}},
        {"one", 4, 30, 80, {{3, 4, 30, 80, 80}, {4, 4, 0, 30, 80}}},
        {"two", 4, 30, 130, {{2, 3, 60, 80, 80}, {3, 4, 0, 80, 80}, {4, 4, 0, 30, 80}}},
        {"exactly one", 1, 0, 80, {{0, 1, 0, 80, 80}, {1, 1, 0, 0, 80}}},
        {"more than there are", 1, 10, 500, {{0, 1, 0, 80, 80}, {1, 1, 0, 10, 80}}},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(LevelUpSteps(c.level, c.exp, c.gained, 0, [](int32_t) { return 80; }), c.steps) << c.name;
    }

    LevelUpBar bar;
    bar.Start(cases[1].steps);
    EXPECT_EQ(bar.Level(), 3);
    EXPECT_EQ(bar.Exp(), 30);
    bar.Advance(LevelUpBar::seconds_a_step / 2);
    EXPECT_EQ(bar.Exp(), 55);
    bar.Advance(LevelUpBar::seconds_a_step * 2);
    EXPECT_TRUE(bar.IsOver());
    EXPECT_EQ(bar.Level(), 4);
    EXPECT_EQ(bar.Exp(), 30);
    EXPECT_FALSE(bar.Advance(1));
}

struct SettlementTest : ScreenTest {
    SettlementTest() { LoadScene("main"); }

    template <class Screen, class Open>
    Screen& Show(Open open) {
        HallScreens::Open<Screen>(open);
        EXPECT_TRUE(Wait([] { return HallScreens::Held<Screen>().Active(); }));
        return *HallScreens::Held<Screen>();
    }

    static BattleEnd::Hero Hero(int32_t skin, int64_t damage, int64_t kill) {
        const auto hero = std::make_shared<HeroInBattleStaisVO>();
        hero->skin_id = skin;
        hero->damage = damage;
        hero->kill = kill;
        return hero;
    }
    static BattleEnd End(ExitGameType exit) {
        return {.level_name = "石环",
                .exit = exit,
                .wave = 14,
                .frames = 30 * 95,
                .heroes = {Hero(600100, 1500, 3), Hero(600200, 500, 2)},
                .all_heroes = Hero(0, 2000, 5)};
    }
};

TEST_F(SettlementTest, TheBestHeroCountsUpToHisShare) {
    SettlementUI& screen =
        Show<SettlementUI>([](SettlementUI& ui) { ui.OpenWaiting(End(ExitGameType::Win)); });
    const SettlementHeroItem& best = *screen.battleCleanUI->hero_item;
    EXPECT_EQ(best.damage->Value(), "0");
    EXPECT_TRUE(Wait([&] { return best.damage_percent->Value() == "75%"; }));
    EXPECT_EQ(best.damage->Value(), "1500");
    EXPECT_EQ(best.kill_percent->Value(), "60%");
    EXPECT_EQ(screen.battleCleanUI->time_text->Value(), "01:35");
}

TEST_F(SettlementTest, ATouchOnTheBestHeroTellsOfAllButOnAnItemOfThat) {
    BattleEnd end = End(ExitGameType::Win);
    const auto hero = std::make_shared<HeroInBattleStaisVO>(*end.heroes[0]);
    hero->equipmentStaisVOs->Set({{.equipment_config_id = 104, .level = 1}});
    end.heroes[0] = hero;
    SettlementUI& screen = Show<SettlementUI>([&](SettlementUI& ui) { ui.OpenWaiting(end); });
    runtime.Frame();
    const SettlementHeroItem& best = *screen.battleCleanUI->hero_item;
    TapCalmly(engine::Area::Of(*best.equipment_parent->Children().back())->ScreenRect().Center());
    EXPECT_TRUE(Wait([] { return HallScreens::Held<SettlementEquipmentDescUI>().Active(); }));
    EXPECT_FALSE(screen.settlementHeroUI.Active());
    HallScreens::Close<SettlementEquipmentDescUI>();
    TapCalmly(engine::Area::Of(best.hero_icon->Object())->ScreenRect().Center());
    EXPECT_TRUE(screen.settlementHeroUI.Active());
}

TEST_F(SettlementTest, WhoHasLostReadsWhatHelps) {
    for (const bool is_won : {true, false}) {
        const Widget<BattleCleanUI>& panel =
            Show<SettlementUI>([&](SettlementUI& ui) {
                ui.OpenWaiting(End(is_won ? ExitGameType::Win : ExitGameType::Lose));
            }).battleCleanUI;
        EXPECT_FALSE(panel->btn_continue.Active());
        panel->UpdateReward({});
        panel->Advise("三张同样的卡合成五星");
        panel->SetContinue(true);
        EXPECT_EQ(panel->hint_gob.Active(), !is_won);
        if (!is_won) EXPECT_EQ(panel->hint_text->Value(), "第 14 波 · 三张同样的卡合成五星");
        bool goes_on = false;
        panel->btn_continue->clicked.Add([&] { goes_on = true; });
        Strike(engine::Key::Escape);
        EXPECT_TRUE(goes_on);
    }
}

// The banner has said so before.
TEST_F(SettlementTest, WhoHadToHoldOutHasWon) {
    BattleEnd end = End(ExitGameType::Lose);
    end.counts_as_won = true;
    const BattleCleanUI& panel =
        *Show<SettlementUI>([&](SettlementUI& ui) { ui.OpenWaiting(end); }).battleCleanUI;
    EXPECT_TRUE(panel.win_gob.Active());
    EXPECT_FALSE(panel.lose_gob.Active());
    EXPECT_EQ(panel.wave_text->Value(), "第 14 波");
}

// Where winning isn't the point, waves are counted as in the headline.
TEST_F(SettlementTest, AHeadlineTakesThePlaceOfDefeat) {
    BattleEnd end = End(ExitGameType::Lose);
    end.headline = "比从前远 3 波";
    BattleCleanUI& panel = *Show<SettlementUI>([&](SettlementUI& ui) { ui.OpenWaiting(end); }).battleCleanUI;
    EXPECT_FALSE(panel.lose_gob.Active());
    EXPECT_EQ(panel.headline_text->Value(), end.headline);
    EXPECT_EQ(panel.wave_text->Value(), "13 波");
    end.told_waves = 14;
    panel.Open(end, true);
    EXPECT_EQ(panel.wave_text->Value(), "14 波") << "as in the ranking, where the next one was on its way";
}

// It ends in the middle of a wave, which nobody has beaten.
TEST_F(SettlementTest, AWonDuelTellsHowFarItCame) {
    BattleEnd end = End(ExitGameType::Win);
    end.mode = GameMode::pvp_1v1_rank;
    const BattleCleanUI& panel =
        *Show<SettlementUI>([&](SettlementUI& ui) { ui.OpenWaiting(end); }).battleCleanUI;
    EXPECT_EQ(panel.wave_text->Value(), "第 14 波");
}

TEST_F(SettlementTest, ADuelLostBeforeItsFirstWaveHasEnduredNone) {
    BattleEnd end = End(ExitGameType::Lose);
    end.mode = GameMode::pvp_1v1_rank;
    end.headline = "惜败";
    end.wave = 0;
    BattleCleanUI& panel = *Show<SettlementUI>([&](SettlementUI& ui) { ui.OpenWaiting(end); }).battleCleanUI;
    EXPECT_EQ(panel.wave_text->Value(), "0 波");
    panel.Advise("别急着走");
    EXPECT_EQ(panel.hint_text->Value(), "别急着走") << "which belongs to no wave";
}

// They count there, and what the boss behind them has suffered, too.
TEST_F(SettlementTest, WavesBeforeTheBossOfTheWeekAreTold) {
    BattleEnd end = End(ExitGameType::Lose);
    end.mode = GameMode::mgve;
    end.boss_damage = 30'000;
    const BattleCleanUI& panel =
        *Show<SettlementUI>([&](SettlementUI& ui) { ui.OpenWaiting(end); }).battleCleanUI;
    EXPECT_EQ(panel.wave_text->Value(), "第 14 波");
    EXPECT_EQ(panel.kill_text->Value(), "3万");
}

TEST_F(SettlementTest, ExperienceIsNoRewardAmongOthers) {
    SettlementUI& screen =
        Show<SettlementUI>([](SettlementUI& ui) { ui.OpenWaiting(End(ExitGameType::Win)); });
    BattleCleanUI& panel = *screen.battleCleanUI;
    panel.UpdateReward(BattleGain::Of({.resources = {{19, 60}, {0, 5}, {19, 40}}, .items = {{100'001, 2}}}));
    EXPECT_EQ(panel.add_exp_text->Value(), "+40") << "the last one counts";
    EXPECT_EQ(panel.rewardIcons->Count, 2);
    EXPECT_FALSE(panel.hint_gob.Active());
    panel.UpdateReward({.exp = 0, .why_nothing = "明天再来"});
    EXPECT_TRUE(panel.level_gob.Active());
    EXPECT_EQ(panel.add_exp_text->Value(), "");
    EXPECT_EQ(panel.hint_text->Value(), "明天再来");
    const engine::Rect hint = engine::Area::Of(*panel.hint_gob)->ScreenRect();
    EXPECT_LE(hint.x + hint.width, engine::Area::Of(*panel.level_gob)->ScreenRect().x);
    panel.UpdateReward({});
    EXPECT_FALSE(panel.level_gob.Active()) << "nobody has told of him";
}

TEST_F(SettlementTest, OnlyTheLastLevelIsTheHighest) {
    SettlementUI& screen =
        Show<SettlementUI>([](SettlementUI& ui) { ui.OpenWaiting(End(ExitGameType::Win)); });
    const BattleCleanUI& panel = *screen.battleCleanUI;
    UserCurrentDBVO& player = Store<UserCurrentDBVO>();
    player.exp = 60;
    const int32_t last = PlayerConfigManager::Instance().GetUserLevelNum();
    for (const int32_t level : {last - 1, last}) {
        player.level = level;
        screen.battleCleanUI->UpdateReward({.exp = 60});
        EXPECT_EQ(panel.progress_text->Value() == "已满级", level == last) << panel.progress_text->Value();
    }
}

TEST_F(SettlementTest, RobotsAreComparedLikePeople) {
    constexpr int32_t robot = -1;
    const SettlementUI& screen = Show<SettlementUI>([](SettlementUI& ui) {
        ui.OpenResult(S2C_GVEBattleResult{.players = {4711, robot}});
    });
    EXPECT_TRUE(screen.settlementPlayerItems[1]->has_people.Active());
    EXPECT_TRUE(screen.settlementPlayerItems[2]->has_not_people.Active()) << "a free seat is seen";
}

TEST_F(SettlementTest, ALostSiegeIsNoVictory) {
    for (const bool is_win : {true, false}) {
        const SettlementUI& screen =
            Show<SettlementUI>([&](SettlementUI& ui) { ui.OpenBSYZResult({.is_win = is_win}); });
        EXPECT_EQ(screen.win.Active(), is_win);
        EXPECT_EQ(screen.failed.Active(), !is_win);
    }
}

TEST_F(SettlementTest, PlayersAreComparedByAllThatCounts) {
    SettlementUI& screen =
        Show<SettlementUI>([](SettlementUI& ui) { ui.OpenResult(S2C_GVEBattleResult{.players = {4711}}); });
    const auto has_rows = [&](int count) {
        return Wait([&] { return screen.data_list->GetItemsCount() == count; });
    };
    EXPECT_TRUE(has_rows(16));
    screen.OpenMGveResult({.players = {4711}});
    EXPECT_TRUE(has_rows(15));
    screen.OpenBSYZResult({.players = {4711}});
    EXPECT_TRUE(has_rows(9));
}

TEST_F(SettlementTest, WhoHasFoughtAloneHasNobodyToTalkTo) {
    const auto open = [](SettlementUI& ui) { ui.OpenResult(S2C_GVEBattleResult{.players = {4711}}); };
    SettlementUI& screen = Show<SettlementUI>(open);
    EXPECT_FALSE(screen.chat_button.Active());
    BattleReadyManager::Instance().room_id = 7;
    ChatDataManager::Instance().JoinBattleChannel(0);
    open(screen);
    EXPECT_TRUE(screen.chat_button.Active());
}

TEST_F(SettlementTest, WhoWasReportedStaysSoForTheWholeResult) {
    const auto open = [](SettlementUI& ui) { ui.OpenResult(S2C_GVEBattleResult{.players = {4711}}); };
    SettlementUI& screen = Show<SettlementUI>(open);
    EVENT_DEFINE::SETTLEMENT_REPORT_FINISH.Raise(4711);
    open(screen);
    EXPECT_TRUE(screen.settlementPlayerItems[0]->is_report.Active());
    screen.OpenWaiting(End(ExitGameType::Win));
    open(screen);
    EXPECT_FALSE(screen.settlementPlayerItems[0]->is_report.Active());
}

TEST_F(SettlementTest, ReportsNeedAReasonAndAPlayer) {
    std::vector<int32_t> reported;
    Hear(EVENT_DEFINE::SETTLEMENT_REPORT_FINISH,
         Callback<void(int32_t)>([&](int32_t player) { reported.push_back(player); }));
    constexpr int32_t robot = -3, player = 4711, other = 4712;
    SettlementReportUI& report =
        Show<SettlementReportUI>([](SettlementReportUI& ui) { ui.Open(player, "甲"); });
    sent.clear();
    Press(report.btn_report);
    EXPECT_TRUE(sent.empty());
    report.note_toggle[0]->SetOn(true);
    Press(report.btn_report);
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::BATTLE_RESULT_REPORT));
    EXPECT_FALSE(report.btn_report->Interactable());  // until it's answered
    EXPECT_TRUE(reported.empty());

    Press(report.btn_close);
    report.Open(other, "丙");
    EXPECT_TRUE(report.btn_report->Interactable());
    game::Hear(S2C_MESSAGE_TYPE::BATTLE_RESULT_REPORT, {.int_value = player});
    EXPECT_THAT(reported, ElementsAre(player));
    EXPECT_TRUE(report.Object().Active());

    sent.clear();
    report.Open(robot, "乙");
    EXPECT_FALSE(report.note_toggle[0]->On());
    report.note_toggle[2]->SetOn(true);
    Press(report.btn_report);
    EXPECT_TRUE(sent.empty());  // the server knows nothing of robots
    EXPECT_THAT(reported, ElementsAre(player, robot));
    EXPECT_FALSE(report.Object().Active());
}

TEST_F(SettlementTest, ThePlayerRisesPastTheOthers) {
    const int32_t own = Store<UserCurrentDBVO>().session_id;
    S2C_GVERankUpListInfo rank{.cur_self_rank = 5, .last_self_rank = 9};
    for (const int32_t id : {1, own, 3, 4}) rank.info_list.push_back({.session_id = id});
    for (int32_t i = 0; i < 4; ++i) rank.info_list[static_cast<size_t>(i)].cur_rank = 4 + i;
    SettlementGveRankTipsUI& screen =
        Show<SettlementGveRankTipsUI>([&](SettlementGveRankTipsUI& ui) { ui.Open(rank, 1); });
    const auto ranks = [&] {
        // From the top, as they are seen.
        std::vector<std::pair<float, std::string>> rows;
        for (SceneObject* row : screen.item_parent->Children()) {
            if (row->Active() && row->Get<SettlementGveRankItem>())
                rows.emplace_back(-engine::Area::Of(*row)->Position().y,
                                  row->Get<SettlementGveRankItem>()->rank_text->Value());
        }
        std::sort(rows.begin(), rows.end());
        std::vector<std::string> texts;
        for (const auto& row : rows) texts.push_back(row.second);
        return texts;
    };
    EXPECT_THAT(ranks(), ElementsAre("4", "5", "6", "9"));
    EXPECT_TRUE(Wait([&] { return ranks() == std::vector<std::string>{"4", "5", "6", "7"}; }));

    // Who is last has passed nobody.
    std::swap(rank.info_list[1].session_id, rank.info_list[3].session_id);
    screen.Open(rank, 1);
    EXPECT_THAT(ranks(), ElementsAre("4", "5", "6", "7"));
    runtime.Frame();
    for (const auto* row : RowsIn<SettlementGveRankItem>(*screen.item_parent)) {
        const SceneObject& face = row->icon_item->Object();
        EXPECT_TRUE(engine::Pointer::HitOf(face, engine::Area::Of(face)->ScreenRect().Center()));
    }
}

TEST_F(SettlementTest, HeroesRiseOnce) {
    SettlementHeroLevelUpUI& screen = Show<SettlementHeroLevelUpUI>([](SettlementHeroLevelUpUI& ui) {
        ui.SetHeroData({{.hero_id = 600100, .hero_level = 2, .hero_exp = 10, .use_exp = 30},
                        {.hero_id = 600200, .hero_level = 500, .use_exp = 5}});
        ui.Open();
    });
    const auto row = [&](int index) {
        engine::SceneObject* cell =
            screen.heroLevelUpGridAdapter->Object().Get<engine::ListView>()->RowOf(index);
        return cell ? cell->Get<SettlementHeroLevelUpItem>() : nullptr;
    };
    ASSERT_TRUE(Wait([&] { return row(0) && row(1); }));
    EXPECT_EQ(row(1)->hero_level->Value(), "2 级");  // as he went into the battle
    EXPECT_TRUE(row(0)->full_gob.Active()) << "so many levels count more than a colour";
    EXPECT_TRUE(Wait([&] { return screen.IsShowEffect(600100); }));
    EXPECT_EQ(row(1)->hero_level->Value(), "3 级");
    row(1)->SetData({.hero_id = 600100, .hero_level = 2, .hero_exp = 10, .use_exp = 30});
    EXPECT_EQ(row(1)->hero_level->Value(), "3 级");
}

TEST_F(SettlementTest, ARankedBattleFirstTellsOfTheRank) {
    const int32_t self = BattleUserDBManager::Instance().current_session_id;
    const S2C_PVPBattleResult risen{.is_rank = true,
                                    .is_blue_team_win = true,
                                    .blue_players = {self},
                                    .red_players = {self + 1},
                                    .rank_level_info = {.rank_level = 2, .rank_star = 2},
                                    .protect_point_add_types = {{1, 24}},
                                    .protect_point = 5,
                                    .pre_rank_level_info = {.rank_level = 1, .rank_star = 3},
                                    .pre_protect_point = 50};
    const auto open = [&](SettlementUI& ui) {
        ui.OpenWaiting(End(ExitGameType::Win));
        ui.OpenPvpResult(risen);
    };
    GameMode& mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    mode = GameMode::angle_and_demon;
    EXPECT_FALSE(Show<SettlementUI>(open).pvpSettlementRankUI.Active());
    mode = GameMode::pvp_1v1_rank;
    for (const bool is_in_a_hurry : {false, true}) {
        SettlementUI& screen = Show<SettlementUI>(open);
        const PvpSettlementRankUI& page = *screen.pvpSettlementRankUI;
        const std::vector<Widget<PvpRankStar>>& stars = page.rankIconItem->rankStarItem->stars;
        EXPECT_EQ(page.result_value->Value(), "+24");
        EXPECT_FALSE(page.keep_gob.Active());
        EXPECT_EQ(page.standings_point_text->Value(), "50/60");
        EXPECT_TRUE(stars[2]->lit.Active());
        const auto is_over = [&] { return page.standings_point_text->Value() == "5/80"; };
        if (is_in_a_hurry) page.continue_button->clicked.Raise();
        EXPECT_TRUE(is_in_a_hurry ? is_over() : Wait(is_over));
        EXPECT_TRUE(stars[1]->lit.Active());
        EXPECT_FALSE(stars[2]->lit.Active());
        EXPECT_TRUE(page.Object().Active()) << "until the player has seen it";
        const engine::SceneObject& way_out = screen.ok_button->Object();
        EXPECT_FALSE(engine::Pointer::HitOf(way_out, engine::Area::Of(way_out)->ScreenRect().Center()))
            << "nobody skips how the players compare";
        page.continue_button->clicked.Raise();
        EXPECT_FALSE(page.Object().Active());
        EXPECT_TRUE(screen.win.Active()) << "how the players compare";
        screen.OpenPvpResult(risen);
        EXPECT_FALSE(page.Object().Active()) << "he has seen it";
        screen.Close();
    }
    // Points for a defeat are added at once.
    S2C_PVPBattleResult lost = risen;
    lost.is_blue_team_win = false;
    lost.rank_level_info = {.rank_level = 1, .rank_star = 2};
    lost.protect_point = 58;
    PvpSettlementRankUI& page = *Show<SettlementUI>(open).pvpSettlementRankUI;
    page.Open(lost, false);
    float least = 1;
    EXPECT_TRUE(Wait([&] {
        least = std::min(least, page.standings_point_bar->Value());
        return page.standings_point_text->Value() == "58/60";
    }));
    EXPECT_GT(least, 0.8f);
    // A victory that doesn't count brings none.
    S2C_PVPBattleResult for_nothing = risen;
    for_nothing.rank_level_info = risen.pre_rank_level_info;
    for_nothing.protect_point = for_nothing.pre_protect_point = 0;
    page.Open(for_nothing, true);
    EXPECT_FALSE(Wait([&] { return page.standings_point_bar->Value() > 0; }));
    // Of a rank without an end, stars are a number.
    SettlementUI& screen = Show<SettlementUI>(open);
    PvpRankIconItem& badge = *screen.pvpSettlementRankUI->rankIconItem;
    badge.SetRankData(0, {.rank_level = 7, .rank_star = 31}, true);
    EXPECT_FALSE(badge.rankStarItem.Active());
    EXPECT_EQ(badge.high_stars_text->Value(), "31");
}

}  // namespace
}  // namespace game
