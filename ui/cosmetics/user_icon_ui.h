#pragma once

#include "app/stores/question.h"
#include "ui/cosmetics/ornament_tabs_ui.h"
#include "ui/cosmetics/photo_chooser_ui.h"

namespace game {

// The window for all that other players see of this one: his face, the cover of his page, and his ornaments.
class UserIconUI final : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void Open();
    void Close() { Object().SetActive(false); }
    void SetPage(OrnamentType page);

    Widget<Button> btn_icon, btn_cover, btn_roomall, btn_other, btn_emoji, btn_close;
    Widget<UserIconListUI> iconListUI;
    Widget<UserCoverUI> coverUI;
    Widget<UserRoomOranmentUI> roomallUI;
    Widget<UserOtherOranmentUI> otherUI;

  private:
    void ClickClose();
    void GetImageList();
    void GetedImageList(const S2C_ExternalImages& own);
    void UpdateUserIconRedDot();
    void ClosePages();

    OrnamentType current_page_ = OrnamentType::NONE;
    Question images_;
};

}  // namespace game
