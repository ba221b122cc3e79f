#pragma once

#include <cstdint>
#include <string>

#include "app/stores/belongings/backpack.h"
#include "net/messages/shared.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// A player's picture with frame and badge. Touched, it opens the player's page.
class PlayerIcon : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetIcon(const S2C_ImageInfo& image) {
        SetIcon(image.image_type, image.image_preview_url, image.imageurl);
    }
    void SetIcon(int32_t image_type, const std::string& preview_url, const std::string& url);
    // The ornament with this id, or none.
    void SetIconFrame(int32_t ornament_id);
    void SetVip(int32_t level);
    void SetClosure(bool is_closure);
    void SetSessionId(int32_t id) { session_id = id; }
    // Of the player himself.
    void SetUserInfo();

    Widget<Picture> icon, frame_icon, vip_icon;
    Widget<Text> txt_vip_level;
    Widget<SceneObject> closureImg;
    Widget<Button> click_btn;
    int32_t session_id = -1;  // -1: nobody

  private:
    void OpenUserInfo();
};

}  // namespace game
