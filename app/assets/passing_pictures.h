#pragma once

#include "base/singleton.h"
#include "base/storage/file_cache_manager.h"

namespace game {

// The device's copies of pictures that are looked at in passing: photos and faces of other players, notices,
// moving emojis. There is no end of them, so the oldest go.
class PassingPictures : public tolvi::Singleton<PassingPictures>, public tolvi::DefaultFileCacheManager {
  public:
    PassingPictures() : DefaultFileCacheManager("cache_pictures") {}
    // Nobody waits for the disk.
    static void TidyUp();
};

}  // namespace game
