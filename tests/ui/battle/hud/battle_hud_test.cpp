#include "ui/battle/hud/battle_hud.h"

#include <algorithm>
#include <gmock/gmock.h>

#include "app/services/setting_manager.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/command_report.h"
#include "battle/commands/heroes/bench_heroes_commands.h"
#include "battle/commands/heroes/hero_shop_commands.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "config/constants/shared_events.h"
#include "engine/render/world/camera.h"
#include "tests/support/allocations.h"
#include "tests/ui/battle/hud_test.h"
#include "ui/battle/bench/hero_back_pack_ui.h"
#include "ui/battle/equipment/hero_big_back_pack_ui.h"
#include "ui/battle/field/camera_events.h"
#include "ui/battle/field/placing_view.h"
#include "ui/battle/heroes/hero_operation_ui.h"
#include "ui/battle/heroes/shop_operation_ui.h"
#include "ui/battle/hud/battle_board.h"
#include "ui/battle/hud/challenge_button_ui.h"
#include "ui/battle/hud/enemy_icon_ui.h"
#include "ui/battle/hud/hud_blocks.h"
#include "ui/battle/hud/population_level_button.h"
#include "ui/battle/notices/battle_damage_tips_ui.h"
#include "ui/battle/notices/battle_tips_ui.h"
#include "ui/battle/notices/common_ani_tips_ui.h"
#include "ui/battle/notices/notice_events.h"
#include "ui/battle/perks/hykes_chosed_ui.h"
#include "ui/battle/perks/hykes_select_ui.h"
#include "ui/battle/shops/equip_and_soul_shop_ui.h"
#include "ui/battle/shops/shop_ui.h"
#include "ui/battle/shops/soul_level_button.h"
#include "ui/battle/units/hero_mode_manager.h"
#include "ui/settings/battle_setting_ui.h"

