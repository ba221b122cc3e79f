#include "app/scenes/sub_scenes.h"

#include "app/assets/asset_bundle_download_data_manager.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/managers/items/item_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/scene/runtime.h"

namespace game {

void SubScenes::LoadSubScene(const tolvi::OrderedMap<int32_t, int32_t>& map_skins) {
    const BattleConfigManager& level = BattleConfigManager::Instance();
    const ItemConfigManager& items = ItemConfigManager::Instance();
    const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
    const auto scene_of = [&](int32_t skin, int32_t seat) {
        const int32_t place = FieldOf(items.GetMapSkinShop().Find(skin), &MapSkinConfigVO::index);
        return ItemAt(level.GetSubSceneName(place), seat);
    };
    const int32_t usual = level.DefaultMapSkinId();
    std::set<std::string> scenes;
    for (int32_t seat = 0; seat < level.GetSubSceneCount(); ++seat) {
        const int32_t* chosen = map_skins.Find(ItemAt(sites, seat));
        std::string scene = scene_of(chosen ? *chosen : usual, seat);
        int64_t size = 0;
        // What still has to be downloaded comes in a later battle.
        if (!AssetBundleDownloadDataManager::Instance().IsDownloadFile(scene, size))
            scene = scene_of(usual, seat);
        if (!scene.empty()) scenes.insert(std::move(scene));
    }
    // A level that goes on from another one may lie elsewhere.
    std::erase_if(current_sub_scene_list_, [&](const std::string& name) {
        const bool is_over = !scenes.contains(name);
        if (is_over) engine::Runtime::Current().UnloadScene(name);
        return is_over;
    });
    for (const std::string& name : scenes) Load(name);
}

std::shared_ptr<engine::Operation> SubScenes::Load(const std::string& name) {
    engine::Runtime& runtime = engine::Runtime::Current();
    const bool is_new = current_sub_scene_list_.insert(name).second && !runtime.FindScene(name);
    return is_new ? runtime.LoadScene(name) : nullptr;
}

void SubScenes::Unload() {
    for (const std::string& name : current_sub_scene_list_) engine::Runtime::Current().UnloadScene(name);
    current_sub_scene_list_.clear();
}

}  // namespace game

INSTANCE(game::SubScenes)
