#pragma once

#include <string>

#include "app/tutorials/step_words.h"

namespace game {

// Of who speaks: his own, or that of a hero. Empty: nobody is seen.
inline std::string SpeakerPicture(const std::string& picture, const std::string& hero) {
    if (IsNamed(picture)) return picture;
    return IsNamed(hero) ? "hero/" + hero + "/portrait" : "";
}

}  // namespace game
