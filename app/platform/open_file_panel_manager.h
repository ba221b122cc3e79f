#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/singleton.h"

namespace game {

// Pictures of the player's own, for his avatar, his covers and what he writes to us. Main thread only.
class OpenFilePanelManager : public tolvi::Singleton<OpenFilePanelManager> {
  public:
    // One, after the player was asked whether he wants that; nothing for none.
    void OpenFilePanel(const std::function<void(const std::string& path)>& call_back);
    // Several. Asks for no permission.
    void OpenFileMultiplePanel(const std::function<void(const std::vector<std::string>& paths)>& call_back);
};

}  // namespace game
