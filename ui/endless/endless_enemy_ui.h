#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "ui/base/basic_ui_screen.h"
#include "ui/lists/list_adapter.h"

namespace game {

// An enemy of a level.
struct EndlessEnemyModel {
    std::string prefab;
    std::string desc;  // text key
    int32_t enemy_level = -1;
    int32_t enemy_id = 0;                  // 0: it's of the book
    std::string icon = {}, icon_map = {};  // of the book; empty: those of the enemy
};

class EndlessEnemyItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const EndlessEnemyModel& enemy);

    Widget<Picture> icon, icon_map;  // and how it's seen on the map
    Widget<Text> name_text, desc, level_text;
    std::vector<Widget<Picture>> enemy_styles{4};
    Widget<Button> skill_button;

  private:
    int32_t enemy_id_ = 0;
};

struct EndlessEnemyGridAdapter : GridOf<EndlessEnemyModel, EndlessEnemyItem> {};

// The enemies whom a level names. For a level of the abyss also the text of its book.
class EndlessEnemyUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(bool is_gve, int32_t level);
    void Open(int32_t level) { Open(true, level); }
    void Close() { Object().SetActive(false); }
    static std::vector<EndlessEnemyModel> EnemiesOf(int32_t level);

    Widget<Button> button_close;
    Widget<Text> des;
    Widget<SceneObject> button_gob;
    Widget<Button> normal_button, outside_button;
    Widget<EndlessEnemyGridAdapter> normalEnemyListAdapter;

  private:
    enum Page : int { normal, outside };
    void Fill(int page);

    bool is_gve_ = true;
    int32_t level_ = 0;
};

}  // namespace game
