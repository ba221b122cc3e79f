#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <optional>
#include <random>
#include <span>
#include <vector>

#include "engine/voice/voice_mouth.h"
#include "engine/voice/voice_stream.h"
#include "tests/support/made_up_voice.h"
#include "tools/far_end/lossy_link.h"

namespace test {

struct Network {
    far_end::LossyLink::Faults faults;
    double drift = 0;    // how much slower the other one's clock is
    int standstill = 0;  // ms without anything, every five seconds
};

using SaidFrames = std::vector<std::optional<engine::VoiceFrame>>;

// What a microphone's pieces become, without echo. The voice is cleaned.
inline SaidFrames Say(std::span<float> voice) {
    engine::VoiceMouth mouth(nullptr);
    SaidFrames frames;
    for (size_t at = 0; at + 960 <= voice.size(); at += 960) {
        mouth.Take(voice.subspan(at, 480), 1);
        frames.push_back(mouth.Take(voice.subspan(at + 480, 480), 1));
    }
    return frames;
}

// What another one hears of it, in simulated time: the first sample at the moment when the first was said.
inline std::vector<float> Hear(const SaidFrames& said, const Network& network) {
    constexpr size_t piece = 512;  // of the device, which plays one while the next one is made
    double now = 0;
    engine::VoiceStream stream([&] { return now; });
    far_end::LossyLink link(8, network.faults);
    std::mt19937 random(3);
    std::vector<float> heard(piece);
    const double frame_time = engine::VoiceFrame::milliseconds * (1 + network.drift);
    size_t sent = 0;
    for (int64_t time = 0; time < static_cast<int64_t>(said.size()) * 20; ++time) {
        now = static_cast<double>(time);
        for (; static_cast<double>(sent + 1) * frame_time <= now && sent < said.size(); ++sent)
            if (said[sent]) link.Send(said[sent]->Pack(), time);
        while (time % 5000 >= network.standstill) {
            const auto datagram = link.Receive(time);
            if (!datagram) break;
            if (const auto frame = engine::VoiceFrame::Unpack(*datagram)) stream.Take(*frame);
        }
        const double due = static_cast<double>(heard.size() - piece) * 1000 / voice_rate;
        now += 0.25 * static_cast<double>(random() % 9);  // it isn't punctual
        if (due > now) continue;
        heard.resize(heard.size() + piece);
        stream.Read(std::span(heard).last(piece));
    }
    return heard;
}

struct Quality {
    double delay = 0;  // ms, from mouth to ear, of the middle one of all pieces
    double late = 0;   // the same, of 95 in 100
    double alike = 0;  // on average
    int holes = 0;     // of 10 ms
};

// Of what was said aloud, after the first two seconds.
inline Quality Judge(std::span<const float> said, std::span<const float> heard) {
    constexpr size_t length = 4800, most_delay = 14400, hole = 480;
    constexpr double aloud = 1e-3;
    Quality quality;
    std::vector<double> delays;
    for (size_t at = size_t{2} * voice_rate; at + length + most_delay <= std::min(said.size(), heard.size());
         at += length) {
        const std::span<const float> piece = said.subspan(at, length);
        if (Energy(piece) < aloud) continue;
        const Likeness found = FindVoice(piece, heard.subspan(at, most_delay));
        delays.push_back(static_cast<double>(found.at) * 1000 / voice_rate);
        quality.alike += found.alike;
        for (size_t i = 0; i + hole <= length; i += hole) {
            const double expected = Energy(piece.subspan(i, hole));
            quality.holes +=
                expected > aloud && Energy(heard.subspan(at + found.at + i, hole)) < expected / 30;
        }
    }
    if (delays.empty()) return {};
    quality.alike /= static_cast<double>(delays.size());
    std::ranges::sort(delays);
    quality.delay = delays[delays.size() / 2];
    quality.late = delays[delays.size() * 95 / 100];
    return quality;
}

}  // namespace test
