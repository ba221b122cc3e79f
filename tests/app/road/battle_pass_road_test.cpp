// The battle pass, from its button in the hall to what the player owns.
#include "app/stores/belongings/offers.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "net/messages/draws_records.h"
#include "net/messages/recharge.h"
#include "tests/app/road/troubled_test.h"
#include "tools/local_server/battle_pass/battle_pass.h"
#include "ui/battle_pass/battle_pass_ui.h"
#include "ui/canvases/hall_screens.h"
#include "ui/payment/confirm_order_ui.h"

namespace game {
namespace {

class BattlePassRoadTest : public TroubledTest {
  protected:
    // The ASSERT macros return from the function they stand in, which therefore has to be void. A
    // failure here ends OpenPass, not the test that called it.
    void OpenPass() {
        Start();
        ASSERT_EQ(Play(), "");
        ASSERT_TRUE(Settle());
        // The test before may have left something on his way.
        Servers().GetPlayers().Change(Store<UserCurrentDBVO>().user_id, own_pass,
                                      [](OwnPass& pass, Player&) { pass.info = OwnPass().info; });
        const MainUI& hall = *MainSceneCanvasUI::Instance()->mainUI;
        Touch(hall.ButtonNamed("battle_pass_button"));
        // The window alone is not enough: the button shows that its reward page stands, which the
        // tests touch next.
        ASSERT_TRUE(Await([] { return Screen().Active() && Screen()->rewardUI->btn_senior->Visible(); }));
    }
    static Widget<BattlePassUI> Screen() { return HallScreens::Held<BattlePassUI>(); }
    static const BattlePassSimpleInfo& Pass() { return Store<Offers>().user_battle_pass_info.simple_info; }
    // Resource 1, which both the bought pass and its rewards pay in.
    static int64_t Jade() { return Store<UserCurrentDBVO>().resources.at(1); }
};

// It is paid, but the player has closed the window, and the answer is lost.
TEST_F(BattlePassRoadTest, IsThereOnceWhateverHappensToThePayment) {
    OpenPass();
    const int64_t jade = Jade();
    Touch(Screen()->rewardUI->btn_senior);
    Touch(Screen()->rewardUI->battlePassShopUI->btn_buy_supersenior);
    const auto order = [] { return HallScreens::Held<ConfirmOrderUI>(); };
    ASSERT_TRUE(Await([&] { return order().Active(); }));
    constexpr int32_t paid = C2S_MESSAGE_TYPE::RECHARGE_QUERY_INVENTORY_RELEASE.id;
    // The trouble is set before the order is confirmed, so the very first query already loses its
    // answer.
    const auto asked = Spoil(paid, Trouble::AnswerLost);
    Touch(order()->confirmBtn);
    ASSERT_TRUE(Await([&] { return asked->Has(paid); }));
    // The server has been asked, but the client can't know the outcome yet.
    EXPECT_FALSE(Pass().is_senior);
    Screen()->Close();
    // With the window closed, nothing on the screen asks any more. The pass has to arrive by way
    // of the new connection.
    LoseConnection();
    ASSERT_TRUE(Await([] { return Pass().is_senior; }));
    // One payment brings 450 + 980 = 1430. A second one would leave the balance too high, and the
    // wait would fail.
    EXPECT_TRUE(Await([&] { return Jade() == jade + 450 + 980; })) << Jade() - jade;
}

TEST_F(BattlePassRoadTest, RewardsComeOnceWhateverHappensToTheRequest) {
    OpenPass();
    Servers().GetPlayers().Change(Store<UserCurrentDBVO>().user_id, own_pass, [](OwnPass& pass, Player&) {
        pass.season = GameUtils::GetSeason();
        pass.info.exp = 150;
    });
    // The change was made on the server only, so the client has to ask before it sees the 150
    // points.
    Server::Send(C2S_MESSAGE_TYPE::BATTLEPASS_INFO);
    const Widget<Button>& button = Screen()->rewardUI->btn_receive_all;
    ASSERT_TRUE(Await([] { return Pass().exp == 150; }));
    // Read before the request is spoiled and sent, so the difference is the rewards alone.
    const int64_t jade = Jade();
    constexpr int32_t receive = C2S_MESSAGE_TYPE::BATTLEPASS_ONE_KEY_RECEIVE.id;
    const auto asked = Spoil(receive, Trouble::AskedTwice);
    Touch(button);
    // 0b101 sets bits 0 and 2, in a single number. The request goes out twice, so 30 jade, and no
    // more, shows that the second one paid nothing.
    ASSERT_TRUE(Await([] { return Pass().receive_states == std::vector{0b101}; }));
    EXPECT_EQ(Jade(), jade + 30);
}

}  // namespace
}  // namespace game
