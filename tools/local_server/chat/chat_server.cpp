#include "tools/local_server/chat/chat_server.h"

namespace game {

using far_end::GameServer;

ChatServer::ChatServer(Players& players, GameServer::Speaks speaks)
    : service_(players, [this](int connection, const Said& message) { wire_.Send(connection, message); }),
      wire_(speaks, {.longest = longest_request,
                     .most_unread = most_unread,
                     .patience = std::chrono::minutes(1),
                     .remembered = 0}) {
    wire_.AnswerWith([this](const GameServer::Message& message) { return service_.Answer(message); });
    wire_.ShareTurns([this](int connection, const auto&) { return service_.SpeakerOf(connection); });
    wire_.PartWith([this](int connection) { service_.Part(connection); });
    wire_.WorkWith([this] {
        talk_.Tick(SmallTalk::Clock::now());
        return std::chrono::milliseconds(250);  // sample players take seconds to answer
    });
}

}  // namespace game
