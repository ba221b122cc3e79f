#include "app/chat/voice/voice_messages.h"

#include <algorithm>
#include <utility>

#include "app/chat/chat_cd_time.h"
#include "app/chat/chat_data_manager.h"
#include "app/chat/voice/game_voice_manager.h"
#include "app/scenes/scene_dialogs.h"
#include "engine/core/text.h"

namespace game {

using engine::Bind;

VoiceMessages::VoiceMessages() {
    IGameVoice& engine = GameVoiceManager::Instance().Engine();
    engine.OnRecordFileComplete.Add(Bind<&VoiceMessages::TakeRecorded>(this));
    engine.OnUploadFileComplete.Add(Bind<&VoiceMessages::TakeUploaded>(this));
}

void VoiceMessages::SendMessageRecord(const ChatAddress& to) {
    const std::string path = GameVoiceManager::Instance().Engine().StopRecording();
    if (path.empty()) return;
    sending_[path] = {
        to, ChatDataManager::Instance().ChannelOf(to.page), {.kind = CHAT_MESSAGE_TYPE::RECORD_CHAT}};
    ChatCDTime::Instance().SetTalkCDTime(to.page);
}

void VoiceMessages::TakeRecorded(int32_t code, const std::string& path) {
    const auto voice = sending_.find(path);
    if (voice == sending_.end()) return;
    if (code != 0) return Drop(path);
    IGameVoice& engine = GameVoiceManager::Instance().Engine();
    voice->second.saying.text = std::to_string(std::max(engine.GetDuration(path), 1));
    engine.UploadRecordFile(path);
}

void VoiceMessages::TakeUploaded(int32_t code, const std::string& path, const std::string& url) {
    if (!sending_.contains(path)) return;
    if (code != 0) return Drop(path);
    Voice voice = std::move(sending_.extract(path).mapped());
    voice.saying.parameter = engine::Concat(path.substr(path.rfind('/') + 1), '|', url);
    ready_.push_back(std::move(voice));
}

void VoiceMessages::Drop(const std::string& path) {
    sending_.erase(path);
    SceneDialogs::ShowTip("CHAT_VOICE_NOT_SENT");
}

void VoiceMessages::Clear() {
    sending_.clear();
    ready_.clear();
}

// Waits while the player has written something a moment ago.
void VoiceMessages::MainThreadUpdate() {
    if (ready_.empty() || ChatSender::IsTooEarly()) return;
    const Voice voice = std::move(ready_.front());
    ready_.erase(ready_.begin());
    const bool is_there = ChatDataManager::Instance().ChannelOf(voice.to.page) == voice.channel;
    const std::string_view why_not =
        is_there ? ChatSender::Say(voice.to, voice.saying) : "CHAT_VOICE_NOT_SENT";
    if (!why_not.empty()) SceneDialogs::ShowTip(why_not);
}

}  // namespace game

INSTANCE(game::VoiceMessages)
