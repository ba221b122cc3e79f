#pragma once

#include <atomic>
#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "app/startup/start_up_state.h"
#include "config/records/downloads.h"

namespace game {

// Has every manager read its table, and the texts, all at the same time.
class GameStateLoadFiles : public StartUpState {
  public:
    using StartUpState::StartUpState;

  protected:
    void Begin() override;
    void Update() override;

  private:
    void LoadConfigData(const MainfestVO& manifest);
    // From any thread.
    void OnLoaded(bool success, const std::string& url);

    std::mutex mutex_;
    std::set<std::string> waiting_;  // addresses
    std::set<std::string> failed_;
    size_t total_ = 0;
};

}  // namespace game
