#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/ui/layout_group.h"

namespace engine {

// What a widget is to the FormLayout above it, which leaves those without this where they are.
class FormItem final : public Component {
  public:
    enum class Part : uint8_t {
        // ---- in rows below each other, first come first; like things stand in columns
        Tab,     // a button that chooses what is shown
        Line,    // a short text
        Words,   // a long one
        Mark,    // something that is there or not
        Cell,    // a picture
        Field,   // something to fill in
        Button,  // to press, among others
        Block,   // holds others
        Rows,    // a list among other things
        // ---- only in a window
        Scroll,  // takes the room of all of the above
        List,    // on the left
        Action,  // at the lower right; the last one is the main one
        Title,
        Close,
        Frame,  // the window itself
    };

    explicit FormItem(Part what = Part::Block, Vec2 room_before = {}, Vec2 size = {})
        : part(what), before(room_before), wanted(size) {}

    Part part;
    Vec2 before;          // left of it and above, where its label stands
    Vec2 wanted;          // 0: as is usual for its part
    bool styled = false;  // by hand: its look stays
};

// Lays out what nobody has laid out by hand: aligned rows, or a whole window in the middle of the screen with
// a title line, lists on the left and actions at the lower right.
class FormLayout final : public LayoutGroup {
  public:
    enum class Shape {
        Rows,   // of like things, below each other
        Entry,  // one line of a list: pictures on the left, buttons on the right, texts between them
        Tile,   // a picture with texts below
    };
    static constexpr float tile_width = 104;

    explicit FormLayout(Shape shape = Shape::Rows) : shape_(shape) {
        const float edge = shape == Shape::Tile ? 8 : 12;
        padding = {edge, edge, edge, edge};
    }

    Shape GetShape() const { return shape_; }

    // Makes it a window, just large enough for all that is visible now. False when not even the largest one
    // is: then its parts want to be in something that scrolls.
    bool BecomeWindow();
    // Pictures that don't fill a row stand in its middle.
    void SetCentred(bool centred) { centred_ = centred; }

    void Arrange() override;
    Vec2 NaturalSize(float width) override;

  private:
    using Part = FormItem::Part;
    static constexpr size_t parts = static_cast<size_t>(Part::Frame) + 1;
    struct Member {
        Area* area;
        const FormItem* item;
    };
    using Members = std::array<std::vector<Member>, parts>;

    Members VisibleMembers() const;
    static std::vector<Member>& Of(Members& members, Part part) { return members[static_cast<size_t>(part)]; }
    // Put, PutEntry, PutTile, PutRows and PutPart answer where the lowest member ends.
    float Put(Members& members, const Rect& room) const;
    static Rect MiddleFor(const std::vector<Member>& cells, const Rect& room);
    static float PutEntry(Members& members, const Rect& room);
    static float PutTile(Members& members, const Rect& room);
    static float PutRows(Members& members, const Rect& room);
    static float PutPart(std::vector<Member>& members, Part part, const Rect& room);
    // PutLists and PutWindow answer the room that is left for the rows.
    static Rect PutLists(Members& members, const Rect& room);
    Rect PutWindow(Members& members, const Rect& window);

    Shape shape_;
    Vec2 window_;  // none: it fills its area with rows
    bool centred_ = false;
};

}  // namespace engine
