#include "app/chat/voice/said_voice.h"

#include <atomic>
#include <mutex>
#include <optional>
#include <string>
#include <utility>

#include "app/chat/voice/stand_in.h"
#include "engine/audio/live_microphone.h"
#include "engine/audio/mixer.h"
#include "engine/core/main_thread.h"
#include "engine/core/worker_pool.h"
#include "engine/io/device.h"
#include "engine/voice/voice_mouth.h"
#include "net/voice_line.h"

namespace game {

struct SaidVoice::Way {
    std::atomic<bool> is_open = false;
    std::atomic<float> volume = 1;
    std::mutex mutex;  // held while somebody says something, which takes no time
    tolvi::VoiceLine* line = nullptr;
};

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

struct SaidVoice::Device {
    // Makes it as he wants it by now. False when he can't have it.
    bool Follow(const std::shared_ptr<Way>& way, const std::string& file) {
        const std::lock_guard lock(mutex);
        if (!way->is_open) microphone = nullptr;
        if (!way->is_open || microphone) return true;
        const auto stand_in = StandIn(file);
        if (!stand_in) return false;
        const auto mouth = std::make_shared<Mouth>(way);
        microphone =
            std::make_unique<engine::LiveMicrophone>(*stand_in, [mouth](auto piece) { mouth->Hear(piece); });
        if (!microphone->Works()) microphone = nullptr;
        return microphone != nullptr;
    }
    // Waits for nobody who opens or closes it.
    bool HasGone() {
        const std::unique_lock lock(mutex, std::try_to_lock);
        return lock && microphone && !microphone->Works();
    }

    std::mutex mutex;  // held for up to a second
    std::unique_ptr<engine::LiveMicrophone> microphone;
};

SaidVoice::SaidVoice() : way_(std::make_shared<Way>()), device_(std::make_shared<Device>()) {}
SaidVoice::~SaidVoice() {
    SetLine(nullptr);
    CloseNow();
}

void SaidVoice::Open() {
    way_->is_open = is_open_ = true;
    Follow();
}
void SaidVoice::Close() {
    way_->is_open = is_open_ = false;
    Follow();
}
void SaidVoice::CloseNow() {
    way_->is_open = is_open_ = false;
    device_->Follow(way_, "");
}

bool SaidVoice::TakeRefusal() {
    if (device_->HasGone()) BeRefused();
    return std::exchange(is_refused_, false);
}

void SaidVoice::SetVolume(float volume) {
    way_->volume = volume;
}
void SaidVoice::SetLine(tolvi::VoiceLine* line) {
    const std::lock_guard lock(way_->mutex);
    way_->line = line;
}

void SaidVoice::Follow() {
    engine::WorkerPool::Shared().Post(
        [self = engine::Ref(this), way = way_, device = device_, file = engine::Device().microphone] {
            if (device->Follow(way, file)) return;
            engine::MainThread::Post([self] {
                if (self) self->BeRefused();
            });
        });
}

void SaidVoice::BeRefused() {
    if (!is_open_) return;
    Close();
    is_refused_ = true;
}

}  // namespace game
