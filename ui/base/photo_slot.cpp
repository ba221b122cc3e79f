#include "ui/base/photo_slot.h"

#include <utility>

#include "app/platform/open_file_panel_manager.h"
#include "app/platform/photo_to_send.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(PhotoSlot, btn_add_photo, Hidden(In(icon_obj, icon, btn_delete_photo)), Hidden(wait_gob));

void PhotoSlot::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_add_photo, Bind<&PhotoSlot::AddPhoto>(this));
    Listen(btn_delete_photo, Bind<&PhotoSlot::DeletePhoto>(this));
}

void PhotoSlot::OnHide() {
    BasicUIScreen::OnHide();
    SetBusy(false);
}

void PhotoSlot::SetBusy(bool is_busy) {
    if (!is_busy) ++reading_;
    wait_gob.SetActive(is_busy);
    btn_add_photo->SetInteractable(!is_busy);
    if (std::exchange(is_busy_, is_busy) != is_busy && changed) changed();
}

void PhotoSlot::GiveUp() {
    SetBusy(false);
    UIUtils::ShowTip("PICTURE_NOT_READ");
}

void PhotoSlot::AddPhoto() {
    OpenFilePanelManager::Instance().OpenFilePanel([self = engine::Ref(this)](const std::string& path) {
        if (self) self->SelectPhotoCallback(path);
    });
}

void PhotoSlot::SelectPhotoCallback(const std::string& path) {
    if (path.empty() || !Visible()) return;
    SetBusy(true);
    ReadPhotoToSend(path, [self = engine::Ref(this), reading = reading_](const engine::Bytes& file) {
        if (!self || self->reading_ != reading) return;
        if (file.empty()) {
            self->GiveUp();
        } else {
            self->Take(file);
        }
    });
}

}  // namespace game
