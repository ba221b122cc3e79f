#include "app/stores/player/function_opening.h"
#include "app/stores/store.h"
#include "battle/combat/soldiers/pvp_soldier_events.h"
#include "battle/commands/equipment/equipment.h"
#include "battle/commands/heroes/bench_heroes_commands.h"
#include "battle/commands/heroes/hero_shop_commands.h"
#include "battle/modes/angels/angels_data.h"
#include "battle/modes/angels/angels_events.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/modes/wave_events.h"
#include "battle/players/wearing.h"
#include "tests/ui/battle/prepared_battles.h"
#include "ui/battle/bonds/gve_fetter_ui.h"
#include "ui/battle/field/camera_events.h"
#include "ui/battle/hud/battle_ui.h"
#include "ui/battle/hud/challenge_button_ui.h"
#include "ui/battle/hud/energy_bar_ui.h"
#include "ui/battle/hud/hud_blocks.h"
#include "ui/battle/hud/player_info_ui.h"
#include "ui/battle/hud/population_level_button.h"
#include "ui/battle/notices/common_ani_tips_ui.h"
#include "ui/battle/shops/gold_tower_ui.h"
#include "ui/battle/shops/shop_ui.h"
#include "ui/battle/units/pet_model_manager.h"
#include "ui/canvases/hall_screens.h"
#include "ui/endless/endless_enemy_ui.h"

