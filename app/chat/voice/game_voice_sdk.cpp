#include "app/chat/voice/game_voice_sdk.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <optional>
#include <utility>
#include <vector>

#include "app/chat/voice/game_voice_manager.h"
#include "app/chat/voice/speech_service.h"
#include "app/chat/voice/stand_in.h"
#include "app/services/segmented_utils.h"
#include "app/services/setting_manager.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "base/storage/download_manager.h"
#include "engine/audio/mixer.h"
#include "engine/audio/sound_device.h"
#include "engine/core/main_thread.h"
#include "engine/core/text.h"
#include "engine/core/worker_pool.h"
#include "engine/io/device.h"
#include "engine/io/files.h"
#include "engine/scene/runtime.h"
#include "net/messages/chat.h"

namespace game {

using engine::MainThread, engine::Sound;

namespace {

constexpr int32_t done = 0, failed = 1;
constexpr int longest = 60;  // seconds, of what others have said

double Now() {
    return engine::Runtime::Current().Clock().real_total;
}

std::shared_ptr<const Sound> ReadVoice(const std::string& path) {
    const std::optional<engine::Bytes> file = engine::ReadFile(path);
    return file ? engine::DecodeSound(*file, longest) : nullptr;
}

// A volume of one half leaves a voice as it was said.
constexpr float as_it_was = 0.5f;

Sound AsLoudAsWanted(Sound said) {
    const float volume = SettingManager::Instance().Get(Volume::mic_volume);
    for (int16_t& sample : said.samples) {
        constexpr float loudest = 32767;
        const float louder = static_cast<float>(sample) * volume / as_it_was;
        sample = static_cast<int16_t>(std::clamp(louder, -loudest, loudest));
    }
    return said;
}

// Others name what is fetched: it comes from the host of all uploads, and from nowhere else.
bool IsPlainPath(std::string_view path) {
    while (!path.empty()) {
        const std::string_view name = path.substr(0, path.find('/'));
        if (!engine::IsPlainFileName(name) || name.find_first_of(":@?#%\\") != name.npos) return false;
        if (name.size() == path.size()) return true;
        path.remove_prefix(name.size() + 1);
    }
    return false;
}

}  // namespace

bool GameVoiceSdk::HasMicrophone() const {
    return !engine::Device().microphone.empty() || engine::HasMicrophone();
}

bool GameVoiceSdk::HasRecogniser() const {
    return !engine::Device().speech.empty();
}

void GameVoiceSdk::Poll() {
    constexpr double period = 1;  // seconds
    // The level falls slowly: what is heard comes in pieces, and in many steps there is none.
    constexpr float loudest = 100;
    constexpr int32_t fall = 4;
    level_ = microphone_ ? std::max(static_cast<int32_t>(std::lround(microphone_->Level() * loudest)),
                                    std::max(level_ - fall, 0))
                         : 0;
    if (becomes_text_ && !is_asked_ && Now() >= asked_ + period)
        Recognise(AsLoudAsWanted(microphone_->SoFar()), "", OnStreamingRecognition);
    if (const float volume = SpeakerVolume(); sound_ && std::exchange(heard_, volume) != volume)
        engine::Mixer::Shared().Change(voice_, {.volume = volume, .priority = 0});
    if (sound_ && Now() >= began_ + sound_->Seconds()) {
        const std::string path = playing_;
        StopPlayFile();
        OnPlayFileComplete.Raise(done, path);
    }
    std::vector<std::string> late;
    std::erase_if(uploads_, [&](const auto& upload) {
        if (upload.second.patience > Now()) return false;
        late.push_back(upload.second.path);
        return true;
    });
    for (const std::string& path : late) OnUploadFileComplete.Raise(failed, path, "");
}

// ---- the player

int32_t GameVoiceSdk::StartRecording() {
    CancelRecording();
    BeforeRecording.Raise();
    if (const auto stand_in = StandIn(engine::Device().microphone))
        microphone_ = std::make_unique<engine::Microphone>(*stand_in);
    if (microphone_ && !microphone_->Works()) microphone_ = nullptr;
    return microphone_ ? done : failed;
}

int32_t GameVoiceSdk::StartRecordingWithStreamingRecognition() {
    const int32_t code = StartRecording();
    if (code != done) return code;
    StopAsking();
    becomes_text_ = true;
    asked_ = Now();
    return code;
}

// What he has said before may still be on its way to text.
void GameVoiceSdk::CancelRecording() {
    microphone_ = nullptr;
    if (std::exchange(becomes_text_, false)) StopAsking();
}

void GameVoiceSdk::StopAsking() {
    is_asked_ = false;
    ++question_;
    request_.Abort();
}

// He speaks for seconds only, so the recogniser gets all of it each time. Only the latest question counts.
void GameVoiceSdk::Recognise(const Sound& said, const std::string& path, const Recognised& recognised) {
    request_.Abort();
    is_asked_ = true;
    asked_ = Now();
    request_ = game::Recognise(said, [self = engine::Ref(this), question = ++question_, path, &recognised](
                                         int32_t code, const std::string& text) {
        if (!self || self->question_ != question) return;
        self->is_asked_ = false;
        recognised.Raise(code, path, "", text);
    });
}

std::string GameVoiceSdk::NewFile() {
    last_file_ = std::max(last_file_ + 1, Server::Now() / 1000);
    return GameVoiceManager::PathOf(
        engine::Concat(Store<UserCurrentDBVO>().session_id, '_', last_file_, ".silk"));
}

std::string GameVoiceSdk::StopRecording() {
    if (!microphone_) return {};
    const auto said = std::make_shared<const Sound>(AsLoudAsWanted(microphone_->Stop()));
    microphone_ = nullptr;
    const std::string path = NewFile();
    if (std::exchange(becomes_text_, false)) Recognise(*said, path, OnStreamingRecognitionComplete);
    engine::WorkerPool::Shared().Post([self = engine::Ref(this), path, said] {
        const bool is_there = !said->samples.empty() && engine::WriteFile(path, engine::EncodeVoice(*said));
        MainThread::Post([=] {
            if (self) self->OnRecordFileComplete.Raise(is_there ? done : failed, path);
        });
    });
    return path;
}

// ---- what has been said

void GameVoiceSdk::PlayRecordFile(const std::string& path) {
    StopPlayFile();
    playing_ = path;
    engine::WorkerPool::Shared().Post([self = engine::Ref(this), play = play_, path] {
        MainThread::Post([=, sound = ReadVoice(path)] {
            if (self && self->play_ == play) self->Play(path, sound);
        });
    });
}

float GameVoiceSdk::SpeakerVolume() {
    const SettingManager& settings = SettingManager::Instance();
    return settings.Is(Option::is_has_voice) ? settings.Get(Volume::speaker_volume) / as_it_was : 0;
}

void GameVoiceSdk::Play(const std::string& path, const std::shared_ptr<const Sound>& sound) {
    if (!sound) {
        StopPlayFile();
        return OnPlayFileComplete.Raise(failed, path);
    }
    sound_ = sound;
    began_ = Now();
    heard_ = SpeakerVolume();
    voice_ = engine::Mixer::Shared().Play(sound, {.volume = heard_, .priority = 0});
}

void GameVoiceSdk::StopPlayFile() {
    ++play_;
    playing_.clear();
    if (std::exchange(sound_, nullptr)) engine::Mixer::Shared().Stop(voice_);
}

float GameVoiceSdk::GetPlayed() const {
    return sound_ ? static_cast<float>((Now() - began_) / sound_->Seconds()) : 0;
}

// ---- other devices

void GameVoiceSdk::UploadRecordFile(const std::string& path) {
    engine::WorkerPool::Shared().Post([self = engine::Ref(this), path] {
        MainThread::Post([=, file = engine::ReadFile(path).value_or(engine::Bytes())] {
            if (self) self->Send(path, file);
        });
    });
}

void GameVoiceSdk::Send(const std::string& path, engine::ByteView file) {
    constexpr double patience = 30;  // seconds
    std::string key;
    const std::vector<C2S_SegmentFile> pieces = SegmentedUtils::FileToSegments(file, key);
    if (pieces.empty()) return OnUploadFileComplete.Raise(failed, path, "");
    uploads_[key] = {path, Now() + patience};
    for (const C2S_SegmentFile& piece : pieces) Server::Send(C2S_MESSAGE_TYPE::CHAT_AUDIO_UPLOAD, piece);
}

void GameVoiceSdk::TakeUploaded(const S2C_FilePathHolder& stored) {
    const auto upload = uploads_.extract(stored.key);
    if (upload) OnUploadFileComplete.Raise(done, upload.mapped().path, stored.path);
}

void GameVoiceSdk::DownloadRecordedFile(const std::string& url, const std::string& path) {
    using tolvi::DownLoadManager;
    if (!IsPlainPath(url)) return OnDownloadFileComplete.Raise(failed, path, url);
    const auto keep = [self = engine::Ref(this), url, path](const std::string&,
                                                            const tolvi::DownloadedData& data) {
        const bool is_there = data && engine::WriteFile(path, *data);
        MainThread::Post([=] {
            if (self) self->OnDownloadFileComplete.Raise(is_there ? done : failed, path, url);
        });
    };
    DownLoadManager::Instance().DownloadFiles(UserDBManager::Instance().domain + url,
                                              DownLoadManager::Cache::Skip, keep,
                                              DownLoadManager::CallBackOn::OtherThread);
}

void GameVoiceSdk::SpeechToText(const std::string& url, const Told& told) {
    using tolvi::DownLoadManager;
    if (!HasRecogniser() || !IsPlainPath(url)) return;
    const auto recognise = [told](const std::string&, const tolvi::DownloadedData& data) {
        const std::shared_ptr<const Sound> said = data ? engine::DecodeSound(*data, longest) : nullptr;
        if (!said) return;
        MainThread::Post([=] {
            game::Recognise(*said, [=](int32_t code, const std::string& text) {
                if (code == done) told(text);
            });
        });
    };
    DownLoadManager::Instance().DownloadFiles(UserDBManager::Instance().domain + url,
                                              DownLoadManager::Cache::Skip, recognise,
                                              DownLoadManager::CallBackOn::OtherThread);
}

// ---- facts

int32_t GameVoiceSdk::GetDuration(const std::string& path) const {
    const std::shared_ptr<const Sound> sound = ReadVoice(path);
    return sound ? static_cast<int32_t>(sound->Seconds()) : 0;
}
int64_t GameVoiceSdk::GetSize(const std::string& path) const {
    return engine::FileSize(path).value_or(0);
}
int32_t GameVoiceSdk::GetMicVolume() const {
    return static_cast<int32_t>(SettingManager::Instance().Get(Volume::mic_volume) * 100);
}
int32_t GameVoiceSdk::GetSpeakerLevel() const {
    constexpr double moment = 0.05;  // seconds
    if (!sound_) return 0;
    const auto place = [this](double time) {
        const auto sample = static_cast<size_t>(time * sound_->rate) * static_cast<size_t>(sound_->channels);
        return sound_->samples.begin() + static_cast<ptrdiff_t>(std::min(sample, sound_->samples.size()));
    };
    int32_t loudest = 0;
    const double now = Now() - began_;
    std::for_each(place(now), place(now + moment),
                  [&](int16_t sample) { loudest = std::max(loudest, std::abs(int32_t{sample})); });
    return loudest * 100 / 32768;
}

}  // namespace game
