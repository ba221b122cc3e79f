#include "battle/commands/kill_rewards.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/raid_players.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_message.h"
#include "battle/units/unit_records.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/constants/shared_events.h"
#include "tests/ui/battle/hud_test.h"
#include "ui/battle/hud/frame_countdown.h"
#include "ui/battle/raid/level_3/raid_level_3_phase_2_ui.h"
#include "ui/battle/raid/level_3/raid_level_3_phase_3_ui.h"
#include "ui/battle/raid/raid_dragons.h"

namespace game {
namespace {

// Who comes into a battle that others have begun.
class RaidLevel3Screens : public HudTest {
  protected:
    RaidLevel3Screens(const RecordedBattle& battle, int32_t frames) : HudTest(battle, frames) { GoOn(10); }
    template <class Screen>
    static Screen& Phase() {
        return dynamic_cast<Screen&>(*BattleHud::Current()->Object().GetBelow<RaidBattlePhaseUI>()->Phase());
    }
    // The player has said nothing since.
    static RecordedBattle Until(std::string_view name, int32_t frame) {
        RecordedBattle battle = Recorded(name);
        std::erase_if(battle.commands, [&](const std::vector<int32_t>& command) {
            return command[0] > frame && command[1] == own;
        });
        return battle;
    }
    // The frame of the first command like this.
    static int32_t FirstOf(std::string_view battle, FrameSyncActionType code, int32_t type = -1) {
        for (const std::vector<int32_t>& command : Recorded(battle).commands) {
            if (command[2] == static_cast<int32_t>(code) && (type == -1 || command[3] == type))
                return command[0];
        }
        ADD_FAILURE() << "nobody does that";
        return 0;
    }
    static int32_t FirstOf(std::string_view battle, SyncMeaasgeType type) {
        return FirstOf(battle, FrameSyncActionType::sync_message, static_cast<int32_t>(type));
    }

    static constexpr int32_t own = 1;  // session id
};

// The pointer turns.
class RaidCompassScreen : public RaidLevel3Screens {
  protected:
    RaidCompassScreen() : RaidLevel3Screens(Until(name, Begin()), Begin()) {}

  private:
    static constexpr std::string_view name = "raid_3_1_won";
    static int32_t Begin() { return FirstOf(name, SyncMeaasgeType::L3_P2_Wheel_Damage) + 5; }
};
TEST_F(RaidCompassScreen, DamageTurnsThePointerOnlyWhenItShould) {
    auto& screen = Phase<RaidLevel3Phase2UI>();
    EXPECT_TRUE(screen.compassUI.Active()) << "who comes late sees it, too";
    EXPECT_FALSE(screen.getExpUI.Active());
    for (int i = 0; i < 2; ++i) {
        const bool turns = screen.stop_attack_button.Active();
        EXPECT_NE(turns, screen.attack_button.Active());
        Press(turns ? screen.stop_attack_button : screen.attack_button);
        GoOn(12);
        EXPECT_NE(turns, screen.stop_attack_button.Active());
    }
}
TEST_F(RaidCompassScreen, ARoundMayTellItsLengthAfterItsEnd) {
    const auto& compass = Phase<RaidLevel3Phase2UI>().compassUI;
    const Widget<FrameCountdown> countdown = FrameCountdown::On(compass->cd_text);
    const int32_t end = TimeUtils::GetCurrentTimeIndex() + 300;
    for (const int32_t length : {600, 400}) countdown->Until(end, length);
    countdown->OnStep();
    EXPECT_FLOAT_EQ(compass->change_bar->Value(), 0.75f);
}
TEST_F(RaidCompassScreen, GainIsToldOnce) {
    auto& screen = Phase<RaidLevel3Phase2UI>();
    EVENT_DEFINE::UPDATE_CURRENT_HP.Raise(110);
    EXPECT_EQ(screen.getExpUI->num_text->Value(), "罗盘停住了，能量 +40");
    EXPECT_EQ(screen.power_text->Value(), "40/150");
    Press(screen.getExpUI->close_button);
    EVENT_DEFINE::UPDATE_CURRENT_HP.Raise(110);
    EXPECT_FALSE(screen.getExpUI.Active());

    std::string tip;
    Hear(EVENT_DEFINE::TIPS,
         engine::Callback<void(std::string_view)>([&](std::string_view text) { tip = text; }));
    const auto step = [](int32_t index) {
        EVENT_DEFINE::RAID_UPDATE_PHASE_3_INDEX.Raise(index);
        EVENT_DEFINE::RAID_PHASE_THREE_STEP_CHANGE.Raise();
    };
    step(0);
    EXPECT_EQ(tip, "") << "that was a gain";
    step(1);
    step(0);
    EXPECT_EQ(tip, "时间到了，罗盘停了，再唤醒一次");
}

// The own room has beaten its boss.
class RaidShieldScreen : public RaidLevel3Screens {
  protected:
    RaidShieldScreen() : RaidLevel3Screens(Until(name, Begin()), Begin()) {}

