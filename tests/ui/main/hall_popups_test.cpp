#include <algorithm>
#include <array>
#include <ctime>
#include <gmock/gmock.h>

#include "app/rooms/rooms.h"
#include "app/services/notice_manager.h"
#include "app/states/state_events.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/people_events.h"
#include "app/stores/player/game_notice_manager.h"
#include "app/stores/player/notice_events.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/text/reward_look.h"
#include "app/text/text_of.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lobby/player_config_manager.h"
#include "config/records/guild.h"
#include "config/records/shared.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/view_template.h"
#include "net/messages/friends.h"
#include "net/messages/gve.h"
#include "net/messages/rooms.h"
#include "tests/battle/sample_tables.h"
#include "tests/ui/screen_test.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/endless/endless_room_player_ui.h"
#include "ui/main/level_up_tips.h"
#include "ui/main/user_information_ui.h"
#include "ui/notices/game_notice_ui.h"
#include "ui/notices/notice_ui.h"
#include "ui/payment/gift_custom_ui.h"
#include "ui/payment/noble_ui.h"
#include "ui/payment/vip_shop_ui.h"
#include "ui/players/choose_day_ui.h"
#include "ui/rewards/reward_tips.h"
#include "ui/rewards/shop_buy_pop_confirm.h"
#include "ui/rooms/monster_adjust_ui.h"
#include "ui/rooms/room_password_ui.h"

namespace game {
namespace {

using testing::Contains;

class HallPopupsTest : public ScreenTest {
  protected:
    // Nothing pops up that another player has left.
    HallPopupsTest() { RewardTips::Instance().Clear(); }

    MainSceneCanvasUI& canvas = (LoadScene("main"), *MainSceneCanvasUI::Instance());

