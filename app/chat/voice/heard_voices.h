#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <vector>

#include "engine/core/bytes.h"
#include "engine/voice/voice_stream.h"

namespace game {

// What the others in a room say, on its way into the speakers. Any thread.
class HeardVoices {
  public:
    HeardVoices() = default;
    ~HeardVoices();
    HeardVoices(const HeardVoices&) = delete;

    // All who are there, the player himself too. Only these are heard.
    void TakeMembers(const std::vector<int32_t>& players);
    void Take(int32_t player, engine::ByteView said);

    void Listen(bool is_on);
    void SetVolume(float volume);  // 1: as it was said
    void Ignore(int32_t player, bool is_ignored);

    std::set<int32_t> Members() const;
    std::set<int32_t> Talkers() const;
    int32_t LevelOf(int32_t player) const;  // 0 to 200

  private:
    struct Voice {
        std::shared_ptr<engine::VoiceStream> stream;  // null: nobody listens
        int64_t number = 0;                           // of the mixer
        int32_t level = 0;
        double heard = 0;    // when his last frame has come, in ms
        double loud = 0;     // and his last one that is more than noise
        bool talks = false;  // until some time after that
    };

    void Play(Voice& voice) const;
    static void Stop(const Voice& voice);

    mutable std::mutex mutex_;
    std::map<int32_t, Voice> voices_;
    std::set<int32_t> members_, ignored_;
    bool is_on_ = false;
    float volume_ = 1;
};

}  // namespace game
