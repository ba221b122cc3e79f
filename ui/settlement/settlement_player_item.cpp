#include "ui/settlement/settlement_player_item.h"

#include "app/services/player_actions.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/people_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/statistics/statistics_manager.h"
#include "engine/templates/fields.h"
#include "ui/base/player_name.h"
#include "ui/canvases/hall_screens.h"
#include "ui/settlement/settlement_events.h"
#include "ui/settlement/settlement_report_ui.h"

namespace game {

FIELDS(SettlementPlayerItem, has_not_people,
       In(has_people, icon, name_text, me, is_friend, is_report, friend_button, information_button,
          report_button));

namespace {

bool IsOwn(int32_t session_id) {
    return session_id == Store<UserCurrentDBVO>().session_id;
}
// Players of raids can't be reported.
bool CanBeReported(int32_t session_id) {
    return !IsOwn(session_id) && BattleUserDBManager::Instance().userDB.current_game_mode != GameMode::raid;
}

}  // namespace

void SettlementPlayerItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(friend_button, Bind<&SettlementPlayerItem::AddFriend>(this));
    Listen(information_button, Bind<&SettlementPlayerItem::OpenFormation>(this));
    Listen(report_button, Bind<&SettlementPlayerItem::OnReport>(this));
    Listen(EVENT_DEFINE::SETTLEMENT_REPORT_FINISH, Bind<&SettlementPlayerItem::SetReportState>(this));
    Listen(EVENT_DEFINE::UPDATE_RRIEND, Bind<&SettlementPlayerItem::ShowFriend>(this));
}

void SettlementPlayerItem::SetData(int32_t session_id, bool show_no_people) {
    player_session_id_ = session_id;
    player_name_.clear();
    const bool is_there = session_id != nobody;
    Object().SetActive(is_there || show_no_people);
    has_people.SetActive(is_there);
    has_not_people.SetActive(!is_there);
    if (!is_there) return;

    me.SetActive(IsOwn(session_id));
    ShowFriend();
    report_button.SetActive(CanBeReported(session_id));
    is_report.SetActive(false);
    const auto player = StatisticsManager::Instance().GetPlayerStaisVO(session_id);
    const PlayerStatisVO::RoomInfo info = player ? *player->info.Get() : PlayerStatisVO::RoomInfo();
    icon->SetData(info ? CardOf(*info) : PlayerCard());
    if (info) player_name_ = info->name;
    ShowPlayerName(name_text, player_name_);
}

void SettlementPlayerItem::ShowFriend() {
    const bool is_known = Store<Friends>().IsHasFriend(player_session_id_);
    is_friend.SetActive(is_known);
    friend_button.SetActive(!IsOwn(player_session_id_) && !is_known);
}

void SettlementPlayerItem::AddFriend() {
    PlayerActions::AskToBeFriend(player_session_id_, PlayerActions::Met::Battle);
}

void SettlementPlayerItem::OpenFormation() {
    EVENT_DEFINE::SETTLEMENT_OPEN_HERO.Raise(player_session_id_);
}

void SettlementPlayerItem::OnReport() {
    if (IsOwn(player_session_id_)) return;
    HallScreens::Open<SettlementReportUI>([id = player_session_id_, name = player_name_](
                                              SettlementReportUI& report) { report.Open(id, name); });
}

void SettlementPlayerItem::SetReportState(int32_t session_id) {
    if (session_id != player_session_id_ || !CanBeReported(session_id)) return;
    report_button.SetActive(false);
    is_report.SetActive(true);
}

}  // namespace game
