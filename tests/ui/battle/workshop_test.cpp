/*
 * Plays recorded battles up to a chosen frame and drives the battle HUD with taps, drags and raw
 * commands, then compares what the widgets show with the player's state in the battle. State set
 * up by hand goes through Player(), is announced with a refresh, and needs GoOn() before the
 * screens are looked at; results are mostly read back through Me(). The fixtures differ in the
 * recording they load, and those for bonds and alchemy reuse the helpers of the workshop. Managers
 * and stores are reached through global accessors, so a test sets the modes, flags and wallets it
 * depends on before it opens a panel.
 */
#include <functional>
#include <gmock/gmock.h>

#include "app/stores/belongings/offers.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/heroes/pet_manager.h"
#include "battle/combat/soldiers/pvp_soldier_events.h"
#include "battle/commands/equipment/alchemy.h"
#include "battle/commands/equipment/equipment.h"
#include "battle/commands/equipment/magic_formations.h"
#include "battle/commands/vip.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/modes/pvp_random_events.h"
#include "battle/modes/wave_events.h"
#include "battle/players/formation_events.h"
#include "battle/players/gve_players.h"
#include "battle/players/pvp_players.h"
#include "engine/core/text.h"
#include "engine/templates/view_template.h"
#include "tests/ui/battle/hud_test.h"
#include "ui/battle/bonds/gve_fetter_ui.h"
#include "ui/battle/chat/quick_chat_ui.h"
#include "ui/battle/chat/user_emoji_list_ui.h"
#include "ui/battle/chat/user_quick_chat_emoji_show_ui.h"
#include "ui/battle/equipment/equip_share_ui.h"
#include "ui/battle/equipment/handbook_ui.h"
#include "ui/battle/equipment/hero_big_back_pack_ui.h"
#include "ui/battle/equipment/pvp_drop_equipment_ui.h"
#include "ui/battle/formations/gve_recommond_battle_arrays_ui.h"
#include "ui/battle/formations/magic_formation_ui.h"
#include "ui/battle/heroes/hero_operation_ui.h"
#include "ui/battle/heroes/shop_operation_ui.h"
#include "ui/battle/hud/battle_ui.h"
#include "ui/battle/hud/energy_bar_ui.h"
#include "ui/battle/hud/hud_blocks.h"
#include "ui/battle/hud/player_info_ui.h"
#include "ui/battle/hud/population_level_button.h"
#include "ui/battle/making/equip_synthesis_main_ui.h"
#include "ui/battle/notices/battle_all_tips_ui.h"
#include "ui/battle/notices/final_damage_ui.h"
#include "ui/battle/perks/hykes_chosed_ui.h"
#include "ui/battle/perks/hykes_select_ui.h"
#include "ui/battle/perks/option_vote.h"
#include "ui/battle/shops/battle_buy_first_charge_ui.h"
#include "ui/battle/shops/battle_buy_vip_ui.h"
#include "ui/battle/shops/equip_and_soul_shop_ui.h"
#include "ui/battle/shops/hero_offers.h"
#include "ui/battle/shops/resource_preview_ui.h"
#include "ui/battle/shops/shop_ui.h"
#include "ui/battle/shops/soul_level_button.h"
#include "ui/battle/shops/special_shop_ui.h"
#include "ui/battle/shops/vip_events.h"
#include "ui/battle/shops/wish_list_ui.h"
#include "ui/battle/units/hero_mode_manager.h"
#include "ui/battle/units/pet_model_manager.h"
#include "ui/canvases/hall_screens.h"
#include "ui/endless/endless_enemy_ui.h"

namespace game {
namespace {

using engine::Shared;

// Builds the path from the content folder, so Battle("bonds") reads battles/bonds.json there. The
// text is unwrapped with value(), without a fallback for a file that can't be read.
RecordedBattle Battle(std::string_view name) {
    return RecordedBattle::Read(
        engine::ReadTextFile(engine::Concat(ContentFolder(), "/battles/", name, ".json")).value());
}

// A training battle with gold, souls, three formulas and four heroes; enemies wait.
class WorkshopTest : public HudTest {
  protected:
    // Delegates to the constructor below, which derived fixtures call with a recording of their
    // own.
    WorkshopTest() : WorkshopTest(Battle("workshop")) {}

    // Dereferences the current HUD unchecked, so it may be used only while a battle is on screen.
    static BattleHud& Hud() { return *BattleHud::Current(); }
    // The writable side of Me(): looked up by the same session id, so what a test changes here is
    // what it later reads there.
    static PlayerInGameVO& Player() { return *PlayerInGameManager::GetPlayer(Me().session_id); }
    // Nothing else is in the backpack.
    void Give(const std::vector<int32_t>& ids) {
        // Emptied first, so that places follow the order of ids: after Give({101, 101, 101, 201})
        // the 201 is at index 3, which several tests count on.
        Player().equipment_backpack.Clear();
        for (const int32_t id : ids) Player().equipment_backpack.Add(InGameShopManager::CreatEqipment(id));
        // The backpack was filled directly and not by a command, so the change has to be announced
        // here before the frame in which the panels take it in.
        Player().RefreshEquipment();
        GoOn();
    }
    // Lists config ids in backpack order. It is a copy, so a list or size taken before a step can
    // be compared with one taken after it.
    static std::vector<int32_t> Backpack() {
        std::vector<int32_t> ids;
        for (const Equipment& item : Me().equipment_backpack.GetReadOnlyArray())
            ids.push_back(item->equipment_config_id);
        return ids;
    }