  private:
    static constexpr std::string_view name = "raid_3_2_won";
    static int32_t Begin() { return FirstOf(name, FrameSyncActionType::raid_set_choose_shield); }
};
TEST_F(RaidShieldScreen, VoteIsForTheOwnRoom) {
    auto& screen = Phase<RaidLevel3Phase3UI>();
    ASSERT_TRUE(screen.votingUI.Active());
    Press(screen.votingUI->choose_buttons[1]);
    GoOn(2);
    EXPECT_TRUE(screen.votingUI->sides[1]->voted_gob.Active());
    Press(screen.votingUI->close_button);
    GoOn(1);
    EXPECT_TRUE(screen.open_challenge_vote_button.Active()) << "there's a way back";
}
TEST_F(RaidShieldScreen, OnlyWhoIsStillThereVotes) {
    auto& screen = Phase<RaidLevel3Phase3UI>();
    constexpr int32_t has_left = 77;
    BattleUserDBManager::Instance().userDB.sites.push_back(has_left);
    Press(screen.votingUI->choose_buttons[1]);
    GoOn(2);
    EXPECT_EQ(screen.votingUI->sides[1]->share_text->Value(), "100%");
}
TEST_F(RaidShieldScreen, AVoteOnSendingAShieldHidesNoOther) {
    const auto& screen = Phase<RaidLevel3Phase3UI>();
    ASSERT_TRUE(screen.votingUI.Active());
    EVENT_DEFINE::RAID_L3_P3_START_SHIELD_VOTE.Raise(TimeUtils::GetCurrentTimeIndex() + 200);
    ASSERT_TRUE(screen.transVotingUI.Active());
    EXPECT_GT(screen.votingUI->Object().SiblingIndex(), screen.transVotingUI->Object().SiblingIndex());
}
TEST_F(RaidShieldScreen, HeartsBreakAndNeverComeBack) {
    auto& screen = Phase<RaidLevel3Phase3UI>();
    const int32_t before = screen.white_hp_gobs->Count();
    ASSERT_GT(before, 1);
    EVENT_DEFINE::RAID_L3_P3_UPDATE_WHITE_HP.Raise(before + 3);
    EXPECT_EQ(screen.white_hp_gobs->Count(), before);
    EVENT_DEFINE::RAID_L3_P3_UPDATE_WHITE_HP.Raise(-2);
    EXPECT_EQ(screen.white_hp_gobs->Count(), 0);
    EXPECT_TRUE(screen.white_hp_gobs->hearts[0].Active());
    GoOn(60);
    EXPECT_FALSE(screen.white_hp_gobs->hearts[0].Active());
}

TEST_F(RaidShieldScreen, NeededShieldsAreToldUntilTheDragonStrikes) {
    auto& screen = Phase<RaidLevel3Phase3UI>();
    EVENT_DEFINE::RAID_L3_P3_ATTACK_TIP.Raise(1, 2);
    for (int second = 0; second < 15; ++second) runtime.Frame(1);
    EXPECT_TRUE(screen.black_attack_tip_gob.Active());
    EXPECT_NE(screen.transVotingUI->tips_text->Value(), "");
    EVENT_DEFINE::RAID_L3_P3_UPDATE_ATTACK_TIME_IDNEX.Raise(2, TimeUtils::GetCurrentTimeIndex() + 3000);
    EXPECT_FALSE(screen.black_attack_tip_gob.Active());
    EXPECT_EQ(screen.transVotingUI->tips_text->Value(), "") << "nobody knows yet what the next one needs";
}

TEST_F(RaidShieldScreen, TheBarOfTheNextStrikeFallsAllTheTime) {
    const auto& screen = Phase<RaidLevel3Phase3UI>();
    constexpr int32_t turn = 540;  // frames; four are between two strikes
    for (const auto& [turns, share] : {std::pair(4, 1.0f), {3, 0.75f}, {1, 0.25f}}) {
        EVENT_DEFINE::RAID_L3_P3_UPDATE_ATTACK_TIME_IDNEX.Raise(
            2, TimeUtils::GetCurrentTimeIndex() + turns * turn);
        EXPECT_FLOAT_EQ(screen.black_cd_bar->Value(), share);
    }
}

// The guards of the dragon have fallen, and the player holds one of its scales.
class RaidScaleScreen : public RaidLevel3Screens {
  protected:
    RaidScaleScreen() : RaidLevel3Screens(Until(name, Begin()), Begin()) {}

