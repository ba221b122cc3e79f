#pragma once

#include <algorithm>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/callback.h"
#include "engine/ui/area.h"
#include "engine/ui/extents.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/scroll_view.h"

namespace engine {

// The end of a list's content that stays where it is when items come, go or change.
enum class Edge { Start, End };

// A place in the window and the part of an item that is to lie there, both from 0, the start, to 1.
struct ItemSpot {
    float window = 0;
    float item = 0;
};
inline constexpr ItemSpot at_start = {0, 0};
inline constexpr ItemSpot centred = {0.5f, 0.5f};

// Shows many items through a few objects: a row that leaves the window is used again for the next item that
// enters it. Rows are copies of a template; with several columns it's a grid, and with items as large as the
// window that snap it's a book.
//
//     ListView& list = AddWidget<ListView>(window, "ranks", AreaLayout::At(16, 80, 372, 480));
//     AddWidget<Text>(list.AddTemplate("rank", 44), "name", AreaLayout::Fill());
//     list.draw = [&](SceneObject& row, int index) { row.GetBelow<Text>()->SetValue(names[index]); };
//     list.SetCount(100);
class ListView final : public ScrollView {
  public:
    explicit ListView(Axes axes = Axes::Vertical) : ScrollView(axes) {}

    bool Vertical() const { return Direction() != Axes::Horizontal; }

    // ---- how it's laid out, set before the first items
    int columns = 1;  // items side by side; 0: as many as there is room for
    float spacing = 8;
    Margins padding;
    bool snaps = false;  // a pull comes to rest with an item in the middle

    // A hidden object to put widgets on. It lies in the window as an item will: it may stretch with it.
    SceneObject& AddTemplate(std::string name, const AreaLayout& layout);
    // As wide as the window, or as high if the list moves sideways.
    SceneObject& AddTemplate(std::string name, float length);
    // One that is there already. The first template serves items of kind 0, the next one those of kind 1...
    void UseTemplate(SceneObject& object);
    // An object that is shown itself, without a copy: item 0 is the first page, and so on.
    void UsePage(SceneObject& object);
    int PageCount() const;

    // Seen in place of items, once it's known that there are none.
    void SetEmptyText(std::string text);

    // ---- items
    // Shows an item on a row. The object may have shown another one before: set all of it. An item that
    // changes the size of its row, or whose template has Area::SetFit, gets as much room as it needs.
    Callback<void(SceneObject& row, int index)> draw;
    Callback<int(int index)> kind;  // where there are several templates

    // Draws all rows in the window again; the others are drawn when they come into it.
    void SetCount(int count, Edge held = Edge::Start);
    int Count() const { return std::max(0, count_); }
    // Rows of other items move, and are not drawn again.
    void Insert(int index, int count, Edge held = Edge::Start);
    void Remove(int index, int count, Edge held = Edge::Start);
    // The object that shows an item now; null when it's not in the window.
    SceneObject* RowOf(int index) const;

    // ---- movement
    // Whether all items fit into the window.
    bool Fits() const;
    void ScrollTo(int index, ItemSpot spot = at_start);
    // False when there is no such item, or the player moves the list. `done` is called on arrival, for 0
    // seconds at once, and never if something comes between, such as another scroll.
    bool SmoothScrollTo(int index, float seconds, ItemSpot spot = at_start, Callback<void()> done = {});
    bool Scrolling() const { return glide_.has_value(); }
    void Stop() override;
    // The item on which a pull of the player has come to rest.
    Signal<int> snapped;

    bool Wants(PointerStep step) const override;
    void OnPointer(const PointerEvent& event) override;
    void OnCopied(const CopyMap& copies) override;
    void OnCreate() override;
    void OnShow() override;
    void OnLateStep() override;
    void OnHide() override;

  protected:
    void Paint(const Sheet& sheet) override;
    void OnMoved() override { FillWindow(FirstSeen()); }

  private:
    static constexpr int none = -1;

    struct Template {
        Ref<SceneObject> object;
        std::optional<AreaLayout> page;  // of one that is shown itself, before it was moved
    };
    struct Row {
        Ref<SceneObject> object;
        int kind = 0;
        bool drawn = false;
    };
    struct Glide {
        int index = 0;
        ItemSpot spot;
        float seconds = 0;
        float passed = 0;
        Callback<void()> done;
    };

    // Lengths are measured in the direction in which the list moves, breadths across it.
    float LengthOf(Vec2 size) const { return Vertical() ? size.y : size.x; }
    float BreadthOf(Vec2 size) const { return Vertical() ? size.x : size.y; }
    float StartPadding() const { return Vertical() ? padding.top : padding.left; }
    float EndPadding() const { return Vertical() ? padding.bottom : padding.right; }
    float RoomAcross() const {
        return BreadthOf(window_ - Vec2{padding.left + padding.right, padding.top + padding.bottom});
    }

    SceneObject& Content();
    int KindOf(int index) const;
    Vec2 SizeOfKind(int kind) const;  // 0, 0 when there is no such template
    int LineOf(int index) const { return index / across_; }
    double StartOf(int index) const { return StartPadding() + extents_.Start(LineOf(index)); }
    float ContentLength() const;
    float Moved() const { return LengthOf(Offset()); }
    void MoveTo(float way);
    float WayTo(int index, ItemSpot spot) const;

    bool CanShowItems() const;
    // Known: the lengths of the first lines, where they are not those of the templates.
    void Arrange(std::vector<float> known);
    float Estimate(int index) const;
    std::vector<float> Measured() const;
    void FitContent();
    // Changes the items and keeps the edge in its place.
    template <class Change>
    void Keep(Edge held, const Change& change);

    // Once a frame, when everything else has its place.
    void Settle();
    // Gives each item in the window a row, and hides the others. Rows that turn out larger than expected grow
    // away from the first item that was seen before.
    void FillWindow(int first_seen);
    std::pair<int, int> ItemsInWindow() const;
    int FirstSeen() const;  // of those that are drawn
    void HideOthers(int first, int end);
    void DrawItem(int index);
    Row TakeRow(int kind);
    void Place(SceneObject& row, int index, float length) const;
    // Gives the item as much room as its row takes by now.
    void Measure(int index);

    void Snap();
    void SnapTo(int index);
    int Nearest(float way) const;

    std::vector<Template> templates_;
    Ref<SceneObject> content_;
    std::string empty_text_;

    int count_ = -1;  // not known yet
    int across_ = 1;  // items in a line
    float gap_ = 0;   // between them
    std::vector<float> lengths_of_kinds_;
    Extents extents_;        // lines, each with the space behind it
    bool measured_ = false;  // some rows have other sizes than their templates
    Edge held_ = Edge::Start;
    Vec2 window_;  // as it was when the items were arranged

    std::map<int, Row> rows_;   // by the item that they show
    std::vector<Row> leaving_;  // without an item, still to be hidden
    std::vector<Row> spare_;    // hidden
    bool showing_ = false;
    bool filling_ = false;
    bool disturbed_ = false;  // look again which items are in the window
    int first_seen_ = none;   // when the filling began
    uint64_t settled_ = 0;    // the changes that the rows have followed

    std::optional<Glide> glide_;
    bool was_stopped_ = false;  // by a press that isn't over yet
    int pulled_from_ = 0;
};
extern template const ComponentType& ComponentType::Of<ListView>();

}  // namespace engine
