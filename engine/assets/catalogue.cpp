#include "engine/assets/catalogue.h"

#include <filesystem>
#include <utility>

#include "engine/core/main_thread.h"
#include "engine/core/worker_pool.h"
#include "engine/io/files.h"

namespace engine {

namespace fs = std::filesystem;

AssetFiles ListAssetFiles(const std::string& folder) {
    AssetFiles files;
    std::error_code problem;  // an absent folder has no files
    for (fs::recursive_directory_iterator entry(folder, problem), end; !problem && entry != end;
         entry.increment(problem)) {
        std::error_code vanished;  // one that goes while we look is left out
        if (!entry->is_regular_file(vanished)) continue;
        const auto size = static_cast<int64_t>(entry->file_size(vanished));
        const int64_t changed = entry->last_write_time(vanished).time_since_epoch().count();
        if (vanished) continue;
        files[entry->path().lexically_relative(folder).generic_string()] = {entry->path().string(), size,
                                                                            changed};
    }
    return files;
}

Catalogue::BundleMap Catalogue::ReadBundles(const std::vector<std::string>& roots) {
    BundleMap bundles;
    for (const std::string& root : roots) {
        std::error_code problem;
        for (fs::directory_iterator entry(root, problem), end; !problem && entry != end;
             entry.increment(problem)) {
            std::error_code vanished;
            if (entry->is_directory(vanished)) {
                bundles[entry->path().filename().string()] = ListAssetFiles(entry->path().string());
            }
        }
    }
    return bundles;
}

void Catalogue::Read(std::shared_ptr<Operation> operation, std::function<void(BundleMap found)> use) {
    std::vector<std::string> roots = {PackagedFolder() + "/assets", PersistentFolder() + "/assets"};
    WorkerPool::Shared().Post([self = Ref(this), roots = std::move(roots), operation = std::move(operation),
                               use = std::move(use)]() mutable {
        // Moved on, so that the main thread is the one to let go of them.
        MainThread::Post(
            [self, operation = std::move(operation), use = std::move(use), found = ReadBundles(roots)] {
                if (!self) return;
                use(found);
                operation->Succeed();
            });
    });
}

std::shared_ptr<Operation> Catalogue::Initialise() {
    auto operation = std::make_shared<Operation>();
    if (is_initialised_) {
        MainThread::Post([operation] { operation->Succeed(); });
        return operation;
    }
    Read(operation, [this](BundleMap found) {
        bundles_ = std::move(found);
        is_initialised_ = true;
    });
    return operation;
}

std::shared_ptr<Catalogue::Check> Catalogue::CheckForUpdates() {
    auto check = std::make_shared<Check>();
    Read(check, [this, check = check.get()](const BundleMap& found) {
        for (const auto& [name, files] : found) {
            const auto known = bundles_.find(name);
            if (known == bundles_.end() || known->second != files) check->changed_.push_back(name);
        }
        for (const auto& [name, files] : bundles_) {
            if (!found.contains(name)) check->changed_.push_back(name);
        }
    });
    return check;
}

std::shared_ptr<Operation> Catalogue::Update(std::vector<std::string> bundles) {
    auto operation = std::make_shared<Operation>();
    Read(operation, [this, bundles = std::move(bundles)](BundleMap found) {
        for (const std::string& name : bundles) {
            bundles_.erase(name);
            if (const auto present = found.find(name); present != found.end()) bundles_.insert(*present);
        }
    });
    return operation;
}

std::vector<std::string> Catalogue::Bundles() const {
    std::vector<std::string> names;
    for (const auto& [name, files] : bundles_) names.push_back(name);
    return names;
}

const AssetFile* Catalogue::Find(std::string_view address) const {
    for (auto bundle = bundles_.rbegin(); bundle != bundles_.rend(); ++bundle) {
        const auto found = bundle->second.find(address);
        if (found != bundle->second.end()) return &found->second;
    }
    const auto download = downloads_.find(address);
    return download != downloads_.end() ? &download->second : nullptr;
}

const AssetFile* Catalogue::FindIn(std::string_view bundle, std::string_view address) const {
    const auto files = bundles_.find(bundle);
    if (files == bundles_.end()) return nullptr;
    const auto found = files->second.find(address);
    return found != files->second.end() ? &found->second : nullptr;
}

}  // namespace engine
