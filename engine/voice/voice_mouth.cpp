#include "engine/voice/voice_mouth.h"

#include <algorithm>
#include <opus.h>
#include <webrtc/modules/audio_processing/include/audio_processing.h>

#include "engine/core/error.h"

namespace engine {

struct VoiceMouth::State {
    EchoTap* played;
    std::unique_ptr<webrtc::AudioProcessing> cleaner;
    std::unique_ptr<OpusEncoder, void (*)(OpusEncoder*)> encoder{nullptr, &opus_encoder_destroy};
    std::vector<float> frame;
    uint32_t number = 0;
    bool is_silent = true;
};

VoiceMouth::VoiceMouth(EchoTap* played) : state_(std::make_unique<State>()) {
    state_->played = played;
    webrtc::Config config;
    config.Set<webrtc::ExtendedFilter>(new webrtc::ExtendedFilter(true));
    config.Set<webrtc::DelayAgnostic>(new webrtc::DelayAgnostic(true));
    config.Set<webrtc::ExperimentalAgc>(new webrtc::ExperimentalAgc(false));
    state_->cleaner.reset(webrtc::AudioProcessing::Create(config));
    state_->cleaner->high_pass_filter()->Enable(true);
    state_->cleaner->echo_cancellation()->Enable(true);
    state_->cleaner->noise_suppression()->Enable(true);
    int problem = 0;
    state_->encoder.reset(opus_encoder_create(48000, 1, OPUS_APPLICATION_VOIP, &problem));
    if (!state_->encoder) Throw(ErrorKind::Argument, "no voice can be coded");
}
VoiceMouth::~VoiceMouth() = default;

std::optional<VoiceFrame> VoiceMouth::Take(std::span<float> piece, float volume) {
    for (float& sample : piece) sample *= volume;
    const webrtc::StreamConfig one(48000, 1);
    float* samples = piece.data();
    state_->cleaner->set_stream_delay_ms(60);
    state_->cleaner->ProcessStream(&samples, one, one, &samples);
    return std::nullopt;
}

}  // namespace engine
