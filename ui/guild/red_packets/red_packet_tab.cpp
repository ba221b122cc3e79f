#include "ui/guild/red_packets/red_packet_tab.h"

#include <algorithm>
#include <tuple>

#include "app/stores/people/guild.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/guild.h"
#include "ui/base/countdown.h"
#include "ui/base/player_name.h"
#include "ui/base/ui_utils.h"
#include "ui/guild/guild_events.h"
#include "ui/guild/red_packets/red_packet_events.h"

namespace game {

FIELDS(GuildRedPackRobItem, envelope, icon_item, player_name, messageText, diamondnum_text, playnum_text,
       exclusive_gob, In(time_gob, lefttimeText), timeout_text, btn_open, btn_look, btn_over);
FIELDS(RedPackRobUI, robAdapter, no_gob);
FIELDS(GuildRedPackUI, btn_rob, btn_send, robUI, sendUI, close_button, sendPopUI);

// ---- one of them

void GuildRedPackRobItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_open, Bind<&GuildRedPackRobItem::OnClickOpen>(this));
    Listen(btn_look, Bind<&GuildRedPackRobItem::OnClickLook>(this));
    Listen(btn_over, Bind<&GuildRedPackRobItem::OnClickLook>(this));
}

void GuildRedPackRobItem::SetData(const RedPackRobModel& model) {
    info_ = model.info;
    const auto state = static_cast<REDPACK_STATE>(info_.state);
    btn_open.SetActive(state == REDPACK_STATE::CANGET);
    btn_look.SetActive(state == REDPACK_STATE::TIMEOUT || state == REDPACK_STATE::SELF_RECEIVED);
    btn_over.SetActive(state == REDPACK_STATE::FINISH);
    envelope->SetKind(info_.config_id);
    envelope->SetOpen(state != REDPACK_STATE::CANGET);
    icon_item->SetData(CardOf(info_));
    ShowPlayerName(player_name, info_.name);
    ShowPlayerName(messageText, info_.content);
    diamondnum_text->SetValue(RedPacketTexts::Jade(info_.config_id));
    playnum_text->SetValue(engine::Concat(info_.total_count - info_.received_count, "/", info_.total_count));
    exclusive_gob.SetActive(info_.exclusive);
    ShowEnd(info_.expire_time <= Server::Now());
    const auto countdown = Countdown::On(lefttimeText);
    countdown->text = &GameUtils::GetTimeDownSec;
    countdown->ended = [this] { ShowEnd(true); };
    if (time_gob.Active()) countdown->Until(info_.expire_time);
}

void GuildRedPackRobItem::ShowEnd(bool is_over) {
    time_gob.SetActive(!is_over);
    timeout_text.SetActive(is_over);
}

void GuildRedPackRobItem::OnClickOpen() {
    if (!IsForPlayer()) return UIUtils::ShowTip("SYSTEM_TIPS_747");
    LockUntilAnswer(btn_open, {S2C_MESSAGE_TYPE::RED_PACKET_RECEIVE});
    Server::Send(C2S_MESSAGE_TYPE::RED_PACKET_RECEIVE, {.str_value = info_.id});
}
void GuildRedPackRobItem::OnClickLook() {
    if (!IsForPlayer()) return UIUtils::ShowTip("SYSTEM_TIPS_831");
    Server::Send(C2S_MESSAGE_TYPE::RED_PACKET_RECEIVE_LIST, {.str_value = info_.id});
}

void GuildRedPackRobGridAdapter::RefreshData(const std::vector<S2C_RedPacketSimpleInfo>& robs) {
    if (!Data || Data->empty()) return;
    for (RedPackRobModel& model : *Data) {
        const auto now = std::ranges::find(robs, model.info.id, &S2C_RedPacketSimpleInfo::id);
        if (now != robs.end()) model.info = *now;
    }
    ListChanged();
}

// ---- all of them

void RedPackRobUI::OnShow() {
    BasicUIScreen::OnShow();
    for (const auto& listed : {EVENT_DEFINE::GUILD_REDPACK_REFRESH, EVENT_DEFINE::GUILD_REDPACK_REFRESH_NEW})
        Listen(listed, Bind<&RedPackRobUI::SetListAdapter>(this));
    Listen(EVENT_DEFINE::GUILD_REFRESH_REDPACK_CHANGE, Bind<&RedPackRobUI::Refresh>(this));
    SetListAdapter();
}

void RedPackRobUI::Open() {
    Object().SetActive(true);
    Server::Send(C2S_MESSAGE_TYPE::RED_PACKET_LIST);
}

bool RedPackRobUI::SortRob(const RedPackRobModel& a, const RedPackRobModel& b) {
    const auto place = [](const S2C_RedPacketSimpleInfo& info) {
        constexpr REDPACK_STATE order[] = {REDPACK_STATE::CANGET, REDPACK_STATE::SELF_RECEIVED,
                                           REDPACK_STATE::FINISH, REDPACK_STATE::TIMEOUT};
        return std::tuple(std::ranges::find(order, static_cast<REDPACK_STATE>(info.state)) - order,
                          info.exclusive && !info.is_exclusive_target_player, info.expire_time);
    };
    return place(a.info) < place(b.info);
}

void RedPackRobUI::SetListAdapter() {
    std::vector<RedPackRobModel> rows;
    for (const S2C_RedPacketSimpleInfo& info : Store<Guild>().guild_RedPackList) rows.push_back({info});
    std::ranges::stable_sort(rows, SortRob);
    no_gob.SetActive(rows.empty());
    FillLater(
        robAdapter, [this, rows] { robAdapter->SetData(rows); }, Then::ToStart);
}
void RedPackRobUI::Refresh() {
    robAdapter->RefreshData(Store<Guild>().guild_RedPackList);
}

// ---- the tab

void GuildRedPackUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, [] { EVENT_DEFINE::GUILD_TOGUILDMAIN.Raise(); });
    Listen(btn_rob, [this] { SetPage(REDPACK_PAGE::ROB); });
    Listen(btn_send, [this] { SetPage(REDPACK_PAGE::SEND); });
    Listen(EVENT_DEFINE::GUILD_OPEN_REDPACK_SENDPOP,
           Callback<void(int32_t)>([this](int32_t package) { sendPopUI->Open(package); }));
    sendPopUI->Close();  // the form may have been for another guild
}

void GuildRedPackUI::Open() {
    Object().SetActive(true);
    SetPage(Store<Guild>().isHasRedPack_CanGet() ? REDPACK_PAGE::ROB : REDPACK_PAGE::SEND);
}

void GuildRedPackUI::SetPage(REDPACK_PAGE page) {
    if (page == current_page) return;
    current_page = page;
    const bool is_sending = page == REDPACK_PAGE::SEND;
    btn_rob->SetStyle(is_sending ? Button::Style::Quiet : Button::Style::Chosen);
    btn_send->SetStyle(is_sending ? Button::Style::Chosen : Button::Style::Quiet);
    robUI->Close();
    sendUI->Close();
    is_sending ? sendUI->Open() : robUI->Open();
}

}  // namespace game
