#include "app/services/lobby_reports.h"

#include <algorithm>
#include <gtest/gtest.h>

#include "net/messages/gve.h"
#include "net/udp_net_manager.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

class LobbyReportsTest : public ScreenTest {
  protected:
    // Of whom there are no reports yet.
    LobbyReportsTest() { Store<UserCurrentDBVO>().session_id = 813; }
};

TEST_F(LobbyReportsTest, AnAnswerIsThatOfTheOldestOneAlone) {
    constexpr int32_t answer = S2C_MESSAGE_TYPE::GVE_SHOP_DAILY_CHOOSE;
    const auto request = C2S_MESSAGE_TYPE::GVE_SHOP_DAILY_CHOOSE;
    LobbyReports& reports = LobbyReports::Instance();
    for (int32_t time = 0; time < 2; ++time) reports.Send(request, {}, {answer});
    const auto asked_again = [&] {
        sent.clear();
        reports.SendAgain();
        return std::ranges::count(sent, request.id);
    };
    S2C_MessageVO message;
    message.type = answer;
    EXPECT_EQ(asked_again(), 2);
    UDPNetManager::Instance().LocalServerMessageInvoke(message);
    EXPECT_EQ(asked_again(), 1);
    UDPNetManager::Instance().LocalServerMessageInvoke(message);
    EXPECT_EQ(asked_again(), 0);
}

}  // namespace
}  // namespace game
