#include "app/assets/addressables_asset_utils.h"

#include <deque>
#include <map>
#include <set>
#include <utility>
#include <vector>

#include "app/scripts/yvk_bridge_manager.h"
#include "engine/core/log.h"

namespace game {

using engine::Callback;
using engine::Operation;
using engine::Runtime;
using engine::SceneObject;

namespace {

bool IsBlank(const std::string& text) {
    return text.find_first_not_of(" \t\r\n") == std::string::npos;
}

// What is loaded, and what waits for its turn.
class AssetKeeper : public engine::Component {
  public:
    using Load = AddressablesAssetUtils::Load;
    using Instance = AddressablesAssetUtils::Instance;
    using Keep = AddressablesAssetUtils::Keep;

    static AssetKeeper& Current() { return engine::KeptComponent<AssetKeeper>(); }

    std::string important_scene = "logo";
    std::set<std::string> scenes;

    void Park(const Load& load, Keep keep) {
        (keep == Keep::WithScene ? by_scene_[important_scene] : until_quit_).push_back(load);
    }
    void Clean(const std::string& scene) { Release(std::exchange(by_scene_[scene], {})); }
    void CleanAll() {
        for (auto& [scene, loads] : std::exchange(by_scene_, {})) Release(std::move(loads));
        Release(std::exchange(until_quit_, {}));
    }

    void Instantiate(const std::string& path, Callback<void(const Instance&)> started,
                     Callback<void(const Instance&)> done) {
        waiting_.push_back({path, std::move(started), std::move(done)});
        StartWaiting();
    }

  private:
    struct Request {
        std::string path;
        Callback<void(const Instance&)> started, done;
    };

    void StartWaiting() {
        constexpr int most = 10;
        while (running_ < most && !waiting_.empty()) {
            const Request request = std::move(waiting_.front());
            waiting_.pop_front();
            ++running_;
            const Instance instance = engine::Assets::Current().Instantiate(request.path);
            if (request.started) request.started(instance);
            instance->WhenDone([this, instance, done = request.done] {
                --running_;
                StartWaiting();
                if (done) done(instance);
            });
        }
    }
    static void Release(std::vector<Load> loads) {
        for (const Load& load : loads) load->Release();
    }

    std::map<std::string, std::vector<Load>> by_scene_;
    std::vector<Load> until_quit_;
    std::deque<Request> waiting_;
    int running_ = 0;
};

}  // namespace

std::shared_ptr<Operation> AddressablesAssetUtils::SceneManagerLoadScene(const std::string& name, Scene kind,
                                                                         Runtime::Load how, Then then) {
    AssetKeeper& keeper = AssetKeeper::Current();
    std::string before;
    if (kind == Scene::Important) before = std::exchange(keeper.important_scene, name);
    const std::shared_ptr<Operation> load = Runtime::Current().LoadScene(name, how);
    load->WhenDone([name, load, how, before, then] {
        AssetKeeper& keeper = AssetKeeper::Current();
        if (!load->Succeeded()) {
            engine::LogError("cannot load the scene ", name, ": ", load->Problem());
            if (!before.empty() && keeper.important_scene == name) keeper.important_scene = before;
            if (then.failed) then.failed();
            return;
        }
        keeper.scenes.insert(name);
        if (then.before_done) then.before_done();
        YVKBridgeManager::Instance().OnChangeScene(name, then.done);
        if (how == Runtime::Load::Replace && !before.empty()) CleanSceneAsset(before);
    });
    return load;
}

bool AddressablesAssetUtils::SceneManagerUnLoadScene(const std::string& name, Callback<void()> done) {
    if (AssetKeeper::Current().scenes.erase(name) == 0) return false;
    const std::shared_ptr<Operation> unload = Runtime::Current().UnloadScene(name);
    unload->WhenDone([name, unload, done] {
        if (!unload->Succeeded()) return;
        CleanSceneAsset(name);
        if (done) done();
    });
    return true;
}

void AddressablesAssetUtils::LoadResourceAndInstantiate(const std::string& path,
                                                        Callback<void(SceneObject*)> done, Keep keep) {
    if (IsBlank(path)) return;
    AssetKeeper::Current().Instantiate(
        path, [keep](const Instance& instance) { Park(instance, keep); },
        [done](const Instance& instance) {
            if (done) done(instance->Result().Get());
        });
}

void AddressablesAssetUtils::UnsafeLoadResourceAndInstantiate(const std::string& path,
                                                              Callback<void(const Instance&)> done) {
    if (!IsBlank(path)) AssetKeeper::Current().Instantiate(path, {}, std::move(done));
}

void AddressablesAssetUtils::Park(const Load& load, Keep keep) {
    AssetKeeper::Current().Park(load, keep);
}

void AddressablesAssetUtils::CleanSceneAsset(const std::string& scene) {
    AssetKeeper::Current().Clean(scene);
}

void AddressablesAssetUtils::CleanAll() {
    AssetKeeper::Current().CleanAll();
}

}  // namespace game
