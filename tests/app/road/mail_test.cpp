// A letter, from the button in the hall to what the player owns, and every trouble on the way.
#include "net/messages/mail.h"

#include <memory>

#include "app/services/red_dot_manager.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/mail_box.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/constants/mail_state.h"
#include "tests/app/road/troubled_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/hall_screens.h"
#include "ui/mail/mail_ui.h"
#include "ui/rewards/resources_tip_ui.h"

namespace game {
namespace {

constexpr int32_t tea = 100001;

class MailRoadTest : public TroubledTest {
  protected:
    ~MailRoadTest() override { BecomeNew(); }

    // The player has nothing, and finds the letters for new players at the next login.
    void BecomeNew() {
        Servers().GetPlayers().Change(Store<UserCurrentDBVO>().user_id, [](Player& player) {
            player.kept = {};
            player.items = {};
        });
    }
    void OpenMailbox() {
        Start();
        ASSERT_EQ(Play(), "");
        ASSERT_TRUE(Settle());
        const MainUI& hall = *MainSceneCanvasUI::Instance()->mainUI;
        Touch(hall.ButtonNamed("mail_button"));
        ASSERT_TRUE(Await([&] { return StateOf(0) == MailState::read; })) << "the first one is open";
    }

    static Widget<MailUI> Box() { return HallScreens::Held<MailUI>(); }
    // Of the letter with this number; 0 when it's gone.
    static int32_t StateOf(int number) {
        const S2C_MailVO* mail = MailBox::Instance().TryGetMailData("greeting-" + std::to_string(number));
        return mail ? mail->state : 0;
    }
    void Read(std::string_view title_key) {
        MailItem* row = nullptr;
        ASSERT_TRUE(Await([&] {
            row = RowIn<MailItem>(Box()->mailBasicGridAdapter->Object(), [&](const MailItem& item) {
                return item.titleText->Value() == TextOf(title_key);
            });
            return row != nullptr;
        }));
        Touch(row->mailButton);
        EXPECT_EQ(Box()->descUI->titleText->Value(), TextOf(title_key));
    }
    // What he is told of: once, and then nothing more.
    void SeeRewards(int count) {
        const auto popup = [] { return HallScreens::Held<ResourcesTipUI>(); };
        ASSERT_TRUE(Await([&] { return popup().Active(); }));
        const int heroes = popup()->heroes_gob.Active() ? 1 : 0;  // with a card of his own
        EXPECT_EQ(popup()->rewardIcons->Count + heroes, count);
        // As long as the client waits for its server, nothing can be pressed.
        int frame = 0;
        ASSERT_TRUE(Await([&] {
            if (popup().Active() && frame++ % 10 == 0) Touch(popup()->confirm_button);
            return !popup().Active();
        }));
        for (frame = 0; frame < 10; ++frame) runtime.Frame();
        EXPECT_FALSE(popup().Active());
    }
    int64_t Gold() const { return Store<UserCurrentDBVO>().resources.at(0); }
};

TEST_F(MailRoadTest, IsReadTakenAndDeleted) {
    OpenMailbox();
    const int64_t gold = Gold();
    EXPECT_EQ(Store<Backpack>().GetItemNumByConfigyID(tea), 0);
    Touch(Box()->descUI->getAwardButton);
    ASSERT_TRUE(Await([] { return StateOf(0) == MailState::taken; }));
    SeeRewards(5);
    EXPECT_EQ(Store<Backpack>().GetItemNumByConfigyID(tea), 3);
    EXPECT_EQ(Gold(), gold + 5000);
    EXPECT_FALSE(Box()->descUI->getAwardButton->Interactable());

    EXPECT_EQ(StateOf(2), MailState::unread);
    Read("MAIL_NEWS_TITLE");
    ASSERT_TRUE(Await([] { return StateOf(2) == MailState::read; }));
    EXPECT_FALSE(Box()->descUI->getAwardButton->Visible()) << "nothing is attached";

    Read("MAIL_CODE_TITLE");
    ASSERT_TRUE(Await([] { return StateOf(3) == MailState::read; }));
    EXPECT_TRUE(Box()->descUI->cdkeyText->Visible());

    Touch(Box()->get_button);
    ASSERT_TRUE(Await([] { return StateOf(1) == MailState::taken; }));
    SeeRewards(2);
    EXPECT_EQ(Gold(), gold + 5800);
    Touch(Box()->del_button);
    EXPECT_TRUE(Await([] { return Box()->has_no_message->Active(); }));
    EXPECT_FALSE(Box()->descUI->Visible());

    Touch(Box()->close_button);
    EXPECT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));
    EXPECT_TRUE(MainSceneCanvasUI::Instance()->mainUI->ButtonNamed("mail_button")->Visible());
}

// The server could tell nobody when it came.
TEST_F(MailRoadTest, OneThatCameWithoutAConnectionIsNoticed) {
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    RedDotManager::Instance().Clear();
    LoseConnection();
    EXPECT_TRUE(Await(&RedDotManager::HasDot<RedDotType::MAIL>));
}

class TroubledMailRoadTest : public MailRoadTest, public testing::WithParamInterface<TroubledStep> {};

// Whatever happens to the first request, the player presses again where he can, and has and sees everything
// once.
TEST_P(TroubledMailRoadTest, GivesEverythingOnce) {
    const auto& [name, request, trouble] = GetParam();
    OpenMailbox();
    const int64_t gold = Gold();
    const bool takes_all = request == C2S_MESSAGE_TYPE::MAIL_ONE_KEY_RECEIVE.id;
    const Widget<Button> button = takes_all ? Box()->get_button : Box()->descUI->getAwardButton;

    const auto asked = Spoil(request, trouble);
    Touch(button);
    ASSERT_TRUE(Await([&] { return asked->Has(GetParam().request); }));
    if (trouble == Trouble::Refused) {
        EXPECT_TRUE(Await([] { return !Message().empty(); }));
        EXPECT_EQ(Message(), TextOf("KEY_ERROR_2006"));
        Touch(MainSceneCanvasUI::Instance()->error_ui->close_button);
        Touch(button);
    } else if (trouble != Trouble::AskedTwice) {
        EXPECT_FALSE(button->Interactable()) << "nobody has answered";
        LoseConnection();
        ASSERT_TRUE(Await([&] { return asked->Has(C2S_MESSAGE_TYPE::MAIL_GET_ALL); }))
            << "after the connection is back";
        if (trouble == Trouble::RequestLost) Touch(button);
    }
    EXPECT_TRUE(Await([&] { return StateOf(0) == MailState::taken; }));
    EXPECT_TRUE(Await([&] { return Store<Backpack>().GetItemNumByConfigyID(tea) == 3; }));
    EXPECT_EQ(Gold(), gold + (takes_all ? 5800 : 5000));
    SeeRewards(takes_all ? 6 : 5);
}
constexpr int32_t one = C2S_MESSAGE_TYPE::MAIL_STATE_UPDATE.id;
constexpr int32_t all = C2S_MESSAGE_TYPE::MAIL_ONE_KEY_RECEIVE.id;
INSTANTIATE_TEST_SUITE_P(When, TroubledMailRoadTest, TroublesIn({{"TakingOne", one}, {"TakingAll", all}}),
                         NameOfStep);

}  // namespace
}  // namespace game
