#include <gmock/gmock.h>

#include "battle/commands/equipment/alchemy.h"
#include "battle/commands/equipment/equipment.h"
#include "battle/modes/endless/endless_skip_waves.h"
#include "battle/players/endless_players.h"
#include "config/constants/frame_sync_action_type.h"
#include "tests/ui/battle/hud_test.h"
#include "ui/battle/heroes/hero_operation_ui.h"
#include "ui/battle/hud/challenge_button_ui.h"
#include "ui/battle/making/alchemy_synthesis_ui.h"
#include "ui/battle/making/equip_synthesis_main_ui.h"
#include "ui/battle/perks/option_vote.h"
#include "ui/canvases/hall_screens.h"
#include "ui/endless/endless_enemy_ui.h"
#include "ui/endless/endless_key_room_buff_ui.h"

namespace game {
namespace {

using ::testing::ElementsAre;

// Behind the fourth wave, where nobody has said yet how many he skips.
class EndlessHudTest : public HudTest {
  protected:
    EndlessHudTest() : HudTest(WithoutVotes(), 2830) {}

    static RecordedBattle WithoutVotes() {
        RecordedBattle battle = Recorded("endless_won");
        std::erase_if(battle.commands, [](const std::vector<int32_t>& command) {
            return command[2] == static_cast<int32_t>(FrameSyncActionType::skip_wave);
        });
        return battle;
    }
    static EndlessPlayerInGameVO& Player() {
        return dynamic_cast<EndlessPlayerInGameVO&>(*PlayerInGameManager::GetPlayer(Me().session_id));
    }
    void Refresh() {
        OwnPlayer::Current().changed.Raise();
        GoOn();
    }
};

TEST_F(EndlessHudTest, PlayersVoteOnWavesAgainAndAgain) {
    const EndlessSkipWaveManager& battle = EndlessSkipWaveManager::Instance();
    const OptionVote& vote = *BattleHud::Current()->optionVote;
    ASSERT_TRUE(vote.window_gob.Active()) << "it opens by itself";
    EXPECT_EQ(vote.items[1]->name_text->Value(), "抄近路");
    Press(vote.items[1]->btn_choose);
    EXPECT_EQ(battle.GetCurrentSkipWaveID(), EndlessSkipWaveManager::undecided) << "that was only a look";
    Press(vote.btn_choose);
    GoOn();
    EXPECT_EQ(vote.Decision(), 1);
    EXPECT_THAT(vote.VotersFor(1), ElementsAre(Me().session_id)) << "still seen";
    GoOn(70);
    EXPECT_FALSE(vote.window_gob.Active());

    for (int frame = 0; frame < 5000 && battle.GetCurrentSkipWaveList().empty(); ++frame) run->PlayOn();
    GoOn();
    ASSERT_TRUE(vote.window_gob.Active());
    EXPECT_EQ(vote.Selected(), -1);
    EXPECT_TRUE(vote.VotersFor(1).empty());
    // Whoever lets the time pass skips nothing.
    GoOn(310);
    EXPECT_EQ(battle.GetCurrentSkipWaveID(), 0);
}

TEST_F(EndlessHudTest, WhoWasAwayMeanwhileCanVoteAgain) {
    const EndlessSkipWaveManager& battle = EndlessSkipWaveManager::Instance();
    const OptionVote& vote = *BattleHud::Current()->optionVote;
    const int32_t first_end = battle.GetSkipWaveEndTime();
    Press(vote.items[0]->btn_choose);
    Press(vote.btn_choose);
    const auto is_next = [&] {
        return !battle.GetCurrentSkipWaveList().empty() && battle.GetSkipWaveEndTime() != first_end;
    };
    for (int frame = 0; frame < 5000 && !is_next(); ++frame) run->PlayOn();
    GoOn();
    Press(vote.items[1]->btn_choose);
    EXPECT_EQ(vote.Selected(), 1);
    GoOn(310);
    EXPECT_EQ(battle.GetCurrentSkipWaveID(), 0) << "that was only a look";
}

TEST_F(EndlessHudTest, KeysTellWhatTheyPutUponPlayers) {
    EXPECT_FALSE(Seen("btn_key_info"));
    Player().endless_key_info_dict = {{1, {.goods_id = 100432, .burden_entry_ids = {2, 4, 99}}},
                                      {2, {.goods_id = -1, .burden_entry_ids = {1}}},
                                      {3, {.goods_id = 100431, .burden_entry_ids = {1}}}};
    Refresh();
    Press("btn_key_info");
    GoOn();
    const SceneObject* panel = Seen("EndlessBattleKeysUI");
    ASSERT_TRUE(panel);
    const EndlessKeyRoomBuffUI& keys = *panel->Get<EndlessKeyRoomBuffUI>();
    EXPECT_THAT(keys.burden_list->Data, ::testing::Optional(ElementsAre(2, 4, 1)));
    const SceneObject& vote = *BattleHud::Current()->optionVote->window_gob;
    ASSERT_TRUE(vote.Active());
    const engine::Rect window = engine::Area::Of(*keys.window_gob)->ScreenRect();
    EXPECT_LT(window.x + window.width, engine::Area::Of(vote)->ScreenRect().x);
    Press("btn_key_info");
    EXPECT_FALSE(Seen("EndlessBattleKeysUI"));
}

TEST_F(EndlessHudTest, AlchemyIsAtHand) {
    EXPECT_TRUE(BattleHud::Current()->challengesUI->anima_challenge->challenge_gob.Active())
        << "those who bring it can be called";
    const EndlessEquipUI& alchemy = *BattleHud::Current()->equipSynthesisMainUI->alchemySynthesisUI;
    Press("btn_choose_alchemy_equip_ui");
    EXPECT_TRUE(alchemy.Visible());
}

TEST_F(EndlessHudTest, ThePanelOfAHeroWhoWearsMostLeavesTheDrawingOfCardsFree) {
    const int32_t smid = Me().heroInBattleSMID[0];
    InGameShopManager::UpdateHeroEquipMax(Me().session_id, smid, 2);
    const HeroOperationUI& panel = *BattleHud::Current()->operationUI;
    BattleHud::Current()->optionVote->window_gob.SetActive(false);  // beside it he stands elsewhere
    BattleHud::Current()->ShowHero(smid);
    GoOn();
    ASSERT_TRUE(panel.alchemy_gob.Active() && panel.operationEquipItems[5].Active());
    const engine::Rect card = engine::Area::Of(*panel.card_gob)->ScreenRect();
    EXPECT_FALSE(card.Overlaps(engine::Area::Of(*engine::Ref(Seen("shopRefreshButton")))->ScreenRect()));
}

// On a level that the lobby has, too.
class FirstLevelTest : public HudTest {
  protected:
    FirstLevelTest() : HudTest(Recorded("abyss_won"), 60) {}
};

TEST_F(FirstLevelTest, TheBookOfEnemiesIsAtHand) {
    Press("btn_enemy");
    const auto preview = [] { return HallScreens::Held<EndlessEnemyUI>(); };
    for (int frame = 0; frame < 100 && !preview().Active(); ++frame) GoOn();
    ASSERT_TRUE(preview().Active());
    Press(preview()->outside_button);
    GoOn();
    EXPECT_EQ(RowsIn<EndlessEnemyItem>(preview()->normalEnemyListAdapter->Object()).size(), 4u);
}

}  // namespace
}  // namespace game
