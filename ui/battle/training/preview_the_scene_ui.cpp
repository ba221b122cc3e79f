#include "ui/battle/training/preview_the_scene_ui.h"

#include <memory>
#include <utility>

#include "app/text/number_texts.h"
#include "base/storage/mem_cache_manager.h"
#include "engine/core/text.h"
#include "engine/scene/operation.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "ui/battle/field/camera_events.h"

namespace game {

FIELDS(PreviewTheSceneUI, map_skin_drop_down, btn_player, btn_load_scene, logo_state_scroll, txt_progress);

void PreviewTheSceneUI::OnShow() {
    constexpr float always = 0.33f;
    constexpr int maps = 6;
    BasicUIScreen::OnShow();
    std::vector<std::string> names;
    for (int map = 0; map < maps; ++map) names.push_back(std::to_string(map));
    map_skin_drop_down->SetOptions(std::move(names));
    Listen(map_skin_drop_down, Bind<&PreviewTheSceneUI::SceneManagerChangeScene>(this));
    for (size_t seat = 0; seat < btn_player.size(); ++seat)
        Listen(btn_player[seat],
               [seat] { EVENT_DEFINE::CHANGE_PLAYER_INDEX.Raise(static_cast<int32_t>(seat)); });
    Listen(btn_load_scene, [this] { SceneManagerLoadScene(0); });
    SetProgress(always);
}

void PreviewTheSceneUI::SetProgress(float progress) {
    logo_state_scroll->SetValue(progress);
    txt_progress->SetValue(NumberTexts::GetPercentStr(progress, 0));
}

void PreviewTheSceneUI::SceneManagerLoadScene(int map) {
    for (const int seat : {1, 3, 2, 4}) {
        const std::string name = engine::Concat("gve_scene_", map, "_sub_", seat);
        current_sub_scene_list_.push_back(name);
        engine::Runtime::Current().LoadScene(name);
    }
}

// Waits until all old scenes are gone, then loads the new ones. A scene that can't be unloaded counts as
// gone.
void PreviewTheSceneUI::SceneManagerChangeScene(int map) {
    const std::vector<std::string> loaded = std::exchange(current_sub_scene_list_, {});
    unloading_ += loaded.size();
    for (const std::string& name : loaded) {
        engine::Runtime::Current().UnloadScene(name)->WhenDone(
            engine::Callback<void()>([self = engine::Ref(this), map] {
                if (self) self->CountUnloaded(map);
            }));
    }
}

void PreviewTheSceneUI::CountUnloaded(int map) {
    if (--unloading_ > 0) return;
    tolvi::MemCacheManager::Instance().ClearCache();
    SceneManagerLoadScene(map);
}

}  // namespace game
