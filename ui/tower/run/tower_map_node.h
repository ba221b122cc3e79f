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

// A node of the map.
struct NodeInfo {
    int32_t floor = 0;  // from 1
    int32_t id = 0;     // higher on later floors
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

// The dotted line from a node to one on the next floor.
class TowerPathLine final : public engine::Graphic {
  public:
    // Where the line leads, in half places to the right; negative values are to the left.
    void Lead(int32_t places);
    void SetLook(const engine::Color& color, bool is_walked);
    // Lets the line grow towards the upper node.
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

// Marks the node where the teammate stands.
class TowerTeammateItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData();

    Widget<PlayerIconItem> icon_item;
    Widget<Text> chapter_text;
};

// A node of the map: its kind, and whether the player can go there.
class TowerMapNodeItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const NodeInfo& info);
    void UpdateInfo();
    // Changes the line to a node above. `slot` comes from TowerMapFloorItem::GetLineIndex.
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

// A floor of the map, with one to three nodes.
class TowerMapFloorItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const std::vector<NodeInfo>& nodes);
    void SetLine(bool is_animated);
    Widget<TowerMapNodeItem> GetNodeItem(int32_t id) const;

    // The position of a node on a floor with `count` nodes, counted from the left.
    static int32_t GetLinePos(size_t count, size_t index);
    // The slot of the line between two nodes whose positions differ by this much; -1 if there is none.
    static int32_t GetLineIndex(int32_t difference);

    engine::Template<TowerMapNodeItem> node_template;
    Widget<TowerMapUI> mapUI;

  private:
    void LinkTo(TowerMapNodeItem& from, int32_t id, bool is_animated);

    RowPool<TowerMapNodeItem> item_list_;
};

}  // namespace game
