#pragma once

#include "base/event.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/battle/field/field_view.h"

namespace game::EVENT_DEFINE {

// Opens the large or the small map, and closes the other one.
EVENT(STORYBATTLE_OPEN_MAP)
EVENT(STORYBATTLE_OPEN_SMALLMAP)
EVENT(STORYBATTLE_CLOSE_SMALLMAP)

}  // namespace game::EVENT_DEFINE

namespace game {

// Marks on a map: who is on the land, and which part of it the player sees.
class MapMarks final : public engine::Graphic {
  public:
    MapMarks() { SetBlocksTouches(false); }

    void Follow(const Widget<FieldView>& land) { land_ = land; }
    void OnLateStep() override;

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    Widget<FieldView> land_;
    float seconds_ = 0;  // since it was painted
};

// The land of a story battle from above.
class StoryMap : public BasicUIScreen {
  public:
    void OnShow() override;
    void OnStep() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<FieldView> down_parent;  // the land
    Widget<MapMarks> marks;
    Widget<Button> button_close;

  private:
    void SetMapBg();

    const struct FieldColors* colors_ = nullptr;  // as last shown
};

// The map in a corner. A touch opens the large one.
class StoryBattleSmallMapUI final : public StoryMap {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<Button> button_openmap;

  private:
    void OnOpenMap();
    void OnClose();
};

// The large map. A touch moves the battle's camera to that place.
class StoryBattleMapUI final : public StoryMap {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

  private:
    void OnClose();
    void CameraMove(const engine::PointerEvent& touch) const;
};

}  // namespace game
