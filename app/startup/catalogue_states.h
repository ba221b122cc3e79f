#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "app/assets/asset_bundles.h"
#include "app/startup/start_up_state.h"
#include "engine/assets/catalogue.h"

namespace game {

// The first three steps: which asset files there are, whether they have changed, and taking over what has.
class GameStateInitializeAsync : public StartUpState {
  public:
    using StartUpState::StartUpState;

  protected:
    void Begin() override;
    void Update() override;

  private:
    std::shared_ptr<engine::Operation> handle_;
};

class GameStateCheckForCatalogUpdates : public StartUpState {
  public:
    using StartUpState::StartUpState;

  protected:
    void Begin() override;
    void Update() override;

  private:
    void OnChecked();

    std::shared_ptr<engine::Catalogue::Check> handle_;
    std::optional<AssetBundles::News> news_;  // of the content host
};

// Asked for with the list of what has changed.
class GameStateUpdateCatalogs : public StartUpState {
  public:
    using StartUpState::StartUpState;

  protected:
    void InitWith(const tolvi::StateData& data) override {
        catalogs_ = data.Get<std::vector<std::string>>(0);
    }
    void Begin() override;
    void Update() override;

  private:
    std::vector<std::string> catalogs_;
    std::shared_ptr<engine::Operation> handle_;
};

}  // namespace game
