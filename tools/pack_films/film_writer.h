#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/audio/audio_clip.h"
#include "engine/core/bytes.h"
#include "engine/render/image.h"

namespace game {

struct FilmPlan {
    int width = 0, height = 0;  // even
    int rate = 30;              // pictures a second
    int count = 0;              // of pictures
    std::function<engine::Image(int index)> draw;
    std::shared_ptr<const engine::Sound> sound;  // or none
    int quality = 26;                            // of x264: 0 is the best
};

// An MP4 with H.264, whose index comes first. Equal plans give equal files. Throws when this machine has no
// encoder, or the disk refuses: it's written below a folder for a moment.
engine::Bytes WriteFilm(const FilmPlan& plan, const std::string& folder);

}  // namespace game
