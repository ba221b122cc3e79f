#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "ui/players/player_icon_item.h"
#include "ui/tower/tower_screen.h"

namespace game {

// A saved climb of two players, or a free place for one. Its buttons raise events, to which the home listens.
class TowerHomeArchivedItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const S2C_TeamChallengeInfo& info, int32_t archive_index);

    Widget<SceneObject> info_gob, no_info_gob;
    Widget<PlayerIconItem> icon_item;
    Widget<Text> player_name, difficult_text, current_level, time_txt;
    Widget<SceneObject> offline_gob, online_gob, battle_gob;
    Widget<Button> creat_archive_btn, ok_btn, delete_btn;

  private:
    int32_t archive_index_ = 0;
};

class TowerHomeArchivedUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const std::vector<S2C_TeamChallengeInfo>& climbs);
    void Close() { Object().SetActive(false); }

    std::array<Widget<TowerHomeArchivedItem>, 3> items;
    Widget<Button> close_btn;
};

}  // namespace game
