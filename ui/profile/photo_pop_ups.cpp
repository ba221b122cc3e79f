#include "ui/profile/photo_pop_ups.h"

#include "app/stores/question.h"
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
}

void PhotoUserDelPopUI::Open(const std::string& image_id, Enum_UserImageType type) {
    imageid_ = image_id;
    curUserImageType_ = type;
    Object().SetActive(true);
}

// By the time of the answer the player may have closed the question, or be asked about another picture.
void PhotoUserDelPopUI::Delete() {
    const auto forget = [this, id = imageid_] {
        EVENT_DEFINE::DELETE_PHOTO.Raise(id);
        if (id == imageid_) Close();
    };
    Question::AskOnce(*this, C2S_MESSAGE_TYPE::USER_DELETE_PHOTO,
                      {.external_id = imageid_, .type = static_cast<int32_t>(curUserImageType_)},
                      S2C_MESSAGE_TYPE::USER_DELETE_PHOTO, forget,
                      {S2C_MESSAGE_TYPE::USER_DELETE_PHOTO_ERROR, &UIUtils::ShowRefusal});
    LockUntilAnswer(delButton, {S2C_MESSAGE_TYPE::USER_DELETE_PHOTO});
}

}  // namespace game
