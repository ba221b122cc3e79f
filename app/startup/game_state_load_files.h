#pragma once

#include <memory>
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
    void BeginAgain() override { AskHostAgain(); }
    void Update() override;

  private:
    // The threads that load hold it, so that it may outlive its state.
    struct Loading {
        // From any thread.
        void LoadManifestCallBack(bool success, const std::string& url);

        std::mutex mutex;
        std::set<std::string> waiting;  // addresses
        bool has_failed = false;
        size_t total = 0;
    };

    void LoadConfigData(const MainfestVO& manifest);

    std::shared_ptr<Loading> loading_;  // null when it's over
};

}  // namespace game
