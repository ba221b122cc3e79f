/*
 * Checks the one log line that a traced message leaves: secrets are replaced and long texts are
 * cut.
 */
#include "net/message_trace.h"

#include <gmock/gmock.h>

#include "engine/core/log.h"
#include "net/messages/account.h"
#include "net/messages/shared_records.h"

namespace game {
namespace {

using testing::AllOf;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

// Runs the trace once switched on and once switched off, and returns the line only if there was
// exactly one. So a trace that ignores the switch gives an empty text, which fails the matchers.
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
                AllOf(StartsWith("-> LOGIN 0, "), HasSubstr(R"("login_id":"ann")"),
                      HasSubstr(R"("version":7)"), HasSubstr(R"("token":"***")"), Not(HasSubstr("S3"))));
    // Here the whole body gives way to ***, whereas a login hides just its token.
    const std::string code = Line(
        [] { MessageTrace::Sent(C2S_MESSAGE_TYPE::SUBMIT_VERIFY_CODE, C2S_IntHolder{.int_value = 77}); });
    EXPECT_THAT(code, AllOf(EndsWith(" bytes ***"), Not(HasSubstr("77"))));
}

TEST(MessageTrace, CutsLongOnesBetweenCharacters) {
    const std::string reply = Line([] {
        S2C_MessageVO message;
        message.type = 123456789;
        message.data = S2C_SystemNotes{
            .notes = {{.type = 1, .content = "x"},
                      {.type = 2, .content = std::string(920, 'y') + "字字字字字字字字字字字字字字字"}}};
        MessageTrace::Received(message, 0);
    });
    // 字 takes three bytes in UTF-8, so a cut at a fixed byte could split one; the whole 字 before
    // the dots shows that it did not.
    EXPECT_THAT(reply, AllOf(StartsWith("<- unknown 123456789, heard by 0, "), EndsWith("字...")));
    EXPECT_LT(reply.size(), 1100u);
}

}  // namespace
}  // namespace game
