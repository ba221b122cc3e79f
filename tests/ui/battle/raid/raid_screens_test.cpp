#include "battle/loop/time_utils.h"
#include "battle/modes/wave_events.h"
#include "battle/raid/raid_events.h"
#include "config/constants/battle_define.h"
#include "tests/ui/battle/raid/raid_screen_test.h"
#include "tests/ui/let_server_answer.h"
#include "ui/battle/notices/battle_damage_tips_ui.h"
#include "ui/battle/raid/dragon_boss_hp_ui.h"
#include "ui/battle/raid/raid_phase_one_ui.h"
#include "ui/battle/raid/room_enemies.h"

namespace game {
namespace {

struct RaidScreensTest : RaidScreenTest {
    RaidScreensTest() : RaidScreenTest(2, 1) {}
};

TEST_F(RaidScreensTest, VoteTellsWhoIsForIt) {
    auto& panel = Make<VotePanel>();
    panel.Open(RaidTrial::Vote());
    runtime.Frame();
    EXPECT_EQ(panel.sides[0]->share_text->Value(), "25%");
    EXPECT_EQ(panel.sides[1]->share_text->Value(), "50%");
    EXPECT_EQ(panel.waitVoterCountText->Value(), "还有 3 人没投，过半同意就开启");
    EXPECT_FALSE(panel.sides[1]->voted_gob.Active());
}

TEST_F(RaidScreensTest, PlayersAreComparedByTheirDamageAlone) {
    auto& statistics = Make<BattleDamageTipsUI>();
    EXPECT_FALSE(statistics.page_buttons[2].Active());
    Press(statistics.page_buttons[3]);
    EXPECT_TRUE(statistics.room_obj.Active());
}

// A second press before the first one has come back would count as another vote.
TEST_F(RaidScreensTest, OnePressIsOneVote) {
    auto& panel = Make<VotePanel>();
    int sent_votes = 0;
    RaidVote vote = RaidTrial::Vote();
    vote.sides[1].choose = [&] { return ++sent_votes > 0; };
    panel.Open(vote);
    Press(panel.choose_buttons[1]);
    runtime.Frame(3);  // over a bad line the battle stands still so long
    runtime.Frame();
    Tap(engine::Area::Of(panel.choose_buttons[1]->Object())->ScreenRect().Center());
    EXPECT_EQ(sent_votes, 1);
    vote.sides[1].players.push_back(own);
    panel.Update(vote);
    EXPECT_TRUE(panel.sides[1]->voted_gob.Active());
    EXPECT_FALSE(panel.choose_buttons[0].Active()) << "he has said what he wants";
    vote.sides[1].players.pop_back();
    panel.Open(vote);
    Tap(engine::Area::Of(panel.choose_buttons[1]->Object())->ScreenRect().Center());
    EXPECT_EQ(sent_votes, 1) << "he has only looked at something else meanwhile";
    ++vote.end;
    panel.Open(vote);
    Press(panel.choose_buttons[1]);
    EXPECT_EQ(sent_votes, 2) << "the next vote";
}

TEST_F(RaidScreensTest, OnlyAnswerIsGivenAgainWhenItWasLost) {
    auto& panel = Make<VotePanel>();
    int sent_votes = 0;
    RaidVote vote = RaidTrial::Vote();
    vote.answers_once = true;
    vote.sides[1].choose = [&] { return ++sent_votes > 0; };
    panel.Open(vote);
    const auto press_later = [&] {
        TimeUtils::SetCurrentTimeIndex(TimeUtils::GetCurrentTimeIndex() + BATTLE_DEFINE::FRAME_RATE);
        LetServerAnswer();
        runtime.Frame();
        Tap(engine::Area::Of(panel.choose_buttons[1]->Object())->ScreenRect().Center());
    };
    for (int press = 0; press < 2; ++press) press_later();
    EXPECT_EQ(sent_votes, 1);
    EVENT_DEFINE::SYNC_CHASE_FRAME_FINISH.Raise();
    press_later();
    EXPECT_EQ(sent_votes, 2);
}

TEST_F(RaidScreensTest, WhoSaysNothingCountsAndCanStillChoose) {
    auto& panel = Make<VotePanel>();
    RaidVote vote = RaidTrial::Vote();
    vote.sides[0] = {.players = {own, RaidTrial::PlayerOf(0, 1), RaidTrial::PlayerOf(0, 2)},
                     .is_silence = true};
    panel.Open(vote);
    runtime.Frame();
    EXPECT_EQ(panel.sides[0]->share_text->Value(), "25%");
    EXPECT_FALSE(panel.sides[0]->voted_gob.Active());
    EXPECT_FALSE(panel.choose_buttons[0].Active());
    EXPECT_TRUE(panel.choose_buttons[1].Active());
    vote.sides[1].players.push_back(own);
    panel.Update(vote);
    EXPECT_FALSE(panel.choose_buttons[1].Active());
}

TEST_F(RaidScreensTest, VoteCanBePutAway) {
    auto& panel = Make<VotePanel>();
    bool is_away = false;
    Hear(EVENT_DEFINE::RAID_VOTE_HIDE_UI, Callback<void()>([&] { is_away = true; }));
    panel.Open(RaidTrial::Vote());
    Press(panel.close_button);
    EXPECT_TRUE(is_away);
    EXPECT_FALSE(panel.Object().Active());
}

TEST_F(RaidScreensTest, EnemiesKeepTheirPlaces) {
    auto& enemies = Make<RoomEnemies>();
    enemies.UpdateEnemyHp(0, 7, 100, 100);
    enemies.UpdateEnemyHp(0, 8, 60, 100);
    enemies.UpdateEnemyHp(1, 7, 30, 100);
    enemies.UpdateKillEnemy(0, 7);
    enemies.UpdateKillEnemy(0, 7);
    enemies.UpdateEnemyHp(0, 7, 5, 100);  // from somebody who tells late
    EXPECT_EQ(enemies.find_map_team_items[0]->enemy_num_text->Value(), "1/2");
    EXPECT_EQ(enemies.enemy_hp_items[0]->hp_text->Value(), "0/100");
    EXPECT_TRUE(enemies.enemy_hp_items[1].Active());
    Press(enemies.find_map_team_items[1]->choose_button);
    EXPECT_EQ(enemies.enemy_hp_items[0]->hp_text->Value(), "30/100") << "another one with the same id";
    EXPECT_FALSE(enemies.enemy_hp_items[1].Active());
    enemies.UpdateEnemyHp(1, 9, 0, 100);
    EXPECT_EQ(enemies.find_map_team_items[1]->enemy_num_text->Value(), "1/2") << "who comes late hears of it";
    EXPECT_EQ(enemies.enemy_hp_items[1]->hp_text->Value(), "0/100");
    enemies.EnemyReset();
    EXPECT_EQ(enemies.choose_room_index(), 0);
}

TEST_F(RaidScreensTest, HealthRunsDownAndNeverUp) {
    auto& bar = Make<RaidEnemyHpItem>();
    bar.Init(1000);
    bar.SetHp(400, 1000);
    for (int frame = 0; frame < 30; ++frame) runtime.Frame(1.0 / 60);
    EXPECT_NEAR(bar.hp_bar->Value(), 0.7f, 0.01f);
    for (int frame = 0; frame < 40; ++frame) runtime.Frame(1.0 / 60);
    EXPECT_EQ(bar.hp_text->Value(), "400/1000");
    bar.SetHp(900, 1000);
    EXPECT_EQ(bar.hp_text->Value(), "400/1000") << "an older report";
    bar.SetHp(-3, 1000);
    EXPECT_EQ(bar.hp_text->Value(), "0/1000");
    bar.Init(1000, 200);
    EXPECT_TRUE(bar.shield_obj.Active());
    EXPECT_EQ(bar.shield_text->Value(), "200");
    EXPECT_FALSE(bar.hp_text.Active());
}

TEST_F(RaidScreensTest, HealthIsShort) {
    auto& bar = Make<RaidEnemyHpItem>();
    bar.SetCurrentHp(58'123'456, 90'000'000);
    EXPECT_EQ(bar.hp_text->FittingBytes(), bar.hp_text->Value().size());
    bar.SetCurrentHp(58'123, 90'000);
    EXPECT_EQ(bar.hp_text->Value(), "5万/9万");
}

TEST_F(RaidScreensTest, DragonIsKnownBeforeItsHealth) {
    auto& bar = Make<DragonBossHpUI>();
    bar.UpdateBossHp(5);
    EXPECT_EQ(bar.hp_text->Value(), "") << "nobody knows of how much";
    bar.SetTotalHp(12'000'000);
    bar.UpdateBossHp(10'000'000);
    EXPECT_EQ(bar.bar_count_text->Value(), "x2");
    bar.SetTotalHp(7);
    bar.UpdateBossHp(-1);
    EXPECT_TRUE(bar.hp_text->Value().starts_with("0/")) << bar.hp_text->Value();
    EXPECT_FALSE(bar.bar_count_text.Active());
}

// Phases 1 of three levels are played alike.
TEST_F(RaidScreensTest, PhaseHasItsScreen) {
    RaidTrial::Begin(3, 0);
    for (const Feature* feature : Features()) {
        for (const RaidScreenRow& row : feature->raid_screens) {
            SceneObject& part = SceneObject::Make(row.view().name, root);
            EXPECT_TRUE(dynamic_cast<RaidPhaseUI*>(&engine::MakeView(part, row.view()))) << row.view().name;
            part.Destroy();
        }
    }
    auto& screen = Make<RaidPhaseOneUI>();
    screen.InitData();
    EVENT_DEFINE::RAID_UDPATE_CRYSTAL_HP.Raise(2, 5);
    EVENT_DEFINE::RAID_UDPATE_CRYSTAL_HP.Raise(17, 5);  // no such room
    for (int frame = 0; frame < 70; ++frame) runtime.Frame(1.0 / 60);
    EXPECT_TRUE(screen.hpItems[2]->hp_text->Value().starts_with("5/"));
    screen.Object().SetActive(false);
    EVENT_DEFINE::RAID_WAIT_WIN.Raise(true);
    EXPECT_TRUE(screen.wait_win_gob.Active()) << "also while it's hidden";
}

}  // namespace
}  // namespace game