    template <class Screen>
    Screen& Make() {
        SceneObject& object = SceneObject::Make("screen", canvas.Object());
        object.Add<engine::Area>(engine::AreaLayout::Fill());
        Screen& screen = engine::MakeView<Screen>(object);
        object.SetActive(false);
        return screen;
    }
};

TEST_F(HallPopupsTest, WhoWantsToBeAFriendIsShownOneAfterTheOther) {
    UserDBManager::Instance().is_init_main_ui_control = true;
    canvas.mainUI->Open();
    Store<Friends>().friendApplyList = {{.session_id = 90001, .name = "白露"},
                                        {.session_id = 90002, .name = "铁壁"}};
    engine::SceneObject& room = engine::SceneObject::Make("room", canvas.Object());
    engine::PutInFront(room);
    canvas.RefreshFriendApplyTipsUI(false);
    EXPECT_GT(canvas.friendApplyTipUI_alone->Object().SiblingIndex(), room.SiblingIndex());
    room.Destroy();  // he comes back into the hall
    EVENT_DEFINE::REFRESH_FRIEND_APPLY_TIPS.Raise();
    const FriendApplyTipUI& tip = *canvas.friendApplyTipUI;
    ASSERT_TRUE(tip.Visible());
    EXPECT_FALSE(canvas.friendApplyTipUI_alone->Visible());
    EXPECT_EQ(tip.name_text->Value(), "白露");
    WaitForNextTap();
    const engine::Vec2 agree = engine::Area::Of(tip.btn_agree->Object())->ScreenRect().Center();
    Tap(agree);
    Tap(agree);
    EXPECT_EQ(std::ranges::count(sent, C2S_MESSAGE_TYPE::ADD_FRIEND_CONFIRM.id), 1) << "he has seen one";
    EXPECT_EQ(tip.name_text->Value(), "铁壁");
    sent.clear();
    Press(tip.btn_close);
    EXPECT_FALSE(tip.Visible());
    EXPECT_THAT(sent, testing::IsEmpty()) << "nobody is told of a refusal";
    EXPECT_TRUE(Store<Friends>().friendApplyList.empty());
    UserDBManager::Instance().is_init_main_ui_control = false;
}

// In a room one may come just as he is about to close a window.
TEST_F(HallPopupsTest, WhoeverClosesAWindowMakesNoFriend) {
    UserDBManager::Instance().is_init_main_ui_control = true;
    Store<Friends>().friendApplyList = {{.session_id = 90001, .name = "白露"}};
    canvas.RefreshFriendApplyTipsUI(false);
    const FriendApplyTipUI& tip = *canvas.friendApplyTipUI_alone;
    ASSERT_TRUE(tip.Visible());
    for (const Widget<Button>& way_out :
         {Make<MonsterAdjustUI>().close_button, Make<RoomPasswordUI>().close_button,
          Make<EndlessRoomSettingUI>().btn_close}) {
        EXPECT_FALSE(engine::Area::Of(tip.btn_agree->Object())->ScreenRect().Contains(PixelOf(*way_out)));
    }
    UserDBManager::Instance().is_init_main_ui_control = false;
}

TEST_F(HallPopupsTest, SellsAsManyPacksAsThePlayerCanPay) {
    int bought = 0;
    ShopBuyPopConfirm& confirm = Make<ShopBuyPopConfirm>();
    const Callback<void()> buy([&] { bought = confirm.currnetBuyNum; });
    GuildShop pack;
    confirm.OpenYVKGuildShop(pack, 5, buy);
    EXPECT_FALSE(confirm.Visible()) << "it has no price";

    Store<Backpack>().UpdatePackageBase({.item_package = {{.pid = 100003, .num = 12}}});
    pack.cost_rewards.Add() = {.id = 100003, .count = 4};
    pack.item_rewards.Add() = {.id = 100001, .count = 5};
    confirm.OpenYVKGuildShop(pack, 0, buy);
    EXPECT_EQ(confirm.txt_gift_num->Value(), "x5");
    EXPECT_EQ(confirm.shopConfirmCounter->text_num->Value(), "0/0");
    EXPECT_FALSE(confirm.btn_buy->Interactable());

    confirm.OpenYVKGuildShop(pack, 5, buy);
    const ShopBuyPopConfirmCounter& counter = *confirm.shopConfirmCounter;
    counter.slider_use_num->SetValue(3.7f);
    EXPECT_EQ(counter.GetCount(), 3);
    EXPECT_TRUE(confirm.btn_buy->Interactable());
    Press(counter.btn_add);
    EXPECT_FALSE(confirm.btn_buy->Interactable());
    Press(counter.btn_sub);
    Press(confirm.btn_buy);
    EXPECT_EQ(bought, 3);
    EXPECT_FALSE(confirm.Visible());
}

TEST_F(HallPopupsTest, WhatAPackHasAlreadyCannotBeChosen) {
    GiftCustomUI& screen = Make<GiftCustomUI>();
    DailyPackVO pack;
    pack.item_rewards.Add() = {.id = 100001, .count = 3};
    pack.item_pool1.Add() = {.id = 100013, .count = 1};
    for (const int32_t id : {100002, 100003}) pack.item_pool2.Add() = {.id = id, .count = 1};
    pack.item_pool3.Add() = {.id = 100013, .count = 1};
    screen.Open(pack);
    EXPECT_FALSE(screen.add_item[0].Active());
    Press(screen.add_item[1]);
    Press(screen.item_template->Object().Parent()->Child(2).Get<GiftCustomItem>()->btn_choose);
    EXPECT_TRUE(screen.IsChosen(1));
    Press(screen.add_item[2]);
    EXPECT_FALSE(screen.IsChosen(1));
    screen.UpdateInfo(7);
    EXPECT_FALSE(screen.reward_items[2].Active()) << "there is no such thing";
    EXPECT_TRUE(screen.reward_items[1].Active());
    Press(screen.btn_custom);
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::GVE_SHOP_DAILY_CHOOSE));
}

TEST_F(HallPopupsTest, NobleLevelsTellWhatTheyTakeAndBring) {
    Store<UserCurrentDBVO>().noble_level = 1;
    Store<UserCurrentDBVO>().noble_exp = 120;
    NoblePrivilegeUI& page = Make<NoblePrivilegeUI>();
    page.Object().SetActive(true);
    const VipShopNoblePanel& panel = *page.noblePanel;
    EXPECT_THAT(panel.txt_need_exp->Value(), testing::HasSubstr("180"));
    EXPECT_FLOAT_EQ(panel.exp_bar->Value(), 0.4f);
    const auto rewards = [&] {
        std::vector<std::string> names;
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
        for (const NoblePrivilegeItem::RewardData& cell : *page.sv->Data) {
            names.push_back(TextOf(RewardLook::GetName(cell.reward)) + (cell.is_finished ? "!" : ""));
        }
        return names;
    };
    EXPECT_THAT(rewards(), testing::ElementsAre("旅人行囊", "旧关令", "雾岭茶!"));
    Press(page.btn_left);
    EXPECT_THAT(rewards(), testing::ElementsAre("雾岭茶!"));
    EXPECT_FALSE(page.btn_left.Active());
    page.UpdateRewards(99);
    EXPECT_FALSE(page.btn_right.Active());
    page.UpdateRewards(2);
    EXPECT_EQ(page.preview->txt_name->Value(), "旅人行囊");
    EVENT_DEFINE::NOBLE_REWARD_CHOOSED.Raise(1);
    EXPECT_EQ(page.preview->txt_name->Value(), "旧关令");

    VipShopUI& shop = Make<VipShopUI>();
    shop.Open();
    Press(shop.vipShopBuyUI->noblePanel->btn_score_system);
    const NobleScoreSystemUI& levels = *shop.nobleScoreSystemUI;
    EXPECT_TRUE(levels.Visible());
    EXPECT_EQ(levels.txt_tips->Value(), TextOf("SYSTEM_TIPS_586"));
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    EXPECT_EQ(levels.item_list->GetItemsCount(), 6);
    Press(shop.nobleScoreSystemUI->btn_close);
    Press(shop.vipShopBuyUI->noblePanel->btn_noble_welfare);
    const NobleWelfareUI& welfare = *shop.nobleWelfareUI;
    EXPECT_FALSE(welfare.btn_left->Interactable());
    Press(welfare.btn_right);
    EXPECT_EQ(welfare.reward_list->Count, 2);
    EXPECT_EQ(welfare.welfare_list->Count, 1);
    Store<UserCurrentDBVO>().noble_level = Store<UserCurrentDBVO>().noble_exp = 0;
}

