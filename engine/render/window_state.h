#pragma once

namespace engine {

// Nobody sees the window. Main thread only.
bool IsWindowMinimized();
// There is one, and it isn't minimized. Main thread only.
bool IsWindowSeen();

}  // namespace engine
