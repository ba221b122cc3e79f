/*
 * Builds the paths of models, effects and icons from bare names or addresses; for effects and
 * heroes the graphics settings, read anew at each call, choose the variant.
 */
#include "app/text/asset_paths.h"

#include "app/services/setting_manager.h"
#include "engine/core/text.h"

namespace game {

using engine::Concat;

namespace {

std::string Replaced(std::string_view text, std::string_view part, std::string_view by) {
    std::string replaced;
    for (size_t at; (at = text.find(part)) != std::string_view::npos; text.remove_prefix(at + part.size())) {
        replaced += text.substr(0, at);
        replaced += by;
    }
    return replaced += text;
}

}  // namespace

std::string AssetPaths::GetEffectPrefabPath(std::string_view address, bool is_has_prefab) {
    // Type 1 takes the light variant: "a.prefab" becomes "a_low.prefab", and a bare "a" becomes
    // "a_low". Types other than 1 and 2 give the word "empty" in place of a path.
    switch (SettingManager::Instance().GetEffectType()) {
        case 1:
            return is_has_prefab ? Replaced(address, ".prefab", "_low.prefab") : Concat(address, "_low");
        case 2:
            return std::string(address);
        default:
            return "empty";
    }
}

std::string AssetPaths::GetHeroPrefabPath(std::string_view name) {
    const int32_t quality = SettingManager::Instance().GetImageQualityType();
    // Quality 0 gives "x/x_low.prefab", 1 gives "x/x_mid.prefab", and others the full model.
    return Concat(name, "/", name, quality == 0 ? "_low" : quality == 1 ? "_mid" : "", ".prefab");
}

std::string AssetPaths::GetOtherHeroPrefabPath(std::string_view name) {
    // One light model for all of them.
    if (SettingManager::Instance().GetImageQualityType() < 2) {
        return "role_xiao_hei_ren/role_xiao_hei_ren_low.prefab";
    }
    return Concat(name, "/", name, ".prefab");
}

std::string AssetPaths::GetSpinePrefabPath(std::string_view name) {
    return Concat(name, ".prefab");
}

std::string AssetPaths::GetHeroSpinePrefabPath(std::string_view name, bool is_head) {
    return Concat("spine_heros/", name, "/", name, is_head ? "_head" : "", ".prefab");
}

std::string AssetPaths::GetPetPrefabPath(std::string_view name, int32_t pet_org_id) {
    return Concat("pet/", pet_org_id, "/", name, ".prefab");
}

std::string AssetPaths::GetResourceIconName(int32_t type) {
    return Concat("props/res_", type, ".ec");
}

std::string AssetPaths::GetGuildIcon(std::string_view address) {
    return Replaced(Replaced(address, ".png", ".ec"), ".jpg", ".ec");
}

std::string AssetPaths::GetInsertPath(std::string_view path, std::string_view insert) {
    // The first dot counts, so folders must have none: "a/b.png" with "_s" becomes "a/b_s.png".
    // Without a dot the path stays as it is.
    const size_t dot = path.find('.');
    if (dot == std::string_view::npos) return std::string(path);
    return Concat(path.substr(0, dot), insert, path.substr(dot));
}

}  // namespace game