namespace game {
namespace {

using engine::Vec2;
using testing::ElementsAre;

// The prologue in the middle of its second level: three heroes on the field and three on the bench, the first
// of whom merges, and three on offer.
class BattleHudTest : public HudTest {
  protected:
    BattleHudTest() : HudTest(Recorded(), Recorded().frames - 1) {}
};

TEST_F(BattleHudTest, TellsHowTheBattleStands) {
    const BattleHud& hud = *BattleHud::Current();
    EXPECT_EQ(hud.economy->gold_text->Value(), engine::Concat(Me().gold().ToInt()));
    EXPECT_EQ(hud.population->population_show_text->Value(), "3/9");
    EXPECT_THAT(hud.enemies->enemy_limit->Value(), testing::EndsWith("/20"));
    EXPECT_EQ(hud.enemyIconUI->wave_text->Value(), "第 6/15 波");
    EXPECT_EQ(hud.enemyIconUI->boss_text->Value(), "首领 4 波后");
}

TEST_F(BattleHudTest, RichPlayersReadHowMuchTheyHave) {
    const struct {
        int32_t owned;
        std::string_view shown;
    } rows[] = {{9'999, "9999"}, {1'234'567, "123万"}};
    const BattleHud& hud = *BattleHud::Current();
    for (const auto& [owned, shown] : rows) {
        PlayerInGameManager::GetPlayer(Me().session_id)->SetGold(engine::Fixed(owned));
        PlayerInGameManager::GetPlayer(Me().session_id)->RefreshScreen();
        GoOn(30);  // it counts
        for (const Widget<Text>& text : {hud.economy->gold_text, hud.economy->soul_text})
            EXPECT_EQ(text->FittingBytes(), text->Value().size()) << text->Value();
        EXPECT_EQ(hud.economy->gold_text->Value(), shown);
    }
}

TEST_F(BattleHudTest, TellsWhatTheNextWavesBring) {
    const auto& waves = BattleHud::Current()->enemyIconUI->icon_items;  // from the sixth on
    EXPECT_TRUE(waves[0]->current_gob.Active());
    const auto sign = [&](size_t wave) { return waves[wave]->icon->CurrentSprite().name; };
    EXPECT_TRUE(waves[4]->no_active_gob.Active());
    EXPECT_EQ(sign(4), "crowned-skull");
    EXPECT_EQ(sign(2), "stars-stack");
    EXPECT_FALSE(waves[5].Active()) << "that's for those who fight in rounds";
    for (int frame = 0; frame < 3000 && !waves[1]->current_gob.Active(); frame += 30) {
        for (int i = 0; i < 29; ++i) run->PlayOn();
        GoOn(1);
    }
    EXPECT_TRUE(waves[0]->over_gob.Active());
    EXPECT_TRUE(waves[1]->current_gob.Active());
}

TEST_F(BattleHudTest, AsksForNoMemoryWhileNothingChanges) {
    if (!test::counts_allocations) GTEST_SKIP();
    const auto asked_in_ten_frames = [&] {
        for (int frame = 0; frame < 60; ++frame) runtime.Frame(1.0 / 30);
        const int before = test::Allocations();
        for (int frame = 0; frame < 10; ++frame) runtime.Frame(1.0 / 30);
        return test::Allocations() - before;
    };
    const int with_hud = asked_in_ten_frames();
    BattleHud::Current()->Object().SetActive(false);
    EXPECT_EQ(with_hud, asked_in_ten_frames()) << "the field goes on moving";
}

TEST_F(BattleHudTest, TooManyEnemiesAreCountedDownToTheDefeat) {
    const EnemyLimitBlock& enemies = *BattleHud::Current()->enemies;
    EXPECT_FALSE(enemies.red_tip.Active());
    for (const int32_t smid : Me().heroInBattleSMID.GetReadOnlyArray())
        SendCommand(command::sell_hero_from_battle, smid);
    for (int frame = 0; frame < 3000 && !enemies.red_tip.Active(); frame += 30) {
        for (int i = 0; i < 29; ++i) run->PlayOn();
        GoOn(1);
    }
    EXPECT_THAT(enemies.enemy_limit->Value(), testing::StartsWith("2"));
    GoOn(30);
    EXPECT_EQ(enemies.txt_red_tip->Value(), "28s");
    GoOn(300);
    EXPECT_GT(enemies.enemy_limit_bar->Value(), 0.9f) << "it follows by and by";
}

TEST_F(BattleHudTest, BuysPlacesMergesAndSellsWithThePointer) {
    ASSERT_THAT(Bench(), ElementsAre(604300, 604000, 602900, -1, -1, -1));

    const ShopItem& offered = *BattleHud::Current()->shop_new_ui->shopItems[0];
    const int32_t bought = offered.face->Skin();
    Tap(PixelOf(offered));
    GoOn();
    EXPECT_EQ(Bench()[3], bought);
    EXPECT_FALSE(BattleHud::Current()->HasCards()) << "one of them is all";

    const int32_t pad = FreePad();
    Drag(PixelOf(Card(1)), PixelOf(pad));
    EXPECT_EQ(Bench()[1], -1);
    const int32_t placed = PlayerInGameManager::Instance()->GetHeroInBattleSMID(pad);
    ASSERT_NE(placed, -1);
    EXPECT_EQ(BasicHeroManager::Instance().GetHero(placed)->skin_id, 604000);

    const int32_t partner = OwnPlayer::MergesWith(604300);
    const int32_t stars = BasicHeroManager::Instance().GetHero(partner)->star;
    MergeCard(0);
    GoOn();
    EXPECT_EQ(Bench()[0], -1);
    EXPECT_GT(BasicHeroManager::Instance().GetHero(partner)->star, stars);

    const engine::Fixed gold = Me().gold();
    DragIntoBin(PixelOf(Card(2)));
    EXPECT_EQ(Bench()[2], -1);
    EXPECT_GT(Me().gold(), gold);
}

// Over a bad line the battle answers after a second, and the player touches again.
TEST_F(BattleHudTest, WhoSeesNothingHappenPaysForACardOnce) {
    const BattleHud& hud = *BattleHud::Current();
    const auto touch_twice = [&](const engine::Component& widget) {
        for (int time = 0; time < 2; ++time) {
            Tap(PixelOf(widget));
            runtime.Frame(1);
        }
    };
    std::vector<Refusal> refused;
    const engine::Callback<void(FrameSyncActionType, Refusal)> hear =
        [&](FrameSyncActionType, Refusal reason) { refused.push_back(reason); };
    EVENT_DEFINE::COMMAND_REFUSED.Listen(hear);
    const int32_t price = Me().GetRefreshShopPrice();
    const int32_t gold = Me().gold().ToInt();
    touch_twice(*hud.shopRefreshButton->refresh_button);
    const engine::Area& button = *engine::Area::Of(hud.shopRefreshButton->refresh_button->Object());
    EXPECT_LT(button.Opacity(), 1) << "the cards are on their way";
    GoOn();
    EXPECT_EQ(Me().gold().ToInt(), gold - 2 * price) << "each draw is meant";
    EXPECT_EQ(button.Opacity(), 1);
    touch_twice(*hud.shop_new_ui->shopItems[0]);
    GoOn();
    EXPECT_NE(Bench()[3], -1);
    EXPECT_THAT(refused, testing::IsEmpty());
    EVENT_DEFINE::COMMAND_REFUSED.Ignore(hear);
}

TEST_F(BattleHudTest, AHeroStaysWhereHeWasDroppedUntilTheBattleAnswers) {
    const int32_t pad = FreePad();
    Hold(PixelOf(Card(1)));
    Hold(PixelOf(pad) + Vec2{0, 60});
    Hold(PixelOf(pad));
    Hover(PixelOf(pad));
    const engine::Area& card =
        *engine::Area::Of(BattleHud::Current()->hero_bp_ui->heroBackPackItems[1]->face->Object());
    for (int second = 0; second < 2; ++second) runtime.Frame(1);
    EXPECT_TRUE(PlacingView::Instance().IsAwaiting());
    EXPECT_EQ(card.Opacity(), 0) << "he isn't back on the bench";
    GoOn();
    EXPECT_EQ(Bench()[1], -1);
}

TEST_F(BattleHudTest, NobodyNeedsTheCardsOfAFullHero) {
    const int32_t partner = OwnPlayer::MergesWith(604300);
    EXPECT_FALSE(OwnPlayer::HasNoUseFor(604300));
    BasicHeroManager::Instance().GetHero(partner)->star = BATTLE_DEFINE::HERO_MAX_STAR;
    EXPECT_TRUE(OwnPlayer::HasNoUseFor(604300));
    EXPECT_FALSE(OwnPlayer::HasNoUseFor(604000)) << "who isn't there yet";
}

TEST_F(BattleHudTest, AGuideDecidesWhomTheNextDrawBrings) {
    BattleHud& hud = *BattleHud::Current();
    const std::vector<int32_t> wanted = {604300, 604000, 602900};
    hud.shopRefreshButton->controlRefreshHero = wanted;
    for (int touch = 0; touch < 3; ++touch) {  // as new players do
        Press(hud.shopRefreshButton->refresh_button);
        GoOn();
    }
    std::vector<int32_t> offered;
    for (const HeroShopVO& offer : Me().hero_shop.GetReadOnlyArray())
        if (!offer.IsEmpty()) offered.push_back(offer.hero_skin_id);
    EXPECT_EQ(offered, wanted);
    EXPECT_TRUE(hud.shopRefreshButton->controlRefreshHero.empty()) << "once";
}

TEST_F(BattleHudTest, WhoHasNoRoomForAHeroSeesWhereHeGetsIt) {
    const PopulationLevelButton& more = *BattleHud::Current()->populationLevelButton;
    const auto is_marked = [&] {
        return more.population_level_up_button->CurrentStyle() == Button::Style::Chosen;
    };
    const Vec2 card = PixelOf(Card(1));
    const auto pull = [&] {
        Hold(card);
        Hold(card + Vec2{0, 60});
        Hold(card + Vec2{0, 120});
    };
    pull();
    EXPECT_FALSE(is_marked());
    Hover(card);
    PlayerInGameManager::GetPlayer(Me().session_id)->population = 0;
    pull();
    EXPECT_TRUE(is_marked());
    EXPECT_FALSE(BattleBoard::WidgetsAt(PixelOf(more)).empty()) << "it can be seen";
    Hover(card);
    EXPECT_FALSE(is_marked());
}

// An unknown one passes without a word.
TEST_F(BattleHudTest, EveryBannerThatBattlesAskForHasAText) {
    const CommonAniTipsUI& banner = *BattleHud::Current()->commonAniTipsUI;
    for (const int32_t type :
         {1, 4, 5, 6, 7, 8, 9, 12, 13, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 24, 27, 28}) {
        banner.txt_desc->SetValue("");
        BattleHud::Current()->commonAniTipsUI->ShowAnimation(type);
        EXPECT_NE(banner.txt_desc->Value(), "") << type;
    }
}

TEST_F(BattleHudTest, WhoDoesNotChooseAPerkIsToldWhichHeHasGot) {
    HykesInGameManager& perks = HykesInGameManager::Instance();
    const int32_t own = Me().session_id;
    for (int32_t wave = 1; wave < 16 && perks.GetCurrentSelectingHykes(own).Count() == 0; ++wave)
        perks.SetWave(wave);
    ASSERT_GT(perks.GetCurrentSelectingHykes(own).Count(), 0);
    const HykesChosedUI& told = *BattleHud::Current()->hykesChosedUI;
    EXPECT_FALSE(told.Object().Active());
    for (int second = 0; second < 31 && !told.Object().Active(); ++second) {
        for (int frame = 0; frame < 29; ++frame) run->PlayOn();
        GoOn(1);
    }
    EXPECT_TRUE(told.Object().Active());
}

TEST_F(BattleHudTest, TheOpenShopCoversNoPad) {
    const SceneObject* cards = Seen("cards_gob");
    ASSERT_TRUE(cards);
    for (const BattleField::Pad& pad : BattleField::Instance().Pads())
        EXPECT_FALSE(engine::Area::Of(*cards)->ContainsScreenPoint(PixelOf(pad.index))) << pad.index;
}

TEST_F(BattleHudTest, CardsMergeByThemselvesWhenThePlayerWantsIt) {
    SettingManager::Instance().Change(Option::is_card_auto_level_up, 1);
    SendCommand(command::refresh_hero_shop, false, false);
    GoOn(8);
    EXPECT_EQ(Bench()[0], -1);
    SettingManager::Instance().Change(Option::is_card_auto_level_up, 0);
}

TEST_F(BattleHudTest, GoldAndSoulsAreSpentOnMore) {
    const BattleHud& hud = *BattleHud::Current();
    const int32_t gold = Me().gold().ToInt();
    Press(hud.shopButton->soulshop_button);
    GoOn();
    Press(hud.equipAndSoulShopUI->btn_gold_tower);
    Tap(PixelOf(*hud.equipAndSoulShopUI->goldTowerUI->goldTowerItems[1]));
    Tap(PixelOf(*hud.equipAndSoulShopUI->goldTowerUI->goldTowerItems[0]));
    GoOn();
    EXPECT_EQ(Me().gold_tower_level, -1) << "he only looks at them";
    Press(hud.equipAndSoulShopUI->goldTowerUI->buy_button);
    GoOn();
    EXPECT_EQ(Me().gold_tower_level, 0);
    EXPECT_LT(Me().gold().ToInt(), gold);
    EXPECT_TRUE(hud.equipAndSoulShopUI->goldTowerUI->has_gold_tower.Active());
    Press(hud.shopButton->soulshop_button);

    const ChallengeButtonUI& challenge = *hud.challengesUI->gold_challenge;
    const Vec2 button = PixelOf(*challenge.challenge_button);
    for (int frame = 0; frame < 18; ++frame) Hold(button);
    Hover(button);
    GoOn();
    EXPECT_TRUE(challenge.IsChanllenge()) << "he has read what it is";
    EXPECT_FALSE(hud.challengesUI->anima_challenge.Active()) << "this level has none for alchemy";
    Press(challenge.challenge_button);
    GoOn();
    EXPECT_FALSE(challenge.IsChanllenge()) << "it rests";
    EXPECT_EQ(challenge.cd_left_text->Value(), "29s");
    std::string told;
    Hear(EVENT_DEFINE::TIPS, engine::Callback<void(std::string_view)>([&](auto text) { told = text; }));
    Press(challenge.challenge_button);
    EXPECT_EQ(told, "刚叫过一批，等一会儿再叫");

    const PopulationLevelButton& room = *hud.populationLevelButton;
    EXPECT_EQ(room.population_limit_text->Value(), "+2");
    EXPECT_THAT(room.population_wave_text->Value(), testing::StartsWith("第 ")) << "it comes with the waves";
    EXPECT_FALSE(room.population_level_up_cost_gold.Active());

    const int32_t level = Me().soul_shop_level;
    Press(hud.soulLevelButton->soul_shop_level_up_button);
    GoOn();
    EXPECT_EQ(Me().soul_shop_level, level + 1);
}

TEST_F(BattleHudTest, IsLeftThroughTheSettings) {
    const BattleSettingUI& settings = *BattleHud::Current()->settingUI;
    bool is_lost = false;
    Hear(EVENT_DEFINE::SINGLE_PROLOGUE_BATTLE_RESULT,
         engine::Callback<void(const C2S_SendGVEBattleResult&)>(
             [&](const C2S_SendGVEBattleResult& result) { is_lost = !result.is_win; }));
    for (const int32_t wave : {5, 6}) {
        BattleHud::Current()->settingUI->Open(wave);
        EXPECT_EQ(settings.btn_quit_game->Interactable(), wave == 6);
    }
    Press(settings.btn_quit_game);
    EXPECT_FALSE(is_lost);
    Press(settings.quitGameUI->btn_confirm);
    GoOn();
    EXPECT_TRUE(is_lost);
}

TEST_F(BattleHudTest, KeysDoWhatATouchCouldDoNow) {
    const BattleHud& hud = *BattleHud::Current();
    PlayerInGameManager::GetPlayer(Me().session_id)->SetGold(engine::Fixed(10'000));
    GoOn();
    const auto strike = [&](char key) {
        Strike(static_cast<engine::Key>(key));
        GoOn();
    };
    const int32_t second = hud.shop_new_ui->shopItems[1]->face->Skin();
    const std::vector<int32_t> bench = Bench();

    Press("setting_button");
    strike('2');
    strike(' ');
    EXPECT_EQ(Bench(), bench) << "the settings lie in front";
    Strike(engine::Key::Escape);
    EXPECT_FALSE(hud.settingUI.Active());

    hud.ShowHero(Me().heroInBattleSMID[0]);
    hud.equipment_big_bp_ui->Open();
    GoOn();
    ASSERT_TRUE(hud.operationUI.Active() && hud.HasBackpackOpen());
    Strike(engine::Key::Escape);
    EXPECT_NE(hud.operationUI.Active(), hud.HasBackpackOpen()) << "one after the other";
    Strike(engine::Key::Escape);
    EXPECT_FALSE(hud.operationUI.Active() || hud.HasBackpackOpen());
    Strike(engine::Key::Escape);
    EXPECT_TRUE(hud.settingUI.Active()) << "nothing is left to close: that's the way out";
    Strike(engine::Key::Escape);

    GoOn();
    strike('2');
    EXPECT_THAT(Bench(), testing::Contains(second));
    const engine::Fixed gold = Me().gold();
    strike(' ');
    EXPECT_LT(Me().gold(), gold) << "new cards have a price";
}

TEST_F(BattleHudTest, AHeroOnTheFieldIsTouchedAndSold) {
    const HeroOperationUI& panel = *BattleHud::Current()->operationUI;
    const int32_t hero = Me().heroInBattleSMID[0];
    const engine::Vec3 head = HeroModeManager::Instance().GetModel(hero)->Head();
    const Vec2 body = engine::Camera::Main()->ToScreen(head - engine::Vec3(0, 0.5f, 0)).XY();
    // Who holds him longer means somebody else; and the eye goes to him only if the player wants that.
    int followed = 0;
    const engine::Callback<void(engine::Vec3)> follow = [&](engine::Vec3) { ++followed; };
    EVENT_DEFINE::CLICK_HERO_MOVE_CAMERA.Listen(follow);
    Hold(body);
    for (int frame = 0; frame < 40; ++frame) runtime.Frame();
    Hover(body);
    EXPECT_FALSE(panel.Object().Active());
    Tap(body);
    EXPECT_EQ(followed, 0);
    SettingManager::Instance().Change(Option::is_hero_camera_lock, 1);
    Tap(body);
    SettingManager::Instance().Change(Option::is_hero_camera_lock, 0);
    EVENT_DEFINE::CLICK_HERO_MOVE_CAMERA.Ignore(follow);
    EXPECT_EQ(followed, 1);
    ASSERT_TRUE(panel.Object().Active());
    EXPECT_EQ(panel.face->Skin(), BasicHeroManager::Instance().GetHero(hero)->skin_id);

    const int32_t gold = Me().gold().ToInt();
    const std::string price = panel.sell_hero_text->Value();
    Press(panel.sell_button);
    GoOn();
    EXPECT_FALSE(Me().heroInBattleSMID.Contains(hero));
    EXPECT_GE(Me().gold().ToInt(), gold + std::stoi(price));
    EXPECT_FALSE(panel.Object().Active());
}

TEST_F(BattleHudTest, ADropThatLeadsNowhereChangesNothing) {
    const std::vector<int32_t> before = Bench();
    const Vec2 card = PixelOf(Card(1));
    const int32_t taken = BasicHeroManager::Instance().GetHero(Me().heroInBattleSMID[0])->ditai_index;
    std::vector<std::string> tips;
    Hear(EVENT_DEFINE::TIPS,
         engine::Callback<void(std::string_view)>([&](std::string_view text) { tips.emplace_back(text); }));
    Drag(card, PixelOf(taken));
    EXPECT_THAT(tips, ElementsAre("这里已经有人守着了"));
    Drag(card, Vec2{640, 700});
    EXPECT_EQ(Bench(), before);
    EXPECT_EQ(PixelOf(*Card(1).FindBelow("face")), card) << "it's back in its place";
}

TEST_F(BattleHudTest, OnlyLinesAboutTheOwnSideAreSeen) {
    const BattleTipsUI& lines = *BattleHud::Current()->battle_tips_ui;
    const auto seen = [&] {
        std::vector<std::string> texts;
        for (const SceneObject* line : lines.item_template->Parent()->Children()) {
            const auto* text = line->Active() ? line->GetBelow<Text>() : nullptr;
            if (text) texts.push_back(text->Value());
        }
        return texts;
    };
    const bool is_blue = Me().is_blue_team;
    EVENT_DEFINE::BATTLE_TIPS.Raise({.tips_text = "theirs", .is_blue_team = !is_blue, .text_type = 1});
    for (const char* text : {"1", "2", "3", "4"})
        EVENT_DEFINE::BATTLE_TIPS.Raise({.tips_text = text, .is_blue_team = is_blue, .text_type = 1});
    runtime.Frame();
    EXPECT_THAT(seen(), ElementsAre("1", "2", "3", "4"));
    for (int frame = 0; frame < 160; ++frame) runtime.Frame(1.0 / 30);
    EXPECT_THAT(seen(), ElementsAre());
}

TEST_F(BattleHudTest, WhatComesWhileTheBattleCatchesUpIsOnlyListed) {
    constexpr int32_t listed = 0, on_screen = 1;
    std::vector<int32_t> told;
    Hear(EVENT_DEFINE::BATTLE_TIPS,
         engine::Callback<void(const BattleTipsInfo&)>([&](const BattleTipsInfo& tip) {
             if (tip.tips_text == "news") told.push_back(tip.text_type);
         }));
    EVENT_DEFINE::SYNC_CHASE_FRAME.Raise(0.5f);
    EVENT_DEFINE::BATTLE_TIP_INFO.Raise("news", Me().is_blue_team, on_screen);
    EVENT_DEFINE::SYNC_CHASE_FRAME_FINISH.Raise();
    EVENT_DEFINE::BATTLE_TIP_INFO.Raise("news", Me().is_blue_team, on_screen);
    GoOn();
    EXPECT_THAT(told, ElementsAre(listed, on_screen));
}

// The battle tells nothing of what it did in them.
TEST_F(BattleHudTest, NoCommandIsAwaitedBehindMissingFrames) {
    SendCommand(command::sell_hero_from_backpack, 1);
    EXPECT_TRUE(OwnPlayer::Current().AwaitsBattle());
    BattleSyncFrameManager::Instance().Reconnected();
    EVENT_DEFINE::SYNC_CHASE_FRAME_FINISH.Raise();
    EXPECT_FALSE(OwnPlayer::Current().AwaitsBattle());

    GoOn(1);
    SendCommand(command::sell_hero_from_backpack, 2);
    EVENT_DEFINE::SYNC_CHASE_FRAME_FINISH.Raise();  // heard later than it was so
    EXPECT_TRUE(OwnPlayer::Current().AwaitsBattle());
}

// The place would hold another hero by then.
TEST_F(BattleHudTest, AHeroWhoIsSoldWhileHeIsDraggedPlacesNobodyElse) {
    const int32_t pad = FreePad();
    Hold(PixelOf(Card(1)));
    Hold(PixelOf(pad));
    SendCommand(command::sell_hero_from_backpack, 1);
    GoOn();
    Hover(PixelOf(pad));
    GoOn();
    EXPECT_EQ(PlayerInGameManager::Instance()->GetHeroInBattleSMID(pad), -1);
    EXPECT_FALSE(Seen("rubbish_gob"));
}

TEST_F(BattleHudTest, NewCardsAreSeenWhateverWasOpen) {
    Tap(PixelOf(Card(1)));
    GoOn();
    ASSERT_TRUE(BattleHud::Current()->shopOperationUI.Active());
    DrawCards();
    EXPECT_TRUE(BattleHud::Current()->HasCards());
}

void OfferPerks(int32_t player) {
    HykesInGameManager& perks = HykesInGameManager::Instance();
    for (int32_t wave = 1; wave < 16 && perks.GetCurrentSelectingHykes(player).Count() == 0; ++wave)
        perks.SetWave(wave);
}

TEST_F(BattleHudTest, AChoiceWaitsUntilTheHeroIsLetGo) {
    const BattleHud& hud = *BattleHud::Current();
    Hold(PixelOf(Card(1)));
    Hold(PixelOf(FreePad()));
    OfferPerks(Me().session_id);
    for (int frame = 0; frame < 3; ++frame) Hold(PixelOf(FreePad()));
    EXPECT_FALSE(hud.hykesSelectUI.Active());
    Hover(PixelOf(FreePad()));
    GoOn();
    EXPECT_TRUE(hud.hykesSelectUI.Active());
}

// His pad may lie there.
TEST_F(BattleHudTest, ButtonsBelowTheFieldMakeRoomForAPulledHero) {
    const BattleHud& hud = *BattleHud::Current();
    const auto are_there = [&] {
        return !BattleBoard::WidgetsAt(PixelOf(*hud.shopRefreshButton)).empty() &&
               !BattleBoard::WidgetsAt(PixelOf(Card(3))).empty();
    };
    const Vec2 pad = PixelOf(FreePad());
    EXPECT_TRUE(are_there());
    Hold(PixelOf(Card(1)));
    Hold(pad);
    Hold(pad);
    EXPECT_TRUE(BattleBoard::WidgetsAt(PixelOf(*hud.shopRefreshButton)).empty());
    EXPECT_TRUE(BattleBoard::WidgetsAt(PixelOf(Card(3))).empty());
    Hover(pad);
    GoOn();
    EXPECT_TRUE(are_there());
}

TEST_F(BattleHudTest, AnOpenPanelMakesRoomForAChoice) {
    const BattleHud& hud = *BattleHud::Current();
    hud.damageTipsUI->Open();
    OfferPerks(Me().session_id);
    GoOn();
    ASSERT_TRUE(hud.hykesSelectUI.Active());
    ASSERT_TRUE(hud.damageTipsUI.Active());
    const engine::Rect panel = engine::Area::Of(hud.damageTipsUI->Object())->ScreenRect();
    EXPECT_LT(panel.x + panel.width, engine::Area::Of(hud.hykesSelectUI->Object())->ScreenRect().x);
}

TEST_F(BattleHudTest, WhatCannotBePressedLetsTouchesThrough) {
    const BattleHud& hud = *BattleHud::Current();
    EXPECT_TRUE(BattleBoard::WidgetsAt(PixelOf(*hud.enemies)).empty());
    EXPECT_FALSE(BattleBoard::WidgetsAt(PixelOf(*hud.shopRefreshButton)).empty());
}

}  // namespace
}  // namespace game
