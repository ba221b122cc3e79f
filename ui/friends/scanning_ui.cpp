#include "ui/friends/scanning_ui.h"

#include <optional>
#include <utility>

#include "app/platform/open_file_panel_manager.h"
#include "app/platform/permitted.h"
#include "engine/core/main_thread.h"
#include "engine/core/worker_pool.h"
#include "engine/io/device.h"
#include "engine/io/files.h"
#include "engine/render/qr_code.h"
#include "engine/render/window_state.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "ui/base/page_window.h"

namespace game {

FIELDS(ScanningUI, camera_image, choose_button, close);

namespace {

std::shared_ptr<const engine::Image> ReadPicture(const std::string& path) {
    const std::optional<engine::Bytes> file = engine::ReadFile(path);
    std::optional<engine::Image> picture = file ? engine::DecodeImage(*file) : std::nullopt;
    return picture ? std::make_shared<engine::Image>(std::move(*picture)) : nullptr;
}

// No camera is on without being seen: not behind a minimized window, and not where there is none.
bool MaySee() {
    return !engine::Device().camera.empty() || engine::IsWindowSeen();
}

}  // namespace

void ScanningUI::Open(const Read& read) {
    read_ = read;
    const bool is_there = !engine::Device().camera.empty() || engine::Webcam::IsThere();
    if (!is_there || !MaySee()) return ChoosePicture();
    Object().SetActive(true);
}

void ScanningUI::OnShow() {
    BasicUIScreen::OnShow();
    PageWindow::On(this);
    Listen(close, Bind<&ScanningUI::Close>(this));
    Listen(choose_button, [this] {
        Close();
        ChoosePicture();
    });
    camera_image->SetMirrored(true);  // so that one sees where to hold the code
    IfPermitted(EnumPermissions::Camera, "SYSTEM_TIPS_843", Bind<&ScanningUI::StartScanning>(this));
}

void ScanningUI::OnHide() {
    camera_ = nullptr;
    picture_ = nullptr;
    BasicUIScreen::OnHide();
}

void ScanningUI::StartScanning() {
    const std::string& file = engine::Device().camera;
    const std::shared_ptr<const engine::Image> stand_in = file.empty() ? nullptr : ReadPicture(file);
    if (stand_in || file.empty()) camera_ = std::make_unique<engine::Webcam>(stand_in);
    next_try_ = 0;
}

void ScanningUI::OnStep() {
    if (!camera_) return;
    if (!MaySee()) return Close();
    if (camera_->HasEnded()) {
        Close();
        return ChoosePicture();
    }
    const std::shared_ptr<const engine::Image> seen = camera_->Take();
    if (!seen) return;
    if (picture_ && picture_->Width() == seen->width && picture_->Height() == seen->height) {
        picture_->Write(0, 0, *seen);
    } else {
        picture_ = std::make_unique<engine::Texture>(*seen);
        camera_image->SetTexture(*picture_);
    }
    ScanQRCode(seen);
}

void ScanningUI::ScanQRCode(const std::shared_ptr<const engine::Image>& seen) {
    constexpr double pause = 0.5;
    const double now = engine::Runtime::Current().Clock().real_total;
    if (now < next_try_) return;
    next_try_ = now + pause;
    engine::WorkerPool::Shared().Post([self = engine::Ref(this), seen] {
        const std::optional<std::string> text = engine::QrCode::Read(*seen);
        if (!text) return;
        engine::MainThread::Post([self, text = *text] {
            if (!self || !self->camera_) return;  // another try has read it, or the player has closed this
            self->Close();
            self->read_(text);
        });
    });
}

void ScanningUI::ChoosePicture() {
    OpenFilePanelManager::Instance().OpenFilePanel([read = read_](const std::string& path) {
        if (path.empty()) return;
        engine::WorkerPool::Shared().Post([read, path] {
            const std::shared_ptr<const engine::Image> picture = ReadPicture(path);
            const std::string text = picture ? engine::QrCode::Read(*picture).value_or("") : "";
            engine::MainThread::Post([read, text] { read(text); });
        });
    });
}

}  // namespace game
