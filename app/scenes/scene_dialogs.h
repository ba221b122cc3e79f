#pragma once

#include <string>
#include <string_view>

#include "engine/core/callback.h"

namespace game {

struct S2C_Lobby_Error;

// What the player is told, on whichever scene is there. Its screens show it: ui/base/ui_utils.cpp.
struct SceneDialogs {
    // Shows an error; the action follows when the player has read it. The title is a key.
    static void ShowError(const std::string& text, const engine::Callback<void()>& action = {},
                          std::string_view title = "SYSTEM_TIPS_1");
    static bool IsErrorShown();
    // Shows what the server has refused, where nothing else follows.
    static void ShowRefusal(const S2C_Lobby_Error& error);
    // Shows a line that is gone after a second, by its key.
    static void ShowTip(std::string_view key);
};

}  // namespace game
