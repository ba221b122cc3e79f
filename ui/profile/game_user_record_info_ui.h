#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "app/stores/question.h"
#include "net/messages/honours_records.h"
#include "ui/base/quality_frame.h"
#include "ui/battle/equipment/equipment_face.h"
#include "ui/lists/list_adapter.h"
#include "ui/players/player_icon_item.h"

namespace game {

class GameUserRecordInfoUI;

// The side of the player whose page it is.
enum class RecordInfoTeamType : int32_t { NONE = -1, GVE, PVP_BLUE, PVP_RED };
// The numbers by which heroes are compared.
enum class RecordInfoSort : int32_t { damage, fight, dps, control };

// A player of the battle. A touch lists his heroes.
class RecordPlayerItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const S2C_BattleRecordDetailPlayer& participant, bool is_blue);
    void SelectedPlayer(int32_t player);
    void ShowChosen(int32_t player) { choose_gob.SetActive(player == session_id); }

    Widget<GameUserRecordInfoUI> recordInfoUI;
    Widget<Button> player_button;
    Widget<SceneObject> choose_gob;
    Widget<PlayerIconItem> icon;
    Widget<Text> name_text;
    Widget<SceneObject> earned_gob;
    Widget<Text> gold_text, soul_text;
    Widget<SceneObject> is_me;

    int32_t session_id = PlayerCard::nobody;
    bool is_blue = false, is_suspended = false;
};

// An item that a hero had. A touch describes it.
class DetailedDataEquipment : public EquipmentFace {
  public:
    void SetData(const D2D_EquipInfo& item);
    void SetData(const PlayerInBattleEquipmentVO& item);  // of the battle that is going on
};

struct GameUserRecordHeroItemModel {
    D2D_BattleArrayDetail heroStatis;
    engine::BigInt total;  // of all heroes of the player
    RecordInfoSort recordinfoSort = RecordInfoSort::damage;
    bool has_figures = true;
};
class GameUserRecordHeroItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetModel(const GameUserRecordHeroItemModel& model);
    void SetData(const GameUserRecordHeroItemModel& model) { SetModel(model); }

    Widget<QualityFrame> color_box;
    Widget<Picture> hero_icon;
    Widget<Text> hero_name;
    Widget<SceneObject> figure_gob;
    Widget<Text> value_text, percent_text;
    Widget<ProgressBar> value_bar;
    Widget<SceneObject> equipment_parent;
    std::array<Widget<DetailedDataEquipment>, 6> equipment;
};
struct GameUserRecordHeroListAdapter : ListOf<GameUserRecordHeroItemModel, GameUserRecordHeroItem> {};

// A past battle: its players, and what the heroes of one of them did.
class GameUserRecordInfoUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Opens the battle of this room, as it's stored for this player.
    void OpenUI(int32_t player, const std::string& room_id);
    void Close() { Object().SetActive(false); }
    // Lists the heroes of this player.
    void SetCurrentData(int32_t player);

    static constexpr size_t seats = 4;  // of a side
    Widget<SceneObject> pvp_gob, gve_gob;
    std::array<Widget<RecordPlayerItem>, seats> blue_items, red_items, gve_items;
    Widget<SceneObject> tabs_gob, no_figures_gob;  // one of them is shown
    Widget<Button> damage_button, fight_button, dps_button, control_button;
    Widget<GameUserRecordHeroListAdapter> hero_list;
    Widget<Button> close_button;

    S2C_BattleRecordDetail recordInfo;
    S2C_BattleRecordDetailPlayer current_player;
    RecordInfoTeamType myTeamType = RecordInfoTeamType::NONE;
    RecordInfoSort recordinfoSort = RecordInfoSort::damage;

  private:
    using Fighters = std::vector<S2C_BattleRecordDetailPlayer>;

    void TakeDetail(const S2C_BattleRecordDetail& detail);
    Fighters Side(RecordInfoTeamType side) const;
    void ShowFighters();
    void FillHeroes(int tab);

    int32_t sessionid_ = PlayerCard::nobody;
    Question question_;
};

}  // namespace game
