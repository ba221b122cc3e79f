#include "app/chat/voice/game_voice_manager.h"
#include "app/chat/voice/voice_messages.h"
#include "app/feature.h"
#include "net/messages/chat.h"

namespace game {

namespace {

void TakeUploaded(const S2C_FilePathHolder& stored) {
    GameVoiceManager::Instance().Engine().TakeUploaded(stored);
}
void Step() {
    GameVoiceManager::Instance().MainThreadUpdate();
    VoiceMessages::Instance().MainThreadUpdate();
}
void Forget() {
    GameVoiceManager::Instance().Engine().CancelRecording();
    GameVoiceManager::Instance().StopVoice();
    VoiceMessages::Instance().Clear();
}

constexpr MessageHandler handlers[] = {On<S2C_MESSAGE_TYPE::CHAT_AUDIO_UPLOAD, TakeUploaded>()};
constexpr StoreRow stores[] = {{.other_player = Forget, .each_login = &GameVoiceManager::TidyUp}};
constexpr void (*steps[])() = {Step};

}  // namespace

namespace features {
extern const Feature voice{.handlers = handlers, .stores = stores, .steps = steps};
}

}  // namespace game
