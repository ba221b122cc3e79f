#include "engine/voice/voice_stream.h"

#include <algorithm>
#include <cmath>
#include <mutex>
#include <opus.h>
#include <utility>

#include "engine/audio/mixer.h"
#include "engine/core/error.h"
#include "engine/voice/voice_arrivals.h"
#include "engine/voice/voice_pace.h"
#include "engine/voice/voice_piece.h"

namespace engine {

namespace {

OpusDecoder* MakeDecoder() {
    int problem = 0;
    OpusDecoder* const decoder = opus_decoder_create(Mixer::rate, 1, &problem);
    if (!decoder) Throw(ErrorKind::Argument, "no voice can be decoded");
    return decoder;
}

}  // namespace

struct VoiceStream::State {
    std::function<double()> milliseconds;

    std::mutex mutex;  // held only to put a frame in, or to take one out
    VoiceArrivals arrivals;

    // ---- the mixing thread
    enum class Next {
        Frame,
        Copy,   // it's lost, but the one behind it has a rough copy
        Guess,  // of what he says, by what he has said
        Silence,
    };
    bool speaks = false;
    int64_t next = 0;  // the place of the frame that is heard next
    int guessed = 0;   // pieces in a row, since nothing was there
    Bytes opus;        // of the next one
    double target = 0;
    VoicePace pace;
    VoicePiece piece;
    std::unique_ptr<OpusDecoder, void (*)(OpusDecoder*)> decoder{MakeDecoder(), &opus_decoder_destroy};

    void DropOld(double now);
    size_t Begin(size_t count, double now);
    Next TakeNext(double now);
    void Decode(Next what);
    bool Continue(double now);
};

VoiceStream::VoiceStream(std::function<double()> milliseconds) : state_(new State{std::move(milliseconds)}) {
    state_->opus.reserve(VoiceFrame::most_bytes);
}
VoiceStream::~VoiceStream() = default;

void VoiceStream::Take(VoiceFrame frame) {
    const std::lock_guard lock(state_->mutex);
    state_->arrivals.Take(std::move(frame), state_->milliseconds());
}

void VoiceStream::Read(std::span<float> samples) {
    const double now = state_->milliseconds();
    size_t done = state_->speaks ? 0 : state_->Begin(samples.size(), now);
    std::fill_n(samples.begin(), done, 0.0f);
    while (done < samples.size()) {
        if (state_->piece.Empty() && !state_->Continue(now)) {
            std::fill(samples.begin() + static_cast<ptrdiff_t>(done), samples.end(), 0.0f);
            return;
        }
        done += state_->piece.Read(samples.subspan(done));
    }
}

// What nobody has listened to, or the network has held back for long.
void VoiceStream::State::DropOld(double now) {
    constexpr double old = 200;  // ms
    while (!arrivals.Empty() && now - arrivals.Earliest(arrivals.First().place) > arrivals.Target() + old)
        arrivals.RemoveFirst();
}

// He begins when his first frame is due, between two samples, too. Answers how many are still silent.
size_t VoiceStream::State::Begin(size_t count, double now) {
    const std::lock_guard lock(mutex);
    DropOld(now);
    if (arrivals.Empty()) return count;
    const double due = arrivals.Earliest(arrivals.First().place) + arrivals.Target() - now;
    const double silent = std::clamp(due * Mixer::rate / 1000, 0.0, static_cast<double>(count));
    speaks = silent < static_cast<double>(count);
    if (speaks) {
        next = arrivals.First().place;
        guessed = 0;
        pace.Begin();
    }
    return static_cast<size_t>(silent);
}

VoiceStream::State::Next VoiceStream::State::TakeNext(double now) {
    constexpr int most_guessed = 5;  // frames: then they sound odd
    const std::lock_guard lock(mutex);
    DropOld(now);
    while (!arrivals.Empty() && arrivals.First().place < next) arrivals.RemoveFirst();
    if (arrivals.Empty()) return ++guessed > most_guessed ? Next::Silence : Next::Guess;
    VoiceArrivals::Arrival& first = arrivals.First();
    // What was guessed stood for what is missing.
    next += std::min<int64_t>(std::exchange(guessed, 0), first.place - next);
    if (first.place - next > most_guessed) next = first.place;
    pace.Note(now - arrivals.Earliest(next));
    target = arrivals.Target();
    const int64_t missing = first.place - next++;
    if (missing > 1) return Next::Guess;
    opus = first.opus;  // without new memory, as the device waits
    if (missing == 1) return Next::Copy;
    arrivals.RemoveFirst();
    return Next::Frame;
}

void VoiceStream::State::Decode(Next what) {
    const std::span<float, VoiceFrame::samples> samples = piece.Renew();
    const bool guesses = what == Next::Guess;
    const int count = opus_decode_float(decoder.get(), guesses ? nullptr : opus.data(),
                                        guesses ? 0 : static_cast<opus_int32>(opus.size()), samples.data(),
                                        static_cast<int>(samples.size()), what == Next::Copy);
    bool is_sound = count == static_cast<int>(samples.size());
    for (float& sample : samples) {
        is_sound = is_sound && std::isfinite(sample);
        sample = std::clamp(sample, -1.0f, 1.0f);
    }
    if (is_sound) return;
    // Others may send anything, and the decoder builds on what it has said before.
    std::ranges::fill(samples, 0.0f);
    opus_decoder_ctl(decoder.get(), OPUS_RESET_STATE);
}

// 20 ms more. False: he is silent.
bool VoiceStream::State::Continue(double now) {
    const Next what = TakeNext(now);
    speaks = what != Next::Silence;
    if (!speaks) return false;
    Decode(what);
    if (what == Next::Frame) pace.Correct(piece, target);
    return true;
}

}  // namespace engine
