#include "ui/friends/message_lists.h"

#include "app/stores/server.h"
#include "app/stores/user_db_manager.h"
#include "engine/templates/fields.h"
#include "net/messages/profile.h"
#include "ui/main/hall_events.h"

namespace game {

void MessageLikeUserItemUI::ListFields(engine::FieldList& list) {
    list.Add(NAMED_FIELDS(enterMainPage_Btn));
    PlayerRow::ListFields(list);
    list.Add(NAMED_FIELDS(index_Text, serverName_Text));
}
void MessageBoardBlackItem::ListFields(engine::FieldList& list) {
    PlayerRow::ListFields(list);
    list.Add(NAMED_FIELDS(remove_button));
}
FIELDS(MessageLikeUserUI, btn_bg_close, messageLikeUserListAdapter, close_Btn);
FIELDS(MessageBoardBlackUI, btn_bg_close, boardBlackListAdapter, null_gob, close_button);

void MessageLikeUserItemUI::OnShow() {
    PlayerRow::OnShow();
    Listen(enterMainPage_Btn, [this] { EVENT_DEFINE::INDIVIDUA_OPEN_USER_INFO.Raise(Player()); });
}

void MessageLikeUserItemUI::SetData(const S2C_UserBaseInfo& player, int32_t number) {
    PlayerCard card = CardOf(player);
    card.vip = 0;
    card.suspended = false;
    PlayerRow::SetData(card);
    index_Text->SetValue(std::to_string(number));
    serverName_Text->SetValue(UserDBManager::Instance().GetServerName(player.server_id));
}

void MessageLikeUserUI::OnShow() {
    BasicUIScreen::OnShow();
    for (const Widget<Button>& button : {btn_bg_close, close_Btn})
        Listen(button, Bind<&MessageLikeUserUI::Close>(this));
    Listen(S2C_MESSAGE_TYPE::GET_MESSAGE_LIKE_LIST,
           Bind<&MessageLikeUserUI::Rec_GetMessageLeaveLikeList>(this));
    Listen(EVENT_DEFINE::INDIVIDUA_OPEN_USER_INFO, Callback<void(int32_t)>([this](int32_t) { Close(); }));
}

void MessageLikeUserUI::Rec_GetMessageLeaveLikeList(const S2C_GetMessageLeavelLikeList& players) {
    FillLater(
        messageLikeUserListAdapter,
        [list = messageLikeUserListAdapter, all = players.likeList] { list->SetData(all); }, Then::ToStart);
}

void MessageBoardBlackItem::OnShow() {
    PlayerRow::OnShow();
    Listen(remove_button,
           [this] { Server::Send(C2S_MESSAGE_TYPE::MESSAGE_CANCEL_BLACK, {.session_id = Player()}); });
}

void MessageBoardBlackItem::SetData(const S2C_MessageLeaveBlackInfo& player) {
    PlayerRow::SetData(CardOf(player));
}

void MessageBoardBlackUI::OnShow() {
    BasicUIScreen::OnShow();
    null_gob.SetActive(true);  // until a list has come
    for (const Widget<Button>& button : {btn_bg_close, close_button})
        Listen(button, Bind<&MessageBoardBlackUI::Close>(this));
    using namespace S2C_MESSAGE_TYPE;
    for (const auto& answer : {MESSAGE_BLACK_LIST, MESSAGE_CANCEL_BLACK})
        Listen(answer, Bind<&MessageBoardBlackUI::UpdateList>(this));
}

void MessageBoardBlackUI::UpdateList(const S2C_MessageLeaveBlackInfos& players) {
    null_gob.SetActive(players.infos.empty());
    FillLater(boardBlackListAdapter,
              [list = boardBlackListAdapter, all = players.infos] { list->SetData(all); });
}

}  // namespace game
