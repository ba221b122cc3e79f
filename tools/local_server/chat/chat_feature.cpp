#include "config/constants/chat_channel_type.h"
#include "engine/core/text.h"
#include "net/messages/account.h"
#include "net/messages/chat.h"
#include "net/messages/guild_records.h"
#include "net/messages/heroes.h"
#include "net/messages/items.h"
#include "tools/local_server/chat/refusals.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/heroes/price.h"
#include "tools/local_server/names.h"
#include "tools/local_server/server_feature.h"
#include "tools/local_server/social/social.h"
#include "tools/local_server/social/ties.h"

// Chat requests that clients send to the game server instead of the chat server.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// Whether two players may chat in private.
Messages CheckChat(const Asked& asked, const C2S_ChatCheck& wanted) {
    return {Say(answer::CHAT_TEMP_CHECK_CHANNEL,
                {.target_session_id = wanted.session_id,
                 .sender = asked.player,
                 .type = wanted.type,
                 .is_banned = HasBlocked(asked.players, wanted.session_id, asked.player)})};
}
// Notes for both that they have talked, as players can sort others by it.
Messages NoteContact(const Asked& asked, const D2D_SessionIdHolder& other) {
    if (!asked.players.Find(other.session_id)) return {};
    asked.players.Change([&](Changes& all) {
        Put(all.Of(asked.player, ties).contacts, other.session_id);
        Put(all.Of(other.session_id, ties).contacts, asked.player);
    });
    return {};
}

// The latest voice messages of each player. Older ones are deleted.
constexpr Kept<C2S_StrArrHolder> voices{"voices"};

Messages KeepVoice(const Asked& asked, const C2S_SegmentFile& piece) {
    constexpr size_t largest = 200'000, most = 100;  // clients record ten seconds, which take a fourth of it
    Uploads& uploads = asked.service.uploads;
    const std::string file = uploads.Collect(asked.player, piece);
    if (file.empty() || file.size() > largest) return {};
    const std::string path = uploads.Keep(file);
    asked.players.Change(asked.player, voices, [&](C2S_StrArrHolder& own, Player&) {
        own.values.push_back(path);
        if (own.values.size() <= most) return;
        uploads.Remove(own.values.front());
        own.values.erase(own.values.begin());
    });
    return {Say(answer::CHAT_AUDIO_UPLOAD, {.key = piece.key, .path = path})};
}

// Who isn't reading the chat hears it in the line along the top of the hall.
void Announce(const Asked& asked, const std::string& text) {
    constexpr int32_t scrolls = 2;
    const std::string news = engine::Concat(asked.Self().character.name, "吹响号角：", text);
    const Said note = Say(answer::SYSTEM_NOTE, {.notes = {{.type = scrolls, .content = news}}});
    for (const int32_t player : asked.service.Online())
        if (!HasBlocked(asked.players, player, asked.player)) asked.service.Tell(player, note);
}

// A trumpet lets a player say something to everybody.
Messages BlowHorn(const Asked& asked, const C2S_UseSmallHorn& wanted) {
    constexpr int32_t trumpet = 100013;
    constexpr size_t longest = 20;
    const std::string text = NameIn(wanted.text_content, longest);
    if (text.empty()) return {Refuse(answer::USE_SMALL_HORN, refused::TextTooLong)};
    const Price price{.items = {{.id = trumpet, .count = 1}}};
    bool is_paid = false;
    asked.players.Change(asked.player, [&](Player& player) { is_paid = price.TakeFrom(player); });
    if (!is_paid) return {Refuse(answer::USE_SMALL_HORN, refused::NoTrumpet)};
    asked.service.blow_horn(text,
                            {.session_id = asked.player,
                             .chat_channel_type = static_cast<int32_t>(ChatChannelType::Chat_Channel_World),
                             .parameter = "empty",
                             .is_trumpet = true});
    Announce(asked, text);
    return {Say(answer::PACKAGE_BASE_SYNC, asked.Self().items), Refuse(answer::USE_SMALL_HORN, Refused::No)};
}

// Nobody can help with a hero's task: the screen that sends tasks out doesn't exist, so all are reported as
// over.
Messages TellTasks(const Asked&, const C2S_StrArrHolder& wanted) {
    S2C_PlayerDispatchTaskStateInfoList tasks;
    for (const std::string& id : wanted.values) tasks.list.push_back({.uid = id});
    return {Say(answer::HERO_DISPATCH_STATE, tasks)};
}

constexpr ServerAnswer answers[] = {
    On<ask::CHAT_TEMP_CHECK_CHANNEL, CheckChat>(),
    On<ask::CHAT_AUDIO_UPLOAD, KeepVoice>(),
    On<ask::CONTACT, NoteContact>(),
    On<ask::USE_SMALL_HORN, BlowHorn>(),
    On<ask::HERO_DISPATCH_STATE, TellTasks>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature chat{.answers = answers};
}

}  // namespace game