  private:
    static constexpr std::string_view name = "raid_3_2_won";
    static int32_t Begin() { return FirstOf(name, SyncMeaasgeType::RAID_NEED_CHANGE_DRAGON_COLOR) + 4; }
};
TEST_F(RaidScaleScreen, ScaleIsGivenOnce) {
    auto& screen = Phase<RaidLevel3Phase3UI>();
    EXPECT_TRUE(screen.bossHpUI->is_open());
    EXPECT_GT(screen.EndFrame(), TimeUtils::GetCurrentTimeIndex());
    ASSERT_TRUE(RaidDispelUI::HoldsOne());
    EXPECT_EQ(screen.dispel_button->Label(), "交出黑龙鳞") << "others fight the dragon";
    Press(screen.dispel_button);
    const engine::Vec2 beside = engine::Area::Of(screen.dispel_button->Object())->ScreenRect().Center();
    EXPECT_FALSE(engine::Pointer::HitOf(screen.dispelUI->Object(), beside));
    Press(screen.dispelUI->trans_button);
    screen.dispelUI->trans_button->clicked.Raise();
    Press(screen.dispelUI->close_button);
    Press(screen.dispel_button);
    EXPECT_FALSE(screen.dispelUI->trans_button->Interactable()) << "it's on its way";
    GoOn();
    EXPECT_FALSE(RaidDispelUI::HoldsOne());
    screen.dispelUI->receive_button->clicked.Raise();
    GoOn();
    EXPECT_FALSE(RaidDispelUI::HoldsOne()) << "a second touch on the same place takes it back";
    EXPECT_THAT(screen.dispel_button->Label(), testing::StartsWith("黑龙鳞 ")) << "how many all rooms have";
    EXPECT_FALSE(screen.disple_effect_gob.Active());
}
TEST_F(RaidScaleScreen, ScaleThatIsWonWhileFramesAreMissingIsOffered) {
    const auto& screen = Phase<RaidLevel3Phase3UI>();
    dynamic_cast<RaidPlayerInGameVO&>(*PlayerInGameManager::GetPlayer(own)).player_color =
        RaidPlayerColor::NONE;
    EVENT_DEFINE::RAID_L3_P3_UPDATE_DISPEL.Raise(3);
    ASSERT_EQ(screen.dispel_button->Label(), "黑龙鳞 3");
    BattleSyncFrameManager& frames = BattleSyncFrameManager::Instance();
    frames.AddChaseFrame({}, TimeUtils::GetCurrentTimeIndex() + 150);
    frames.ProgressFrame(0);
    ASSERT_EQ(frames.state(), SyncFrameState::CHASE_FRAME);
    InGameShopManager::EnemyDead({.attacker_session_id = own,
                                  .enemy_owner_session_id = own,
                                  .enemy_config_id = "",
                                  .enemy_type = EnemyType::ALCHEMY_EQUIP_BOSS,
                                  .pos = {}});
    GoOn();
    EXPECT_EQ(screen.dispel_button->Label(), "交出黑龙鳞");
}
TEST_F(RaidScaleScreen, BlackDragonIsOnlyWhereItIsFought) {
    RaidDragons::Instance()[0].Step(10);  // until it is gone
    EXPECT_FALSE(RaidDragons::Instance()[0].IsShown());
    EXPECT_TRUE(RaidDragons::Instance()[1].IsShown());
}
TEST_F(RaidScaleScreen, WhiteDragonOutlivesTheBlackOne) {
    EVENT_DEFINE::RAID_UPDATE_PHASE_3_INDEX.Raise(3);  // who comes late hears it again
    RaidDragons::Instance().Fall();
    EXPECT_TRUE(RaidDragons::Instance()[0].IsDead());
    EXPECT_FALSE(RaidDragons::Instance()[1].IsDead());
}

}  // namespace
}  // namespace game
