#include "ui/profile/visitor_ui.h"

#include "app/states/state_events.h"
#include "app/stores/people/friends.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "net/messages/profile.h"
#include "ui/base/number_text.h"

namespace game {

void VisitorItem::ListFields(engine::FieldList& list) {
    PlayerRow::ListFields(list);
    list.Add(NAMED_FIELDS(rank_icon_item, new_obj, return_visitor_button));
}
FIELDS(VisitorUI, today_visitor_num, yesterday_visitor_num, total_visitor_num, visitorListAdapter, btn_close);

void VisitorItem::OnShow() {
    PlayerRow::OnShow();
    Listen(return_visitor_button, Bind<&VisitorItem::ReturnVisit>(this));
}

void VisitorItem::SetData(const VisitorRow& row) {
    PlayerRow::SetData(CardOf(row.visitor));
    rank_icon_item->SetRankLine(row.visitor.rank_level_info);
    online_text->SetValue(GameUtils::GetOfflineTime(row.visitor.visit_time, GameUtils::Most::None));
    online_text->SetColor(engine::look::note);
    return_visitor_button.SetActive(row.is_own);
    new_obj.SetActive(row.is_new);
}

void VisitorItem::ReturnVisit() const {
    const int32_t player = Player();
    if (player == PlayerCard::nobody) return;
    EVENT_DEFINE::INDIVIDUA_OPEN_HOME_UI.Raise();
    EVENT_DEFINE::INDIVIDUA_OPEN_MAIN_PAGE_UI.Raise(player, false);
}

void VisitorUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&VisitorUI::Close>(this));
    Listen(EVENT_DEFINE::INDIVIDUA_OPEN_HOME_UI, Bind<&VisitorUI::Close>(this));
}

void VisitorUI::Open(int32_t player) {
    session_id_ = player;
    Object().SetActive(true);
    for (const Widget<Text>& number : {today_visitor_num, yesterday_visitor_num, total_visitor_num})
        number->SetValue("");
    visitorListAdapter->SetData({});
    visitorListAdapter.SetActive(false);  // empty it would say that nobody has come
    question_.Ask(*this, C2S_MESSAGE_TYPE::USER_VISITORS, {.session_id = player},
                  S2C_MESSAGE_TYPE::USER_VISITORS, Bind<&VisitorUI::Take>(this));
}

void VisitorUI::Take(const S2C_UserVisitorsInfo& visitors) {
    ShowNumber(today_visitor_num, visitors.day_count);
    ShowNumber(yesterday_visitor_num, visitors.yestoday_count);
    ShowNumber(total_visitor_num, visitors.total_count);
    UpdateList(visitors.visitors);
}

// New visitors are only marked in the player's own list, and only once.
void VisitorUI::UpdateList(const std::vector<S2C_Visitor>& visitors) {
    const bool is_own = session_id_ == Store<UserCurrentDBVO>().session_id;
    tolvi::OrderedSet<int32_t>& new_visitors = Store<Friends>().visitor_session_ids;
    std::vector<VisitorRow> rows;
    for (const S2C_Visitor& visitor : visitors)
        rows.push_back({visitor, is_own, is_own && new_visitors.Has(visitor.session_id)});
    if (is_own) new_visitors.Clear();
    FillLater(visitorListAdapter, [list = visitorListAdapter, rows] { list->SetData(rows); });
    visitorListAdapter.SetActive(true);
}

}  // namespace game