    // Starts from the last frame of the recording: one with 300 frames is entered at 299. The duel
    // and campaign fixtures pass a fixed frame instead.
    explicit WorkshopTest(const RecordedBattle& battle) : HudTest(battle, battle.frames - 1) {}
};

// The share button lies on the card, and a touch on the card buys. The bench is therefore compared
// before and after, as a purchase would change it.
TEST_F(WorkshopTest, AHeroOfTheOwnShopIsLeftToTheMates) {
    Press(Hud().shopRefreshButton->refresh_button);
    GoOn();
    const std::vector<int32_t> bench = Bench();
    const ShopItem& offer = *Hud().shop_new_ui->shopItems[1];
    Press(offer.share_button);
    GoOn();
    // Has to stop the test on a negative index, because the next line uses it to reach into the
    // shop.
    ASSERT_GE(Me().shop_share_index, 0);
    EXPECT_EQ(Me().hero_shop[Me().shop_share_index].hero_skin_id, offer.face->Skin());
    EXPECT_EQ(Bench(), bench) << "the touch isn't one on the card, which buys him";
}

// Goes round in a circle: the draw shows the cards, the backpack hides them, and the next draw
// hides the backpack. Both directions are needed, since each panel has to give way to the other.
TEST_F(WorkshopTest, ThePanelsOnTheLeftAndTheCardsMakeRoomForEachOther) {
    const SceneObject& cards = *Hud().shop_new_ui->cards_gob;
    Press(Hud().shopRefreshButton->refresh_button);
    GoOn();
    ASSERT_TRUE(cards.Active());
    Hud().equipment_big_bp_ui->Open();
    GoOn();
    EXPECT_FALSE(cards.Active());
    Press(Hud().shopRefreshButton->refresh_button);
    GoOn();
    EXPECT_FALSE(Hud().equipment_big_bp_ui.Active());
    EXPECT_TRUE(cards.Active());
}

TEST_F(WorkshopTest, ATouchOnTheFieldClosesThePanelOnTheLeft) {
    // Needs at least four heroes in the field. The position is projected once and used for the
    // three panels, so hero and camera have to keep their places during the loop.
    const HeroModel& hero = *HeroModeManager::Instance().GetModel(Me().heroInBattleSMID[3]);
    // Half a unit below the top of the head, so that the tap lands on the body and not at its
    // edge.
    const engine::Vec2 on_hero =
        engine::Camera::Main()->ToScreen(hero.Head() - engine::Vec3(0, 0.5f, 0)).XY();
    const engine::Vec2 on_field = {640, 480};
    // The panels have different types and Open() signatures, so each is paired with a function
    // that opens it, and is looked at through the common base. The functions capture nothing
    // because Hud() is static.
    const std::pair<const BasicUIScreen*, std::function<void()>> panels[] = {
        {&*Hud().equipment_big_bp_ui, [] { Hud().equipment_big_bp_ui->Open(); }},
        {&*Hud().magicFormationUI, [] { Hud().magicFormationUI->Open({}); }},
        {&*Hud().equipSynthesisMainUI, [] { Hud().equipSynthesisMainUI->Open({}); }},
    };
    for (const auto& [panel, open] : panels) {
        // Names the panel in a failure message, which otherwise couldn't tell the three rounds
        // apart.
        SCOPED_TRACE(panel->Object().Name());
        open();
        GoOn();
        // Touching a hero is the exception: his panel opens beside the one on the left, because
        // the player may be choosing who gets an item. The next touch, on bare ground, closes
        // both.
        Tap(on_hero);
        EXPECT_TRUE(Hud().operationUI.Active());
        EXPECT_TRUE(panel->Object().Active()) << "he looks for whom it is";
        Tap(on_field);
        EXPECT_FALSE(Hud().operationUI.Active());
        EXPECT_FALSE(panel->Object().Active());
    }
}

// Hiding the cards isn't discarding them: the button that brings them back exists only between the
// touch on the ground and its own press.
TEST_F(WorkshopTest, CardsMakeWayForTheFieldUntilThePlayerWantsThemBack) {
    const SceneObject& cards = *Hud().shop_new_ui->cards_gob;
    const ShopRefreshButton& draw = *Hud().shopRefreshButton;
    const engine::Vec2 ground = {700, 480};  // between a way and the pads
    const auto touch_the_ground = [&] {
        Tap(ground);
        GoOn();
    };
    // Done once before the first draw, to show that a touch on the ground alone doesn't bring up
    // the button.
    touch_the_ground();
    EXPECT_FALSE(draw.btn_hero_shop_back.Active()) << "there are none";
    Press(draw.refresh_button);
    GoOn();
    ASSERT_TRUE(cards.Active());
    touch_the_ground();
    EXPECT_FALSE(cards.Active());
    Press(draw.btn_hero_shop_back);
    GoOn();
    EXPECT_TRUE(cards.Active());
    EXPECT_FALSE(draw.btn_hero_shop_back.Active());
}

// The toggle refuses to go on until a hero is wished for who can really come; then draws repeat by
// themselves and end once he is in the shop.
TEST_F(WorkshopTest, DrawsUntilSomebodyComesWhomThePlayerWaitsFor) {
    const ShopRefreshButton& draw = *Hud().shopRefreshButton;
    // The list has to be open before the toggle is tapped, because the tap goes to the place where
    // the toggle is on screen.
    Press(Hud().wishListButton->btn_open_wish_list);
    const Widget<Toggle>& until = Hud().wishListUI->auto_toggle;
    Tap(PixelOf(*until));
    EXPECT_FALSE(until->On()) << "he waits for nobody";

    // Takes heroes from two groups of the pool, so no hero id is written into the test. The one
    // from group 2 can't come yet, the one from group 0 can.
    const auto cards = Player().GetCardPool(ModeFamily::with_cards);
    const int32_t orange = cards[2][0], wanted = cards[0][0];
    SendCommand({39, orange});
    GoOn();
    Tap(PixelOf(*until));
    EXPECT_FALSE(until->On()) << "he can't come with so little room for heroes";
    // Sending 39 for the same hero again takes the first wish back, which leaves the reachable one
    // to wait for.
    SendCommand({39, orange});
    SendCommand({39, wanted});
    GoOn();
    Tap(PixelOf(*until));
    EXPECT_TRUE(until->On());
    // Far more than the draws need, so that they end because of the hero and not for want of gold.
    Player().SetGold(engine::Fixed(100'000));
    Press(draw.refresh_button);
    GoOn();
    // Looks through the shop as it is at the moment of the call. FindIndex gives -1 when no offer
    // has the wanted skin.
    const auto is_offered = [&] {
        return Me().hero_shop.GetReadOnlyArray().FindIndex(
                   [&](const HeroShopVO& offer) { return offer.hero_skin_id == wanted; }) != -1;
    };
    int frames = 0;
    // Advances five frames at a time and gives up after 30 * 200 = 6000 frames, that is 1200
    // rounds. If the draws never ended, the test would fail below instead of hanging.
    for (; frames < 30 * 200 && draw.IsRefreshHero(); frames += 5) GoOn(5);
    EXPECT_TRUE(is_offered()) << "after " << frames;
    // A further draw would cost gold, so an unchanged purse over the next 30 frames shows that the
    // drawing has stopped.
    const engine::Fixed gold = Me().gold();
    GoOn(30);
    EXPECT_EQ(Me().gold(), gold) << "that was the last one";
}

// Follows a phrase from the editor to the dialog over the player. Edits stay in the editor until
// they are confirmed: the first round is saved, the second is cancelled.
TEST_F(WorkshopTest, APhraseIsSaidToTheMates) {
    UserDBManager& user = UserDBManager::Instance();
    // Loaded before the copy is taken, because the copy is what the edited list is measured
    // against.
    user.LoadQuickChatData();
    const std::vector<std::string> before = user.quick_chat_list;
    // The edits below use the rows 1 and 2 and expect both to hold a phrase, so the list has to be
    // full at the start.
    ASSERT_EQ(before.size(), QuickChatUI::slots);
    const QuickChatUI& editor = *Hud().quickChatUI;
    Hud().quickChatUI->Open();
    Press(editor.btn_edit);
    Press(editor.edit_item_list[1]->btn_close);
    WaitForNextTap();  // in the same place
    // Pressed with nothing selected: the row stays empty and goes on asking for a phrase.
    Press(editor.edit_item_list[1]->btn_write);
    EXPECT_TRUE(editor.edit_item_list[1]->btn_write.Active()) << "nothing was chosen for it";
    GoOn();
    // The first row among the phrases on offer. The pointer is checked before use, as there may be
    // no such row.
    const auto* offered = RowIn<QuickChatItem>(editor.gridAdapter->Object());
    ASSERT_TRUE(offered);
    Press(offered->btn_select);
    // Remembered here because it is needed twice: in the list expected after saving, and in the
    // dialog at the end.
    const std::string chosen = editor.Selected();
    Press(editor.edit_item_list[1]->btn_write);
    Press(editor.edit_item_list[2]->btn_close);
    EXPECT_EQ(user.quick_chat_list, before) << "until he saves it";
    Press(editor.btn_edit_ok);
    // Applies the same edits to the copy. With a, b, c, d and the chosen x, row 1 is replaced and
    // row 2 dropped, which gives a, x, d: the phrases behind a removed one move up.
    std::vector<std::string> wanted = before;
    wanted[1] = chosen;
    wanted.erase(wanted.begin() + 2);
    EXPECT_EQ(user.quick_chat_list, wanted);
    WaitForNextTap();
    Press(editor.btn_edit);
    // Emptied and then cancelled, so the row has to show its saved phrase again. The list holds
    // keys, and StringData turns them into the text on the widget.
    Press(editor.edit_item_list[0]->btn_close);
    Press(editor.btn_edit_cancel);
    EXPECT_EQ(editor.edit_item_list[0]->message_text->Value(),
              tolvi::StringData::Instance().GetString(wanted[0]));
    Hud().quickChatUI->Close();

    Hud().userEmojiListUI.SetActive(true);
    // The phrases are on page 1 of this panel. Its item 1 corresponds to the row edited above, so
    // pressing it has to say the chosen phrase.
    Hud().userEmojiListUI->SetPage(1);
    Press(Hud().userEmojiListUI->quickChatListUI->items[1]->choose_button);
    GoOn();
    const auto own = Hud().userQuickChatEmojiShowUI->GetItemBySessionid(Me().session_id);
    ASSERT_TRUE(own->quickChatDialogItem->dialog_gob.Active());
    EXPECT_EQ(own->quickChatDialogItem->dialog_text->Value(),
              tolvi::StringData::Instance().GetString(chosen));
}

TEST_F(WorkshopTest, PanelsOpenInFrontOfThePlayers) {
    ASSERT_TRUE(Hud().userQuickChatEmojiShowUI.Active());
    // Of views under one parent, the one with the lower sibling index is drawn earlier and so lies
    // behind the others.
    const auto place = [](const auto& view) { return view->Object().SiblingIndex(); };
    EXPECT_LT(place(Hud().userQuickChatEmojiShowUI), place(Hud().pvpDropEquipment));
}

// Checks the price before and after an earlier purchase, and then that the privilege itself takes
// effect a single time and closes the offer.
TEST_F(WorkshopTest, CardsForTheBattleAreOfferedUntilOneCounts) {
    // Looks the screen up at each use, because it isn't there yet when the event is raised and may
    // be gone later.
    const auto offer = [] { return HallScreens::Held<BattleBuyVipUI>(); };
    EVENT_DEFINE::OPEN_BATTLE_BUY_VIP.Raise();
    // The screen takes some frames to appear. The loop waits up to 100 of them, and the assertion
    // after it reports when that wasn't enough.
    for (int frame = 0; frame < 100 && !offer().Active(); ++frame) GoOn();
    ASSERT_TRUE(offer().Active());
    EXPECT_TRUE(offer()->gold_card->first_pay_gob.Active());
    const std::string first_price = offer()->gold_card->price_text->Value();
    Player().AddBoughtVips({6});
    // Opened again so that the card is filled anew: the mark of a first payment goes, and the
    // price becomes another one.
    offer()->Open();
    EXPECT_FALSE(offer()->gold_card->first_pay_gob.Active());
    EXPECT_NE(offer()->gold_card->price_text->Value(), first_price);
    const int32_t places = Me().hero_shop.Count();
    // Granted twice on purpose. With 5 places in the shop there must be 6 afterwards, not 7, since
    // a repeated grant must not add up.
    InGameShopManager::VipPrivilege(Me().session_id, {2});
    InGameShopManager::VipPrivilege(Me().session_id, {2});
    EXPECT_EQ(Me().hero_shop.Count(), places + 1) << "once";
    GoOn();
    EXPECT_FALSE(offer().Active());
    EXPECT_TRUE(Me().GetVipPrivilegeValue(VIP_PRIVILEGE_TYPE::HERO_SHOP_NUM));
}

// Savings grow while the player has no card and are paid out in one go when he buys it. The same
// button then leads to the next card, and vanishes when there is none left.
TEST_F(WorkshopTest, WhatACardWouldHaveBroughtComesWithIt) {
    // An unchecked cast: it holds because the HUD of this battle is a BattleUI, which has the
    // button.
    const ResourcePreviewButton& opener = *static_cast<BattleUI&>(Hud()).resourcePreviewButton;
    // Takes the lookup as a parameter, since one button opens two types of screen, depending on
    // the cards the player already has.
    const auto open = [&](const auto& screen) {
        Press(opener.btn_open_vip_resource_preview);
        for (int frame = 0; frame < 100 && !screen().Active(); ++frame) GoOn();
        return screen().Active();
    };
    EXPECT_FALSE(opener.btn_open_vip_resource_preview.Active()) << "training has no such cards";
    // The mode and the store's flag are both set before the refresh, which makes the HUD decide
    // anew whether the button is shown.
    BattleUserDBManager::Instance().userDB.current_game_mode = GameMode::gve;
    Store<FunctionOpening>().open_vip_resource = true;
    Player().RefreshEquipment();
    GoOn();
    const auto preview = [] { return HallScreens::Held<VipResourcePreviewUI>(); };
    ASSERT_TRUE(open(preview));
    // A cast to a reference throws std::bad_cast if the player is of another type, so the test
    // would stop here and not go on with a wrong object.
    auto& player = dynamic_cast<GvePlayerInGameVO&>(Player());
    // Collects whatever has been saved so far, so that the preview starts from nothing and the
    // amounts below come from this test alone.
    player.VipResourceReceive();
    GoOn();
    EXPECT_TRUE(preview()->nothing_text.Active());
    // A fallen enemy and a new wave fill the savings; the refresh then tells the open preview
    // about them.
    player.UpdateVipResourcePreviewByEnemyDead(500);
    player.UpdateWave(5);
    player.RefreshEquipment();
    GoOn();
    EXPECT_FALSE(preview()->nothing_text.Active());
    // Both amounts are taken before the card is bought. With 120 saved and 300 in the purse, 420
    // have to be there afterwards.
    const int32_t saved = engine::Fixed(player.vip_preview_gold).ToInt(), gold = Me().gold().ToInt();
    EXPECT_THAT(preview()->txt_gold_preview->Value(), testing::StartsWith(std::to_string(saved)));
    const int32_t items = Me().equipment_backpack.Count();
    EXPECT_TRUE(preview()->equipment.Active());

    // The purchase has four visible effects, checked in turn: the saved gold, the saved item, the
    // closed preview and the message of success.
    InGameShopManager::VipPrivilege(Me().session_id, {1});
    GoOn();
    EXPECT_EQ(Me().gold().ToInt(), gold + saved);
    EXPECT_EQ(Me().equipment_backpack.Count(), items + 1);
    EXPECT_FALSE(preview().Active());
    EXPECT_TRUE(opener.get_resource_success.Active());

    // With the first card bought, the same button now opens this screen instead of the earlier
    // one.
    const auto last_card = [] { return HallScreens::Held<NewbieResourcePreviewUI>(); };
    ASSERT_TRUE(open(last_card));
    InGameShopManager::VipPrivilege(Me().session_id, {3});
    GoOn();
    EXPECT_FALSE(last_card().Active());
    EXPECT_FALSE(opener.btn_open_vip_resource_preview.Active()) << "he has all";
}

TEST_F(WorkshopTest, ANewStoneHasADotUntilTheFormationsAreLookedAt) {
    const EquipmentButton& button = *Hud().equipment_button;
    // The event is addressed by session id, so it marks the stones of this player.
    EVENT_DEFINE::REFRESH_ANIMA_REDDOT(Me().session_id).Raise();
    EXPECT_TRUE(button.HasNewAnima());
    Press(button.open_button);
    GoOn();
    // The dot is cleared on the way to the formations, so the panel is opened with the button in
    // the backpack, as a player would do it.
    Press(Hud().equipment_big_bp_ui->btn_open_formation);
    GoOn();
    EXPECT_FALSE(button.HasNewAnima());
}

TEST_F(WorkshopTest, TheCounterTellsHowManySoulsCome) {
    const Widget<Text>& income = Hud().economy->soul_add_text;
    // Enough to pay for the level bought below. It is set before the income is read, so both
    // readings are made under the same conditions.
    Player().SetSoul(1000);
    const int32_t before = Me().SoulIncome();
    GoOn();
    // The label is a fixed beginning with the income added: an income of 5 reads "10秒/+5".
    EXPECT_EQ(income->Value(), engine::Concat("10秒/+", before));
    Press(Hud().soulLevelButton->soul_shop_level_up_button);
    GoOn();
    EXPECT_GT(Me().SoulIncome(), before);
    // Compared with the income at this moment and not with a number from the tables, so the test
    // holds when the levels are balanced anew.
    EXPECT_EQ(income->Value(), engine::Concat("10秒/+", Me().SoulIncome()));
}

// The offer depends on the mode, a flag, the missing purchase and, for its price, the age of the
// account. They are changed one after another to see the button and the price follow.
TEST_F(WorkshopTest, AHeroIsOfferedToWhoHasNeverPaid) {
    const Widget<Button>& opener = static_cast<BattleUI&>(Hud()).firstChargeButton->btn_open_buy_first_charge;
    EXPECT_FALSE(opener.Active());
    BattleUserDBManager::Instance().userDB.current_game_mode = GameMode::gve;
    Store<FunctionOpening>().open_first_pay_reward_battle = true;
    Store<Offers>().battle_has_bought = false;
    // He costs less for some hours of a new account.
    Store<UserCurrentDBVO>().create_time = Server::Now();
    GoOn();
    ASSERT_TRUE(opener.Active());
    const auto offer = [] { return HallScreens::Held<BattleBuyFirstChargeUI>(); };
    Press(opener);
    for (int frame = 0; frame < 100 && !offer().Active(); ++frame) GoOn();
    ASSERT_TRUE(offer().Active());
    EXPECT_TRUE(offer()->gob_pay_half.Active());
    EXPECT_NE(offer()->txt_pay_half_name->Value(), offer()->txt_pay_name->Value());
    // Makes the account an old one. The card has to be opened again, as that is when it works out
    // which price to show.
    Store<UserCurrentDBVO>().create_time = 0;
    offer()->Open();
    EXPECT_FALSE(offer()->gob_pay_half.Active());
    EXPECT_TRUE(offer()->priceItem.Active());

    // Read from the card, so the hero who is bought is the one the player was shown.
    const int32_t hero = offer()->first_charge_reward_item->Skin();
    InGameShopManager::BuyFirstCharge(Me().session_id, {hero});
    // Buying in the battle and the note in the store are separate, and this test plays both parts.
    // The button goes by the note.
    Store<Offers>().battle_has_bought = true;
    GoOn();
    EXPECT_FALSE(offer().Active());
    EXPECT_FALSE(opener.Active());
    EXPECT_TRUE(Hud().heroOffersUI->HasOffers()) << "he waits for a place on the bench";
}

TEST_F(WorkshopTest, ThePlayersAreToldApart) {
    Press(Hud().players_button);
    // Row 0 is the player himself and row 1 his mate. Rows exist for more players than take part,
    // so the spare ones have to be hidden.
    const auto& rows = Hud().playerInfoUI->playerInfoItems;
    EXPECT_EQ(rows[0]->player_name->Value(), Me().name);
    EXPECT_FALSE(rows[2].Active()) << "there are two";
    const int32_t mate = PlayerInGameManager::Instance()->player_session_ids[1];
    EXPECT_FALSE(rows[1]->off_line.Active());
    // The manager is told first and the event follows, so that whoever hears it finds the player
    // already gone.
    PlayerInGameManager::Instance()->PlayerQuitGame(mate);
    EVENT_DEFINE::QUIT_GAME.Raise(mate);
    EXPECT_TRUE(rows[1]->off_line.Active());
}

// The frames are given in seconds here. After 0.5 the text begins with 2, after 2.5 in all the
// second stage has taken over, and after 6.5 the warning is gone.
TEST_F(WorkshopTest, TheLastBossIsCountedDownTo) {
    const FinalDamageUI& warning = *Hud().final_damage_ui;
    EVENT_DEFINE::BATTLE_TIP_FINAL_DAMAGE_ENEMY.Raise(60);
    runtime.Frame(0.5);
    EXPECT_THAT(warning.state_text_1->Value(), testing::StartsWith("2 "));
    runtime.Frame(1);
    runtime.Frame(1);
    EXPECT_FALSE(warning.state_1.Active());
    EXPECT_TRUE(warning.state_2.Active());
    for (int second = 0; second < 4; ++second) runtime.Frame(1);
    EXPECT_FALSE(warning.Object().Active());
}

TEST_F(WorkshopTest, WhatIsShownIsSmelted) {
    // What heroes wear can be smelted too, so they are stripped. Otherwise the outcome wouldn't
    // depend on the items of the case alone.
    for (const int32_t smid : Me().heroInBattleSMID.GetReadOnlyArray())
        BasicHeroManager::Instance().GetHero(smid)->equipment_backpack.Clear();
    EquipSynthesisMainUI& making = *Hud().equipSynthesisMainUI;
    const struct {
        std::vector<int32_t> items;
        int32_t made;  // shown first; -1: nothing can be made
        // The backpack afterwards, in order: leftovers keep their places and the product comes
        // last. From 102, 103, 203 the two of level 3 are used, which leaves 102, 703.
        std::vector<int32_t> left;
    } cases[] = {
        {{102, 202}, 702, {702}},           {{103, 202}, 702, {702}},  // the lower level counts
        {{102, 103, 203}, 703, {102, 703}},                            // the better ones first
        {{101, 201}, -1, {101, 201}},                                  // of a level that no formula takes
        {{102, 102}, -1, {102, 102}},       {{104, 204}, 704, {704}},
        {{105, 205}, -1, {105, 205}},        // these formulas don't go as far
        {{102, 202, 302}, 702, {302, 702}},  // the trident is for those who know it
    };
    for (const auto& one : cases) {
        Give(one.items);
        // The quick check that tells whether smelting is possible has to agree with the full list
        // built below, for possible and impossible cases alike.
        EXPECT_EQ(EquipSynthesisMainUI::IsCanSmelt(Me()), one.made != -1);
        making.Open({});
        GoOn();
        Press(making.btn_smelt);
        GoOn();
        const auto& rows = *making.smeltEquipmentPopUI->smeltSynthesisListAdapter->Data;
        ASSERT_FALSE(rows.empty());
        // The first row may be one that can't be made, and then its id doesn't count. It is turned
        // into -1 so that one comparison serves both kinds of case.
        EXPECT_EQ(rows[0].is_can_synthesis ? rows[0].equip_config_id : -1, one.made);
        if (rows[0].is_can_synthesis) {
            // The command is built from the row on screen, so what the battle makes is tested
            // against what the player was shown.
            SendCommand(Smelting::CommandFor(rows[0]));
            GoOn();
            EXPECT_TRUE(making.synthesisResultShowUI.Active());
        }
        EXPECT_THAT(Backpack(), ::testing::ElementsAreArray(one.left));
        // Closed at the end of a round, so that the next case opens the panel with its own items.
        making.Close();
    }
}

// Each case runs twice, with the item in the backpack and on a hero. The product has to end up
// where the item that was looked at had been.
TEST_F(WorkshopTest, AnItemIsSmeltedFromItsDescriptionForWhoWearsIt) {
    const int32_t smid = Me().heroInBattleSMID[0];
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
    HeroBigBackPackUI& backpack = *Hud().equipment_big_bp_ui;
    const struct {
        std::vector<int32_t> items;  // the first one is looked at
        int32_t made;                // -1: the battle refuses it, so nothing is offered
    } cases[] = {
        {{102, 202}, 702}, {{103, 202}, 702}, {{103, 204}, 703},
        {{103}, -1},       {{101, 201}, -1},  {{302, 402}, 802},
    };
    for (const auto& one : cases) {
        for (const bool is_worn : {false, true}) {
            // The hero may still wear the product of the previous round, which would join in as a
            // further ingredient.
            hero->equipment_backpack.Clear();
            Give(one.items);
            const Equipment item = Player().equipment_backpack[0];
            if (is_worn) {
                // Taken out before it is put on, so that the item is never in two places at once.
                Player().equipment_backpack.Remove(item);
                hero->equipment_backpack.Add(item);
            }
            // Here -1 stands for an item that nobody wears.
            const int32_t wearer = is_worn ? smid : -1;
            const std::vector<SmeltSynthesisInfo> offers = Smelting::With(Me(), {item, wearer});
            // Two ways of saying no are treated alike: an empty list, and a first entry that can't
            // be made.
            const bool is_offered = !offers.empty() && offers[0].is_can_synthesis;
            EXPECT_EQ(is_offered ? offers[0].equip_config_id : -1, one.made);
            if (!is_offered) continue;
            backpack.Open();
            // A worn item is shown together with its wearer, one in the backpack is simply chosen.
            // From here on both take the same path.
            is_worn ? backpack.ShowWorn(item, smid) : backpack.Choose(item);
            Press(backpack.btn_smelt);
            GoOn();
            EXPECT_TRUE(backpack.smeltTipsUI.Active());
            SendCommand(Smelting::CommandFor(offers[0]));
            GoOn();
            // The panel has to follow from the used item to the product, or it would describe
            // something that no longer exists.
            EXPECT_EQ(backpack.equipmentDescUI->name_icon->Value(), EquipmentLook::OfConfig(one.made).name);
            const auto& owner = is_worn ? hero->equipment_backpack : Player().equipment_backpack;
            // One item left means that the second ingredient is used up as well: 103 and 204
            // become a single 703, of the lower of both levels.
            ASSERT_EQ(owner.Count(), 1);
            EXPECT_EQ(owner[0]->equipment_config_id, one.made);
            backpack.Close();
        }
    }
}

TEST_F(WorkshopTest, WhatAnyHeroWearsIsTakenOffInTheList) {
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(Me().heroInBattleSMID[0]);
    // The test starts from something the recorded hero already wears; without it the next line
    // would have nothing to take.
    ASSERT_GT(hero->equipment_backpack.Count(), 0);
    const Equipment item = hero->equipment_backpack[0];
    HeroBigBackPackUI& backpack = *Hud().equipment_big_bp_ui;
    backpack.Open();
    Press(backpack.btn_load_list);
    GoOn();
    // Finds the hero's row by what lies in its first place, so the order of the list doesn't
    // matter.
    const auto* first = RowIn<EquipmentLoadListItem>(
        backpack.equipmentLoadListUI->Object(),
        [&](const EquipmentLoadListItem& row) { return row.item_list[0]->Item() == item; });
    ASSERT_TRUE(first);
    // The tap chooses the worn item, and the button then takes it off. The row found above is used
    // again afterwards, now with an empty place.
    Tap(PixelOf(*first->item_list[0]));
    Press(backpack.load_button);
    GoOn();
    EXPECT_TRUE(Me().equipment_backpack.Contains(item));
    EXPECT_FALSE(first->item_list[0]->Item());

    // The same item, now looked for among the cells of the backpack, as the start of the drag back
    // to the hero.
    const auto* cell =
        RowIn<BigEquipBackPackItem>(backpack.gveBigEquipmentGridAdapter->Object(),
                                    [&](const BigEquipBackPackItem& each) { return each.Item() == item; });
    ASSERT_TRUE(cell);
    Drag(PixelOf(*cell->face), PixelOf(*first->item_list[0]));
    EXPECT_EQ(first->item_list[0]->Item(), item) << "pulled there, he wears it again";
}

// A question of layout: the raised number of places has to fit on the card. The limit is lifted
// before the panel opens, so that it is laid out with the new places.
TEST_F(WorkshopTest, SixPlacesOfAHeroHaveRoomInHisPanel) {
    const int32_t smid = Me().heroInBattleSMID[0];
    InGameShopManager::UpdateHeroEquipMax(Me().session_id, smid, 2);
    HeroOperationUI& panel = *Hud().operationUI;
    panel.Open(smid);
    GoOn();
    const auto area = [](const auto& widget) { return engine::Area::Of(widget->Object())->ScreenRect(); };
    for (const auto& place : panel.operationEquipItems) {
        ASSERT_TRUE(place.Active());
        // A place may not begin left of the face, and its middle has to lie on the card. The next
        // check keeps it clear of the button for the buffs.
        EXPECT_TRUE(area(panel.face).x <= area(place).x &&
                    engine::Area::Of(*panel.card_gob)->ScreenRect().Contains(area(place).Center()));
        EXPECT_FALSE(area(place).Overlaps(area(panel.btn_show_buff)));
    }
}

TEST_F(WorkshopTest, ABoxAndAnItemAreBought) {
    Press(Hud().shopButton->shop_button);
    GoOn();
    const EquipShopUI& shop = *Hud().equipAndSoulShopUI->equipShopUI;
    // Kept in a variable that is read anew before the second purchase, so each price is measured
    // by itself.
    int32_t gold = Me().gold().ToInt();
    const size_t before = Backpack().size();
    // Nothing has been tapped yet, so this buys the box that the shop has chosen on opening. It
    // costs 20 and brings one item.
    Press(shop.buy_button);
    GoOn();
    EXPECT_EQ(Me().gold().ToInt(), gold - 20);
    EXPECT_EQ(Backpack().size(), before + 1);

    // Held before the purchase, because afterwards the shop's place is sold out. Index 3 of the
    // store is the place 3 on screen.
    const Equipment item = PlayerInGameManager::Instance()->black_store.items[3];
    gold = Me().gold().ToInt();
    Tap(PixelOf(*shop.equipShopItems[3]));
    Press(shop.buy_button);
    GoOn();
    EXPECT_TRUE(Me().equipment_backpack.Contains(item));
    EXPECT_LT(Me().gold().ToInt(), gold);
    EXPECT_TRUE(shop.equipShopItems[3]->buy_finish.Active()) << "each is there once";
    // After a sale the choice goes back to the first box, so the button doesn't point at something
    // sold.
    EXPECT_TRUE(shop.equipShopBoxItems[0]->face->choose_gob.Active());
}

TEST_F(WorkshopTest, SoulBuffsMakeAllHeroesStrongerUntilTheyAreGivenUp) {
    constexpr int32_t faster = 2;  // of the shop's table
    PlayerInGameVO& player = Player();
    // Clears the bought buffs and has the list worked out again, so that the bonus measured first
    // contains none of them.
    player.soul_buff.Clear();
    player.UpdateSoulBuffList();
    // Puts a known buff on the first place of the shop, as the offer would otherwise depend on the
    // recording.
    player.soul_buff_shop.Set(0, faster);
    player.RefreshScreen();
    // Takes a place in the line-up and looks the hero up at each call, so it also serves for one
    // who comes later.
    const auto bonus = [](int32_t place) {
        const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(Me().heroInBattleSMID[place]);
        return hero->GetBuffValue(TriggerBuffType::add_attack_speed).ToInt();
    };
    GoOn();
    const int32_t before = bonus(0);

    Press(Hud().shopButton->shop_button);
    GoOn();
    Press(Hud().equipAndSoulShopUI->btn_soul);
    GoOn();
    const SoulShopUI& shop = *Hud().equipAndSoulShopUI->soulShopUI;
    EXPECT_FALSE(shop.buy_shop_button->Interactable()) << "nobody buys what he hasn't chosen";
    EXPECT_TRUE(shop.refresh_shop_text.Active()) << "when there are others";
    EXPECT_THAT(shop.refresh_shop_text->Value(), testing::EndsWith("s"));
    Press(shop.soulShopBuffItems[0]->button);
    Press(shop.buy_shop_button);
    GoOn();
    // Compared with the value from before, since a hero may have a bonus from elsewhere: 5 would
    // become 13.
    EXPECT_EQ(bonus(0), before + 8);
    // Puts another hero on a free pad while the buff is in force. He is last in the line-up, and
    // the frames give the buff time to reach him.
    SendCommand({916, 604300, 0, FreePad()});
    GoOn(8);
    EXPECT_EQ(bonus(Me().heroInBattleSMID.Count() - 1), 8) << "whoever comes later";

    // Removing the buff has to bring back exactly the first value, so nothing of the 8 may stay
    // behind.
    Press(shop.soulBuffItems[0]->uninstall_soul_buff_button);
    GoOn(8);
    EXPECT_EQ(bonus(0), before);
}

TEST_F(WorkshopTest, WhatAPerkBringsWaitsForThePlayer) {
    const Equipment item = InGameShopManager::CreatEqipment(303);
    // Goods from perks lie in a list of their own and not in the backpack. The button moves them
    // from one to the other, so both ends are checked.
    Player().hykes_equip.Add(item);
    Player().RefreshScreen();
    GoOn();
    Press(Hud().hykes_ui->fetter_button);
    GoOn();
    const auto* row = RowIn<HykesEquipItem>(Hud().fetter_ui->gveFetterBasicListAdapter->Object());
    ASSERT_TRUE(row);
    Press(row->receive_button);
    GoOn();
    EXPECT_TRUE(Me().equipment_backpack.Contains(item));
    EXPECT_EQ(Me().hykes_equip.Count(), 0);
}

TEST_F(WorkshopTest, OneOfFourSpecialHeroesComes) {
    ASSERT_EQ(Me().special_hero_shop.Count(), 4);
    Press(Hud().specialShopButton->special_shop_button);
    GoOn();
    const SpecialShopUI& shop = *Hud().specialShopUI;
    EXPECT_FALSE(shop.btn_buy->Interactable());
    // The pixel is kept, because the same spot is held, hovered over and finally tapped.
    const engine::Vec2 card = PixelOf(*shop.shopItems[1]->face);
    const int32_t hero = shop.shopItems[1]->face->Skin();
    // A long press shows who the hero is. It has to be told apart from the tap below, which
    // chooses him for buying.
    for (int frame = 0; frame < 30; ++frame) Hold(card);
    Hover(card);
    EXPECT_TRUE(Hud().shopOperationUI.Active()) << "who is he?";
    EXPECT_EQ(Hud().shopOperationUI->face->Skin(), hero);
    Tap(card);
    Press(shop.btn_buy);
    GoOn();
    EXPECT_THAT(Bench(), ::testing::Contains(hero));
    EXPECT_FALSE(shop.Object().Active());
    EXPECT_FALSE(Hud().specialShopButton->special_shop_button.Active()) << "once in a battle";
}

// Takes a formation through its whole life: two stones are merged, three are put down, the full
// formation is given to a hero, and its effect is counted among the heroes.
TEST_F(WorkshopTest, AFullFormationHelpsWhoStandsOnItsPads) {
    constexpr int32_t id = 2300001;
    PlayerInGameVO& player = Player();
    // The places matter below: the stones are 11, 21, 22, 11, 11, and the last two are the alike
    // ones that get merged.
    player.anima_backpack.Clear();
    for (const int32_t stone : {11, 21, 22, 11, 11})
        player.anima_backpack.Add(InGameShopManager::CreatAnima(stone));
    player.RefreshScreen();
    MagicFormationUI& panel = *Hud().magicFormationUI;
    panel.Open({});
    GoOn();
    // Turns a place into the stone's id at the moment of the call. Places shift whenever a stone
    // leaves, so an id taken early would name another stone than intended.
    const auto stone = [&](int32_t place) { return Me().anima_backpack[place]->sm_id; };
    EXPECT_FALSE(panel.btn_synthesis->Interactable()) << "nothing is chosen";
    panel.ChooseAnima(stone(3));
    panel.ChooseAnima(stone(4));
    Press(panel.btn_synthesis);  // merges them
    GoOn();
    ASSERT_EQ(Me().anima_backpack.Count(), 4);
    // The two stones 11 have become one 12 at the end, so the backpack now holds 11, 21, 22, 12.
    EXPECT_EQ(Me().anima_backpack[3]->config_id, 12);
    // Puts down 11 and then 21. The first place is used both times, because the next stone moves
    // up. The formation can't be given to anybody before its third stone.
    for (int i = 0; i < 2; ++i) {
        EXPECT_FALSE(panel.btn_load->Interactable());
        panel.ChooseAnima(stone(0));
        Press(panel.btn_synthesis);  // puts it down
        GoOn();
    }
    // Chooses 22, which is first by now. Choosing also marks its cell, and the mark is how the
    // cell is found for the drag.
    panel.ChooseAnima(stone(0));
    GoOn();
    const auto* last =
        RowIn<BattleAnimaItem>(panel.battleAnimaGridAdapter->Object(),
                               [](const BattleAnimaItem& item) { return item.face->choose_gob.Active(); });
    ASSERT_TRUE(last);
    Drag(PixelOf(*last->face), PixelOf(*panel.formation_animas[2]));
    // Read only after the third stone is down. It lies beside 11 and 21, and the weakest of the
    // three decides the effect.
    const MagicFormation& formation = *Me().magic_formation_backpack.TryGetRefValue(id);
    EXPECT_EQ(formation->trigger_id, 591) << "as good as its weakest stone";
    EXPECT_TRUE(panel.activate_text.Active());

    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(Me().heroInBattleSMID[0]);
    const auto* full = RowIn<BattleMagicFormationItem>(
        panel.battleMagicFormationListAdapter->Object(),
        [](const BattleMagicFormationItem& item) { return item.face->choose_gob.Active(); });
    ASSERT_TRUE(full);
    // The target is the hero in the field and not a widget of the panel, which has to stay open
    // after the drop.
    Drag(PixelOf(*full->face), PixelOf(hero->ditai_index));
    GoOn(8);
    EXPECT_TRUE(hero->magic_formation);
    EXPECT_TRUE(panel.window_gob.Active());
    // Counts the heroes whose attack is raised. Exactly two prove both that the effect spreads and
    // that it ends at the neighbours.
    int32_t reached = 0;
    for (const int32_t smid : Me().heroInBattleSMID.GetReadOnlyArray()) {
        const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (hero->GetBuffValue(TriggerBuffType::add_normal_attack_percentage) > 0) ++reached;
    }
    EXPECT_EQ(reached, 2) << "the one who wears it, and who stands beside him";
}

// What a hero of so many stars, from 0, says to an item: in a free place, or in that of something he wears.
struct Offer {
    // Config ids, put on one after another before the item itself is tried.
    std::vector<int32_t> worn;
    int32_t item;
    int32_t replaced;  // place; -1 for a free one
    int32_t star;
    // The key of the warning, or empty when the item may be worn.
    std::string_view why_not;
};

// The advice on screen is compared with the table, and when it says yes the command is sent too,
// so screen and battle have to agree. For 102 it matters what goes: it may replace 101, but not
// 201 while 101 stays on.
TEST_F(WorkshopTest, HeroesWearWhatTheScreensOffer) {
    const int32_t smid = Me().heroInBattleSMID[0];
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
    // The last two cases depend on who he is: 6001 belongs to this hero, 6002 to another.
    ASSERT_EQ(hero->hero_original_id, 602000);
    // Sends the hero, the item and the item that gives way, with -1 when a free place is meant.
    const auto wear = [&](const Equipment& item, const Equipment& replaced) {
        SendCommand({13, smid, item->smid, replaced ? replaced->smid : -1});
        GoOn();
    };
    for (const auto& [worn, id, replaced, star, why_not] : std::vector<Offer>{
             {{}, 101, -1, 4, ""},
             {{101}, 201, -1, 4, ""},
             {{101}, 102, -1, 4, "GVE_WARNING_15"},  // one of a kind
             {{101}, 102, 0, 4, ""},                 // but a better one may take its place
             {{101}, 101, 0, 4, "GVE_WARNING_15"},
             {{101, 201}, 102, 1, 4, "GVE_WARNING_15"},
             {{101, 201, 301, 401}, 501, -1, 4, "GVE_WARNING_13"},
             {{101, 201, 301, 401}, 501, 2, 4, ""},
             {{101, 201}, 301, -1, 1, "GVE_WARNING_14"},  // with another star
             {{}, 6001, -1, 4, ""},                       // his own
             {{}, 6002, -1, 4, "GVE_WARNING_16"},         // somebody else's
         }) {
        // Back to the highest number of stars used here, since the previous case may have lowered
        // it and the items to be worn first need their places.
        hero->star = 4;
        // Each command takes off the first item, and the next one moves up. The loop ends only if
        // the battle carries the command out.
        while (hero->equipment_backpack.Count() > 0) {
            SendCommand({14, smid, hero->equipment_backpack[0]->smid});
            GoOn();
        }
        Give(worn);
        while (Me().equipment_backpack.Count() > 0) wear(Me().equipment_backpack[0], nullptr);
        // Replaces the contents of the backpack, including what was just taken off, so the item
        // under test is at index 0.
        Give({id});
        // Lowered only now, after the other items are on. With one star and two items worn, a
        // third is refused for want of stars.
        hero->star = star;
        const Equipment item = Me().equipment_backpack[0];
        // For -1 there is no such item, and wear then asks for a free place.
        const Equipment old = hero->GetEquipmentBackpackByIndex(replaced);
        EXPECT_EQ(EquipmentAdvice::InPlaceOf(Me(), *hero, *item, old).why_not, why_not) << id;
        // A refused item isn't sent; for these cases the reason alone is checked.
        if (!why_not.empty()) continue;
        wear(item, old);
        EXPECT_TRUE(hero->equipment_backpack.Contains(item)) << id;
    }
}

// Chosen items can leave by another way than the open panel, by a sale or to the mates. The choice
// has to go with them.
TEST_F(WorkshopTest, WhatIsGoneIsNoLongerOffered) {
    HeroBigBackPackUI& backpack = *Hud().equipment_big_bp_ui;
    Give({101, 101, 101, 201});
    backpack.Open();
    GoOn();
    // Both are fetched before the sale, because places shift afterwards. Index 3 is the 201, index
    // 0 one of the three 101.
    const Equipment sold = Me().equipment_backpack[3], shared = Me().equipment_backpack[0];
    backpack.Choose(sold);
    ASSERT_TRUE(backpack.chosen_gob.Active());
    SendCommand({12, sold->smid});
    GoOn();
    EXPECT_FALSE(backpack.chosen_gob.Active());
    EXPECT_FALSE(backpack.equipmentDescUI.Active());

    EquipSynthesisUI& merging = *Hud().equipSynthesisMainUI->equipSynthesisUI;
    Hud().equipSynthesisMainUI->Open({});
    GoOn();
    ASSERT_TRUE(merging.synthesis_button->Interactable()) << "three alike are chosen already";
    // Gives away one of the three that were chosen for merging. The two left aren't enough, so the
    // button has to go dead without a touch on the panel.
    EquipShareUI::Share({shared});
    GoOn();
    EXPECT_FALSE(merging.IsSynthesisChoose(shared));
    EXPECT_FALSE(merging.synthesis_button->Interactable());
}

// The lock is set on one item but holds for its kind: the three 101 stay, and selling in bulk
// takes only the 201.
TEST_F(WorkshopTest, ALockedKindIsNeitherSoldNorMergedWithOthers) {
    HeroBigBackPackUI& backpack = *Hud().equipment_big_bp_ui;
    Give({101, 101, 101, 201});
    backpack.Open();
    GoOn();
    backpack.Choose(Me().equipment_backpack[0]);
    Press(backpack.equipment_lock_button);
    GoOn();
    EquipSynthesisMainUI& making = *Hud().equipSynthesisMainUI;
    making.Open({});
    GoOn();
    Press(making.equipSynthesisUI->btn_choose_all);
    GoOn();
    EXPECT_FALSE(making.equipSynthesisUI->synthesis_button->Interactable());
    making.Close();
    // The workshop was opened in between, so the backpack is opened again before its button is
    // pressed.
    backpack.Open();
    GoOn();
    Press(backpack.batch_sell_button);
    GoOn();
    EXPECT_THAT(Backpack(), ::testing::ElementsAre(101, 101, 101));
}

TEST_F(WorkshopTest, AnItemIsPulledToTheMates) {
    HeroBigBackPackUI& backpack = *Hud().equipment_big_bp_ui;
    Give({101});
    backpack.Open();
    GoOn();
    const auto* cell = RowIn<BigEquipBackPackItem>(backpack.gveBigEquipmentGridAdapter->Object());
    ASSERT_TRUE(cell);
    Drag(PixelOf(*cell), PixelOf(*Hud().shareButton));
    EXPECT_THAT(Backpack(), ::testing::IsEmpty());
    const PlayerInGameManager& players = *PlayerInGameManager::Instance();
    // Shared things are kept by side, so the list is asked for with the player's own team.
    EXPECT_EQ(players.GetShareEquipemntList(Me().is_blue_team).size(), 1u);
}

TEST_F(WorkshopTest, TheHandbookOfFormationsHasAPageOfStones) {
    // Removed so that the first formation is one the player hasn't got, which is what the
    // description has to say.
    Player().magic_formation_backpack.TryRemove(2300001);
    Hud().magicFormationUI->Open({});
    Press(Hud().magicFormationUI->btn_open_handbook);
    GoOn();
    const HandbookUI& book = *Hud().handbookUI;
    // A function and not a pointer, because the rows are filled anew when the page is turned.
    const auto first = [&] { return RowIn<HandbookItem>(book.handbookListAdapter->Object()); };
    ASSERT_TRUE(first());
    EXPECT_EQ(first()->name_text->Value(), "七星阵");
    EXPECT_EQ(first()->desc_text->Value(), "还没有得到过");
    Press(book.page_buttons[1]);
    GoOn();
    ASSERT_TRUE(first());
    EXPECT_EQ(first()->desc_text->Value(), EquipmentLook::OfAnima(13).Effect()) << "the best come first";
}

// Shares an item and takes it back, then does the same with a hero from the mates. The button
// works only while something is chosen, so a thing that was taken can't be taken twice.
TEST_F(WorkshopTest, WhatAMateLeavesIsTakenOnce) {
    const Equipment item = Player().equipment_backpack[0];
    EquipShareUI::Share({item});
    GoOn();
    EXPECT_FALSE(Me().equipment_backpack.Contains(item));
    Press(Hud().shareButton->share_button);
    GoOn();
    const EquipShareUI& panel = *Hud().equipShareUI;
    EXPECT_FALSE(panel.receive_button->Interactable());
    Tap(PixelOf(*panel.equipShareItems[0]->face));
    Press(panel.receive_button);
    GoOn();
    EXPECT_TRUE(Me().equipment_backpack.Contains(item));
    EXPECT_FALSE(panel.receive_button->Interactable()) << "it's gone";
    Tap(PixelOf(*panel.heroShareItems[0]->face));
    Press(panel.receive_button);
    GoOn();
    EXPECT_THAT(Bench(), ::testing::Contains(602800));
}

// The player is 1 and his mate 2. The votes are given straight to the events manager, and the
// window has to follow them, even a vote cast before it opened.
TEST_F(WorkshopTest, AllVoteOnABlessingAndOneOfThemComes) {
    PvpRandomEventsManager& events = PvpRandomEventsManager::Instance();
    constexpr int32_t players[] = {1, 2};
    events.Init(1, tolvi::FixedArray<int32_t>(players), GameRandomEventType::god_bless);
    const std::vector<int32_t> offer = events.GetCurrentGodBlessList();
    // The offers 0 and 1 are voted on below, so there have to be two at least.
    ASSERT_GT(offer.size(), 1u);
    events.ChooseGodBless(2, offer[1]);
    GoOn();
    const OptionVote& vote = *Hud().optionVote;
    ASSERT_TRUE(vote.window_gob.Active()) << "it opens by itself";
    EXPECT_FALSE(vote.btn_choose->Interactable()) << "nobody votes by accident";
    EXPECT_THAT(vote.VotersFor(offer[1]), ::testing::ElementsAre(2)) << "before there was anything to see";
    // Closed and opened again, to see that the mate's next vote is shown in a window that has been
    // away.
    Press(vote.close_button);
    GoOn();
    Press(vote.open_button);
    GoOn();
    // A second vote of the same player moves his first one: he is now listed under offer 0.
    events.ChooseGodBless(2, offer[0]);
    GoOn();
    EXPECT_THAT(vote.VotersFor(offer[0]), ::testing::ElementsAre(2));
    EXPECT_EQ(vote.items[0]->voters[0]->name_text->Value(), "晚舟");
    // The last vote still missing. The decision is there after this frame, while the window stays
    // a little longer and is gone after 70 more.
    events.ChooseGodBless(1, offer[0]);
    GoOn();
    EXPECT_EQ(vote.Decision(), offer[0]) << "as soon as all have voted";
    GoOn(70);
    EXPECT_FALSE(vote.window_gob.Active());
}

// Takes a duel at frame 900, where both sides are still playing, so gold and drops can change
// during a test.
class DuelTest : public HudTest {
  protected:
    DuelTest() : HudTest(Recorded("pvp_won"), 900) {}
};

TEST_F(DuelTest, NearTheEndThePlayerTakesOneOfThreeRewards) {
    const BattleHud& hud = *BattleHud::Current();
    const HykesSelectUI& panel = *hud.select_hykes_ui;
    auto& players = *PlayerInGameManager::GetInstance<PvpPlayerInGameManager>();
    // The rewards are gold, a drop and a perk, in this order. In each round all three are
    // measured, so a reward must bring its own kind and neither of the others.
    for (const size_t reward : {0u, 1u, 2u}) {
        const int32_t gold = Me().gold().ToInt(), drops = Me().equipment_key.Count();
        const int32_t perks = HykesInGameManager::Instance().HykesCount(Me().session_id);
        players.PopupFinalReward();
        GoOn();
        ASSERT_TRUE(panel.Object().Active()) << "it opens by itself";
        EXPECT_FALSE(panel.choose_button->Interactable()) << "nothing is left of the last choice";
        EXPECT_FALSE(panel.hykes_items[3].Active());
        Press(panel.hykes_items[reward]->choose_button);
        Press(panel.choose_button);
        GoOn(120);  // until what falls has landed
        // Enemies may bring gold during the 120 frames, so this asks for at least 160 more and not
        // for an exact sum. The comparison has to be false for the other two rewards.
        EXPECT_EQ(Me().gold().ToInt() >= gold + 160, reward == 0);
        EXPECT_EQ(Me().equipment_key.Count() > drops, reward == 1);
        EXPECT_EQ(HykesInGameManager::Instance().HykesCount(Me().session_id), perks + (reward == 2 ? 1 : 0));
        EXPECT_EQ(hud.chosed_hykes_ui.Active(), reward == 2) << "nobody has chosen which perk";
        EXPECT_FALSE(panel.Object().Active());
    }
}

TEST_F(DuelTest, RoomForMoreHeroesCostsWhatTheButtonSays) {
    PlayerInGameVO& me = *PlayerInGameManager::GetPlayer(Me().session_id);
    const PopulationLevelButton& room = *BattleHud::Current()->populationLevelButton;
    // Buys until the button disappears. The bound of 100 keeps the test from running on if it
    // never does, and the check after the loop shows which of the two happened.
    for (int purchase = 0; purchase < 100 && room.population_level_gob.Active(); ++purchase) {
        constexpr int32_t purse = 500;
        me.SetGold(engine::Fixed(purse));
        // The price is read from the label itself, so the label is what gets tested. std::stoi
        // throws if the text doesn't begin with a number.
        const int32_t price = std::stoi(room.population_level_up_cost_gold->cost_text->Value());
        ASSERT_GT(price, 0);
        Press(room.population_level_up_button);
        GoOn();
        // At a price of 40 the purse should hold 460, and 450 to 470 are accepted.
        ASSERT_NEAR(me.gold().ToInt(), purse - price, 10) << "some enemies may fall meanwhile";
    }
    EXPECT_EQ(me.population_level(), me.max_population_level);
    EXPECT_EQ(me.PopLevelUp(), Refusal::highest_level) << "there is nothing more to buy";
}

TEST_F(DuelTest, ABondTellsWhatItDoesAndWhoItsHeroesAre) {
    const BattleHud& hud = *BattleHud::Current();
    Press(hud.hykes_ui->fetter_button);
    GoOn();
    const auto* bond = RowIn<GveFetterItem>(hud.fetter_ui->gveFetterBasicListAdapter->Object());
    ASSERT_TRUE(bond);
    // Two touches on the same row lead to different places: the name explains the bond, an icon
    // shows the hero.
    Tap(PixelOf(*bond->fetter_name));
    GoOn();
    EXPECT_TRUE(hud.battleAllTipsUI->fetterTipsUI.Active());
    EXPECT_NE(hud.battleAllTipsUI->fetter_text->Value(), "") << "what each of them gets";

    const auto* hero = RowIn<FetterNameItem>(bond->Object());
    ASSERT_TRUE(hero);
    Tap(PixelOf(*hero->hero_icon));
    GoOn();
    EXPECT_TRUE(hud.shopOperationUI.Active()) << "also whom the player hasn't got";
    EXPECT_FALSE(hud.shopOperationUI->place_button.Active());
    EXPECT_TRUE(hud.shopOperationUI->cost_text.Active());
}

TEST_F(DuelTest, ThePetsOfBothSidesShareTheEnergyOfBosses) {
    // The two sessions are 1 and 2, so subtracting from 3 gives the opponent.
    const int32_t own = Me().session_id, other = 3 - own;
    const bool is_blue = Me().is_blue_team;
    // The comparison puts the own pet on the player's side and the other one opposite: for the
    // opponent it yields the reverse of is_blue.
    for (const int32_t owner : {own, other})
        PetManager::Instance().RegisterSM(tolvi::Make<BasicPet>(owner, 900001, is_blue == (owner == own)));
    GoOn();
    const EnergyBarUI& energy = *BattleHud::Current()->Object().Root().GetBelow<EnergyBarUI>();
    EXPECT_FALSE(energy.energy_gob.Active());
    EVENT_DEFINE::SHOW_CHARGING_BAR.Raise(true);
    GoOn();
    // Neither side has any energy yet, and the bar stands in the middle.
    EXPECT_EQ(energy.energy_bar->Value(), 0.5f);
    // The bar shows the own share of both: 300 / (300 + 100) = 0.75. It glides there, which is why
    // 300 frames pass before it is read.
    EVENT_DEFINE::PVP_CHARGING(own).Raise(300);
    EVENT_DEFINE::PVP_CHARGING(other).Raise(100);
    EVENT_DEFINE::PET_UI_SHOW_SHANDIAN.Raise(!is_blue);
    GoOn(300);
    EXPECT_NEAR(energy.energy_bar->Value(), 0.75f, 0.01f);
    EXPECT_TRUE(energy.other_shandian.Active());
    EXPECT_FALSE(energy.own_shandian.Active());
    const auto level = [&] { return PetModelManager::Instance().GetModel(own)->charge_level; };
    EXPECT_EQ(level(), 0);
    // Adds to the 300 from before, which makes 20,000 and just reaches the first level. No frame
    // is needed in between, as the model follows the event at once.
    EVENT_DEFINE::PVP_CHARGING(own).Raise(19'700);
    EXPECT_EQ(level(), 1) << "at the bound itself";
    EVENT_DEFINE::PET_RESET_LOCALSCALE(own).Raise();
    GoOn();
    EXPECT_FALSE(energy.energy_gob.Active());
}

// A won campaign at frame 900, for a screen that opens from a button of these battles alone.
class CampaignTest : public HudTest {
  protected:
    CampaignTest() : HudTest(Recorded("gve_won"), 900) {}
};

TEST_F(CampaignTest, EachEnemyIsToldWithItsFirstWave) {
    // Found by its name in the scene and checked for null, since other battles don't have it.
    const SceneObject* button = BattleHud::Current()->BattleSceneFind("btn_enemy");
    ASSERT_TRUE(button) << "which only these battles have";
    Press(*button->Get<Button>());
    const auto preview = [] { return HallScreens::Held<EndlessEnemyUI>(); };
    for (int frame = 0; frame < 100 && !preview().Active(); ++frame) GoOn();
    ASSERT_TRUE(preview().Active());
    GoOn();
    // Finds the row of an enemy by the name shown, or gives null, so both results are checked
    // before use.
    const auto row = [&](std::string_view enemy) {
        return RowIn<EndlessEnemyItem>(
            preview()->normalEnemyListAdapter->Object(),
            [&](const EndlessEnemyItem& item) { return item.name_text->Value() == enemy; });
    };
    const EndlessEnemyItem *skeleton = row("骷髅兵"), *troll = row("碎石巨魔");
    ASSERT_TRUE(skeleton && troll);
    EXPECT_EQ(skeleton->level_text->Value(), "第 4 波") << "not the fifth, where more of them come";
    EXPECT_FALSE(skeleton->boss_gob.Active());
    EXPECT_TRUE(troll->boss_gob.Active());
}

// Training with six heroes: three of them are a whole bond, others miss somebody.
class BondsTest : public WorkshopTest {
  protected:
    BondsTest() : WorkshopTest(Battle("bonds")) {}
};

TEST_F(BondsTest, AHeroIsWishedForOnHisCard) {
    Hud().OpenLeftPanel(*Hud().fetter_ui);
    GoOn();
    const engine::SceneObject& list = Hud().fetter_ui->gveFetterBasicListAdapter->Object();
    const auto is_dark = [](const FetterNameItem& hero) { return hero.obj_is_need.Active(); };
    // Needed as a contrast: some heroes carry the mark already, so the one chosen below has to be
    // another, without it.
    ASSERT_TRUE(RowIn<FetterNameItem>(list, is_dark)) << "two are wished for from the beginning";
    // The first hero of the list, who isn't wished for at the start. The mark must appear on his
    // card and on his icon, although only the card has the button.
    const auto* hero = RowIn<FetterNameItem>(list);
    const ShopOperationUI& card = *Hud().shopOperationUI;
    Tap(PixelOf(*hero->hero_icon));
    GoOn();
    ASSERT_TRUE(card.Object().Active());
    EXPECT_TRUE(hero->choose_gob.Active());
    EXPECT_FALSE(card.obj_is_need.Active());
    Press(card.need_button);
    GoOn();
    EXPECT_TRUE(card.obj_is_need.Active());
    EXPECT_TRUE(hero->obj_is_need.Active());
    Tap(PixelOf(*hero->hero_icon));
    GoOn();
    EXPECT_FALSE(card.Object().Active()) << "once more closes it";
    EXPECT_FALSE(hero->choose_gob.Active());
}

// The line-up takes the place of the bonds, and closing it has to bring them back and not leave
// the side empty.
TEST_F(BondsTest, TheLineUpIsSeenFromTheBondsAndLeadsBack) {
    Hud().OpenLeftPanel(*Hud().fetter_ui);
    GoOn();
    Press(Hud().fetter_ui->btn_open_recommond_battle_arrays);
    GoOn();
    const GveRecommondBattleArraysMainUI& line_up = *Hud().gveRecommondBattleArraysMainUI;
    ASSERT_TRUE(line_up.Object().Active());
    EXPECT_FALSE(Hud().fetter_ui.Active());
    Press(line_up.btn_close);
    EXPECT_TRUE(Hud().fetter_ui.Active());
}

TEST_F(BondsTest, ALineUpComesOntoItsPadsOneAfterTheOther) {
    // Makes a board of its own under the HUD, so the test alone decides what it is given and when.
    SceneObject& object = SceneObject::Make("board", Hud().Object());
    engine::MakeView(object, engine::WidgetClass::Of<GveRecommondBattleArraysUI>());
    object.SetActive(true);
    auto& board = *object.Get<GveRecommondBattleArraysUI>();
    std::vector<int32_t> pads;
    // Records the pads in the order in which heroes arrive, which is what the checks compare. The
    // list is captured by reference and grows as the events come.
    Hear(EVENT_DEFINE::BATTLE_ARRAY_IN_BATTLE_EFFECT,
         engine::Callback<void(int32_t)>([&](int32_t pad) { pads.push_back(pad); }));
    // The board needs the pads and ways before it gets its heroes, because positions are looked up
    // among them.
    board.Init(BattleField::Instance().Pads(), BattleField::Instance().Ways());
    // Deliberately not sorted by position: they come in the order of the list, so pad 2 is first.
    const std::vector<BattleArrayHero> three = {{.hero_id = 603000, .position = 2},
                                                {.hero_id = 603100, .position = 0},
                                                {.hero_id = 604400, .position = 1}};
    board.SetData(three);
    GoOn(4);
    EXPECT_THAT(pads, ::testing::ElementsAre(2));
    // Sent while he is still waiting for his turn, so he has to be dropped from the queue.
    EVENT_DEFINE::BATTLE_ARRAY_REMOVE_HERO.Raise(604400);
    GoOn(30);
    EXPECT_THAT(pads, ::testing::ElementsAre(2, 0)) << "who has left meanwhile never comes";
    // The same three again: two are in place already, so only the one for pad 1 comes.
    board.SetData(three);
    GoOn(30);
    EXPECT_THAT(pads, ::testing::ElementsAre(2, 0, 1)) << "the others are there";
    // One position is beyond the last pad and one below the first. Both have to be passed over
    // without an arrival.
    board.SetData({{.hero_id = 603000, .position = 99}, {.hero_id = 603100, .position = -1}});
    GoOn(30);
    EXPECT_EQ(pads.size(), 3u) << "there are no such pads";
}

// The same in the endless mode, with materials for alchemy.
class AlchemyTest : public WorkshopTest {
  protected:
    AlchemyTest() : WorkshopTest(Battle("alchemy")) {}
};

TEST_F(AlchemyTest, WhatIsShownIsMade) {
    PlayerInGameVO& player = Player();
    auto& owned = player.alchemy->alchemy_equipment_backpack;
    const struct {
        // The worth is the last digit and adds up: 9001 and 9002 make 9003, while 9004 and 9005
        // would make 9 and are refused.
        std::vector<int32_t> items;  // from 9001 on by their worth
        int32_t made;
        bool is_known;
    } cases[] = {
        {{9001, 9002}, 9003, true},  {{9001, 9001, 9002}, 9004, false}, {{9003, 9005}, 9008, false},
        {{9001}, -1, false},         {{9004, 9005}, -1, false},  // more than he can
        {{9004, 6001}, 6001, false}, {{9003, 6001}, -1, false},  // only some join with it
    };
    for (const auto& one : cases) {
        owned.Clear();
        player.equipment_backpack.Clear();
        std::vector<Equipment> items;
        for (const int32_t id : one.items) {
            // Ids above 9000 are materials and live in the backpack for alchemy. Others, such as
            // 6001, are ordinary items, so they are made and kept differently.
            const bool is_alchemy = id > 9000;
            items.push_back(is_alchemy ? InGameShopManager::CreatAlchemyEquipmentVO(id)
                                       : InGameShopManager::CreatEqipment(id));
            (is_alchemy ? owned : player.equipment_backpack).Add(items.back());
        }
        const AlchemyOutcome outcome = AlchemyOutcome::Of(Me(), items);
        EXPECT_EQ(outcome.equip_id, one.made);
        EXPECT_EQ(outcome.is_known, one.is_known);
        // An empty command and a product of -1 have to go together, as the command is what tells
        // the screens whether the button may work.
        EXPECT_EQ(outcome.command.empty(), one.made == -1);
        if (outcome.command.empty()) continue;
        SendCommand(outcome.command);
        GoOn();
        // The ingredients are used up and the product is alone, also when an ordinary item such as
        // 6001 took part.
        ASSERT_EQ(owned.Count(), 1);
        EXPECT_EQ(owned[0]->equipment_config_id, one.made);
        // Forgets a product that was made for the first time, so later cases don't find it known.
        // For one known before, -1 is passed, which leaves it known.
        player.alchemy->has_synthesis_alchemy_equipment.Remove(one.is_known ? -1 : one.made);
    }
}

TEST_F(AlchemyTest, AHeroWearsIt) {
    EquipSynthesisMainUI& making = *Hud().equipSynthesisMainUI;
    making.Open({});
    GoOn();
    Press(making.btn_alchemy);
    GoOn();
    const Equipment item = Me().alchemy->alchemy_equipment_backpack[0];
    making.alchemySynthesisUI->ChooseItem(item);
    Press(making.alchemySynthesisUI->load_button);
    GoOn();
    EXPECT_FALSE(Me().alchemy->alchemy_equipment_backpack.Contains(item));
    making.alchemySynthesisUI->ChooseItem(item);
    making.alchemySynthesisUI->ChooseItem(item);
    // The same button serves both ways: for an item in the backpack it puts it on, for a worn one
    // it takes it off.
    Press(making.alchemySynthesisUI->load_button);  // and takes it off
    GoOn();
    EXPECT_TRUE(Me().alchemy->alchemy_equipment_backpack.Contains(item));
}

TEST_F(AlchemyTest, WhatIsDroppedOnAPlaceOfAHeroReplacesWhatHeWearsThere) {
    EquipSynthesisMainUI& making = *Hud().equipSynthesisMainUI;
    making.Open({});
    making.SetPage(2);
    const AlchemySynthesisUI& panel = *making.alchemySynthesisUI;
    Press(panel.btn_load_list);
    GoOn();
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(Me().heroInBattleSMID[0]);
    const auto* row = RowIn<EquipmentLoadListItem>(panel.equipmentLoadListUI->Object());
    ASSERT_TRUE(row);
    EXPECT_FALSE(row->item_list[1].Active()) << "he has one place";
    // Drags the item with this id onto a place and checks that it alone is worn there. An ASSERT
    // in here leaves only the lambda, so the test goes on with the next step after a failure.
    const auto drop = [&](int32_t id, const OperationEquipItem& place) {
        const auto* item = RowIn<EquipSynthesisItem>(
            panel.alchemyGridAdapter->Object(), [&](const EquipSynthesisItem& each) {
                // Worn items are listed as well, with their hero. With -1 only those lying free
                // are considered.
                return each.HeroSmid() == -1 && each.Item()->equipment_config_id == id;
            });
        ASSERT_TRUE(item);
        Drag(PixelOf(*item->face), PixelOf(place));
        GoOn();
        // Still one and not two: the new item takes the place, and the old one has to leave it.
        ASSERT_EQ(hero->alchemy_equipment_backpack.Count(), 1);
        EXPECT_EQ(hero->alchemy_equipment_backpack[0]->equipment_config_id, id);
    };
    drop(9003, *row->item_list[0]);
    drop(9001, *row->item_list[0]);  // worth less, but he has asked for it
    // Dropped where there is no place for items, it is taken off.
    Drag(PixelOf(*row->item_list[0]), PixelOf(*panel.value_text));
    GoOn();
    EXPECT_EQ(hero->alchemy_equipment_backpack.Count(), 0);

    // The same in his own panel.
    Hud().operationUI->Open(hero->SMID());
    GoOn();
    const OperationEquipItem& place = *Hud().operationUI->operationAlchemyEquipItems[0];
    // The lambda is used again with a place of the hero's own panel as the target, while the items
    // still come from the grid of the workshop.
    drop(9002, place);
    drop(9003, place);
    Drag(PixelOf(place), {640, 100});
    GoOn();
    EXPECT_EQ(hero->alchemy_equipment_backpack.Count(), 0);
}

}  // namespace
}  // namespace game
