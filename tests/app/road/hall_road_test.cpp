// What the hall leads to, and says of it, as a new player goes on.
#include <algorithm>
#include <gmock/gmock.h>

#include "app/payment/recharge_manager.h"
#include "app/states/current_state.h"
#include "app/states/state_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "net/messages/battle_records.h"
#include "net/messages/items.h"
#include "net/messages/story.h"
#include "tests/app/road/client_test.h"
#include "ui/canvases/hall_screens.h"
#include "ui/main/hall_events.h"
#include "ui/main/level_up_tips.h"
#include "ui/payment/confirm_order_ui.h"
#include "ui/players/follow_toggle.h"
#include "ui/players/like_cost_confirm_ui.h"
#include "ui/players/user_info_ui.h"
#include "ui/tower/tower_main_ui.h"

namespace game {
namespace {

using testing::HasSubstr;

struct HallRoadTest : ClientTest, Listener {
    ~HallRoadTest() override { EndListening(); }

    void Win(int32_t level) {
        EndListening();
        Listen(S2C_MESSAGE_TYPE::SINGLE_PROLOGUE_START_CHALLENGE, [](const S2C_StrHolder& battle) {
            Server::Send(C2S_MESSAGE_TYPE::SINGLE_PROLOGUE_CHALLENGE_RESULT,
                         {.battle_uid = battle.value, .result = {.is_win = true}});
        });
        Server::Send(C2S_MESSAGE_TYPE::SINGLE_PROLOGUE_START_CHALLENGE, {.chapter = 1, .level = level});
    }
    void TapOn(const engine::Component& widget) {
        TapCalmly(engine::Area::Of(widget.Object())->ScreenRect().Center());
    }
    template <class Popup, auto button>
    bool Close() {
        if (!Await([] { return HallScreens::Held<Popup>().Active(); })) return false;
        TapOn(*((*HallScreens::Held<Popup>()).*button));
        return true;
    }
    std::string Next() const { return MainSceneCanvasUI::Instance()->mainUI->start_note->Value(); }
};

TEST_F(HallRoadTest, LeadsThroughThePrologueIntoTheTower) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    EXPECT_THAT(Next(), HasSubstr("第 1 关"));
    Win(1);
    ASSERT_TRUE(Await([] { return HallScreens::Held<LevelUpTipUI>().Active(); }));
    EXPECT_EQ(Store<HeroCollection>().GetHeroCurrentSkin(601700), 601700) << "a hero has joined";
    EXPECT_THAT(HallScreens::Held<LevelUpTipUI>()->function_tip->Value(), HasSubstr("试炼之塔"));
    ASSERT_TRUE((Close<LevelUpTipUI, &GrowthTipUI::close_button>()));
    EXPECT_THAT(Next(), HasSubstr("第 2 关"));
    Win(2);
    ASSERT_TRUE((Close<LevelUpTipUI, &GrowthTipUI::close_button>()));
    EXPECT_THAT(Next(), HasSubstr("试炼之塔"));
    TapOn(*MainSceneCanvasUI::Instance()->mainUI->start_button);
    EXPECT_TRUE(Await([] { return HallScreens::Held<TowerMainUI>().Active(); }));
}

// A way into what isn't there yet leads nowhere, and says so.
TEST_F(HallRoadTest, TellsOfWhatIsStillToCome) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    const SceneObject& tips = MainSceneCanvasUI::Instance()->tipUI->Object();
    const size_t before = tips.ChildCount();
    EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_NOWHERE");
    EXPECT_EQ(tips.ChildCount(), before + 1);
    EXPECT_TRUE(Settle());
    EXPECT_TRUE(CurrentState::Is("GAME_STATE_MAIN"));
}

TEST_F(HallRoadTest, OnlyWhoDoesNothingIsDisconnected) {
    constexpr double minute = 60;
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    for (int minutes = 0; minutes < 8; ++minutes) {
        Tap({640, 715});
        runtime.Frame(minute);
    }
    EXPECT_EQ(Message(), "");
    for (int minutes = 0; minutes < 6; ++minutes) runtime.Frame(minute);
    EXPECT_THAT(Message(), HasSubstr("没有操作"));

    // Whoever has asked something in vain asks again once he's back.
    bool is_told = false;
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS, Callback<void()>([&] { is_told = true; }));
    TapOn(*MainSceneCanvasUI::Instance()->error_ui->close_button);
    EXPECT_TRUE(Await([&] { return is_told; }));
}

TEST_F(HallRoadTest, LikesAndFollowsAnotherPlayer) {
    constexpr int32_t best = 90001;
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    const auto page = [] { return HallScreens::Held<UserInfoUI>(); };
    const auto look = [&] {
        EVENT_DEFINE::INDIVIDUA_OPEN_USER_INFO.Raise(best);
        return Await([&] { return page().Active() && !page()->player_name->Value().empty(); });
    };
    ASSERT_TRUE(look());
    const std::string likes = page()->like_text->Value();
    const auto is_followed = [&] { return FollowToggle::On(page()->follow_toggle)->IsFollowed(); };
    EXPECT_FALSE(is_followed());
    TapOn(*page()->btn_like);
    TapOn(*page()->follow_toggle);
    EXPECT_TRUE(Await([&] { return page()->like_text->Value() != likes; }));
    page()->Close();
    ASSERT_TRUE(look());
    EXPECT_TRUE(Await(is_followed));
    TapOn(*page()->btn_like);
    EXPECT_TRUE(Await([] { return HallScreens::Held<LikeCostConfirmUI>().Active(); }))
        << "it costs something";
}

// Without a word of the order in the log: ClientTest looks for the token.
TEST_F(HallRoadTest, APurchaseBringsItsGoodsOnce) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    const int64_t& jade = Store<UserCurrentDBVO>().resources[1];
    const int64_t before = jade;
    RechargeManager::Instance().AddRecharge("gems_60", RechargeType::COMMON);
    ASSERT_TRUE(Await([] { return HallScreens::Held<ConfirmOrderUI>().Active(); }));
    const Widget<ConfirmOrderUI> order = HallScreens::Held<ConfirmOrderUI>();
    EXPECT_EQ(order->productPriceText->Value(), "¥ 6");
    TapOn(*order->confirmBtn);
    TapOn(*order->confirmBtn);
    ASSERT_TRUE(Await([&] { return jade == before + 120; }));
    EXPECT_FALSE(order.Active());
    RechargeManager::Instance().SendRechargeQueryInventoryRelease();
    Server::Send(C2S_MESSAGE_TYPE::BUY_ENERGY_HOT, C2S_BuyItmes{.buy_count = 1});
    const auto is_told = [] {
        const auto& tips = MainSceneCanvasUI::Instance()->tipUI->Object().Children();
        return std::ranges::any_of(tips, [](const SceneObject* tip) {
            return tip->Active() && tip->GetBelow<engine::Text>(true)->Value() == TextOf("GVE_WARNING_02");
        });
    };
    EXPECT_TRUE(Await(is_told)) << "also in the hall, where no energy is shown";
    EXPECT_TRUE(Await([&] { return Store<CampaignProgress>().gveLevelInfo.energy == 240; }));
    EXPECT_EQ(jade, before + 120 - 50);
}

}  // namespace
}  // namespace game
