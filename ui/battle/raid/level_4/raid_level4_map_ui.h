#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/lists/list_adapter.h"
#include "ui/players/player_icon_item.h"

namespace game {

class RaidLevel4MapUI;

// A piece of the way through a cell: in from one side, out to another.
class TreasureWay final : public engine::Graphic {
  public:
    void SetTile(int32_t packed);  // -1: none
    void SetColor(const engine::Color& color);

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    int32_t packed_ = -1;
    engine::Color color_;
};

// A cell of the map through which the way goes.
class RaidLevel4MapCellItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    enum class Kind { Start, End, Normal };
    void Show(Kind kind, bool is_next);
    void ShowDirection(int32_t packed);
    void ShowPutEffect();
    void ShowPathEffect();

    Widget<SceneObject> choose_gob;  // the next tile belongs here
    Widget<SceneObject> start_gob, end_gob;
    Widget<TreasureWay> icon;
    Widget<SceneObject> put_effect_gob;
};

// A tile of a player. He can pull his own ones onto the map.
class RaidLevel4MapArrow : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t packed, bool is_wear, bool is_my_self);

    Widget<RaidLevel4MapUI> mapUI;  // around it
    Widget<SceneObject> wear_gob;   // seen when the tile lies on the map
    Widget<SceneObject> drag_gob;
    Widget<TreasureWay> icon;

  private:
    int32_t packed_ = -1;
    bool is_my_self_ = false;
};

// A player and his tiles, which he gets once he has beaten his clone.
class RaidLevel4MapPlayerItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(int32_t session_id);

    Widget<SceneObject> my_gob;
    Widget<PlayerIconItem> player_icon;
    Widget<Text> name_text;
    Widget<SceneObject> unknown_gob;
    engine::Template<RaidLevel4MapArrow> arrow_obj;

  private:
    RowPool<RaidLevel4MapArrow> item_list_;
};

// Above the players of a room.
class RaidLevel4MapTeamItem : public BasicUIScreen {
  public:
    struct Team {
        std::string name;
        engine::Color color;
    };

    void ListFields(engine::FieldList& list) override;
    void SetData(const Team& team);

    Widget<Text> team_txt;
};
struct RaidLevel4MapPlayers : MixedListOf<Kind<RaidLevel4MapTeamItem::Team, RaidLevel4MapTeamItem>,
                                          Kind<int32_t, RaidLevel4MapPlayerItem>> {};

// The treasure map of a hunt. The way is known, and each of its cells needs the right tile, one after the
// other. The map lies beside the field and can be put away.
class RaidLevel4MapUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    // `kill_boss_cd` is the frame in which the hunt ends, `kill_boss_time_limit` its length.
    void Open(int32_t kill_boss_cd, int32_t kill_boss_time_limit);
    void Close() { Object().SetActive(false); }
    // Whether all tiles are there; then the map closes by itself.
    bool IsSolved() const { return is_solved_; }

    bool CanMove() const;
    // The player has dropped one of his tiles at this point.
    void Drop(engine::Vec2 point, int32_t packed) const;

    Widget<SceneObject> window_gob;
    Widget<Text> title_text, cd_text, note_text;
    Widget<engine::ProgressBar> cd_bar;
    Widget<Button> close_button;
    std::array<Widget<RaidLevel4MapCellItem>, 16> cell_items;
    Widget<RaidLevel4MapPlayers> player_list;

  private:
    void RefreshFromData();
    void ShowPlayers();
    void OnMapSendFragment(int32_t session_id);
    void OnCellOccupied(int32_t cell);
    void OnTreasureMapSuccess();
    RaidLevel4MapCellItem* CellAt(int32_t cell) const;

    std::vector<int32_t> route_;
    int32_t current_cell_index_ = -1;
    int32_t kill_boss_cd_ = -1;  // frame in which the hunt ends
    bool is_solved_ = false;
};

}  // namespace game
