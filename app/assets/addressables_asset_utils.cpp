#include "app/assets/addressables_asset_utils.h"

#include <deque>
#include <map>
#include <set>
#include <utility>
#include <vector>

#include "app/later/scripts.h"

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
                                                                         Runtime::Load how,
                                                                         Callback<void()> done,
                                                                         Callback<void()> before_done) {
    AssetKeeper& keeper = AssetKeeper::Current();
    std::string replaced;
    if (kind == Scene::Important) {
        if (how == Runtime::Load::Replace) replaced = keeper.important_scene;
        keeper.important_scene = name;
    }
    const std::shared_ptr<Operation> load = Runtime::Current().LoadScene(name, how);
    load->WhenDone([name, load, replaced, done, before_done] {
        if (!load->Succeeded()) return;
        AssetKeeper::Current().scenes.insert(name);
        if (before_done) before_done();
        YVKBridgeManager::Instance().OnChangeScene(name, done);
        if (!replaced.empty()) CleanSceneAsset(replaced);
    });
    return load;
}

void AddressablesAssetUtils::SceneManagerUnLoadScene(const std::string& name, Callback<void()> done) {
    if (AssetKeeper::Current().scenes.erase(name) == 0) return;
    const std::shared_ptr<Operation> unload = Runtime::Current().UnloadScene(name);
    unload->WhenDone([name, unload, done] {
        if (!unload->Succeeded()) return;
        CleanSceneAsset(name);
        if (done) done();
    });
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