TEST_F(HallPopupsTest, AWeeklyLimitIsToldWhileItsButtonIsHeld) {
    PlayerConfigVO player_table;
    player_table.weekly_limit_gold_num = 250;
    ShopConfigVO shop_table;
    HeroPrivilegesVO& god = shop_table.hero_privileges.Add();
    god.level = 2;
    god.privileges = {{3, 100}};
    ASSERT_TRUE(ReplaceTable<PlayerConfigManager>(player_table));
    ASSERT_TRUE(ReplaceTable<ShopConfigManager>(shop_table));
    Store<UserCurrentDBVO>().god_level = 2;
    Store<UserCurrentDBVO>().weekly_limit_info[WeeklyLimit::gold] = 125;

    UserInformationUI& screen = Make<UserInformationUI>();
    screen.Open();
    EXPECT_FALSE(screen.exp_limit.Active()) << "there's none";
    const TipsButtonUI& button = *screen.gold_limit;
    runtime.Frame();
    const engine::Vec2 place = engine::Area::Of(button.hold_button->Object())->ScreenRect().Center();
    const auto hold_for_a_while = [&] {
        for (int frame = 0; frame < 15; ++frame) Hold(place);
    };
    Hold(place);
    EXPECT_FALSE(button.tips_gob.Active()) << "it's only touched";
    hold_for_a_while();
    ASSERT_TRUE(button.tips_gob.Active());
    EXPECT_EQ(button.tips_gob->progress_text->Value(), "125/500");
    EXPECT_FLOAT_EQ(button.tips_gob->progress_bar->Value(), 0.25f);
    button.tips_gob->Close();
    Hold(place);
    EXPECT_FALSE(button.tips_gob.Active()) << "he has closed it";
    Hover(place);
    hold_for_a_while();
    ASSERT_TRUE(button.tips_gob.Active());
    Hover(place);
    EXPECT_FALSE(button.tips_gob.Active());

    Store<UserCurrentDBVO>().god_level = 0;
    Store<UserCurrentDBVO>().weekly_limit_info = {};
    PlayerConfigManager::Instance().Read(SampleContent().Resource("player_config.bytes"));
    ShopConfigManager::Instance().Read(SampleContent().Resource("shop_config.bytes"));
}

TEST_F(HallPopupsTest, TheWayToAnOpenedFunctionLeadsOutOfTheRoom) {
    std::vector<int32_t> jumps;
    Hear(EVENT_DEFINE::LEVELUP_GOTO, Callback<void(int32_t)>([&](int32_t goal) { jumps.push_back(goal); }));
    LevelUpFuncOpenTipUI& tip = Make<LevelUpFuncOpenTipUI>();
    Store<UserCurrentDBVO>().level = 5;
    tip.Open();
    EXPECT_TRUE(tip.functions[1].Active());
    EXPECT_FALSE(tip.functions[2].Active());
    EXPECT_FALSE(tip.functions[0]->jumpbutton.Active()) << "the main tutorial is over";
    for (const auto& function : tip.functions) function->jumpbutton.SetActive(true);

    Store<Rooms>().current = Rooms::RulesOf(GameMode::gve);
    BattleReadyManager::Instance().room_id = 7;
    Press(tip.functions[0]->jumpbutton);
    EXPECT_THAT(sent, Contains(C2S_MESSAGE_TYPE::QUIT_ROOM));
    EXPECT_FALSE(tip.functions[1]->jumpbutton->Interactable());
    EXPECT_THAT(jumps, testing::IsEmpty());
    runtime.Frame(21);  // nobody answers
    runtime.Frame();
    EXPECT_TRUE(tip.functions[1]->jumpbutton->Interactable());

    Rooms::Forget();
    Press(tip.functions[1]->jumpbutton);
    EXPECT_THAT(jumps, testing::ElementsAre(0));
}

