/*
 * Finds the mask that belongs to a moment of the film. A sequence is opened from a whole file or
 * from a part of shared bytes, and Take makes it the current one. From then on UpdateFrame turns a
 * time into a frame number and decodes forward until the newest mask is that frame's. A second
 * sequence can be opened beside the current one and swapped in later.
 */
#include "video/alpha_sequence_player.h"

#include <algorithm>
#include <cmath>

#include "engine/core/error.h"
#include "engine/core/log.h"
#include "engine/io/files.h"

namespace game {

using engine::LogError;
using engine::LogWarning;

namespace {

// With its first mask. Null when it's broken.
std::unique_ptr<AlphaSequence> Open(const SharedBytes& data, int64_t offset, int64_t size) {
    try {
        auto sequence = std::make_unique<AlphaSequence>(data, offset, size);
        // Take counts on this: it sets the last decoded frame to 0 without decoding anything.
        sequence->DecodeFrame(0);
        return sequence;
    } catch (const engine::Error& error) {
        LogError("[AlphaSeq] ", error.what());
        return nullptr;
    }
}

bool LiesWithin(const SharedBytes& data, int64_t offset, int64_t size) {
    // Subtracting the offset, rather than adding it to the size, keeps big numbers from
    // overflowing. With 100 bytes and offset 90, a size of 10 passes and 11 doesn't.
    return data && offset >= 0 && size > 0 && size <= static_cast<int64_t>(data->size()) - offset;
}

}  // namespace

bool AlphaSequencePlayer::Load(const std::string& alphaFilePath) {
    if (!engine::FileExists(alphaFilePath)) {
        LogWarning("[AlphaSeq] File not found: ", alphaFilePath);
        return false;
    }
    std::optional<engine::Bytes> file = engine::ReadFile(alphaFilePath);
    if (!file) {
        LogError("[AlphaSeq] Failed to read file: ", alphaFilePath);
        return false;
    }
    const auto size = static_cast<int64_t>(file->size());
    return Take(Open(std::make_shared<const engine::Bytes>(*std::move(file)), 0, size));
}

bool AlphaSequencePlayer::LoadFromBytes(const SharedBytes& sourceData, int64_t offset, int64_t size) {
    if (!LiesWithin(sourceData, offset, size)) {
        LogWarning("[AlphaSeq] Invalid parameters for LoadFromBytes");
        return false;
    }
    return Take(Open(sourceData, offset, size));
}

bool AlphaSequencePlayer::Take(std::unique_ptr<AlphaSequence> sequence) {
    sequence_ = std::move(sequence);
    last_decoded_frame_ = sequence_ ? 0 : -1;
    return sequence_ != nullptr;
}

void AlphaSequencePlayer::UpdateFrame(double videoTime) {
    if (!sequence_) return;
    // Times are rounded somewhere on their way, and a frame too early is a mask too late.
    constexpr double tolerance = 0.01;
    // At 30 frames a second, 0.0999 s gives 2.997, and 3.007 with the tolerance, so frame 3. An
    // infinite time, or one that is no number, counts as frame 0.
    const double frame = std::isfinite(videoTime) ? std::floor(FrameRate() * videoTime + tolerance) : 0;
    // Clamped while still a double, because a huge one wouldn't fit into an int.
    const int target = static_cast<int>(std::clamp(frame, 0.0, static_cast<double>(FrameCount() - 1)));
    if (target == last_decoded_frame_) return;
    if (target < last_decoded_frame_ || NeedSeekToKeyFrame(last_decoded_frame_, target)) {
        const int group = sequence_->GetHeader().gopSize;
        // With groups of 30, frame 70 is reached from 60: that one is decoded here, 61 to 70 by
        // the loop below.
        last_decoded_frame_ = target / group * group;
        sequence_->DecodeFrame(last_decoded_frame_);
    }
    while (last_decoded_frame_ < target) sequence_->DecodeFrame(++last_decoded_frame_);
}

bool AlphaSequencePlayer::NeedSeekToKeyFrame(int fromFrame, int toFrame) const {
    if (fromFrame < 0 || !sequence_) return true;
    const int group = sequence_->GetHeader().gopSize;
    return fromFrame / group != toFrame / group;
}

// The reference points into the current sequence, so it must not be kept once another is taken.
const AlphaMask& AlphaSequencePlayer::GetAlphaTexture() const {
    static const AlphaMask none;
    return sequence_ ? sequence_->Newest() : none;
}

bool AlphaSequencePlayer::PrepareForNextAsync(const SharedBytes& sourceData, int64_t offset, int64_t size) {
    prepared_ = nullptr;
    if (!LiesWithin(sourceData, offset, size)) {
        LogWarning("[AlphaSeq] Invalid parameters for PrepareForNextAsync");
        return false;
    }
    prepared_ = Open(sourceData, offset, size);
    return prepared_ != nullptr;
}

bool AlphaSequencePlayer::CommitPrepared() {
    // Moving leaves prepared_ null: a second call answers false and keeps the current sequence.
    return prepared_ && Take(std::move(prepared_));
}

}  // namespace game
