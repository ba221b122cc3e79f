#pragma once

#include <cstdint>

#include "engine/ui/drop_down.h"
#include "ui/gve/room_list_ui.h"

namespace game {

// Rooms of all levels of a chapter, which the player chooses.
class FilterRoomUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(bool isendless);
    // Opens the screen as the player has left it.
    void Restore();
    void Close();

    Widget<engine::DropDown> chapter_dropdown;
    Widget<Button> close_button;
    Widget<RoomListUI> roomListUI;

  private:
    void Show(int32_t level, int32_t chapter, bool isendless);

    bool have_endless_ = false;
};

}  // namespace game
