#include <algorithm>
#include <string>

#include "base/utils.h"
#include "net/messages/account.h"
#include "net/messages/profile.h"
#include "tools/local_server/game_service.h"

// Players' spoken introductions.
namespace game {

namespace {

namespace answer = S2C_MESSAGE_TYPE;

Messages Record(const Asked& asked, const C2S_UserUploadSound& sent) {
    constexpr int32_t longest = 60;  // seconds
    const std::string path = asked.service.uploads.Take(asked.player, sent.file);
    if (path.empty()) return {};
    std::string old;
    asked.players.Change(asked.player, [&](Player& player) {
        old = player.character.sound.path;
        player.character.sound = {.path = path,
                                  .seconds = std::clamp(sent.seconds, 0, longest),
                                  .time = tolvi::Utils::GetCurrentMillisecond() / 1000};
    });
    if (!old.empty()) asked.service.uploads.Remove(old);
    return {Say(answer::UPDATE_USER_DATA, asked.Self().character),
            Say(answer::USER_UPLOAD_SOUND, {.key = sent.file.key, .path = path})};
}

Messages Forget(const Asked& asked) {
    const std::string old = asked.Self().character.sound.path;
    asked.players.Change(asked.player, [](Player& player) { player.character.sound = {}; });
    if (!old.empty()) asked.service.uploads.Remove(old);
    return {Say(answer::UPDATE_USER_DATA, asked.Self().character), Say(answer::DELETE_SOUND)};
}

constexpr ServerAnswer introduction_answers[] = {
    On<C2S_MESSAGE_TYPE::USER_UPLOAD_SOUND, Record>(),
    On<C2S_MESSAGE_TYPE::DELETE_SOUND, Forget>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature introductions{.answers = introduction_answers};
}

}  // namespace game
