#include "ui/cosmetics/photo_chooser_ui.h"

#include <algorithm>

#include "app/stores/player/profile_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/player_texts.h"
#include "config/managers/lobby/player_config_manager.h"
#include "engine/templates/fields.h"
#include "net/messages/profile.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/profile/photo_pop_ups.h"
#include "ui/profile/photo_user_ui.h"

namespace game {

FIELDS(UserIconItem, chooser,
       In(icon_gob, Hidden(choose_gob), icon, review_gob, no_pass_gob, choose_button, del_button),
       add_button);
FIELDS(PhotoChooserUI, In(face_gob, face), In(cover_gob, cover), usual_text, usual_list, photo_list);

namespace {

enum State : int32_t { waits, passed, failed };  // as the server numbers them

}  // namespace

// ---- one of them

void UserIconItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, [this] { chooser->Choose(choice_); });
    Listen(del_button, [this] { chooser->Delete(choice_); });
    Listen(add_button, [this] { chooser->Add(); });
}

void UserIconItem::SetData(const PhotoChoice& choice) {
    choice_ = choice;
    const bool is_own = choice.kind == PhotoChoice::Kind::Own;
    icon_gob.SetActive(choice.kind != PhotoChoice::Kind::Add);
    add_button.SetActive(choice.kind == PhotoChoice::Kind::Add);
    choose_gob.SetActive(choice.is_chosen);
    del_button.SetActive(is_own);
    review_gob.SetActive(is_own && choice.image.state == waits);
    no_pass_gob.SetActive(is_own && choice.image.state == failed);
    if (is_own) {
        SetUrlRawImage(icon, chooser->AddressOf(choice.image.imageurl));
    } else if (choice.kind == PhotoChoice::Kind::Usual) {
        SetAddressableRawImage(icon, choice.value);
    }
}

// ---- all of them

void PhotoChooserUI::OnShow() {
    BasicUIScreen::OnShow();
    // After an answer, also a refusal, the picture that the server knows is shown as chosen.
    const auto show_real = [this] {
        chosen_ = Shown();
        ShowAll();
    };
    Listen(EVENT_DEFINE::REFRESH_USER_INFO, Callback<void()>(show_real));
    Listen(S2C_MESSAGE_TYPE::USER_SELECT_IMAGE_ERROR, show_real);
    Listen(S2C_MESSAGE_TYPE::SET_COVER_ERROR, [show_real](const S2C_Lobby_Error& error) {
        show_real();
        UIUtils::ShowRefusal(error);
    });
    Listen(S2C_MESSAGE_TYPE::USER_UPLOAD_IMAGE, Bind<&PhotoChooserUI::UploadImage>(this));
    Listen(S2C_MESSAGE_TYPE::USER_UPLOAD_IMAGE_ERROR, [](const S2C_Lobby_Error& error) {
        HallScreens::Held<CuttingImageUI>()->EndSending();
        UIUtils::ShowRefusal(error);
    });
    Listen(S2C_MESSAGE_TYPE::CC_IMAGE_REVIEW, Bind<&PhotoChooserUI::TakeVerdict>(this));
    Listen(EVENT_DEFINE::DELETE_PHOTO, Bind<&PhotoChooserUI::DelPhoto>(this));
}

void PhotoChooserUI::Open(Enum_UserImageType type, const S2C_ExternalImages& own) {
    type_ = type;
    external_image_list_ = own.images;
    domain_ = own.domain;
    Object().SetActive(true);
    chosen_ = Shown();
    ShowAll(Then::ToStart);
}

// The picture that other players see now.
std::string PhotoChooserUI::Shown() const {
    const UserCurrentDBVO& player = Store<UserCurrentDBVO>();
    if (type_ == Enum_UserImageType::PhotoWall) {
        const auto image =
            std::ranges::find(external_image_list_, player.cover, &S2C_ExternalImage::imageurl);
        const bool is_own = PlayerTexts::IsTold(player.cover) && image != external_image_list_.end();
        return is_own ? image->id : PlayerConfigManager::Instance().UsualCover();
    }
    if (player.image.image_type == 0) return player.image.external_id;
    const auto& faces = PlayerConfigManager::Instance().GetUserAvatars();
    return PlayerTexts::IsTold(player.image.imageurl) || faces.Empty() ? player.image.imageurl
                                                                       : faces[0].icon;
}

