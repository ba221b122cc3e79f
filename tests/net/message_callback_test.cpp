/*
 * Checks at compile time which records and handlers an id accepts, and at run time what a handler
 * then receives. The concepts Sends and IsHeardBy turn a call on INetManager into a yes or no,
 * which the static_asserts compare for right and wrong pairs. The tests then pass one message
 * through handlers of different shapes, read the result from the list in Screen, and compare
 * callbacks with each other.
 */
#include "net/message_callback.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "net/i_net_manager.h"
#include "net/messages/account.h"
#include "net/messages/friends.h"
#include "net/messages/shared_records.h"
#include "net/messages/win_or_die.h"

namespace game {
namespace {

using engine::Bind;
using testing::ElementsAre;

struct Screen {
    std::vector<std::string> heard;

    void Take(const S2C_ServerList& list) {
        heard.push_back("record " + std::to_string(list.servers.size()));
    }
    void Note() { heard.push_back("news"); }
    void TakeWhole(const S2C_MessageVO& message) {
        heard.push_back("whole " + std::to_string(message.server_time));
    }
};

// What doesn't fit must not compile.
template <class Id, class... Records>
concept Sends = requires(INetManager& net, Id id, const Records&... records) {
    // A call that doesn't compile makes the concept false instead of stopping the build, so
    // refusals can be asserted too.
    net.Send(id, records...);
};
template <auto handle, class Id>
concept IsHeardBy = requires(INetManager& net, Id id, Screen* screen) {
    net.RegCallBack(id, Bind<handle>(screen));
};
using Login = decltype(C2S_MESSAGE_TYPE::LOGIN);
static_assert(Sends<Login, C2S_ChannelLoginVO>);
static_assert(!Sends<Login, C2S_GameLoginVO>);
static_assert(!Sends<Login>);
static_assert(Sends<decltype(C2S_MESSAGE_TYPE::GET_SERVER_LIST)>);
static_assert(Sends<decltype(C2S_MESSAGE_TYPE::GET_BAN_LIST_FRIEND), D2D_SessionIdHolder>);
static_assert(!Sends<decltype(C2S_MESSAGE_TYPE::GET_BAN_LIST_FRIEND), C2S_ChannelLoginVO>);
// A plain number has no type of its own to tell its record, so it is refused even with a record
// that LOGIN accepts.
static_assert(!Sends<int32_t, C2S_ChannelLoginVO>);
static_assert(!Sends<decltype(S2C_MESSAGE_TYPE::GET_SERVER_LIST), S2C_ServerList>);
using Servers = decltype(S2C_MESSAGE_TYPE::GET_SERVER_LIST);
using LoginFinish = decltype(S2C_MESSAGE_TYPE::LOGIN_FINISH);
using ReadyFinish = decltype(S2C_MESSAGE_TYPE::BSYZ_READY_FINISH);  // carries one of two
static_assert(IsHeardBy<&Screen::Take, Servers>);
static_assert(!IsHeardBy<&Screen::Take, LoginFinish>);
static_assert(!IsHeardBy<&Screen::Take, ReadyFinish>);
static_assert(!IsHeardBy<&Screen::Take, int32_t>);
// A handler that takes nothing or the whole message depends on no record, so it also suits an id
// that may carry either of two.
static_assert(IsHeardBy<&Screen::Note, Servers> && IsHeardBy<&Screen::Note, ReadyFinish>);
static_assert(IsHeardBy<&Screen::TakeWhole, Servers> && IsHeardBy<&Screen::TakeWhole, ReadyFinish>);

TEST(MessageCallback, PassesWhatTheHandlerTakes) {
    Screen screen;
    const S2C_ServerList servers{.servers = {{}, {}}};
    S2C_MessageVO message;
    message.server_time = 7;
    message.data = servers;
    constexpr auto id = S2C_MESSAGE_TYPE::GET_SERVER_LIST;
    // The bound method and the lambda both get the list of two servers. TakeWhole is registered
    // without an id, since it needs no particular record.
    const MessageCallback handlers[] = {{id, Bind<&Screen::Take>(&screen)},
                                        {id, Bind<&Screen::Note>(&screen)},
                                        Bind<&Screen::TakeWhole>(&screen),
                                        {id, [&](const S2C_ServerList& list) { screen.Take(list); }}};
    for (const MessageCallback& handler : handlers) handler(message);
    EXPECT_THAT(screen.heard, ElementsAre("record 2", "news", "whole 7", "record 2"));
}

TEST(MessageCallback, EqualsAFreshTwinAndNobodyElse) {
    Screen screen, other;
    constexpr auto id = S2C_MESSAGE_TYPE::GET_SERVER_LIST;
    const MessageCallback take(id, Bind<&Screen::Take>(&screen));
    EXPECT_EQ(take, MessageCallback(id, Bind<&Screen::Take>(&screen)));
    // `other` has the same content as `screen`, so the comparison must go by which object is
    // bound.
    EXPECT_FALSE(take == MessageCallback(id, Bind<&Screen::Take>(&other)));
    EXPECT_FALSE(take == MessageCallback(id, Bind<&Screen::Note>(&screen)));
}

}  // namespace
}  // namespace game
