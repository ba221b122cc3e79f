#pragma once

#include <string>

#include "ui/profile/cutting_image_ui.h"

namespace game {

// Shown before the player chooses a picture for his wall.
class PhotoUserAddPopUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }

    Widget<Button> selectButton, closeButton;
};

// Asks before one of the player's pictures is deleted.
class PhotoUserDelPopUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const std::string& image_id, Enum_UserImageType type);
    void Close() { Object().SetActive(false); }

    Widget<Button> delButton, cancelButton;

  private:
    void Delete();

    std::string imageid_;
    Enum_UserImageType curUserImageType_ = Enum_UserImageType::PhotoWall;
};

}  // namespace game
