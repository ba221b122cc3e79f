#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/players/player_icon_item.h"
#include "ui/tower/tower_screen.h"

namespace game {

class TowerMapUI;

// One place of the map.
struct NodeInfo {
    int32_t floor = 0;  // from 1
    int32_t id = 0;     // those of later floors are higher
    std::vector<int32_t> next_ids;
    int32_t line_pos = 0;  // from 2, the left end of its floor, to -2
};

// The round sign of a node.
class TowerNodeSign final : public engine::Graphic {
  public:
    enum class State { Later, Next, Here, Passed, Missed };

    void Show(State state, bool is_boss);

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    State state_ = State::Later;
    bool is_boss_ = false;
};

// From a node up to one of the next floor.
class TowerPathLine final : public engine::Graphic {
  public:
    // To the left below 0, by so many half places.
    void Lead(int32_t places);
    void SetLook(const engine::Color& color, bool is_walked);
    // Runs up to the node, then it's there.
    void Run();

    void OnStep() override;

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    int32_t places_ = 0;
    engine::Color color_;
    bool is_walked_ = false;
    float shown_ = 1;  // how much of it, from below
};

// Where a teammate stands.
class TowerTeammateItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData();

    Widget<PlayerIconItem> icon_item;
    Widget<Text> chapter_text;
};

// A node of the map: what waits there, and whether one can go there.
class TowerMapNodeItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const NodeInfo& info);
    void UpdateInfo();
    // The line to a node with this difference of places, by its slot; see TowerMapFloorItem::GetLineIndex.
    void SetLineState(int32_t slot, int32_t type, bool is_chosen, bool is_missed);
    void ShowNextLineEffect(int32_t slot, int32_t type, bool is_selectable);
    void ShowNextNodeEffect(float delay);
    void SetPath(bool is_path) { is_path_ = is_path; }
    void SetCanChoose(bool can_choose);

    const NodeInfo& Info() const { return info_; }
    int32_t NodeType() const { return node_type_; }  // 0 while nobody knows it
    bool IsCanChoose() const { return is_can_choose_; }
    bool IsNoPass() const { return is_no_pass_; }  // the climb has passed by
    bool IsPath() const { return is_path_; }       // a node that was chosen leads here

    std::array<Widget<TowerPathLine>, 5> lines;  // by slot
    Widget<TowerNodeSign> sign;
    Widget<Picture> icon, lock_icon;
    Widget<SceneObject> unknown_gob, choose_gob, choose_step_gob, next_step_gob, teammate_arrow_gob;
    Widget<Text> name_text;
    Widget<TowerTeammateItem> teammate_item;
    Widget<Button> choose_button;
    Widget<TowerMapUI> mapUI;

  private:
    bool WasChosen() const;
    void Choose();
    void ShowChosen();
    void ShowTeammate();
    void ShowState();
    void Reveal(bool was_chosen);

    NodeInfo info_;
    int32_t node_type_ = 0;
    bool is_can_choose_ = false, is_no_pass_ = false, is_path_ = false;
};

// One to three nodes side by side.
class TowerMapFloorItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const std::vector<NodeInfo>& nodes);
    void SetLine(bool is_animated);
    Widget<TowerMapNodeItem> GetNodeItem(int32_t id) const;

    // Places of a floor with so many nodes, from the left.
    static int32_t GetLinePos(size_t count, size_t index);
    // By the difference of two places; -1 where there is no line.
    static int32_t GetLineIndex(int32_t difference);

    engine::Template<TowerMapNodeItem> node_template;
    Widget<TowerMapUI> mapUI;

  private:
    void LinkTo(TowerMapNodeItem& from, int32_t id, bool is_animated);

    RowPool<TowerMapNodeItem> item_list_;
};

}  // namespace game
