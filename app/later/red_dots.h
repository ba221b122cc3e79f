#pragma once

#include "base/singleton.h"
#include "net/messages/account.h"

namespace game {

// There are no red dots yet.
class RedDotManager : public tolvi::Singleton<RedDotManager> {
  public:
    void Update(const S2C_GetRedDotInfo&) {}
    void OnLevelUp() {}
    void Clear() {}
    void Init() {}
};

}  // namespace game
