#include <set>
#include <string>

#include "app/feature.h"
#include "app/rooms/rooms.h"
#include "app/states/base_game_state.h"
#include "app/states/state_events.h"
#include "app/stores/progress/campaign_progress.h"
#include "net/messages/developer.h"
#include "tests/app/road/client_test.h"
#include "ui/main/hall_mode.h"

namespace game {
namespace {

class EveryPageTest : public ClientTest {
  protected:
    // All that the hall leads to.
    static std::set<std::string> Pages() {
        std::set<std::string> pages{"GAME_STATE_MODES"};
        for (const Feature* feature : Features()) {
            for (const HallButtonRow& button : feature->hall_buttons) pages.emplace(button.state);
        }
        for (const auto& modes : {HallMode::Open(), HallMode::Closed()}) {
            for (const HallMode* mode : modes) pages.emplace(mode->state);
        }
        std::erase_if(pages, [](const std::string& page) {
            const auto* state = Game::Instance()->GetState<BaseGameState>(page);
            return !state || !state->IsPage();
        });
        return pages;
    }
    // Where that leads; a window over the page closes first.
    std::string Escape() {
        constexpr int pause = 30;
        const std::string before = CurrentState::Name();
        int frame = 0;
        Await([&] {
            if (frame++ % pause == 0) Strike(engine::Key::Escape);
            return !IsThere(before);
        });
        return CurrentState::Name();
    }
};

// Closing what it has led to leads back to a page, and closing that into the hall.
TEST_F(EveryPageTest, IsLeftByEscapeAndThereAgainAfterALookAtTheShop) {
    constexpr const char *hall = "GAME_STATE_MAIN", *shop = "GAME_STATE_MAIN_SHOP";
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    Server::Send(C2S_MESSAGE_TYPE::UNLOCK_ALL_BATTLE_LEVEL);
    ASSERT_TRUE(Await([] { return Store<CampaignProgress>().EndlessIsOpenLevel(1); }));
    for (const std::string& page : Pages()) {
        SCOPED_TRACE(page);
        EVENT_DEFINE::SET_GAME_STATE.Raise(page);
        ASSERT_TRUE(Await([&] { return IsThere(page); }));
        if (!Rooms::PreparedIn(page) && page != "GAME_STATE_SHOP") {
            EVENT_DEFINE::SET_GAME_STATE.Raise(shop);
            ASSERT_TRUE(Await([&] { return IsThere(shop); }));
            ASSERT_EQ(Escape(), page);
        }
        ASSERT_EQ(Escape(), hall);
    }
}

// Else no other page comes any more.
TEST_F(EveryPageTest, TheAbyssIsLeftAlsoWhileItsLobbyStillLoads) {
    Start();
    ASSERT_EQ(Play(), "");
    EXPECT_NO_THROW(Game::Instance()->GetState<BaseGameState>("GAME_STATE_ENDLESS_MAIN")->CloseUI());
}

TEST_F(EveryPageTest, ComesAlsoAfterOneThatCannotBeClosed) {
    constexpr const char* mails = "GAME_STATE_MAIL";
    Start();
    ASSERT_EQ(Play(), "");
    ASSERT_TRUE(Settle());
    CurrentState::Set("GAME_STATE_TOWER_MAIN");  // its screen isn't there
    EVENT_DEFINE::SET_GAME_STATE.Raise(mails);
    EXPECT_TRUE(Await([&] { return IsThere(mails); }, 5));
}

}  // namespace
}  // namespace game
