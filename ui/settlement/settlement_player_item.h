#pragma once

#include <cstdint>
#include <string>

#include "ui/players/player_icon_item.h"

namespace game {

// A player in the head of the result table: name and picture, with buttons to befriend or report him.
class SettlementPlayerItem : public BasicUIScreen {
  public:
    static constexpr int32_t nobody = 0;  // robots are below it

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Fills the item. An empty place shows a sign for that, or with `show_no_people` false nothing.
    void SetData(int32_t session_id, bool show_no_people);
    // This player was reported: he may be the one.
    void SetReportState(int32_t session_id);

    Widget<SceneObject> has_people, has_not_people;
    Widget<PlayerIconItem> icon;
    Widget<Text> name_text;
    Widget<SceneObject> me, is_friend, is_report;
    Widget<Button> friend_button, information_button, report_button;

  private:
    void ShowFriend();
    void AddFriend();
    void OpenFormation();
    void OnReport();

    int32_t player_session_id_ = nobody;
    std::string player_name_;
};

}  // namespace game
