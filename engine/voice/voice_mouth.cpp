#include "engine/voice/voice_mouth.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <opus.h>
#include <webrtc/modules/audio_processing/include/audio_processing.h>

#include "engine/audio/mixer.h"
#include "engine/core/error.h"

namespace engine {

namespace {

constexpr size_t piece_samples = VoiceFrame::samples / 2;

std::unique_ptr<webrtc::AudioProcessing> MakeCleaner(bool hears_speakers) {
    webrtc::Config config;
    // Nobody knows how long it takes from the mixer through the air and back: it finds that out. More than
    // 160 ms take it 15 seconds.
    config.Set<webrtc::ExtendedFilter>(new webrtc::ExtendedFilter(true));
    config.Set<webrtc::DelayAgnostic>(new webrtc::DelayAgnostic(true));
    config.Set<webrtc::ExperimentalAgc>(new webrtc::ExperimentalAgc(false));  // would turn the device's knob
    std::unique_ptr<webrtc::AudioProcessing> cleaner(webrtc::AudioProcessing::Create(config));
    if (!cleaner) Throw(ErrorKind::Argument, "no voice can be cleaned");
    cleaner->high_pass_filter()->Enable(true);
    // Stronger ones eat the player's own voice while a friend speaks.
    cleaner->echo_cancellation()->set_suppression_level(webrtc::EchoCancellation::kLowSuppression);
    cleaner->echo_cancellation()->Enable(hears_speakers);
    cleaner->noise_suppression()->set_level(webrtc::NoiseSuppression::kModerate);
    cleaner->noise_suppression()->Enable(true);
    // All are about as loud, whatever their microphones are.
    webrtc::GainControl& gain = *cleaner->gain_control();
    gain.set_mode(webrtc::GainControl::kAdaptiveDigital);
    gain.set_target_level_dbfs(6);
    gain.set_compression_gain_db(9);
    gain.enable_limiter(true);
    gain.Enable(true);
    return cleaner;
}

OpusEncoder* MakeEncoder() {
    int problem = 0;
    OpusEncoder* const encoder = opus_encoder_create(Mixer::rate, 1, OPUS_APPLICATION_VOIP, &problem);
    if (!encoder) Throw(ErrorKind::Argument, "no voice can be coded");
    // Below 24 kbit/s no frame has a copy of the one before, which mends what the network loses.
    opus_encoder_ctl(encoder, OPUS_SET_BITRATE(32000));
    opus_encoder_ctl(encoder, OPUS_SET_INBAND_FEC(1));
    opus_encoder_ctl(encoder, OPUS_SET_PACKET_LOSS_PERC(10));
    opus_encoder_ctl(encoder, OPUS_SET_DTX(1));
    opus_encoder_ctl(encoder, OPUS_SET_COMPLEXITY(5));
    return encoder;
}

// Numbers tell the time, so that they fit what the others know when the microphone is opened again.
uint32_t NumberOfNow() {
    const std::chrono::duration<double, std::milli> now = std::chrono::steady_clock::now().time_since_epoch();
    return static_cast<uint32_t>(static_cast<uint64_t>(now.count() / VoiceFrame::milliseconds));
}

}  // namespace

struct VoiceMouth::State {
    EchoTap* played;
    std::unique_ptr<webrtc::AudioProcessing> cleaner = MakeCleaner(played != nullptr);
    std::unique_ptr<OpusEncoder, void (*)(OpusEncoder*)> encoder{MakeEncoder(), &opus_encoder_destroy};
    std::array<float, VoiceFrame::samples> said;
    bool has_half = false;
    uint32_t number = NumberOfNow();
    bool was_silent = true;

    void Clean(std::span<float> piece);
    std::optional<VoiceFrame> Code();
};

VoiceMouth::VoiceMouth(EchoTap* played) : state_(new State{played}) {
    // What was played before makes no echo any more.
    std::array<float, piece_samples> past;
    while (played && played->Read(past)) continue;
}
VoiceMouth::~VoiceMouth() = default;

std::optional<VoiceFrame> VoiceMouth::Take(std::span<float> piece, float volume) {
    if (piece.size() != piece_samples) Throw(ErrorKind::Argument, "a piece of a voice has 10 ms");
    state_->Clean(piece);
    for (float& sample : piece) sample = std::clamp(sample * volume, -1.0f, 1.0f);
    const bool is_second = std::exchange(state_->has_half, !state_->has_half);
    std::copy(piece.begin(), piece.end(), state_->said.begin() + (is_second ? piece_samples : 0));
    return is_second ? state_->Code() : std::nullopt;
}

void VoiceMouth::State::Clean(std::span<float> piece) {
    constexpr int usual_delay = 60;  // ms, until it has found the real one
    const webrtc::StreamConfig one(Mixer::rate, 1);
    std::array<float, piece_samples> speakers;
    float* heard = speakers.data();
    while (played && played->Read(speakers)) cleaner->ProcessReverseStream(&heard, one, one, &heard);
    float* samples = piece.data();
    cleaner->set_stream_delay_ms(usual_delay);
    cleaner->ProcessStream(&samples, one, one, &samples);
}

std::optional<VoiceFrame> VoiceMouth::State::Code() {
    float peak = 0;
    for (const float sample : said) peak = std::max(peak, std::abs(sample));
    VoiceFrame frame{.number = number++, .begins = was_silent, .opus = Bytes(VoiceFrame::most_bytes)};
    frame.level = static_cast<uint8_t>(std::lround(peak * VoiceFrame::loudest));
    const opus_int32 size = opus_encode_float(encoder.get(), said.data(), VoiceFrame::samples,
                                              frame.opus.data(), static_cast<opus_int32>(frame.opus.size()));
    // In a pause the coder still tells now and then of the noise around him, which would be heard as puffs.
    opus_int32 pauses = 0;
    opus_encoder_ctl(encoder.get(), OPUS_GET_IN_DTX(&pauses));
    was_silent = pauses || size <= static_cast<opus_int32>(VoiceFrame::silent_bytes);  // or an error
    if (was_silent) return std::nullopt;
    frame.opus.resize(static_cast<size_t>(size));
    return frame;
}

}  // namespace engine
