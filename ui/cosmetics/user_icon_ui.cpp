#include "ui/cosmetics/user_icon_ui.h"

#include <algorithm>

#include "app/services/red_dot_manager.h"
#include "app/stores/belongings/ornament_entries.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "engine/templates/fields.h"
#include "net/messages/profile.h"
#include "ui/team_preparation/editors.h"

namespace game {

FIELDS(UserIconUI, btn_icon, btn_cover, btn_roomall, btn_other, btn_emoji, btn_close, iconListUI, coverUI,
       roomallUI, otherUI);

void UserIconUI::OnShow() {
    BasicUIScreen::OnShow();
    current_page_ = OrnamentType::NONE;
    Listen(btn_close, Bind<&UserIconUI::ClickClose>(this));
    Listen(btn_icon, [this] { SetPage(OrnamentType::ICON); });
    Listen(btn_cover, [this] { SetPage(OrnamentType::COVER); });
    Listen(btn_roomall, [this] { SetPage(OrnamentType::ROOMALL); });
    Listen(btn_other, [this] { SetPage(OrnamentType::OTHER); });
    Listen(btn_emoji, [] { EVENT_DEFINE::EDIT_EMOJIS.Raise(true); });  // a window of its own
    Listen(EVENT_DEFINE::UPDATE_REDDOT, Bind<&UserIconUI::UpdateUserIconRedDot>(this));
}

void UserIconUI::OnHide() {
    BasicUIScreen::OnHide();
    ClosePages();
}

void UserIconUI::Open() {
    Object().SetActive(true);
    SetPage(OrnamentType::ICON);
    UpdateUserIconRedDot();
}

void UserIconUI::ClickClose() {
    EVENT_DEFINE::INDIVIDUA_CLOSE_USERICONUI.Raise();
    Close();
}

void UserIconUI::ClosePages() {
    iconListUI->Close();
    coverUI->Close();
    roomallUI->Close();
    otherUI->Close();
}

void UserIconUI::SetPage(OrnamentType page) {
    if (std::exchange(current_page_, page) == page) return;
    ClosePages();
    const auto mark = [page](const Widget<Button>& tab, OrnamentType of) {
        tab->SetStyle(page == of ? Button::Style::Chosen : Button::Style::Quiet);
    };
    mark(btn_icon, OrnamentType::ICON);
    mark(btn_cover, OrnamentType::COVER);
    mark(btn_roomall, OrnamentType::ROOMALL);
    mark(btn_other, OrnamentType::OTHER);
    if (page == OrnamentType::ICON || page == OrnamentType::COVER) GetImageList();
    if (page == OrnamentType::ROOMALL) roomallUI->Open();
    if (page == OrnamentType::OTHER) otherUI->Open();
}

void UserIconUI::GetImageList() {
    images_.Ask(*this, C2S_MESSAGE_TYPE::USER_IMAGE_LIST, {.session_id = Store<UserCurrentDBVO>().session_id},
                S2C_MESSAGE_TYPE::USER_IMAGE_LIST, Bind<&UserIconUI::GetedImageList>(this));
}

void UserIconUI::GetedImageList(const S2C_ExternalImages& own) {
    if (current_page_ == OrnamentType::ICON) iconListUI->Open(Enum_UserImageType::HeadPortrait, own);
    if (current_page_ == OrnamentType::COVER) coverUI->Open(Enum_UserImageType::PhotoWall, own);
}

// A tab has a red dot when one of the tabs behind it has.
void UserIconUI::UpdateUserIconRedDot() {
    const auto show = [](const Widget<Button>& button, OrnamentType tabs) {
        const bool is_red = std::ranges::any_of(OrnamentPage::All(), [tabs](const OrnamentPage& page) {
            return page.tabs == tabs && page.HasRedDot();
        });
        if (button) RedDotManager::ShowRedDot(button->Object(), is_red, {-8, -6});
    };
    show(btn_roomall, OrnamentType::ROOMALL);
    show(btn_other, OrnamentType::OTHER);
}

}  // namespace game
