#include "app/chat/voice/heard_voices.h"

#include <algorithm>
#include <chrono>
#include <optional>
#include <utility>

#include "engine/audio/mixer.h"

namespace game {

namespace {

constexpr double pause = 400;  // ms, that don't end what somebody says

double VoiceClock() {
    const auto now = std::chrono::steady_clock::now().time_since_epoch();
    return std::chrono::duration<double, std::milli>(now).count();
}

}  // namespace

HeardVoices::~HeardVoices() {
    Listen(false);
}

void HeardVoices::TakeMembers(const std::vector<int32_t>& players) {
    const std::lock_guard lock(mutex_);
    members_ = {players.begin(), players.end()};
    std::erase_if(voices_, [this](auto& voice) {
        if (members_.contains(voice.first)) return false;
        Stop(voice.second);
        return true;
    });
}

void HeardVoices::Take(int32_t player, engine::ByteView said) {
    constexpr int32_t silent = 4;   // up to this level
    constexpr double moment = 100;  // ms: a single sound isn't speech yet
    std::optional<engine::VoiceFrame> frame = engine::VoiceFrame::Unpack(said);
    const std::lock_guard lock(mutex_);
    if (!frame || !members_.contains(player) || ignored_.contains(player)) return;
    const auto [place, is_new] = voices_.try_emplace(player);
    Voice& voice = place->second;
    if (is_new && is_on_) Play(voice);
    voice.level = frame->level;
    voice.heard = VoiceClock();
    if (voice.level > silent) {
        const double since = voice.heard - std::exchange(voice.loud, voice.heard);
        voice.talks = since < (voice.talks ? pause : moment);
    }
    if (voice.stream) voice.stream->Take(std::move(*frame));
}

void HeardVoices::Play(Voice& voice) const {
    voice.stream = std::make_shared<engine::VoiceStream>(VoiceClock);
    voice.number = engine::Mixer::Shared().Play(voice.stream, {.volume = volume_, .priority = 0});
}
void HeardVoices::Stop(const Voice& voice) {
    if (voice.stream) engine::Mixer::Shared().Stop(voice.number);
}

void HeardVoices::Listen(bool is_on) {
    const std::lock_guard lock(mutex_);
    if (std::exchange(is_on_, is_on) == is_on) return;
    for (auto& [player, voice] : voices_) {
        Stop(voice);
        voice.stream = nullptr;
        if (is_on) Play(voice);
    }
}

void HeardVoices::SetVolume(float volume) {
    const std::lock_guard lock(mutex_);
    if (std::exchange(volume_, volume) == volume) return;
    for (const auto& [player, voice] : voices_) {
        if (voice.stream) engine::Mixer::Shared().Change(voice.number, {.volume = volume_, .priority = 0});
    }
}

void HeardVoices::Ignore(int32_t player, bool is_ignored) {
    const std::lock_guard lock(mutex_);
    if (!is_ignored) return void(ignored_.erase(player));
    ignored_.insert(player);
    if (auto voice = voices_.extract(player)) Stop(voice.mapped());
}

std::set<int32_t> HeardVoices::Members() const {
    const std::lock_guard lock(mutex_);
    return members_;
}

std::set<int32_t> HeardVoices::Talkers() const {
    const std::lock_guard lock(mutex_);
    std::set<int32_t> talkers;
    for (const auto& [player, voice] : voices_) {
        if (voice.talks && VoiceClock() - voice.loud < pause) talkers.insert(player);
    }
    return talkers;
}

int32_t HeardVoices::LevelOf(int32_t player) const {
    const std::lock_guard lock(mutex_);
    const auto voice = voices_.find(player);
    return voice != voices_.end() && VoiceClock() - voice->second.heard < pause ? voice->second.level : 0;
}

}  // namespace game
