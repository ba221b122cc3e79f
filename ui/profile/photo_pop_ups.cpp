#include "ui/profile/photo_pop_ups.h"

#include "app/stores/server.h"
#include "engine/templates/fields.h"
#include "net/messages/profile.h"
#include "ui/base/ui_utils.h"
#include "ui/profile/photo_user_ui.h"

namespace game {

FIELDS(PhotoUserAddPopUI, selectButton, closeButton);
FIELDS(PhotoUserDelPopUI, delButton, cancelButton);

void PhotoUserAddPopUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(closeButton, Bind<&PhotoUserAddPopUI::Close>(this));
    Listen(selectButton, [this] {
        Close();
        CuttingImageUI::Upload(CuttingImageUI::CUT_BG_ICON_W, Enum_UserImageType::PhotoWall);
    });
}

void PhotoUserDelPopUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(cancelButton, Bind<&PhotoUserDelPopUI::Close>(this));
    Listen(delButton, Bind<&PhotoUserDelPopUI::Delete>(this));
    Listen(S2C_MESSAGE_TYPE::USER_DELETE_PHOTO, [this] {
        EVENT_DEFINE::DELETE_PHOTO.Raise(imageid_);
        Close();
    });
    Listen(S2C_MESSAGE_TYPE::USER_DELETE_PHOTO_ERROR, &UIUtils::ShowRefusal);
}

void PhotoUserDelPopUI::Open(const std::string& image_id, Enum_UserImageType type) {
    imageid_ = image_id;
    curUserImageType_ = type;
    Object().SetActive(true);
}

void PhotoUserDelPopUI::Delete() {
    Server::Send(C2S_MESSAGE_TYPE::USER_DELETE_PHOTO,
                 {.external_id = imageid_, .type = static_cast<int32_t>(curUserImageType_)});
    LockUntilAnswer(delButton, {S2C_MESSAGE_TYPE::USER_DELETE_PHOTO});
}

}  // namespace game
