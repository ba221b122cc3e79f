#pragma once

#include "battle/commands/command_code.h"
#include "config/constants/frame_sync_action_type.h"

// Declares a command under the name of its code (FrameSyncActionType), in the namespace `command`. Parameters
// are int32_t, bool and, last, a std::vector<int32_t>.
//
//     COMMAND(buy_hero_shop, int32_t skin_id)
#define COMMAND(code, ...) COMMAND_FORM(code, code, __VA_ARGS__)
// The same for modes that understand a code with other parameters.
#define COMMAND_FORM(name, code, ...) \
    inline constexpr CommandCode<void(__VA_ARGS__)> name{FrameSyncActionType::code};
