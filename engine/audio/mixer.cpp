#include "engine/audio/mixer.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine {

namespace {

constexpr float volume_step = 1.0f / 240;     // a frame: from silence to full in 5 ms
constexpr float calming_step = 1.0f / 24000;  // the same, in half a second

}  // namespace

void Mixer::Voice::Approach(float volume) {
    heard += std::clamp(volume - heard, -volume_step, volume_step);
}

Mixer& Mixer::Shared() {
    static Mixer& mixer = *new Mixer;
    return mixer;
}

int64_t Mixer::Play(std::shared_ptr<const Sound> sound, const VoiceSettings& settings, double delay_seconds) {
    return Begin({std::move(sound), settings, std::max(0.0, delay_seconds) * rate, 0, settings.volume});
}

int64_t Mixer::Play(std::shared_ptr<SoundStream> stream, const VoiceSettings& settings) {
    return Begin({.settings = settings, .heard = settings.volume, .stream = std::move(stream)});
}

int64_t Mixer::Begin(Voice voice) {
    const std::lock_guard lock(mutex_);
    orders_.push_back({Order::Kind::Play, ++last_number_, std::move(voice)});
    return last_number_;
}

void Mixer::Change(int64_t voice, const VoiceSettings& settings) {
    const std::lock_guard lock(mutex_);
    orders_.push_back({Order::Kind::Change, voice, {nullptr, settings}});
}

void Mixer::Stop(int64_t voice) {
    const std::lock_guard lock(mutex_);
    const auto begins = [&](const Order& order) {
        return order.number == voice && order.kind == Order::Kind::Play;
    };
    // What has not begun never will. Without a device nobody takes the orders, so they must not pile up.
    const bool has_begun = std::none_of(orders_.begin(), orders_.end(), begins);
    std::erase_if(orders_, [&](const Order& order) { return order.number == voice; });
    if (has_begun) orders_.push_back({Order::Kind::Stop, voice, {}});
}

void Mixer::TakeOrders() {
    {
        const std::lock_guard lock(mutex_);
        taken_.swap(orders_);
    }
    for (Order& order : taken_) {
        if (order.kind == Order::Kind::Play) {
            voices_.emplace(order.number, std::move(order.voice));
        } else if (const auto found = voices_.find(order.number); found == voices_.end()) {
            continue;  // it has ended
        } else if (order.kind == Order::Kind::Stop) {
            found->second.is_stopped = true;
            if (found->second.delay >= 1) voices_.erase(found);
        } else {
            found->second.settings = order.voice.settings;
        }
    }
    taken_.clear();
}

void Mixer::Mix(std::span<float> frames) {
    TakeOrders();
    std::fill(frames.begin(), frames.end(), 0.0f);

    by_priority_.clear();
    for (const auto& [number, voice] : voices_) by_priority_.emplace_back(voice.settings.priority, number);
    std::sort(by_priority_.begin(), by_priority_.end());
    for (size_t i = 0; i < by_priority_.size(); ++i) {
        const auto found = voices_.find(by_priority_[i].second);
        Voice& voice = found->second;
        const float volume = i < most_heard && !voice.is_stopped ? voice.settings.volume : 0;
        if (voice.stream) AddStream(voice, volume, frames);
        const bool goes_on = voice.stream || AddVoice(voice, volume, frames);
        if (!goes_on || (voice.is_stopped && voice.heard == 0)) voices_.erase(found);
    }
    KeepInRange(frames);
    played_.Write(frames);
}

void Mixer::KeepInRange(std::span<float> frames) {
    constexpr float loudest = 0.98f;
    // From the end on, so that it's already softer when the loud part comes.
    gains_.resize(frames.size() / 2);
    float gain = 1;
    for (size_t i = gains_.size(); i-- > 0;) {
        const float peak = std::max(std::abs(frames[2 * i]), std::abs(frames[2 * i + 1]));
        gain = std::min(gain + volume_step, loudest / std::max(peak, loudest));
        gains_[i] = gain;
    }
    for (size_t i = 0; i < gains_.size(); ++i) {
        gain_ = std::min(gain_ + calming_step, gains_[i]);
        frames[2 * i] *= gain_;
        frames[2 * i + 1] *= gain_;
    }
}

bool Mixer::AddVoice(Voice& voice, float volume, std::span<float> frames) {
    const Sound& sound = *voice.sound;
    const size_t count = sound.Frames();
    if (count == 0) return false;
    const double step = static_cast<double>(sound.rate) / rate;
    const int right = sound.channels - 1;
    for (size_t i = 0; i + 1 < frames.size(); i += 2) {
        if (voice.delay >= 1) {
            --voice.delay;
            continue;
        }
        if (voice.position >= static_cast<double>(count)) {
            if (!voice.settings.loop) return false;
            voice.position = std::fmod(voice.position, static_cast<double>(count));
        }
        // Between two frames of the sound, as far as the mix stands between them.
        const auto here = static_cast<size_t>(voice.position);
        const size_t next = here + 1 < count ? here + 1 : voice.settings.loop ? 0 : here;
        const float part = static_cast<float>(voice.position - static_cast<double>(here));
        const auto sample = [&](int channel) {
            const float a = sound.samples[here * sound.channels + channel];
            const float b = sound.samples[next * sound.channels + channel];
            return (a + (b - a) * part) / 32768;
        };
        voice.Approach(volume);
        frames[i] += sample(0) * voice.heard;
        frames[i + 1] += sample(right) * voice.heard;
        voice.position += step;
    }
    return true;
}

// It goes on while it isn't heard, too: what is said in between is past.
void Mixer::AddStream(Voice& voice, float volume, std::span<float> frames) {
    said_.resize(frames.size() / 2);
    voice.stream->Read(said_);
    for (size_t i = 0; i < said_.size(); ++i) {
        voice.Approach(volume);
        frames[2 * i] += said_[i] * voice.heard;
        frames[2 * i + 1] += said_[i] * voice.heard;
    }
}

}  // namespace engine
