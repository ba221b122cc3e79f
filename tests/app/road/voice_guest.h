#pragma once

#include <algorithm>
#include <array>
#include <chrono>
#include <cstdint>
#include <memory>
#include <mutex>
#include <optional>
#include <span>
#include <utility>
#include <vector>

#include "engine/audio/mixer.h"
#include "engine/voice/voice_mouth.h"
#include "engine/voice/voice_stream.h"
#include "net/messages/shared.h"
#include "net/messages/voice.h"
#include "net/voice_line.h"
#include "tests/support/guest.h"
#include "tests/support/made_up_voice.h"

namespace game {

// Tells how many pieces of 10 ms have become due since the last call.
class PiecesDue {
  public:
    int Take() {
        const auto now = std::chrono::steady_clock::now();
        const auto pieces = static_cast<int>((now - taken_) / piece);
        taken_ += pieces * piece;
        return pieces;
    }

  private:
    static constexpr std::chrono::milliseconds piece{10};
    std::chrono::steady_clock::time_point taken_ = std::chrono::steady_clock::now();
};

// What somebody has heard lately, and whether it's like what another one says again and again.
class HeardSound {
  public:
    void Add(std::span<const float> piece) {
        heard_.insert(heard_.end(), piece.begin(), piece.end());
        silence_ = test::Energy(piece) < 1e-8 ? silence_ + piece.size() : 0;
    }
    // Looks now and then, at what has come since.
    bool IsLike(std::span<const float> said) {
        constexpr size_t enough = test::voice_rate / 4, tenth = test::voice_rate / 10;
        if (heard_.size() >= enough) {
            const std::span<const float> latest = std::span(heard_).last(tenth);
            if (test::Energy(latest) > 1e-5) alike_ = std::max(alike_, test::FindVoice(latest, said).alike);
            heard_.clear();
        }
        return alike_ > 0.8;
    }
    double BestLikeness() const { return alike_; }
    // For longer than anybody pauses in his speech.
    bool IsOver() const { return silence_ > test::voice_rate * 3 / 2; }

  private:
    std::vector<float> heard_;
    double alike_ = 0;
    size_t silence_ = 0;  // samples
};

// A player without a client who speaks in a room, and hears the others.
class VoiceGuest {
  public:
    VoiceGuest(Guest& guest, int32_t room, std::vector<float> voice) : said(std::move(voice)) {
        const auto pass =
            guest.Ask(C2S_MESSAGE_TYPE::VOICE_PASS, S2C_MESSAGE_TYPE::VOICE_PASS, {.int_value = room});
        line_ = std::make_unique<tolvi::VoiceLine>(
            pass.address, static_cast<uint32_t>(pass.ticket), pass.key,
            tolvi::VoiceLink::Events{.members = [](const auto&) {},
                                     .heard =
                                         [this](int32_t, engine::ByteView said) {
                                             if (auto frame = engine::VoiceFrame::Unpack(said))
                                                 stream_.Take(std::move(*frame));
                                         }});
    }

    // 10 ms more of his life.
    void GoOn() {
        std::array<float, 480> piece;
        for (float& sample : piece) sample = said[std::exchange(at_, (at_ + 1) % said.size())];
        if (const auto frame = mouth_.Take(piece, 1)) line_->Say(frame->Pack());
        stream_.Read(piece);
        heard.Add(piece);
    }

    const std::vector<float> said;
    HeardSound heard;

  private:
    static double Now() {
        const auto now = std::chrono::steady_clock::now().time_since_epoch();
        return std::chrono::duration<double, std::milli>(now).count();
    }

    size_t at_ = 0;
    engine::VoiceMouth mouth_{nullptr};
    engine::VoiceStream stream_{Now};
    std::unique_ptr<tolvi::VoiceLine> line_;  // ends first
};

}  // namespace game
