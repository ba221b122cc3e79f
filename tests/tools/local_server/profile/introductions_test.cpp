#include <algorithm>
#include <map>

#include "net/messages/account_records.h"
#include "net/messages/profile.h"
#include "tests/tools/local_server/together.h"

namespace game {
namespace {

TEST_F(Together, OthersHearWhatAPlayerSaysOfHimself) {
    std::map<std::string, std::string> served;
    service.uploads.Serve("", "",
                          [&](const std::string& path, const Uploads::Read& read) { served[path] = read(); });
    const auto voice = [&] {
        return ben.Ask(C2S_MESSAGE_TYPE::USER_PANNEL, S2C_MESSAGE_TYPE::USER_PANNEL, {.session_id = anna.id})
            .simple_pannel.sound;
    };
    for (const char* words : {"hello", "hello again"}) {
        const engine::ByteView rest = engine::AsBytes(words);
        const C2S_SegmentFile pieces[] = {
            {.total_step = 2, .file = {'>'}, .key = words},
            {.step = 1, .total_step = 2, .file = {rest.begin(), rest.end()}, .key = words}};
        for (const C2S_SegmentFile& piece : pieces)
            anna.Ask(C2S_MESSAGE_TYPE::USER_UPLOAD_SOUND, {.file = piece, .seconds = 4});
        EXPECT_EQ(voice().seconds, 4);
        EXPECT_EQ(served[voice().path], std::string(">") + words);
    }
    EXPECT_EQ(std::ranges::count(served, "", [](const auto& file) { return file.second; }), 1)
        << "the first one is gone";
    anna.Ask(C2S_MESSAGE_TYPE::DELETE_SOUND);
    EXPECT_EQ(voice().seconds, 0);
}

}  // namespace
}  // namespace game
