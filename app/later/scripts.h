#pragma once

#include <string>

#include "base/singleton.h"
#include "engine/core/callback.h"

namespace game {

// There is no script layer yet. The one thing that nobody else does: it tells that the hall may take over.
class YVKBridgeManager : public tolvi::Singleton<YVKBridgeManager> {
  public:
    void OnChangeScene(const std::string& scene, const engine::Callback<void()>& done);
    void CloseAllUI() {}
    void Dispose() {}
};

}  // namespace game
