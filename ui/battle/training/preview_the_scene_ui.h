#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/ui/drop_down.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// Looks at the maps of battles side by side without one: each has a scene for every seat. For developers.
class PreviewTheSceneUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Replaces the scenes that are loaded; does nothing when none is.
    void SceneManagerChangeScene(int map);
    void SceneManagerLoadScene(int map);
    const std::vector<std::string>& LoadedScenes() const { return current_sub_scene_list_; }

    Widget<engine::DropDown> map_skin_drop_down;
    std::array<Widget<Button>, 4> btn_player;  // from whose seat it's seen
    Widget<Button> btn_load_scene;
    Widget<ProgressBar> logo_state_scroll;
    Widget<Text> txt_progress;

  private:
    void SetProgress(float progress);
    void CountUnloaded(int map);

    std::vector<std::string> current_sub_scene_list_;  // in the order in which they were loaded
    size_t unloading_ = 0;
};

}  // namespace game
