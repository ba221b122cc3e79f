#pragma once

#include <functional>
#include <string>
#include <vector>

namespace engine {

// The files that a player chooses from his disk in a window of his desktop.
struct PictureChoice {
    // Without a display there is nobody to ask. Device().picture answers for him.
    static bool IsPossible();
    enum class Many { No, Yes };
    // Answers on the main thread in a later frame, with nothing when he has chosen nothing.
    static void Ask(Many many, std::function<void(std::vector<std::string> paths)> done);
};

}  // namespace engine
