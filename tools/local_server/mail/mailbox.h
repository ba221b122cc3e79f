#pragma once

#include <cstdint>
#include <vector>

#include "net/messages/mail_records.h"
#include "tools/local_server/players.h"
#include "tools/local_server/server_feature.h"

namespace game {

// A player's letters.
struct Mailbox {
    int32_t greetings = 0;  // how many of them have come
    std::vector<S2C_MailVO> mails;
    int64_t seen_at = 0;  // when the player was last there, in ms

    // Adds a letter from the game itself, which is deleted after a month. If it brings something, it waits
    // for who is away, and then a week more. The player learns of it by
    // NewMail():
    //
    //     players.Change([&](Changes& all) {
    //         all.Of(anna, mailbox).Put({.mail_id = "pass-3", .title = "PASS_MAIL_TITLE"});
    //     });
    //     service.Tell(anna, NewMail());
    void Put(S2C_MailVO mail);

    static const tolvi::RecordType Type;
};
inline constexpr Kept<Mailbox> mailbox{"mail"};

Said NewMail(bool has_news = true);

}  // namespace game
