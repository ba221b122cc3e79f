#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace game {

// Addresses of assets, in the quality that the player has chosen.
struct AssetPaths {
    // "empty" while effects are off.
    static std::string GetEffectPrefabPath(std::string_view address, bool is_has_prefab);
    static std::string GetHeroPrefabPath(std::string_view name);
    static std::string GetOtherHeroPrefabPath(std::string_view name);  // of another player
    static std::string GetSpinePrefabPath(std::string_view name);
    static std::string GetHeroSpinePrefabPath(std::string_view name, bool is_head);
    static std::string GetPetPrefabPath(std::string_view name, int32_t pet_org_id);
    static std::string GetResourceIconName(int32_t type);
    static std::string GetGuildIcon(std::string_view address);
    // "ui/frame.png" with "_big" becomes "ui/frame_big.png".
    static std::string GetInsertPath(std::string_view path, std::string_view insert);
};

}  // namespace game
