#pragma once

#include <memory>

#include "app/scripts/script_call.h"
#include "engine/core/bytes.h"

namespace game {

// Reads the downloaded code into a new sandbox.
struct ScriptLoder {
    // Null for code that doesn't run.
    static std::unique_ptr<ScriptLayer> Load(engine::ByteView code);
};

}  // namespace game
