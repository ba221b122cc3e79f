#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/ref.h"
#include "engine/scene/operation.h"

namespace engine {

struct AssetFile {
    std::string path;
    int64_t size = 0;
    int64_t changed = 0;      // a time that only means something beside another
    std::string inside = {};  // its name, when the path is that of a bundle

    bool operator==(const AssetFile&) const = default;
};
// By address: the path below its bundle.
using AssetFiles = std::map<std::string, AssetFile, std::less<>>;

// All files below a folder. An address only ever finds what is listed, so none leads out of the folder.
AssetFiles ListAssetFiles(const std::string& folder);

// Knows which file an address means. Each folder in "assets" of the packaged folder is a bundle, which one of
// the same name in the persistent folder replaces. What changes there counts after an update.
class Catalogue : public Referable {
  public:
    class Check : public Operation {
      public:
        // Bundles that have come, gone or changed since they were read.
        const std::vector<std::string>& Changed() const { return changed_; }

      private:
        friend class Catalogue;
        std::vector<std::string> changed_;
    };

    // All of this reads the disk on another thread; Initialise does so only once.
    std::shared_ptr<Operation> Initialise();
    std::shared_ptr<Check> CheckForUpdates();
    std::shared_ptr<Operation> Update(std::vector<std::string> bundles);

    // What is in downloaded bundles, or will be: it stands in for what no folder has.
    void UseDownloads(AssetFiles files) { downloads_ = std::move(files); }

    std::vector<std::string> Bundles() const;
    // Null when there is none. Where several bundles have the address, the last by name counts.
    const AssetFile* Find(std::string_view address) const;
    // Of this bundle alone.
    const AssetFile* FindIn(std::string_view bundle, std::string_view address) const;

  private:
    using BundleMap = std::map<std::string, AssetFiles, std::less<>>;

    static BundleMap ReadBundles(const std::vector<std::string>& roots);
    // Reads, then hands what was found to the main thread.
    void Read(std::shared_ptr<Operation> operation, std::function<void(BundleMap found)> use);

    bool is_initialised_ = false;
    BundleMap bundles_;
    AssetFiles downloads_;
};

}  // namespace engine
