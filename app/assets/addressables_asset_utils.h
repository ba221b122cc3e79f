#pragma once

#include <concepts>
#include <memory>
#include <string>

#include "engine/assets/assets.h"
#include "engine/core/callback.h"
#include "engine/scene/runtime.h"

namespace game {

// Loads scenes, objects and other assets by address, and gives them back in time: what belongs to a scene
// when the next one takes its place, the rest at quit. Blank addresses load nothing and call nobody. Main
// thread only.
class AddressablesAssetUtils {
  public:
    // How long an asset stays loaded.
    enum class Keep { WithScene, UntilQuit };
    enum class Scene { Important, Plain };  // what is loaded from now on belongs to an important one
    using Load = std::shared_ptr<engine::AssetLoad>;
    using Instance = std::shared_ptr<engine::Loaded<engine::SceneObject>>;

    struct Then {
        engine::Callback<void()> before_done = {};  // before the scripts hear of the new scene
        engine::Callback<void()> done = {};
        engine::Callback<void()> failed = {};  // in place of both
    };
    static std::shared_ptr<engine::Operation> SceneManagerLoadScene(const std::string& name, Scene kind,
                                                                    engine::Runtime::Load how, Then then);
    // False when the scene was not loaded here: then nothing happens, and nobody is called.
    static bool SceneManagerUnLoadScene(const std::string& name, engine::Callback<void()> done = {});

    // A new object at the top of the scene, or null. Ten at most load at the same time.
    static void LoadResourceAndInstantiate(const std::string& path,
                                           engine::Callback<void(engine::SceneObject*)> done,
                                           Keep keep = Keep::WithScene);
    // The same for somebody who releases it himself, also when it has failed.
    static void UnsafeLoadResourceAndInstantiate(const std::string& path,
                                                 engine::Callback<void(const Instance&)> done);
    // Where there is no such asset, `failed` is called in place of `done`.
    template <class T, class Done>
    static void LoadResource(const std::string& path, Done done, Keep keep = Keep::WithScene,
                             engine::Callback<void()> failed = {}) {
        const std::shared_ptr<engine::Loaded<T>> load = engine::Assets::Current().Load<T>(path);
        Park(load, keep);
        // Without a share of its own load, which would keep both if the client ends meanwhile.
        load->WhenDone([load = load.get(), done, failed] {
            if (load->Succeeded() && load->Result()) {
                done(load->Result());
            } else if (failed) {
                failed();
            }
        });
    }

    static void CleanSceneAsset(const std::string& scene);
    static void CleanAll();

  private:
    static void Park(const Load& load, Keep keep);
};

}  // namespace game
