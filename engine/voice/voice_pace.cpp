#include "engine/voice/voice_pace.h"

namespace engine {

void VoicePace::Note(double delay) {
    constexpr int window = 25;  // frames: half a second
    if (++noted_ % window == 0) {
        before_ = recent_;
        recent_ = unknown;
    }
    recent_ = std::min(recent_, delay);
}

void VoicePace::Correct(VoicePiece& piece, double target) {
    constexpr int known_after = 8;                    // frames
    constexpr double most_above = 6, most_below = 3;  // ms: less isn't worth a change
    constexpr double far_above = 60, far_below = 20;
    constexpr int usual_rest = 2;
    if (noted_ < known_after) return;
    if (rest_ > 0) {
        --rest_;
        return;
    }
    const double off = std::min(recent_, before_) - target;
    if (off <= most_above && off >= -most_below) return;
    const double change = off > 0 ? piece.Shorten(off > far_above) : piece.Lengthen();
    if (change == 0) return;
    recent_ += change;
    before_ += change;
    if (off < far_above && off > -far_below) rest_ = usual_rest;
}

}  // namespace engine
