#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "app/stores/question.h"
#include "engine/ui/drop_down.h"
#include "net/messages/gve_records.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/quality_frame.h"
#include "ui/lists/list_adapter.h"
#include "ui/players/player_icon_item.h"

namespace game {

class RoomReplayHeroItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(const D2D_BattleEndUsingHero& hero);

    Widget<QualityFrame> color;
    Widget<Picture> icon;
    std::array<Widget<Picture>, 5> star;
    Widget<Text> txt_name;
};

// A player of the battle, and his rarest heroes.
class RoomReplayPlayerItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(const S2C_GVEBattlePlayerInfo& player);

    Widget<PlayerIconItem> player_icon;
    Widget<Text> player_name, player_level;
    Widget<Picture> player_guild_icon;
    Widget<Text> player_guild_name;
    std::array<Widget<RoomReplayHeroItem>, 5> heroes;
};

// A battle that can be watched again.
struct ReplayVO {
    S2C_GVEBattleInfo info;
    int32_t level = 0;
    int32_t title_index = 0;  // how many fought there
    bool show_title = false;  // the first one of so many
};
class RoomReplayItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void SetData(const ReplayVO& replay);

    Widget<SceneObject> title;
    Widget<Text> txt_title;
    Widget<SceneObject> win, lose;
    Widget<Text> txt_stage, txt_time, txt_duration;
    Widget<Button> btn_replay;
    std::array<Widget<RoomReplayPlayerItem>, 4> players;

  private:
    void Replay();

    std::string replay_id_;
    int32_t level_ = 0;
};
struct RoomReplayBasicListAdapter : ListOf<ReplayVO, RoomReplayItem> {};

// Old battles of a level, by the number of players, the latest first.
class RoomReplayUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t level);
    void Close() { Object().SetActive(false); }
    void TakeBattles(int32_t level, const S2C_GVELevelRecordRank& battles);
    void Watch(int32_t level, const std::string& id);

    Widget<engine::DropDown> dropdown;
    Widget<RoomReplayBasicListAdapter> replay_list;
    Widget<SceneObject> no_record;
    Widget<Button> btn_close;

  private:
    void ChangeLevel(int value);

    Question battles_, watched_;
};

}  // namespace game