TEST_F(HallPopupsTest, NobodyWaitsForNoticesThatNoServerHas) {
    const std::string address = DEFINE::GAMENOTE.Get();
    DEFINE::GAMENOTE = "";
    GameNoticeManager::Instance().InitData();
    GameNoticeUI& screen = Make<GameNoticeUI>();
    screen.Open();
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    EXPECT_FALSE(screen.load_gob.Active());
    EXPECT_TRUE(screen.none_gob.Active() && !screen.missing_text.Active());

    GameNoticeManager::Instance().all_note_menu_list = {
        {.type_first = static_cast<int32_t>(GameNoticePage::UPDATE), .id = 7}};
    EVENT_DEFINE::GAMENOTICE_DOWNLOAD_MENU_FINISH.Raise();
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    EXPECT_EQ(screen.CurrentId(), 7) << "they come late, onto the page that is open";
    EXPECT_TRUE(screen.none_gob.Active() && screen.missing_text.Active()) << "it can't be had";
    GameNoticeManager::Instance().InitData();
    DEFINE::GAMENOTE = address;
}

TEST_F(HallPopupsTest, AShortNotePassesThroughLikeALongOne) {
    NoticeManager::Instance().OnSendNoticeAnyMessage("短", NoteType::SYSTEM);
    NoticeUI& notes = Make<NoticeUI>();
    notes.Object().SetActive(true);
    ASSERT_TRUE(Wait([&] { return notes.m_bg.Active(); }));
    const engine::Area& text = *engine::Area::Of(notes.m_TxtMsg->Object());
    const float width = engine::Area::Of(*notes.m_bg)->Size().x;
    EXPECT_EQ(text.Position().x, width) << "at the right edge";
    const double seconds = (width + text.Size().x) / notes.scrollSpeed;
    runtime.Frame(0.9 * seconds);
    EXPECT_TRUE(notes.m_bg.Active());
    runtime.Frame(0.2 * seconds);
    EXPECT_FALSE(notes.m_bg.Active());
}

TEST_F(HallPopupsTest, ABirthdayIsADayThatThereIs) {
    int64_t chosen = -1;
    Hear(EVENT_DEFINE::EVENT_BIRTHDAY, Callback<void(int64_t)>([&](int64_t ms) { chosen = ms; }));
    ChooseDayUI& screen = Make<ChooseDayUI>();
    screen.Open();
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    screen.dayList->OnSelectedValueChanged(31);
    screen.moonList->OnSelectedValueChanged(2);
    EXPECT_EQ(screen.CurDay, 28);
    EXPECT_EQ(screen.dayList->GetItemsCount(), 28);
    screen.yearList->OnSelectedValueChanged(2004);
    EXPECT_EQ(screen.dayList->GetItemsCount(), 29);
    Press(screen.sureButton);
    const std::time_t seconds = chosen / 1000;
    const std::tm date = *std::localtime(&seconds);
    EXPECT_EQ((std::array{date.tm_year, date.tm_mon, date.tm_mday, date.tm_hour}),
              (std::array{104, 1, 28, 0}));

    chosen = -1;
    screen.Open();
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    display.Feed(
        {.pointer = engine::Area::Of(screen.dayList->Object())->ScreenRect().Center(), .wheel = {0, -1}});
    runtime.Frame();
    screen.moonList->OnSelectedValueChanged(4);  // comes to rest at a month of another length
    Touch(screen.sureButton);
    ASSERT_TRUE(Await([&] { return chosen != -1; })) << "as soon as the drum stands still";
    const std::time_t second_choice = chosen / 1000;
    EXPECT_EQ(std::localtime(&second_choice)->tm_mday, 2);

    const std::time_t now = std::time(nullptr);
    const std::tm today = *std::localtime(&now);
    const int last_day = today.tm_mon == 1 ? std::min(today.tm_mday, 28) : today.tm_mday;  // no leap year
    screen.yearList->OnSelectedValueChanged(today.tm_year + 1900 - 18);
    screen.moonList->OnSelectedValueChanged(screen.moonList->GetItemsCount());
    EXPECT_EQ((std::array{screen.moonList->GetItemsCount(), screen.dayList->GetItemsCount()}),
              (std::array{today.tm_mon + 1, last_day}))
        << "nobody is younger";
}

}  // namespace
}  // namespace game
