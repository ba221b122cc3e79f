#pragma once

#include <string>

#include "engine/core/bytes.h"
#include "engine/core/callback.h"

namespace game {

// A picture of the player's own, as others get it: a JPEG no larger than they need it, without the place
// where it was taken. Nothing for a file that is no picture. Another thread reads it; the answer comes on the
// main thread.
void ReadPhotoToSend(const std::string& path, const engine::Callback<void(const engine::Bytes& file)>& done);

}  // namespace game
