#pragma once

#include <string>

#include "engine/core/bytes.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// Base of a place for a picture of the player's own: empty, at work on one, or filled.
class PhotoSlot : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void Close() { Object().SetActive(false); }
    bool IsBusy() const { return is_busy_; }

    Widget<Button> btn_add_photo;
    Widget<SceneObject> icon_obj;
    Widget<Picture> icon;
    Widget<Button> btn_delete_photo;
    Widget<SceneObject> wait_gob;

    Callback<void()> changed;  // whether it's busy

  protected:
    // Called with the picture that the player has chosen, made small. Call SetBusy(false) when the work is
    // done.
    virtual void Take(const engine::Bytes& file) = 0;
    virtual void DeletePhoto() = 0;

    void SetBusy(bool is_busy);
    // Tells the player that the file is no picture, or doesn't arrive.
    void GiveUp();

  private:
    void AddPhoto();
    void SelectPhotoCallback(const std::string& path);

    bool is_busy_ = false;
    int reading_ = 0;  // the latest file that was asked for
};

}  // namespace game
