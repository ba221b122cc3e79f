#include <gmock/gmock.h>
#include <set>
#include <string>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/time_utils.h"
#include "battle/robots/scripted_player.h"
#include "config/constants/frame_sync_action_type.h"
#include "net/messages/battle_records.h"
#include "tests/ui/battle/hud_test.h"
#include "ui/battle/hud/boss_hp_ui.h"
#include "ui/battle/notices/common_ani_tips_ui.h"
#include "ui/battle/units/hero_mode_manager.h"

namespace game {
namespace {

using engine::Vec2;
using Code = FrameSyncActionType;

// The first level of the prologue, from its first frame on.
class FirstBattleTest : public HudTest {
  protected:
    FirstBattleTest() : HudTest(FirstLevel(), 0) {
        Hear(EVENT_DEFINE::SINGLE_PROLOGUE_BATTLE_RESULT,
             engine::Callback<void(const C2S_SendGVEBattleResult&)>(
                 [this](const C2S_SendGVEBattleResult& result) {
                     is_over = true;
                     is_won = result.is_win;
                 }));
    }
    static RecordedBattle FirstLevel() {
        RecordedBattle battle = Recorded();
        auto room = battle.start.Get<S2C_ReadyFinishData>();
        room.battle_level = 1;
        battle.start = std::move(room);
        battle.commands.clear();
        battle.frames = 0;
        return battle;
    }

    // As a player does it who has nothing but the pointer.
    void GiveByHand(const std::vector<int32_t>& command) {
        switch (static_cast<Code>(command[0])) {
            case Code::refresh_hero_shop:
                Press("refresh_button");
                break;
            case Code::buy_hero_shop: {
                const int32_t offer = Me().hero_shop.GetReadOnlyArray().FindIndex(
                    [&](const HeroShopVO& each) { return each.hero_skin_id == command[1]; });
                ASSERT_NE(offer, -1);
                Tap(PixelOf(engine::Concat("shopItems_", offer + 1)));
                break;
            }
            case Code::sell_hero_from_backpack: {
                const Vec2 card = PixelOf(Card(command[1]));
                Hold(card);
                Hold(card + Vec2{0, 60});
                const Vec2 bin = PixelOf("rubbish_gob");
                Hold(bin);
                Hover(bin);
                break;
            }
            case Code::sell_hero_from_battle: {
                const engine::Vec3 head = HeroModeManager::Instance().GetModel(command[1])->Head();
                Tap(engine::Camera::Main()->ToScreen(head - engine::Vec3(0, 0.5f, 0)).XY());
                Press("sell_button");
                break;
            }
            case Code::shangzhen_from_backpack:
                Drag(PixelOf(Card(command[1])), PixelOf(command[2]));
                break;
            case Code::hero_in_battle_field_and_backpack_levelup:
                MergeCard(command[1]);
                break;
            default:
                FAIL() << "nobody knows how to give command " << command[0];
        }
        GoOn();
    }

    bool is_over = false;
    bool is_won = false;
};

TEST_F(FirstBattleTest, IsWonWithThePointerAlone) {
    constexpr int32_t longest = 30 * 60 * 7;  // frames
    std::set<std::string> told;
    bool had_boss_bar = false;
    ScriptedPlayer player({.swaps = true}, 1, {1, 2, 0, 3, 4, 5, 6, 7});
    while (!is_over && TimeUtils::GetCurrentTimeIndex() < longest && !HasFatalFailure()) {
        const std::vector<int32_t> command = player.Next(TimeUtils::GetCurrentTimeIndex() / 30.0).args;
        if (!command.empty()) {
            GiveByHand(command);
        } else {
            for (int frame = 0; frame < 29; ++frame) run->PlayOn();
            GoOn(1);
        }
        const BattleHud& hud = *BattleHud::Current();
        if (hud.commonAniTipsUI->tips_animation.Active()) told.insert(hud.commonAniTipsUI->txt_desc->Value());
        had_boss_bar |= hud.gveFinalBossHpUI.Active();
    }
    EXPECT_TRUE(is_won);
    EXPECT_THAT(told, testing::UnorderedElementsAre("敌人来了！场上别超过 20 个", "首领来袭"));
    EXPECT_TRUE(had_boss_bar);
    EXPECT_GT(player.merges, 5);
}

}  // namespace
}  // namespace game
