#pragma once

namespace engine {

// Nobody sees the window. Main thread only.
bool IsWindowMinimized();

}  // namespace engine
