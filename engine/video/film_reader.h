#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <string>

#include "engine/audio/audio_clip.h"
#include "engine/render/film_frame.h"

namespace engine {

// Reads the pictures of a film, one after the other: an MP4 file with H.264, up to 2048 x 2048, by its path
// or over HTTP. What else the file may hold or lead to is left alone. What is broken throws. One thread.
class FilmReader {
  public:
    static constexpr int longest_side = 2048;

    // While it waits for the network it ends as soon as `cancelled` is set, and throws.
    FilmReader(const std::string& source, const std::atomic<bool>& cancelled);
    ~FilmReader();
    FilmReader(const FilmReader&) = delete;

    // Decodes the next picture. False at the end of the film.
    bool Next();
    // Of that picture, in 100 ns; it never goes back.
    int64_t End() const;
    // Writes the pixels of that picture, opaque.
    void Paint(FilmFrame& frame) const;
    // The next picture is the first one again.
    void Rewind();

    // All that is heard in the film (AAC or MP3), at most two minutes. Null when it's silent.
    static std::shared_ptr<const Sound> ReadSound(const std::string& source,
                                                  const std::atomic<bool>& cancelled);

  private:
    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace engine
