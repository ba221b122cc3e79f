#pragma once

#include <cstdint>

#include "net/messages/endless_records.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/lists/list_adapter.h"

namespace game {

// A task that earns points for the star map, with the player's progress.
class StartMapTaskListItem final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(const S2C_TaskInfoHolder& task);

    Widget<Text> desc, progress_lv, reward_text;
    Widget<ProgressBar> exp_progress;
    Widget<Picture> reward_icon;
    Widget<SceneObject> geted_obj;
};
struct StartMapListGridAdapter : ListOf<S2C_TaskInfoHolder, StartMapTaskListItem> {};

class StartMapTaskListUI final : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }

    Widget<StartMapListGridAdapter> gridAdapter;
    Widget<Button> btn_close, btn_all, btn_resource, btn_hero_battle, btn_hero_attribute;

  private:
    void SetTaskList(int filter);
};

}  // namespace game
