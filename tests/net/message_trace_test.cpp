#include "net/message_trace.h"

#include <gmock/gmock.h>

#include "engine/core/log.h"
#include "net/messages/account.h"
#include "net/messages/shared.h"

namespace game {
namespace {

using testing::AllOf;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;

std::string Line(const auto& trace) {
    const engine::LogCapture log;
    tolvi::Trace::Choose("messages");
    trace();
    tolvi::Trace::messages = false;
    trace();
    return log.Lines().size() == 1 ? log.Lines()[0].message : "";
}

TEST(MessageTrace, HidesSecretsWhereverTheyAre) {
    const std::string request = Line([] {
        MessageTrace::Sent(C2S_MESSAGE_TYPE::LOGIN,
                           C2S_ChannelLoginVO{.login_id = "ann", .version = 7, .token = "S3"});
    });
    EXPECT_THAT(request,
                AllOf(HasSubstr("-> LOGIN 0 {"), HasSubstr(R"("login_id":"ann")"),
                      HasSubstr(R"("version":7)"), HasSubstr(R"("token":"***")"), Not(HasSubstr("S3"))));
}

TEST(MessageTrace, CutsLongOnesBetweenCharacters) {
    const std::string reply = Line([] {
        S2C_MessageVO message;
        message.type = 123456789;
        message.data = S2C_SystemNotes{
            .notes = {{.type = 1, .content = "x"}, {.type = 2, .content = std::string(1000, 'y') + "字"}}};
        MessageTrace::Received(message);
    });
    EXPECT_THAT(reply, AllOf(HasSubstr("<- unknown 123456789 {"), EndsWith(" bytes")));
    EXPECT_LT(reply.size(), 1100u);
}

}  // namespace
}  // namespace game
