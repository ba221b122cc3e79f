#pragma once

#include <cstdint>

#include "base/event.h"
#include "ui/team_preparation/presets/prepare_for_war_edit_ui.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(MAY_TEAM_CLEAR)  // other battles are prepared, or none any more
}  // namespace EVENT_DEFINE

// The window in which players prepare for their battles outside of rooms.
class PrepareForWarUI_V2 final : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close();

    enum PreparePageType : int32_t { None = -1, GVE = 0, PVP = 1 };
    void SetPage(int32_t page);

    int32_t current_page = None;

    Widget<PrepareForWarEditUI> prepareForWarEditUI;
    Widget<Button> close, gve_button, pvp_button;
    Widget<Button> emoji_button;  // opens their own screen
};

// The same window in a room, with what matters in its mode.
class RoomPrepareUI_V2 final : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Whether there is anything to prepare for this mode.
    static bool IsFor(GameMode mode);

    void Open(GameMode mode);
    void Close();

    Widget<PrepareForWarEditUI> prepareForWarEditUI;
    Widget<Button> close;
};

}  // namespace game
