#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/render/texture.h"
#include "engine/video/webcam.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// Reads the code that a friend holds before the camera. Who has none chooses a picture of it, and so can
// anybody else.
class ScanningUI : public BasicUIScreen {
  public:
    // Hears the text of the code; "" when a chosen picture has none.
    using Read = std::function<void(const std::string& text)>;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;
    void OnHide() override;

    void Open(const Read& read);
    void Close() { Object().SetActive(false); }

    Widget<Picture> camera_image;
    Widget<Button> choose_button;
    Widget<Button> close;

  private:
    void StartScanning();
    void ScanQRCode(const std::shared_ptr<const engine::Image>& seen);
    void ChoosePicture();

    Read read_;
    std::unique_ptr<engine::Webcam> camera_;
    std::unique_ptr<engine::Texture> picture_;
    double next_try_ = 0;  // by the clock's real time
};

}  // namespace game
