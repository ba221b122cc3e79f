#pragma once

#include <cstdint>

#include "base/event.h"
#include "ui/battle/field/field_view.h"
#include "ui/heroes/hero_card.h"
#include "ui/lists/list_adapter.h"
#include "ui/team_preparation/pages/preset_page.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(ROOM_CHOOSE_USE_MAP_SKIN, int32_t)  // the player looks at this one
}

struct ShownMapSkin {
    int32_t id = 0;
    bool is_chosen = false, is_used = false;
};
class RoomMapSkinItem final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const ShownMapSkin& skin);

    Widget<FieldView> icon;
    Widget<ChosenRing> choose_gob;
    Widget<Text> name_text, use_num_text;  // how often it can still be used
    Widget<SceneObject> use_gob, lock_gob;
    Widget<Button> choose_button;

  private:
    void UpdateRedDot();

    int32_t map_id_ = 0;
};
struct RoomMapSkinListAdapter : GridOf<ShownMapSkin, RoomMapSkinItem> {};

// The player chooses how the field looks in his battles, for the preset that is open.
class RoomMapSkinUI final : public PresetPage {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }
    void SetChooseMap(int32_t map_id);

    int32_t choose_id = -1;

    Widget<RoomMapSkinListAdapter> skin_list;
    Widget<FieldView> preview;
    Widget<Text> title_text, desc_text, gain_way_text;
    Widget<Button> close_button, use_button;

  private:
    void UpdateInfo() override;
    void Show();
    void Use();

    int32_t used_map_id_ = 0;
};

// A window about one map skin. HallScreens::Open<MapSkinTipUI> opens it from anywhere.
class MapSkinTipUI final : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t mapskin_id);
    void Close() { Object().SetActive(false); }

    Widget<FieldView> preview;
    Widget<Text> name_text, desc_text;
    Widget<Button> close_button;
};

}  // namespace game
