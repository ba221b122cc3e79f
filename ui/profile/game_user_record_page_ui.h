#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "net/messages/honours_records.h"
#include "ui/lists/list_adapter.h"
#include "ui/lists/paged_items.h"
#include "ui/players/player_icon_item.h"
#include "ui/profile/profile_page.h"
#include "ui/profile/replay_hero_item.h"

namespace game {

// A past battle, and the player whose list it's in.
struct RecordListItemModel {
    S2C_BattleRecord record;
    int32_t target_session_id = PlayerCard::nobody;
};

// A past battle in the list. A touch opens it.
class GameUserRecordItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const RecordListItemModel& model);
    // The name of the mode or level, by the server's numbers.
    static std::string GetModelName(int32_t type, int32_t level);

    Widget<Button> info_button;
    Widget<SceneObject> win_gob, fail_gob;
    Widget<Text> model_text, wave_text, time_text, use_time_text;
    Widget<PlayerIconItem> icon;
    Widget<Text> name_text, level_text;
    Widget<SceneObject> hero_parent;
    std::array<Widget<ReplayHeroItem>, 5> heroes;  // the heroes who have done most

  private:
    std::string room_id_;
    int32_t player_ = PlayerCard::nobody;
};
struct GameUserRecordAdapter : ListOf<RecordListItemModel, GameUserRecordItem> {};

// A player's past battles, the latest first.
class GameUserRecordPageUI : public ProfilePage {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;

    Widget<GameUserRecordAdapter> record_list;

  protected:
    void Ask() override;

  private:
    void AskFor(int64_t page);
    void Take(const S2C_BattleRecords& answer);
    void Fill(Then then);

    PagedItems<S2C_BattleRecord> records_;
};

}  // namespace game
