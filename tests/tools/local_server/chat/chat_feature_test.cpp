#include <gmock/gmock.h>

#include "net/messages/account.h"
#include "net/messages/chat.h"
#include "net/messages/friends.h"
#include "net/messages/guild_records.h"
#include "net/messages/items_records.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/chat/refusals.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

struct ChatTogether : Together {
    bool IsBanned(Guest& guest, int32_t other) {
        return guest.Ask(ask::CHAT_TEMP_CHECK_CHANNEL, answer::CHAT_TEMP_CHECK_CHANNEL, {.session_id = other})
            .is_banned;
    }
    Refused Blow(const std::string& text) {
        const C2S_UseSmallHorn horn{.use_item_id = 100013, .text_content = text};
        return static_cast<Refused>(anna.Ask(ask::USE_SMALL_HORN, answer::USE_SMALL_HORN, horn).error_code);
    }
};

TEST_F(ChatTogether, WhoIsBlockedLearnsOfIt) {
    EXPECT_FALSE(IsBanned(ben, anna.id));
    anna.Ask(ask::BAN_USER_FRIEND, {.session_id = ben.id});
    const S2C_ChatBannedByUser told = ben.Told(answer::BANNED_BY_USER);
    EXPECT_EQ(told.session_id, anna.id);
    EXPECT_TRUE(told.is_banned);
    EXPECT_TRUE(IsBanned(ben, anna.id));
    EXPECT_FALSE(IsBanned(anna, ben.id));
    anna.Ask(ask::CANCEL_BAN_USER_FRIEND, {.session_id = ben.id});
    EXPECT_FALSE(ben.Told(answer::BANNED_BY_USER).is_banned);
}

TEST_F(ChatTogether, ATrumpetIsHeardOnce) {
    std::vector<std::string> heard;
    service.blow_horn = [&](const std::string& text, const ChatVO& sender) {
        EXPECT_TRUE(sender.is_trumpet);
        EXPECT_EQ(sender.session_id, anna.id);
        heard.push_back(text);
    };
    EXPECT_EQ(Blow("nobody hears it"), refused::NoTrumpet);
    const S2C_ItemReward trumpet{.id = 100013, .count = 1};
    players.Change(anna.id, [&](Player& player) { Players::Give(player, {}, std::span(&trumpet, 1)); });
    EXPECT_EQ(Blow(std::string(21, 'a')), refused::TextTooLong);
    EXPECT_EQ(Blow("hello"), Refused::No);
    EXPECT_EQ(Blow("again"), refused::NoTrumpet);
    EXPECT_THAT(heard, testing::ElementsAre("hello"));
    EXPECT_THAT(ben.Told(answer::SYSTEM_NOTE).notes[0].content, testing::HasSubstr("hello"))
        << "who isn't reading the chat";
}

// Pieces that don't fit are no file, and the next one isn't spoilt by them.
TEST_F(ChatTogether, AVoiceIsKeptOnceItIsWholeUntrusted) {
    std::map<std::string, std::string> files;
    service.uploads.Serve("host/", "",
                          [&](const std::string& path, const Uploads::Read& read) { files[path] = read(); });
    const auto send = [&](int32_t step, int32_t steps, const std::string& key, size_t size = 1) {
        const C2S_SegmentFile piece{.step = step,
                                    .total_step = steps,
                                    .file = engine::Bytes(size, static_cast<uint8_t>('0' + step)),
                                    .key = key};
        anna.Ask(ask::CHAT_AUDIO_UPLOAD, piece);
    };
    send(1, 2, "late");
    send(0, 2, "a");
    send(1, 2, "b");
    send(1, 2, "a");
    send(0, 1, "large", 20'000);
    send(0, 1'000'000, "endless");
    send(-1, 1, "before");
    EXPECT_THAT(files, testing::IsEmpty());
    for (int32_t step = 0; step < 3; ++step) send(step, 3, "whole");
    const S2C_FilePathHolder stored = anna.Told(answer::CHAT_AUDIO_UPLOAD);
    EXPECT_EQ(stored.key, "whole");
    EXPECT_THAT(files, testing::ElementsAre(testing::Pair(stored.path, "012")));
}

}  // namespace
}  // namespace game
