#include "net/messages/chat.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/server_feature.h"

// What the game server has to do with the chat.
namespace game {

namespace {

// Whether two may talk alone.
Messages CheckChat(const Asked& asked, const C2S_ChatCheck& wanted) {
    return {Say(S2C_MESSAGE_TYPE::CHAT_TEMP_CHECK_CHANNEL,
                {.target_session_id = wanted.session_id, .sender = asked.player, .type = wanted.type})};
}
Messages NoteContact(const Asked&) {
    return {};
}

constexpr ServerAnswer answers[] = {
    On<C2S_MESSAGE_TYPE::CHAT_TEMP_CHECK_CHANNEL, CheckChat>(),
    On<C2S_MESSAGE_TYPE::CONTACT, NoteContact>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature chat{.answers = answers};
}

}  // namespace game
