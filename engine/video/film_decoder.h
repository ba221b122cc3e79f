#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/audio/audio_clip.h"
#include "engine/render/film_frame.h"

namespace engine {

// Plays a film on a thread of its own, a few pictures ahead of who shows it. Where the processor has no time,
// pictures are left out. Times are in 100 ns, since the beginning of the first round. Main thread only.
class FilmDecoder {
  public:
    struct Film {
        std::string source;
        bool with_sound = false;
        // Has the last word on each picture, on the film's thread, which may outlive the decoder for a
        // moment.
        std::function<void(FilmFrame&)> finish;
    };
    enum class State { Opening, Open, Failed };

    explicit FilmDecoder(Film film);
    // Never waits, not even for a server that says nothing.
    ~FilmDecoder();
    FilmDecoder(const FilmDecoder&) = delete;

    // Open as soon as there is the first picture. It can fail later, too.
    State Status() const;
    std::string Problem() const;
    std::shared_ptr<const Sound> HeardSound() const;  // once it's open

    // At its end it begins anew, or waits there until it's to go on.
    void SetLooping(bool looping);
    // Back to the beginning of the first round.
    void Rewind();
    // The picture for this time, if there is a new one. Who has patience gets the right one, however long it
    // takes.
    std::shared_ptr<const FilmFrame> Take(int64_t now, bool waits = false);
    void AwaitOpening() const;
    // How long a round takes. 0 while its end hasn't been seen.
    int64_t Length() const;

  private:
    struct Work;
    std::shared_ptr<Work> work_;
};

}  // namespace engine
