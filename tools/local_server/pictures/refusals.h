#pragma once

#include "tools/local_server/refusals.h"

namespace game::refused {

constexpr Refused PictureTooLarge{2120};
constexpr Refused NoPicture{2121};  // but some other file
constexpr Refused TooManyPictures{2122};
constexpr Refused NoSuchPicture{2123};

}  // namespace game::refused
