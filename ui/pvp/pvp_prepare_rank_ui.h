#pragma once

#include <cstdint>

#include "app/rooms/room_rules.h"
#include "app/rooms/room_view.h"
#include "app/stores/progress/pvp_ranks.h"
#include "ui/base/row_pool.h"
#include "ui/main/line_up_ui.h"
#include "ui/players/player_icon_item.h"
#include "ui/pvp/pvp_rank_season_ui.h"
#include "ui/ranks/pvp_rank_icon_item.h"

namespace game {

// The player's own seat, at the edge of the screen.
class PvpRankRoomPlayerItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const RoomMemberView& player);

    Widget<SceneObject> portrait_gob;  // of his hero
    Widget<PlayerIconItem> icon_item;
    Widget<Text> player_name;
    Widget<SceneObject> pet_gob;
    Widget<Picture> pet_icon;
};

// The screen before a ranked duel: the player's rank in two arenas, the next reward, and the button that
// looks for an opponent.
class PvpPrepareRankUI_V2 : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;
    static constexpr int32_t chaos = 0, equity = 1;  // arenas

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Opens with the arena of this kind of room.
    void Open(const RoomRules& rules);
    void Close() { Object().SetActive(false); }
    // Called with each record of the room; `delay` for the first one.
    void UpdatePlayerUI(const RoomView& room, bool delay);
    // Leaves the room and opens one for the other arena.
    void SetMode(int32_t arena);

    Widget<PvpRankRoomPlayerItem> roomPlayerItem;
    Widget<Text> keep_win_count, record_text;
    Widget<Button> quit_button, help_button;
    Widget<SceneObject> useMoneyCardIcon;
    Widget<Text> useMoneyCardText;
    Widget<Text> season_text;  // and how long it lasts
    Widget<Button> chaos_mode_button, equity_mode_button;
    Widget<PvpRankIconItem> rankIconItem;
    Widget<ProgressBar> standings_point_bar;
    Widget<Text> standings_point_text;
    Widget<SceneObject> next_rank_level_gob;
    Widget<Picture> reward_hero_icon;  // the box of the next reward
    Widget<Text> need_win_count_text, next_reward_text;
    Widget<RewardIcons> rewardIcons;
    Widget<Button> next_reward_button;  // tells more of that
    Widget<Button> start_match_button, cancel_match_button;
    Widget<Text> opponent_text, opponent_note, matching_text;
    Widget<Button> prepare_for_war_button;
    engine::Template<LineUpFace> face_template;
    Widget<Text> line_up_text;
    Widget<Button> ranking_button, rank_hero_button, chat_button;
    ScriptButton season_hero_button{"OpenSeasonStore"};
    Widget<PvpRankSeasonUI> pvpRankSeasonUI;
    Widget<PvpRankSeasonChangeUI> pvpRankSeasonChangeUI;

  private:
    const PvpRankLevelInfo& Standing() const;
    void ShowArena();
    void UpdateRankInfo();
    void UpdateReward();
    void UpdateMoneyCard();
    void ShowMatching(const RoomView& room);
    void StartMatching();
    void Redraw();
    void OpenSeason();
    void ShowSeasonReddot(bool is_shown);

    int32_t mode_type_ = chaos;
    RoomView room_;
    bool was_match_ = false;
    RowPool<LineUpFace> faces_;
};

// An older form of the screen, with a single arena. Nothing opens it any more.
class PvpPrepareRankUI final : public PvpPrepareRankUI_V2 {
  public:
    void ListFields(engine::FieldList& list) override;

    void Open(bool is_1v1);

    Widget<Button> create_room_button;
    Widget<SceneObject> tag_2v2_gob;
};

}  // namespace game
