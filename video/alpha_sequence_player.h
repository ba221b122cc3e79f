#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "video/alpha_sequence.h"

namespace game {

// Keeps the mask of a film in step with its pictures. Problems are logged, and answered with false. One
// thread at a time.
class AlphaSequencePlayer {
  public:
    bool IsLoaded() const { return sequence_ != nullptr; }
    int FrameCount() const { return sequence_ ? sequence_->GetHeader().frameCount : 0; }
    float FrameRate() const { return sequence_ ? sequence_->GetHeader().frameRate : 0; }

    // A whole file. When it can't be read all stays as it was; when it's broken, or a part of another one is,
    // nothing is loaded any more.
    bool Load(const std::string& alphaFilePath);
    bool LoadFromBytes(const SharedBytes& sourceData, int64_t offset, int64_t size);
    void Unload() { Take(nullptr); }

    // To this time of the film: in seconds, or in 100 ns.
    void UpdateFrame(double videoTime);
    void UpdateFrame(int64_t stampTicks) { UpdateFrame(static_cast<double>(stampTicks) / 1e7); }
    // Whether all between two frames can be left out.
    bool NeedSeekToKeyFrame(int fromFrame, int toFrame) const;
    // Empty when nothing is loaded.
    const AlphaMask& GetAlphaTexture() const;

    // The masks of the next film, while the present one goes on: read now, and taken at once later.
    bool PrepareForNextAsync(const SharedBytes& sourceData, int64_t offset, int64_t size);
    bool CommitPrepared();
    void CancelPrepared() { prepared_ = nullptr; }

  private:
    bool Take(std::unique_ptr<AlphaSequence> sequence);

    std::unique_ptr<AlphaSequence> sequence_, prepared_;
    int last_decoded_frame_ = -1;
};

}  // namespace game
