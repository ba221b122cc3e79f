#pragma once

#include <atomic>
#include <cstddef>
#include <memory>

#include "app/assets/duty_files.h"
#include "app/startup/start_up_state.h"

namespace game {

// After an update: deletes bundles that no download names any more, and remembers which version the device
// has.
class GameStateCleanFiles : public StartUpState {
  public:
    using StartUpState::StartUpState;

  protected:
    void Begin() override;
    void Update() override;

  private:
    void Clean(const DutyFiles& duty_files);

    size_t total_clean_count_ = 0;
    std::shared_ptr<const std::atomic<size_t>> current_clean_count_;
};

}  // namespace game
