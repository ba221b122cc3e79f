#pragma once

#include <concepts>
#include <span>
#include <string>

#include "app/assets/addressables_asset_utils.h"
#include "engine/script/sandbox.h"

namespace game {

// Assets for scripts, by address. They stay as long as the scene.
struct YVKRes {
    // Calls back once: with null where there is none to be had. A SceneObject is a new one at the top of the
    // scene.
    template <class T>
    static void Load(const std::string& address, engine::Callback<void(T*)> loaded) {
        if (address.find_first_not_of(" \t\r\n") == std::string::npos) return loaded(nullptr);
        if constexpr (std::same_as<T, engine::SceneObject>) {
            AddressablesAssetUtils::LoadResourceAndInstantiate(address, loaded);
        } else {
            AddressablesAssetUtils::LoadResource<T>(
                address, [loaded](const engine::Ref<T>& asset) { loaded(asset.Get()); },
                AddressablesAssetUtils::Keep::WithScene, [loaded] { loaded(nullptr); });
        }
    }
};

// YVKRes.LoadTexture(address, function(texture) end), and the same for LoadObject.
extern const std::span<const engine::ScriptOffer> asset_offers;

}  // namespace game
