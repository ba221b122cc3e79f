#include "app/scripts/yvk_bridge_manager.h"

#include <utility>

#include "app/assets/addressables_asset_utils.h"
#include "app/scripts/script_events.h"
#include "app/stores/user_db_manager.h"
#include "base/signature.h"
#include "base/storage/download_manager.h"
#include "config/managers/lobby/resource_config_managers.h"
#include "engine/core/log.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/main/hall_events.h"

namespace game {

namespace {

constexpr std::string_view hall = "main";

void PlaceBelowCanvas(SceneObject* object, const std::string& parent_path) {
    const MainSceneCanvasUI* canvas = MainSceneCanvasUI::Instance();
    SceneObject* parent = canvas ? canvas->MainSceneFind(parent_path) : nullptr;
    if (!object || !parent) return engine::LogError("nothing to add, or no place for it: ", parent_path);
    object->SetParent(parent);
    object->SetLocalPosition({});
    object->SetLocalScale({1, 1, 1});
}

// `done` is called once, when all of them are there or missing.
void LoadDependentPrefabs(const std::string& scene, const std::function<void()>& done) {
    // Whoever holds it last calls.
    const std::shared_ptr<void> loading(nullptr, [done](void*) { done(); });
    for (const DependentPrefabVO& row : LoadingConfigManager::Instance().GetDependentPrefabConfigList()) {
        if (row.tag != scene) continue;
        AddressablesAssetUtils::LoadResourceAndInstantiate(
            row.prefab_url,
            [loading, path = row.parent_path](SceneObject* object) { PlaceBelowCanvas(object, path); });
    }
}

}  // namespace

ScriptLayer* Scripts() {
    return YVKBridgeManager::Instance().scripts_.get();
}

namespace {

void Download(const std::string& url, const YVKBridgeManager::Loaded& loaded,
              const std::function<void(const engine::Bytes&)>& keep) {
    tolvi::DownLoadManager::Instance().DownloadFiles(
        url, tolvi::DownLoadManager::Cache::Use,
        [loaded, keep](const std::string& address, const tolvi::DownloadedData& data) {
            if (data) keep(*data);
            loaded(data != nullptr, address);
        });
}

}  // namespace

void YVKBridgeManager::LoadHotFixCodeFormURL(const std::string& url, const Loaded& loaded) {
    Download(url, loaded, [this](const engine::Bytes& code) { code_data_ = code; });
}

void YVKBridgeManager::LoadDataFromURL(const std::vector<FileVO>& files, const Loaded& loaded) {
    file_data_.clear();
    for (const FileVO& file : files) {
        Download(file.url, loaded,
                 [this, name = file.path.substr(file.path.rfind('/') + 1)](const engine::Bytes& data) {
                     file_data_[name] = data;
                 });
    }
}

void YVKBridgeManager::Init() {
    if (is_init()) return ResetYVKInfo();
    if (!interpreter.load || code_data_.empty()) return;
    if (!tolvi::IsSignedBy(interpreter.publisher, code_data_, file_data_[std::string(signature)]))
        return engine::LogError("these scripts are not from their publisher, and don't run");
    scripts_ = interpreter.load(code_data_);
    ResetYVKInfo();
    for (const auto& [name, data] : file_data_) {
        if (name != signature) load_config_(name, data);
    }
    start_();
}

void YVKBridgeManager::OnChangeScene(const std::string& scene, const engine::Callback<void()>& done) {
    const auto go_on = [done] {
        EVENT_DEFINE::YVK_CHANGE_SCENE.Raise();
        if (done) done();
    };
    if (scene != hall) return go_on();
    // Scripts would tell that the hall may take over.
    if (!is_init()) {
        UserDBManager::Instance().is_init_main_ui_control = true;
        EVENT_DEFINE::ON_INIT_MAIN_UI_CONTROL.Raise();
    }
    LoadDependentPrefabs(scene, [scene, go_on] {
        go_on();
        EVENT_DEFINE::LOAD_SCENE_DEPENDENT_PREFAB_FINISH.Raise(scene);
    });
}

void YVKBridgeManager::BytesToMessage(const tolvi::ByteBuf& message, int32_t type,
                                      int64_t server_time) const {
    on_message_(message.GetSafeBytes(), type, server_time);
}

}  // namespace game

INSTANCE(game::YVKBridgeManager)
