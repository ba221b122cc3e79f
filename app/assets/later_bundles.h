#pragma once

#include <cstddef>
#include <memory>

#include "app/assets/asset_bundle_handles.h"
#include "engine/core/ref.h"

namespace game {

// Fetches what the loading table's `download` names and nobody waits for, one entry after the other, while
// the game goes on. What can't be had is tried again at the next start.
class LaterBundles : public engine::Referable {
  public:
    ~LaterBundles();

    // Not on mobile data, which costs money, nor again while it's busy.
    void Fetch();

  private:
    void FetchNext();
    void OnArrival();

    size_t next_ = 0;  // entry
    std::shared_ptr<AssetBundleDownloadHandle> running_;
};

}  // namespace game
