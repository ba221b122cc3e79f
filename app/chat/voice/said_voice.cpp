#include "app/chat/voice/said_voice.h"

#include <atomic>
#include <mutex>
#include <optional>
#include <string>
#include <utility>

#include "engine/audio/live_microphone.h"
#include "engine/audio/mixer.h"
#include "engine/core/main_thread.h"
#include "engine/core/worker_pool.h"
#include "engine/io/device.h"
#include "engine/io/files.h"
#include "engine/voice/voice_mouth.h"
#include "net/voice_line.h"

namespace game {

using engine::LiveMicrophone;

struct SaidVoice::Way {
    std::atomic<bool> is_open = false;
    std::atomic<float> volume = 1;
    std::mutex mutex;  // held while somebody says something, which takes no time
    tolvi::VoiceLine* line = nullptr;
};

namespace {

std::shared_ptr<const engine::Sound> StandIn(const std::string& file) {
    constexpr int longest = 60;  // seconds
    const std::optional<engine::Bytes> sound = engine::ReadFile(file);
    return sound ? engine::DecodeSound(*sound, longest) : nullptr;
}

}  // namespace

// On the microphone's thread.
class SaidVoice::Mouth {
  public:
    explicit Mouth(std::shared_ptr<Way> way) : way_(std::move(way)) {}

    void Hear(std::span<float> piece) {
        if (!mouth_) mouth_.emplace(&engine::Mixer::Shared().Played());
        const std::optional<engine::VoiceFrame> frame = mouth_->Take(piece, way_->volume);
        if (!frame || !way_->is_open) return;
        const std::lock_guard lock(way_->mutex);
        if (way_->line) way_->line->Say(frame->Pack());
    }

  private:
    const std::shared_ptr<Way> way_;
    // Made when the device hears something: frames are numbered from then on.
    std::optional<engine::VoiceMouth> mouth_;
};

SaidVoice::SaidVoice() : way_(std::make_shared<Way>()) {}
SaidVoice::~SaidVoice() {
    SetLine(nullptr);
}

void SaidVoice::Open() {
    way_->is_open = is_open_ = true;
    Follow();
}
void SaidVoice::Close() {
    way_->is_open = is_open_ = false;
    Follow();
}

void SaidVoice::SetVolume(float volume) {
    way_->volume = volume;
}
void SaidVoice::SetLine(tolvi::VoiceLine* line) {
    const std::lock_guard lock(way_->mutex);
    way_->line = line;
}

// One after the other: some devices open only once.
void SaidVoice::Follow() {
    if (is_changing_ || is_open_ == (microphone_ != nullptr)) return;
    is_changing_ = true;
    engine::WorkerPool::Shared().Post([self = engine::Ref(this), way = way_, is_open = is_open_,
                                       file = engine::Device().microphone,
                                       before = std::exchange(microphone_, nullptr)]() mutable {
        before = nullptr;
        std::shared_ptr<LiveMicrophone> opened;
        if (is_open) {
            const auto mouth = std::make_shared<Mouth>(way);
            opened =
                std::make_shared<LiveMicrophone>(StandIn(file), [mouth](auto piece) { mouth->Hear(piece); });
        }
        engine::MainThread::Post([self, opened] {
            if (self) self->TakeMicrophone(opened);
        });
    });
}

void SaidVoice::TakeMicrophone(std::shared_ptr<LiveMicrophone> microphone) {
    is_changing_ = false;
    const bool is_refused = microphone && !microphone->Works();
    if (!is_refused) microphone_ = std::move(microphone);
    if (!is_refused || !is_open_) return Follow();
    Close();
    is_refused_ = true;
}

}  // namespace game