void PhotoChooserUI::ShowAll(Then then) {
    const bool is_face = type_ == Enum_UserImageType::HeadPortrait;
    face_gob.SetActive(is_face);
    cover_gob.SetActive(!is_face);
    std::vector<PhotoChoice> usual, own;
    const auto add = [&](std::vector<PhotoChoice>& list, PhotoChoice::Kind kind, const std::string& value,
                         const S2C_ExternalImage& image) {
        list.push_back({.kind = kind, .value = value, .image = image, .is_chosen = value == chosen_});
    };
    if (is_face) {
        for (const UserAvatarConfigVO& avatar : PlayerConfigManager::Instance().GetUserAvatars()) {
            add(usual, PhotoChoice::Kind::Usual, avatar.icon, {});
        }
        face->SetData(OwnCard());
    } else {
        add(usual, PhotoChoice::Kind::Usual, PlayerConfigManager::Instance().UsualCover(), {});
    }
    for (const S2C_ExternalImage& image : external_image_list_) {
        add(own, PhotoChoice::Kind::Own, image.id, image);
        if (!is_face && image.id == chosen_) SetUrlRawImage(cover, AddressOf(image.imageurl));
    }
    if (!is_face && chosen_ == PlayerConfigManager::Instance().UsualCover())
        SetAddressableRawImage(cover, chosen_);
    own.push_back({});
    FillLater(
        usual_list, [this, usual] { usual_list->SetItems(usual); }, then);
    FillLater(
        photo_list, [this, own] { photo_list->SetItems(own); }, then);
}

// A picture can only be chosen once it has been approved, as others would see it.
void PhotoChooserUI::Choose(const PhotoChoice& choice) {
    const bool is_own = choice.kind == PhotoChoice::Kind::Own;
    if (is_own && choice.image.state != passed) return;
    const std::string id = is_own ? choice.image.id : std::string();
    if (type_ == Enum_UserImageType::HeadPortrait) {
        Server::Send(C2S_MESSAGE_TYPE::USER_SELECT_IMAGE,
                     {.is_image_external = is_own,
                      .external_id = id,
                      .imageurl = is_own ? std::string() : choice.value});
        EVENT_DEFINE::INDIVIDUA_CHOOSE_USER_ICON.Raise(choice.value);
    } else {
        Server::Send(C2S_MESSAGE_TYPE::SET_COVER, {.cancel = !is_own, .external_id = id});
        EVENT_DEFINE::INDIVIDUA_CHOOSE_USER_COVER.Raise(is_own ? AddressOf(choice.image.imageurl)
                                                               : choice.value);
    }
    chosen_ = choice.value;
    ShowAll();
}

void PhotoChooserUI::Delete(const PhotoChoice& choice) const {
    HallScreens::Open<PhotoUserDelPopUI>(
        [id = choice.image.id, type = type_](PhotoUserDelPopUI& question) { question.Open(id, type); });
}

void PhotoChooserUI::Add() const {
    CuttingImageUI::Upload(type_ == Enum_UserImageType::HeadPortrait ? CuttingImageUI::CUT_HRAD_ICON_W
                                                                     : CuttingImageUI::CUT_BG_ICON_W,
                           type_);
}

void PhotoChooserUI::UploadImage(const S2C_ExternalImages& sent) {
    if (sent.images.empty()) return;
    external_image_list_.push_back(sent.images[0]);
    ShowAll();
    EVENT_DEFINE::CUT_IMAGE_FINISH.Raise();
}

void PhotoChooserUI::TakeVerdict(const S2C_WallImage& judged) {
    const auto image = std::ranges::find(external_image_list_, judged.id, &S2C_ExternalImage::id);
    if (image == external_image_list_.end()) return;
    image->state = judged.state;
    ShowAll();
}

void PhotoChooserUI::DelPhoto(const std::string& id) {
    std::erase_if(external_image_list_, [&](const S2C_ExternalImage& image) { return image.id == id; });
    chosen_ = Shown();
    ShowAll();
}

}  // namespace game
