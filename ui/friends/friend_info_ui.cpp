#include "ui/friends/friend_info_ui.h"

#include <string>
#include <utility>

#include "app/feature.h"
#include "app/states/state_events.h"
#include "app/text/player_texts.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/painted_picture.h"
#include "ui/base/player_name.h"

namespace game {

void FriendInfoUI::ListFields(engine::FieldList& list) {
    list.Add(NAMED_FIELDS(portrait_gob));
    PlayerInfo::ListFields(list);
    list.Add(
        NAMED_FIELDS(about_text, page_button, more_button, Hidden(In(button_list_gob, list_close_button))));
}

void FriendInfoUI::OnShow() {
    PlayerInfo::OnShow();
    page_button.SetActive(HasState("GAME_STATE_INDIVIDUAL_MAIN_PAGE"));
    Listen(page_button, [this] { EVENT_DEFINE::INDIVIDUA_OPEN_MAIN_PAGE_UI.Raise(session_id_, false); });
    Listen(more_button, Bind<&FriendInfoUI::OpenButtonList>(this));
    Listen(list_close_button, Bind<&FriendInfoUI::Close>(this));
}

void FriendInfoUI::OnHide() {
    PlayerInfo::OnHide();
    Close();
}

void FriendInfoUI::TurnTo(int32_t session_id) {
    // What the player is about to choose isn't meant for another one, as when a friend leaves meanwhile.
    if (std::exchange(session_id_, session_id) != session_id) Close();
}

void FriendInfoUI::Open(int32_t session_id) {
    TurnTo(session_id);
    PlayerInfo::Open(session_id);
}

void FriendInfoUI::Look(const S2C_SimplePannel& panel) {
    TurnTo(panel.session_id);
    Object().SetActive(true);
    Show(panel);
}

void FriendInfoUI::Fill(const S2C_SimplePannel& panel) {
    PlayerInfo::Fill(panel);
    const bool has_hero = panel.show_skin_id > 0;
    portrait_gob.SetActive(has_hero);
    if (has_hero) {
        engine::PaintedPicture::On(*portrait_gob, engine::PaintedPicture::Style::Portrait)
            .SetAddress(engine::Concat("hero/", panel.show_skin_id, "/portrait"));
    }
    std::string about = panel.level > 0 ? PlayerTexts::Level(panel.level) : "";
    for (const std::string& text : {panel.guild_name, panel.introduction}) {
        if (PlayerTexts::IsTold(text)) about += (about.empty() ? "" : " · ") + text;
    }
    ShowPlayerName(about_text, about);
}

// The button opens a chat with a friend; anybody else is asked to become one.
void FriendInfoUI::ShowButtons() {
    constexpr float alone = 336, beside_another = 120;
    PlayerInfo::ShowButtons();
    if (!btn_chat) return;  // some layouts do without
    engine::Area& place = *engine::Area::Of(btn_chat->Object());
    place.SetSize({IsFriend() ? alone : beside_another, place.Size().y});
    btn_chat->SetStyle(IsFriend() ? Button::Style::Main : Button::Style::Plain);
}

}  // namespace game