namespace game {
namespace {

TEST_F(WorkshopTest, ThePanelsOnTheLeftAndTheCardsMakeRoomForEachOther) {
    DrawCards();
    ASSERT_TRUE(Hud().HasCards());
    Hud().OpenEquipment(Wearing::Sort::usual);
    GoOn();
    EXPECT_FALSE(Hud().HasCards());
    Press("btn_hero_shop_back");
    GoOn();
    EXPECT_FALSE(Hud().HasBackpackOpen());
    EXPECT_TRUE(Hud().HasCards());
}

// He is made anew on the other pad, but nobody comes or goes.
TEST_F(WorkshopTest, AMovedHeroTakesNoMoreRoom) {
    const Text& room = *Hud().population->population_show_text;
    const std::string before = room.Value();
    const PlayerInGameManager& players = *PlayerInGameManager::Instance();
    int32_t pad = 0;
    while (!players.ThisDitaiCanPut(pad)) ++pad;
    const int32_t hero = Me().heroInBattleSMID[0];
    ASSERT_TRUE(SendCommand(command::change_hero_position_from_battle, hero, pad));
    for (int frame = 0; frame < 90; ++frame) {
        GoOn(1);
        ASSERT_EQ(room.Value(), before) << "frame " << frame;
    }
    EXPECT_NE(players.GetHeroInBattleSMID(pad), -1);
}

TEST_F(WorkshopTest, ATouchOnTheFieldClosesThePanelOnTheLeft) {
    const struct {
        const char *panel, *button;  // in the backpack
    } panels[] = {{"equipment_big_bp_ui", nullptr},
                  {"magicFormationUI", "btn_open_formation"},
                  {"equipSynthesisMainUI", "big_packpack_button"}};
    for (const auto& [panel, button] : panels) {
        SCOPED_TRACE(panel);
        Hud().OpenEquipment(Wearing::Sort::usual);
        GoOn();
        if (button) Press(button);
        GoOn();
        ASSERT_TRUE(Seen(panel));
        Tap({640, 560});
        GoOn();
        EXPECT_FALSE(Seen(panel));
    }
}

TEST_F(WorkshopTest, ThePlayersAreToldApart) {
    Press(Hud().player_info_button);
    const auto& rows = Hud().player_info_ui->playerInfoItems;
    EXPECT_EQ(rows[0]->player_name->Value(), Me().name);
    EXPECT_FALSE(rows[2].Active()) << "there are two";
    const int32_t mate = PlayerInGameManager::Instance()->player_session_ids[1];
    EXPECT_FALSE(rows[1]->off_line.Active());
    PlayerInGameManager::Instance()->PlayerQuitGame(mate);
    EVENT_DEFINE::QUIT_GAME.Raise(mate);
    EXPECT_TRUE(rows[1]->off_line.Active());
    Hud().player_info_ui->Close();
    Press(Hud().player_info_button);
    EXPECT_TRUE(rows[1].Active());
    EXPECT_TRUE(rows[1]->off_line.Active());
}

TEST_F(DuelTest, RoomForMoreHeroesCostsWhatTheButtonSays) {
    PlayerInGameVO& me = *PlayerInGameManager::GetPlayer(Me().session_id);
    const PopulationLevelButton& room = *BattleHud::Current()->populationLevelButton;
    for (int purchase = 0; purchase < 100 && me.NextPopulationPrice(); ++purchase) {
        constexpr int32_t purse = 500;
        me.SetGold(engine::Fixed(purse));
        me.RefreshScreen();
        GoOn();
        const int32_t price = std::stoi(room.population_level_up_cost_gold->cost_text->Value());
        ASSERT_GT(price, 0);
        Press(room.population_level_up_button);
        GoOn();
        ASSERT_NEAR(me.gold().ToInt(), purse - price, 10) << "some enemies may fall meanwhile";
    }
    EXPECT_EQ(me.population_level(), me.max_population_level);
    EXPECT_EQ(me.PopLevelUp(), Refusal::highest_level) << "there is nothing more to buy";
    EXPECT_EQ(room.population_level_up_cost_gold->cost_text->Value(), "--");
    EXPECT_FALSE(room.population_level_up_button->Interactable());
}

// Each brings only a bit of it.
TEST_F(DuelTest, QuickTouchesBuyRoomEachTime) {
    constexpr int32_t purse = 500, touches = 3;
    PlayerInGameVO& me = *PlayerInGameManager::GetPlayer(Me().session_id);
    me.SetGold(engine::Fixed(purse));
    me.RefreshScreen();
    GoOn();
    const int32_t price = me.NextPopulationPrice()->gold;
    for (int touch = 0; touch < touches; ++touch)
        Press(BattleHud::Current()->populationLevelButton->population_level_up_button);
    GoOn();
    EXPECT_NEAR(me.gold().ToInt(), purse - touches * price, 10);
}

TEST_F(DuelTest, NoButtonMovesUnderAFingerWhenATowerComesOrGoes) {
    const BattleHud& hud = *BattleHud::Current();
    const auto place = [&] { return PixelOf(*hud.populationLevelButton->population_level_up_button); };
    const float before = place().x;
    PlayerInGameVO& me = *PlayerInGameManager::GetPlayer(Me().session_id);
    me.gold_tower_level = 0;
    me.RefreshScreen();
    GoOn();
    ASSERT_TRUE(hud.goldTowerButton->gold_tower_obj->Visible());
    EXPECT_EQ(place().x, before);
}

TEST_F(DuelTest, WhoChangesHisMindTwiceHasTheLastWord) {
    for (const bool is_on : {true, false, true}) SendCommand(command::update_filter_full_star, is_on);
    GoOn();
    EXPECT_TRUE(Me().is_filter);
}

TEST_F(DuelTest, ThePetsOfBothSidesShareTheEnergyOfBosses) {
    const int32_t own = Me().session_id, other = 3 - own;
    const bool is_blue = Me().is_blue_team;
    const EnergyBarUI& energy = *BattleHud::Current()->Object().Root().GetBelow<EnergyBarUI>();
    EXPECT_FALSE(energy.energy_gob.Active());
    EVENT_DEFINE::SHOW_CHARGING_BAR.Raise(true);
    GoOn();
    EXPECT_EQ(energy.energy_bar->Value(), 0.5f);
    EVENT_DEFINE::PVP_CHARGING(own).Raise(300);
    EVENT_DEFINE::PVP_CHARGING(other).Raise(100);
    EVENT_DEFINE::PET_UI_SHOW_SHANDIAN.Raise(!is_blue);
    GoOn(300);
    EXPECT_NEAR(energy.energy_bar->Value(), 0.75f, 0.01f);
    EXPECT_TRUE(energy.other_shandian.Active());
    EXPECT_FALSE(energy.own_shandian.Active());
    const auto level = [&] { return PetModelManager::Instance().GetModel(own)->charge_level; };
    EXPECT_EQ(level(), 0);
    EVENT_DEFINE::PVP_CHARGING(own).Raise(1'200);
    EXPECT_EQ(level(), 1) << "at the bound itself";
    EVENT_DEFINE::PET_RESET_LOCALSCALE(own).Raise();
    GoOn();
    EXPECT_FALSE(energy.energy_gob.Active());
}

class TeamDuelTest : public HudTest {
  protected:
    TeamDuelTest() : HudTest(Recorded("pvp_team_won"), 600) {}
};

TEST_F(TeamDuelTest, TheEnergyOfAMateCountsForTheSide) {
    int32_t mate = -1, opponent = -1;
    for (const int32_t player : PlayerInGameManager::Instance()->player_session_ids.GetReadOnlyArray()) {
        const bool is_blue = PlayerInGameManager::GetPlayer(player)->is_blue_team;
        EXPECT_TRUE(PetModelManager::Instance().GetModel(player)) << "each has a pet on the field";
        if (player != Me().session_id) (is_blue == Me().is_blue_team ? mate : opponent) = player;
    }
    GoOn();
    EVENT_DEFINE::SHOW_CHARGING_BAR.Raise(true);
    EVENT_DEFINE::PVP_CHARGING(mate).Raise(300);
    EVENT_DEFINE::PVP_CHARGING(opponent).Raise(100);
    // Whoever comes back after a while reads the same as the others.
    BattleUserDBManager& battle = BattleUserDBManager::Instance();
    const engine::Fixed speed = battle.game_speed;
    battle.game_speed = BattleUserDBManager::skipping_speed;
    BattleStage::Instance().Update();
    battle.game_speed = speed;
    GoOn(300);
    EXPECT_NEAR(BattleHud::Current()->Object().Root().GetBelow<EnergyBarUI>()->energy_bar->Value(), 0.75f,
                0.01f);
}

TEST_F(TeamDuelTest, WhoComesBackIsNotToldThatPetsBeginToCharge) {
    const Text& told = *BattleHud::Current()->commonAniTipsUI->txt_desc;
    BattleUserDBManager& battle = BattleUserDBManager::Instance();
    const engine::Fixed speed = battle.game_speed;
    for (const bool comes_back : {true, false}) {
        if (comes_back) battle.game_speed = BattleUserDBManager::skipping_speed;
        EVENT_DEFINE::SHOW_CHARGING_BAR.Raise(true);
        battle.game_speed = speed;
        GoOn();
        EXPECT_EQ(told.Value() == "宠物开始充能", !comes_back);
    }
}

TEST_F(TeamDuelTest, NobodyWishesInADuel) {
    BattleHud& hud = *BattleHud::Current();
    hud.OpenLeftPanel(*hud.fetter_ui);
    GoOn();
    EXPECT_TRUE(Seen("fetter_ui"));
    EXPECT_FALSE(Seen("btns_open_wish"));
}

class AngelsHudTest : public HudTest {
  protected:
    AngelsHudTest() : HudTest(Recorded("angels_won"), 600) {}
};

TEST_F(AngelsHudTest, HeroesAreSoldBetweenTheFightsAndBoxesNever) {
    PlayerInGameManager::GetPlayer(Me().session_id)->hero_shop.Set(0, {.hero_skin_id = 600100});
    for (const bool fights : {false, true}) {
        (fights ? EVENT_DEFINE::ANGLE_AND_DEMON_START_BATTLE : EVENT_DEFINE::ANGLE_AND_DEMON_START_READY)
            .Raise();
        BattleHud& hud = *BattleHud::Current();
        EXPECT_EQ(hud.shop_new_ui.Active(), !fights);
        hud.OpenLeftPanel(*hud.fetter_ui);
        GoOn();
        EXPECT_EQ(hud.shopRefreshButton->btn_hero_shop_back.Active(), !fights);
        hud.CloseLeftPanel();
    }
    EXPECT_FALSE(Seen("soulshop_button"));
}

// Who is touched during the fight only tells about himself.
TEST_F(AngelsHudTest, HeroesAreDressedBetweenTheFights) {
    BattleHud& hud = *BattleHud::Current();
    PlayerInGameVO& me = *PlayerInGameManager::GetPlayer(Me().session_id);
    const AngleAndDemonGameDataInBattleManager& rounds = AngleAndDemonGameDataInBattleManager::Instance();
    for (const bool is_ready : {false, true}) {
        for (int frame = 0; frame < 3000 && rounds.IsReadyState() != is_ready; ++frame) run->PlayOn();
        me.equipment_backpack.Add(InGameShopManager::CreatEqipment(101));
        hud.shop_new_ui->HideShopUI();  // in its place
        GoOn();
        hud.ShowHero(Me().heroInBattleSMID.GetReadOnlyArray()[0]);
        EXPECT_EQ(hud.HasBackpackOpen(), is_ready);
        hud.ShowHero(-1);
    }
}

TEST_F(AngelsHudTest, TheEyeComesBackFromTheStruckCrystal) {
    std::vector<int32_t> shown;
    Hear(EVENT_DEFINE::CHOOSE_SHOW_ICON,
         engine::Callback<void(int32_t)>([&](int32_t player) { shown.push_back(player); }));
    EVENT_DEFINE::ANGLE_AND_DEMON_START_READY.Raise();
    EXPECT_THAT(shown, testing::IsEmpty()) << "it's where the player wants it";
    EVENT_DEFINE::PVP_PHASE_TIPS.Raise(true);
    EVENT_DEFINE::ANGLE_AND_DEMON_START_READY.Raise();
    EXPECT_THAT(shown, testing::ElementsAre(Me().session_id));
}

class FirstRoundTest : public HudTest {
  protected:
    FirstRoundTest() : HudTest(Recorded("angels_won"), 300) {}
};

TEST_F(FirstRoundTest, ItIsAnnouncedWithoutAGap) {
    const CommonAniTipsUI& banner = *BattleHud::Current()->commonAniTipsUI;
    EVENT_DEFINE::ANGLE_AND_DEMON_START_READY.Raise();
    std::vector<std::string> told;
    for (int frame = 0; frame < 300; ++frame) {
        GoOn(1);
        const std::string text = banner.tips_animation.Active() ? banner.txt_desc->Value() : "";
        if (told.empty() || told.back() != text) told.push_back(text);
    }
    EXPECT_THAT(told, testing::ElementsAre("", "备战：买英雄，叫挑战", "敌人马上到",
                                           "开战！先清场的一方攻击对面水晶"));
}

class CampaignTest : public HudTest {
  protected:
    CampaignTest() : HudTest(Recorded("gve_won"), 900) {}
};

TEST_F(CampaignTest, NobodyIsCalledForStonesThatTheServerHasTurnedOff) {
    constexpr int32_t formations = 72;
    const ChallengesUI& challenges = *BattleHud::Current()->challengesUI;
    const BaseGameDataInBattleManager* battle = BaseGameDataInBattleManager::Of(Me().game_mode);
    for (int frame = 0; frame < 3000 && battle->current_wave() < 2; ++frame) run->PlayOn();
    EXPECT_EQ(challenges.anima_challenge->name_text->Value(), "灵魄怪") << "alchemy is only in the abyss";
    for (const bool is_off : {false, true}) {
        Store<FunctionOpening>().function_off = std::vector<int32_t>(is_off ? 1 : 0, formations);
        GoOn();
        EXPECT_EQ(challenges.anima_challenge->challenge_gob.Active(), !is_off);
        EXPECT_TRUE(challenges.gold_challenge->challenge_gob.Active());
    }
}

}  // namespace
}  // namespace game
