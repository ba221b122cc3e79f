#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace game {

struct S2C_Lobby_Error;

struct ErrorCodeUtils {
    // What the player reads when the server refuses something. Some codes come with the id of a level or a
    // rank, which is told by its name.
    static std::string GetErrorCodeTips(int32_t code, std::vector<std::string> args = {});
    static std::string GetErrorCodeTips(const S2C_Lobby_Error& error);
};

}  // namespace game
