#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/assets/asset_bundle_handles.h"
#include "app/startup/start_up_state.h"

namespace game {

// Unpacks the bundles that came with the program, once for each version of it.
class GameStateCheckUnZip : public StartUpState {
  public:
    using StartUpState::StartUpState;

  protected:
    void Begin() override;
    void Update() override;

  private:
    static std::vector<std::string> GetUnzipList();
    void OnUnzipped();

    std::shared_ptr<AssetBundleUnzipHandle> unzip_handle_;  // while it runs
};

}  // namespace game
