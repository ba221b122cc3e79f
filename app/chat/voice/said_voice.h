#pragma once

#include <memory>
#include <utility>

#include "engine/core/ref.h"

namespace engine {
class LiveMicrophone;
}
namespace tolvi {
class VoiceLine;
}

namespace game {

// What the player says in a room, on its way out of the microphone. Devices take up to a second to open, so
// others do that. Main thread only.
class SaidVoice final : public engine::Referable {
  public:
    SaidVoice();
    ~SaidVoice();

    void Open();
    void Close();  // nobody hears him any more, whenever the device itself is closed
    bool IsOpen() const { return is_open_; }
    // True once: there is no microphone, or others have it. It's closed again.
    bool TakeRefusal() { return std::exchange(is_refused_, false); }
    void SetVolume(float volume);  // 1: as it is said
    // The one before isn't used from then on. Null: nobody is there.
    void SetLine(tolvi::VoiceLine* line);

  private:
    struct Way;
    class Mouth;

    void Follow();
    void TakeMicrophone(std::shared_ptr<engine::LiveMicrophone> microphone);

    const std::shared_ptr<Way> way_;  // the microphone's thread has it, too
    bool is_open_ = false;            // as he wants it
    bool is_changing_ = false;        // the device is being opened or closed
    bool is_refused_ = false;
    std::shared_ptr<engine::LiveMicrophone> microphone_;
};

}  // namespace game
