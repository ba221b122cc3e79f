#pragma once

#include <memory>

#include "engine/core/ref.h"

namespace tolvi {
class VoiceLine;
}

namespace game {

// What the player says in a room, on its way out of the microphone. Main thread only.
class SaidVoice final : public engine::Referable {
  public:
    SaidVoice();
    ~SaidVoice();

    // Devices take up to a second, so others open and close them.
    void Open();
    void Close();     // nobody hears him any more
    void CloseNow();  // nor has the device anything to do any more
    bool IsOpen() const { return is_open_; }
    // True once: there is no microphone, or none any more, or others have it. It's closed again.
    bool TakeRefusal();
    void SetVolume(float volume);  // 1: as it is said
    // The one before isn't used from then on. Null: nobody is there.
    void SetLine(tolvi::VoiceLine* line);

  private:
    struct Way;
    struct Device;
    class Mouth;

    void Follow();
    void BeRefused();

    const std::shared_ptr<Way> way_;        // the microphone's thread has it, too
    const std::shared_ptr<Device> device_;  // and whoever opens it this one
    bool is_open_ = false;
    bool is_refused_ = false;
};

}  // namespace game
