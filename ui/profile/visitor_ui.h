#pragma once

#include "app/stores/question.h"
#include "base/event.h"
#include "net/messages/profile_records.h"
#include "ui/lists/list_adapter.h"
#include "ui/players/player_row.h"
#include "ui/ranks/pvp_rank_icon_item.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(INDIVIDUA_OPEN_HOME_UI)  // another player's profile is about to open: lists over this one close
}

struct VisitorRow {
    S2C_Visitor visitor;
    bool is_own = false;  // of the player's own page
    bool is_new = false;  // since he has looked last
};

// A player who has looked at a profile.
class VisitorItem : public PlayerRow {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const VisitorRow& row);

    Widget<PvpRankIconItem> rank_icon_item;
    Widget<SceneObject> new_obj;
    Widget<Button> return_visitor_button;

  private:
    void ReturnVisit() const;
};
struct VisitorListAdapter : ListOf<VisitorRow, VisitorItem> {};

// The players who have looked at somebody's profile.
class VisitorUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t player);
    void Close() { Object().SetActive(false); }
    void UpdateList(const std::vector<S2C_Visitor>& visitors);

    Widget<Button> btn_close;
    Widget<Text> today_visitor_num, yesterday_visitor_num, total_visitor_num;
    Widget<VisitorListAdapter> visitorListAdapter;

  private:
    void Take(const S2C_UserVisitorsInfo& visitors);

    int32_t session_id_ = PlayerCard::nobody;
    Question question_;
};

}  // namespace game
