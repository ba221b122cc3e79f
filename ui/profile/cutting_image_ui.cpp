#include "ui/profile/cutting_image_ui.h"

#include <memory>
#include <utility>

#include "app/platform/open_file_panel_manager.h"
#include "app/services/segmented_utils.h"
#include "app/states/state_events.h"
#include "app/stores/server.h"
#include "engine/render/display.h"
#include "engine/templates/fields.h"
#include "net/messages/profile.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"

namespace game {

void CuttingImageUI::ListFields(engine::FieldList& list) {
    LoadTextrueImage::ListFields(list);
    list.Add(NAMED_FIELDS(Hidden(wait_gob), close_button));
}

void CuttingImageUI::OnShow() {
    LoadTextrueImage::OnShow();
    Listen(close_button, Bind<&CuttingImageUI::Close>(this));
    Listen(EVENT_DEFINE::CUT_IMAGE_FINISH, Bind<&CuttingImageUI::EndSending>(this));
    // What was being sent is lost: the player can send it again.
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS, Callback<void()>([this] { wait_gob.SetActive(false); }));
    wait_gob.SetActive(false);
    is_pinched = is_sent_ = false;
}

void CuttingImageUI::SetCutImage(int32_t side, const std::string& path,
                                 const Callback<void(const engine::Bytes&)>& done) {
    current_cut_wh_ = side;
    cut_call_back_ = done;
    wait_gob.SetActive(true);
    Read(path,
         [self = engine::Ref(this), number = ++reading_](const std::shared_ptr<engine::Image>& picture) {
             if (!self || self->reading_ != number || !self->Visible()) return;
             self->wait_gob.SetActive(false);
             if (picture) return self->SetPreviewTexutre(std::move(*picture), 1);
             self->Close();
             UIUtils::ShowTip("PICTURE_NOT_READ");
         });
}

// Two fingers that move apart enlarge the picture.
void CuttingImageUI::OnStep() {
    constexpr float for_twice = 200;  // points
    const std::vector<engine::Touch>& touches = engine::Display::Current().CurrentInput().touches;
    if (!std::exchange(is_pinched, touches.size() > 1)) last_distance_ = 0;
    if (!is_pinched) return;
    const float distance = UnitsOf(Distance(touches[0].position, touches[1].position));
    if (last_distance_ > 0) SliderTest(scale_float + (distance - last_distance_) / for_twice);
    last_distance_ = distance;
}

void CuttingImageUI::OnCutClick() {
    const std::optional<engine::Image> cut = Cut();
    if (!cut || wait_gob.Active()) return;
    SetPreviewTexutre(*cut, scale_float);
    wait_gob.SetActive(true);
    is_sent_ = true;
    cut_call_back_(engine::EncodeJpeg(engine::Resized(*cut, current_cut_wh_, current_cut_wh_)));
}

void CuttingImageUI::EndSending() {
    if (is_sent_) Close();
}

void CuttingImageUI::Upload(int32_t side, Enum_UserImageType type) {
    const auto send = [type](const engine::Bytes& file) {
        std::string key;
        for (C2S_SegmentFile& piece : SegmentedUtils::FileToSegments(file, key)) {
            Server::Send(C2S_MESSAGE_TYPE::USER_UPLOAD_IMAGE,
                         {.file = std::move(piece), .type = static_cast<int32_t>(type)});
        }
    };
    OpenFilePanelManager::Instance().OpenFilePanel([side, send](const std::string& path) {
        if (path.empty()) return;
        HallScreens::Open<CuttingImageUI>([side, path, send](CuttingImageUI& cutter) {
            cutter.Open();
            cutter.SetCutImage(side, path, send);
        });
    });
}

}  // namespace game
