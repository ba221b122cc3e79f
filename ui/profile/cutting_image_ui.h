#pragma once

#include <cstdint>
#include <string>

#include "base/event.h"
#include "engine/core/bytes.h"
#include "engine/core/callback.h"
#include "ui/profile/load_textrue_image.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(CUT_IMAGE_FINISH)  // the server has the picture that was cut
}

// The uses of a player's own picture, as the server numbers them.
enum class Enum_UserImageType : int32_t { HeadPortrait = 1, PhotoWall = 2 };

// Cuts a picture that is sent to the server, and stays open until that has it.
class CuttingImageUI : public LoadTextrueImage {
  public:
    static constexpr int CUT_TEXTRUE_W = 600;
    static constexpr int32_t CUT_HRAD_ICON_W = 120, CUT_BG_ICON_W = 512;  // pixels of what is sent

    CuttingImageUI() : LoadTextrueImage(CUT_TEXTRUE_W) {}

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }
    // The server has taken the picture, or refused it. If that took long, the player may be cutting another
    // one by then, which stays.
    void EndSending();
    // Calls `done` with the cut square as a JPEG file, `side` pixels wide.
    void SetCutImage(int32_t side, const std::string& path, const Callback<void(const engine::Bytes&)>& done);

    // Lets the player choose one of his own pictures and cut it, and sends the result.
    static void Upload(int32_t side, Enum_UserImageType type);

    Widget<SceneObject> wait_gob;
    Widget<Button> close_button;

    // Sends the picture.
    void OnCutClick() override;

  private:
    int32_t current_cut_wh_ = 0;
    Callback<void(const engine::Bytes&)> cut_call_back_;
    int reading_ = 0;  // the latest file that was asked for
    bool is_sent_ = false;
    float last_distance_ = 0;
};

}  // namespace game
