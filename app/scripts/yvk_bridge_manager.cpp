#include "app/scripts/yvk_bridge_manager.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "app/assets/addressables_asset_utils.h"
#include "app/scripts/script_events.h"
#include "app/scripts/script_loder.h"
#include "app/stores/user_db_manager.h"
#include "base/serialization/own_records.h"
#include "base/signed_list.h"
#include "base/storage/download_manager.h"
#include "config/managers/lobby/resource_config_managers.h"
#include "engine/core/log.h"
#include "engine/io/preferences.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/main/hall_events.h"

namespace game {

namespace {

constexpr std::string_view hall = "main";
constexpr std::string_view signature = "yvk_code.sig";  // among the files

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

RECORD(ItemSimpleInfo, id, count);

YVKBridgeManager::YVKBridgeManager() : interpreter{&ScriptLoder::Load, SCRIPT_PUBLISHER} {}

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

void YVKBridgeManager::UseFiles(engine::Bytes code, Files files) {
    code_data_ = std::move(code);
    file_data_ = std::move(files);
}

bool YVKBridgeManager::CheckFiles() {
    constexpr std::string_view code = "yvk_code.bytes";
    constexpr std::string_view seen = "yvk_code_version";  // the newest one
    const auto signed_list = file_data_.find(signature);
    if (signed_list == file_data_.end()) {
        engine::LogError("these scripts are not signed, and don't run");
        return false;
    }
    const std::optional<tolvi::SignedList> list =
        tolvi::SignedList::Read(interpreter.publisher, engine::AsText(signed_list->second));
    if (!list) {
        engine::LogError("these scripts are not from their publisher, and don't run");
        return false;
    }
    tolvi::SignedList::Files files(file_data_.begin(), file_data_.end());
    files.insert_or_assign(std::string(code), code_data_);
    const std::string changed = list->FindChanged(files);
    if (!changed.empty() || !list->digests.contains(code)) {
        engine::LogError("the scripts don't run: not as it was signed is ", changed.empty() ? code : changed);
        return false;
    }
    engine::Preferences& preferences = engine::Preferences::Shared();
    const int32_t newest = preferences.GetInt(seen);
    if (list->version < newest) {
        engine::LogError("the scripts don't run: version ", list->version, " is older than ", newest);
        return false;
    }
    preferences.SetInt(seen, list->version);
    // Nobody has looked at a table that calls itself like the code.
    std::erase_if(file_data_, [&](const auto& file) {
        return file.first != signature && (file.first == code || !list->digests.contains(file.first));
    });
    return true;
}

bool YVKBridgeManager::LoadData() const {
    return std::ranges::all_of(file_data_, [&](const auto& file) {
        return file.first == signature || load_config_.Try(file.first, file.second);
    });
}

void YVKBridgeManager::Init() {
    if (is_init()) return ResetYVKInfo();
    if (code_data_.empty() || !CheckFiles()) return;
    scripts_ = interpreter.load(code_data_);
    if (!scripts_) return;
    if (ResetYVKInfo.Try() && LoadData() && start_.Try({}, {})) return;
    engine::LogError("the scripts can't start, and end");
    Dispose();
}

void YVKBridgeManager::Dispose() {
    // What they do while they end reaches nobody.
    const std::unique_ptr<ScriptLayer> ended = std::move(scripts_);
}

const engine::Bytes* YVKBridgeManager::FileOfScripts(std::string_view name) const {
    const auto file = file_data_.find(name);
    return is_init() && file != file_data_.end() ? &file->second : nullptr;
}

void YVKBridgeManager::OpenStarMapUI(int32_t jump_index) const {
    if (Serves("OpenStarMapUI")) return open_star_map_(jump_index);
    EVENT_DEFINE::OPEN_STAR_MAP.Raise(jump_index);
}

void YVKBridgeManager::OnChangeScene(const std::string& scene, const engine::Callback<void()>& done) {
    const auto go_on = [done] {
        EVENT_DEFINE::YVK_CHANGE_SCENE.Raise();
        if (done) done();
    };
    if (scene != hall) return go_on();
    // Scripts with a hall of their own tell when it may take over.
    if (!Serves(hall)) {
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
