#include "app/chat/voice/game_voice_manager.h"

#include <algorithm>
#include <functional>
#include <utility>
#include <vector>

#include "app/chat/voice/game_voice_sdk.h"
#include "app/services/setting_manager.h"
#include "app/services/sound_manager.h"
#include "engine/core/text.h"
#include "engine/core/worker_pool.h"
#include "engine/io/files.h"

namespace game {

using engine::Bind;

GameVoiceManager::GameVoiceManager() : engine_(std::make_unique<GameVoiceSdk>()) {
    engine_->OnDownloadFileComplete.Add(Bind<&GameVoiceManager::OnDownloadFileComplete>(this));
    engine_->OnPlayFileComplete.Add(Bind<&GameVoiceManager::OnPlayFileComplete>(this));
    engine_->BeforeRecording.Add(Bind<&GameVoiceManager::StopVoice>(this));
}

std::string_view GameVoiceManager::WhyNotSpeak() const {
    if (!SettingManager::Instance().Is(Option::is_has_voice_mic)) return "CHAT_MICROPHONE_OFF";
    return engine_->HasMicrophone() ? "" : "CHAT_NO_MICROPHONE";
}

std::string_view GameVoiceManager::WhyNotHear() {
    return SettingManager::Instance().Is(Option::is_has_voice) ? "" : "CHAT_VOICE_OFF";
}

// In a folder of their own, where a name from outside can't mean any other file of the player.
std::string GameVoiceManager::PathOf(const std::string& file_name) {
    return engine::Concat(engine::PersistentFolder(), "/voice/", file_name);
}

void GameVoiceManager::PlayVoice(const std::string& file_name, const std::string& file_url) {
    engine_->StopPlayFile();
    if (!engine::IsPlainFileName(file_name)) return SetSpeaking("");
    SetSpeaking(file_name);
    const std::string path = PathOf(file_name);
    engine::FileExists(path) ? engine_->PlayRecordFile(path) : engine_->DownloadRecordedFile(file_url, path);
}

// Two players may have recorded theirs in the same second.
void GameVoiceManager::PlayVoice(int64_t time_stamp, const std::string& file_url) {
    const std::string name = file_url.substr(file_url.rfind('/') + 1);
    PlayVoice(engine::Concat(name, '_', time_stamp, ".silk"), file_url);
}

void GameVoiceManager::StopVoice() {
    engine_->StopPlayFile();
    SetSpeaking("");
}

void GameVoiceManager::SetSpeaking(const std::string& file_name) {
    if (std::exchange(speaking_, file_name) != file_name) changed.Raise();
}

void GameVoiceManager::OnDownloadFileComplete(int32_t code, const std::string& path, const std::string&) {
    if (!IsPlaying() || path != PathOf(speaking_)) return;
    code == 0 ? engine_->PlayRecordFile(path) : SetSpeaking("");
}

// One that can't be played is fetched anew the next time.
void GameVoiceManager::OnPlayFileComplete(int32_t code, const std::string& path) {
    if (!IsPlaying() || path != PathOf(speaking_)) return;
    if (code != 0) engine::DeleteFile(path);
    SetSpeaking("");
}

void GameVoiceManager::MainThreadUpdate() {
    engine_->Poll();
    const bool is_silent = IsPlaying() || engine_->IsRecording();
    if (std::exchange(is_music_silent_, is_silent) == is_silent) return;
    SoundManager::Instance().SetMute(SoundManager::music_channel,
                                     is_silent || !SettingManager::Instance().GetSettingIsHasBgSound());
}

void GameVoiceManager::TidyUp() {
    engine::WorkerPool::Shared().Post([folder = PathOf("")] {
        constexpr size_t most = 200;
        const auto time_of = [](const std::string& name) { return name.substr(name.rfind('_') + 1); };
        std::vector<std::string> files = engine::ListFiles(folder);
        std::ranges::sort(files, std::greater(), time_of);
        for (size_t i = most; i < files.size(); ++i) engine::DeleteFile(folder + files[i]);
    });
}

}  // namespace game

INSTANCE(game::GameVoiceManager)
