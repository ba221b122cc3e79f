#pragma once

#include <array>
#include <cstdint>

#include "net/messages/pvp_records.h"
#include "ui/lists/list_adapter.h"
#include "ui/main/line_up_ui.h"
#include "ui/pvp/pvp_prepare_ui.h"

namespace game {

// The reward for so many victories in a run.
class Pvp2v2RewardItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // `win_num` are the victories of this run, `last_win_num` those of the best one before it.
    void SetData(int32_t index, int32_t win_num, int32_t last_win_num, bool is_received);

    Widget<Text> win_num_text;
    Widget<Picture> reward_icon;
    Widget<Text> reward_num_text;
    Widget<ProgressBar> win_bar, last_win_bar;
    Widget<SceneObject> received_gob;
    Widget<Button> receive_button;

  private:
    int32_t cur_index_ = 0;
};
struct Pvp2v2Reward {
    int32_t index, win_num, last_win_num;
    bool is_received;
};
struct Pvp2v2RewardListAdapter
    : ListOf<Pvp2v2Reward, Pvp2v2RewardItem, &Pvp2v2Reward::index, &Pvp2v2Reward::win_num,
             &Pvp2v2Reward::last_win_num, &Pvp2v2Reward::is_received> {
    void SetData(const S2C_PVP2V2Info& info);
};
struct Pvp2v2HeroBanGridAdapter : GridOf<int32_t, LineUpFace> {};

// The run of this week: its victories and rewards, and the buttons to go on.
class Pvp2v2EnterUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }
    // Shows whether the server looks for a partner and opponents, and since when.
    void ShowMatching(bool is_matching);

    Widget<SceneObject> banner_gob;
    Widget<Text> win_num_text;
    std::array<Widget<SceneObject>, 3> lose_gobs;
    Widget<Pvp2v2RewardListAdapter> rewardListAdapter;
    Widget<Pvp2v2HeroBanGridAdapter> heroListAdapter;
    Widget<Button> join_button;  // free, or for a ticket
    Widget<SceneObject> ticket_gob;
    Widget<Text> ticket_text, ticket_num_text, free_text;
    Widget<Button> match_button, countdown_button;
    Widget<Text> countdown_text;
    Widget<Button> team_room_button;

  private:
    void Take(const S2C_PVP2V2Info& info);
    void Join();

    bool need_buy_ = false;
};

// Duels in teams: the page of the run, and in front of it the room, if there is one.
class PvpPrepare2v2UI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const RoomRules& rules);
    void Close() { Object().SetActive(false); }
    void UpdatePlayerUI(const RoomView& room, bool delay);
    // Opens the room, though the player is alone there.
    void OpenRoom();

    Widget<Pvp2v2EnterUI> enterUI;
    Widget<Button> close_button, help_button;
    Widget<PvpPrepareUI> roomUI;

  private:
    const RoomRules* rules_ = nullptr;
    RoomView room_;
};

}  // namespace game
