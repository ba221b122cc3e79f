#include <chrono>

#include "engine/core/text.h"
#include "net/messages/voice.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/rooms/refusals.h"

// The live voices of rooms and battles. They go through a relay of their own, which knows from the rooms who
// may hear whom; here a player gets his way into it.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

Messages LetTalk(const Asked& asked, const C2S_IntHolder& room) {
    if (!asked.service.Allows("talk", asked.player, 30, std::chrono::seconds(2)))
        return {Refuse(answer::VOICE_PASS_ERROR, refused::TooManyVoicePasses)};
    far_end::VoiceRelay* const voices = asked.service.rooms.voices;
    const auto pass = voices ? voices->Admit(asked.player, room.int_value) : std::nullopt;
    if (!pass) return {Refuse(answer::VOICE_PASS_ERROR, refused::NoSuchRoom)};
    return {Say(answer::VOICE_PASS, {.room = room.int_value,
                                     .address = engine::Concat("127.0.0.1:", voices->Port()),
                                     .ticket = static_cast<int32_t>(pass->ticket),
                                     .key = {pass->key.begin(), pass->key.end()}})};
}

constexpr ServerAnswer voice_answers[] = {On<ask::VOICE_PASS, LetTalk>()};

}  // namespace

namespace server_features {
extern const ServerFeature voice{.answers = voice_answers};
}

}  // namespace game
