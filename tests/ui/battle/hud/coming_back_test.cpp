#include <gmock/gmock.h>
#include <optional>

#include "app/text/game_utils.h"
#include "battle/commands/player_skill_commands.h"
#include "battle/commands/soul_shop_commands.h"
#include "battle/commands/vip_commands.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/statistics/statistics_manager.h"
#include "config/constants/battle_define.h"
#include "config/records/heroes.h"
#include "tests/ui/battle/prepared_battles.h"
#include "ui/battle/heroes/hero_replacement_ui.h"
#include "ui/battle/hud/boss_hp_ui.h"
#include "ui/battle/notices/common_ani_tips_ui.h"
#include "ui/battle/notices/gold_boss_damage_ui.h"

namespace game {
namespace {

// The connection was lost for so many frames. They come all at once, with a command in the first one.
void Miss(const std::optional<D2D_CommondVO>& command = {}, int32_t frames = 30) {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    std::vector<D2D_SyncFrameAction> missed;
    if (command) {
        missed.push_back({.frame_index = now + 1,
                          .actions = {{.session_id = OwnPlayer::Vo()->session_id, .cmds = *command}}});
    }
    BattleSyncFrameManager::Instance().AddChaseFrame(std::move(missed), now + frames);
}

TEST_F(WorkshopTest, WhoComesBackIsAskedWhatHeHasNotAnswered) {
    Give({101});
    PlayerSkillLvUpVO awake;
    awake.number = 2;
    PlayerSkillVO& skill = Player().player_skill;
    skill.playerSkillLvUpVO = &awake;
    skill.skill_id = 1;
    skill.skill_type = static_cast<int32_t>(PlayerSkillVO::SKILL_TYPE::ZHUANG_BEI_CHONG_ZHU);
    skill.next_can_use_time_index = 0;
    HeroReplacementUI& offer = *Hud().heroReplacementUI;
    Miss(command::player_use_skill(0, Me().equipment_backpack[0]->smid, 0));
    GoOn(8);
    ASSERT_TRUE(offer.Object().Active());
    EXPECT_TRUE(offer.items[0].Active());
    EXPECT_TRUE(offer.items[1].Active());

    offer.Choose(offer.items[1]->Id());
    Press(offer.btn_ok);
    GoOn();
    EXPECT_THAT(Backpack(), ::testing::Not(::testing::Contains(101)));
    Miss();
    GoOn(8);
    EXPECT_FALSE(offer.Object().Active());
    skill.playerSkillLvUpVO = nullptr;
}

TEST_F(WorkshopTest, WhatHasPassedIsNotAnnounced) {
    const Widget<Text>& banner = Hud().commonAniTipsUI->txt_desc;
    const int32_t level = Me().soul_shop_level;
    for (const bool is_seen : {true, false}) {
        banner->SetValue("");
        is_seen ? static_cast<void>(SendCommand(command::soul_shop_level_up))
                : Miss(command::soul_shop_level_up());
        GoOn(8);
        EXPECT_EQ(banner->Value() != "", is_seen);
    }
    EXPECT_EQ(Me().soul_shop_level, level + 2);
}

// The missing frames come a little later than the connection.
TEST_F(WorkshopTest, WhatIsPressedBeforeTheMissingFramesAreThereIsForWhatWasSeen) {
    PlayerInGameVO& player = Player();
    const auto heroes = player.gve_hero_map.Get()->Keys();
    const int32_t first = *heroes.begin(), second = *std::next(heroes.begin());
    player.vip_add_heros.Clear();
    for (const int32_t hero : {first, second}) player.vip_add_heros.Add(hero);
    const int32_t free = player.hero_backpack.GetReadOnlyArray().IndexOf(PlayerInGameVO::empty_place);
    ASSERT_NE(free, -1);

    BattleSyncFrameManager::Instance().Reconnected();
    ASSERT_TRUE(SendCommand(command::receive_vip_hero, 1));
    Miss(command::receive_vip_hero(0), 1);
    GoOn(8);
    EXPECT_EQ(player.vip_add_heros.Count(), 0);
    EXPECT_EQ(player.hero_backpack[free], first);
    EXPECT_FALSE(OwnPlayer::Current().AwaitsBattle());
}

// A boss who has to fall within 2,100 frames comes in frame 2,304.
class LateRaiderTest : public HudTest {
  protected:
    LateRaiderTest() : HudTest(Recorded("mgve_won"), 2280) {}
};

TEST_F(LateRaiderTest, HisClockTellsWhenHisTimeEnds) {
    Miss({}, 90);
    GoOn(8);
    const BossHpUI& bar = *BattleHud::Current()->limitetTimeBossHpUI;
    ASSERT_TRUE(bar.Object().Active());
    const int32_t left = 2304 + 2100 - TimeUtils::GetCurrentTimeIndex();
    EXPECT_EQ(bar.txt_limited_enemy_countdown->Value(),
              GameUtils::GetSecondDesc(left / BATTLE_DEFINE::FRAME_RATE));
}

// A boss for gold falls in frame 6,014.
class GoldForLateOnesTest : public HudTest {
  protected:
    GoldForLateOnesTest() : HudTest(Recorded("gve_won"), 5970) {}
};

TEST_F(GoldForLateOnesTest, IsPaidAndNotTold) {
    const auto damage = [] {
        return StatisticsManager::Instance()
            .GetPlayerStaisVO(OwnPlayer::Vo()->session_id)
            ->gold_boss_damage.Get();
    };
    ASSERT_GT(damage(), engine::BigInt());
    Miss({}, 90);
    GoOn(8);
    ASSERT_EQ(damage(), engine::BigInt()) << "he isn't dead yet";
    EXPECT_FALSE(BattleHud::Current()->Object().GetBelow<GoldBossDamageUI>()->rank_gob.Active());
}

}  // namespace
}  // namespace game
