#include "engine/templates/form_layout.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/scene_object.h"

namespace engine {

namespace {

constexpr float head = 64;     // the title line
constexpr float edge = 24;     // of a window to what it holds
constexpr float section = 16;  // between unlike things
constexpr float touch = 44;
constexpr Vec2 action = {148, 48};
constexpr float action_gap = 12;
constexpr Vec2 largest = {1200, 660};

struct Usual {
    float least_width;
    float most_width;
    float height;
    float gap;
};
// In the order of FormItem::Part.
constexpr Usual usual[] = {
    {108, 168, 44, 8},     // Tab
    {150, 300, 24, 20},    // Line
    {2000, 2000, 24, 8},   // Words
    {72, 110, 28, 8},      // Mark
    {72, 72, 72, 12},      // Cell
    {220, 380, 48, 12},    // Field
    {132, 200, 48, 12},    // Button
    {330, 2000, 44, 12},   // Block
    {330, 2000, 220, 12},  // Rows
};

// From the upper left corner, y down, like all here.
void PlaceAt(Area& child, const Rect& rect) {
    const Vec2 pivot = child.Pivot();
    child.SetLayout({.anchor_min = {0, 1},
                     .anchor_max = {0, 1},
                     .pivot = pivot,
                     .position = {rect.x + rect.width * pivot.x, -rect.y - rect.height * (1 - pivot.y)},
                     .size = rect.Size()});
}

}  // namespace

FormLayout::Members FormLayout::VisibleMembers() const {
    Members members;
    for (Area* area : VisibleChildren()) {
        const auto* item = area->Object().Get<FormItem>();
        if (item && item->Enabled()) Of(members, item->part).push_back({area, item});
    }
    return members;
}

float FormLayout::PutPart(std::vector<Member>& members, Part part, const Rect& room) {
    const Usual& row = usual[static_cast<size_t>(part)];
    Vec2 least = {row.least_width, row.height};
    for (const Member& member : members) {
        least = {std::max(least.x, member.item->wanted.x), std::max(least.y, member.item->wanted.y)};
    }
    const int most = std::max(1, static_cast<int>((room.width + row.gap) / (least.x + row.gap)));
    const int count = static_cast<int>(members.size());
    // Two rows of three look better than one of four and one of two.
    const int rows = (count + most - 1) / most;
    const int columns = part == Part::Cell ? most : (count + rows - 1) / rows;
    const float share =
        (room.width - row.gap * static_cast<float>(columns - 1)) / static_cast<float>(columns);
    const float width = std::floor(std::min(share, std::max(least.x, row.most_width)));

    float top = room.y;
    for (int first = 0; first < count; first += columns) {
        const int end = std::min(count, first + columns);
        Vec2 before;
        for (int i = first; i < end; ++i) before.y = std::max(before.y, members[size_t(i)].item->before.y);
        float height = 0;
        for (int i = first; i < end; ++i) {
            const Member& member = members[static_cast<size_t>(i)];
            const float left = room.x + (width + row.gap) * static_cast<float>(i - first);
            Rect place = {left + member.item->before.x, top + before.y, width - member.item->before.x,
                          member.item->wanted.y > 0 ? member.item->wanted.y : row.height};
            PlaceAt(*member.area, place);
            if (member.area->Fits()) {
                member.area->FitNow();
                place.height = std::max(row.height, member.area->Size().y);
                PlaceAt(*member.area, place);
            }
            height = std::max(height, place.height);
        }
        top += before.y + height + row.gap;
    }
    return top - row.gap;
}

float FormLayout::PutRows(Members& members, const Rect& room) {
    float top = room.y;
    for (size_t part = 0; part < std::size(usual); ++part) {
        if (members[part].empty()) continue;
        if (top > room.y) top += section;
        top = PutPart(members[part], static_cast<Part>(part), {room.x, top, room.width, 0});
    }
    return top;
}

float FormLayout::PutEntry(Members& members, const Rect& room) {
    constexpr float gap = 12;
    constexpr float first_line = 26;
    constexpr float other_line = 22;
    const std::vector<Member>& lines = Of(members, Part::Line);
    const float text = lines.empty() ? 0 : first_line + (lines.size() > 1 ? other_line : 0);
    const float height = std::max(touch, text);
    const auto middle = [&](float side) { return room.y + std::round((height - side) / 2); };

    float left = room.x;
    for (const Member& picture : Of(members, Part::Cell)) {
        PlaceAt(*picture.area, {left, middle(touch), touch, touch});
        left += touch + gap;
    }
    float right = room.x + room.width;
    std::vector<Member>& buttons = Of(members, Part::Button);
    for (size_t i = buttons.size(); i > 0; --i) {
        PlaceAt(*buttons[i - 1].area, {right -= 108, middle(touch), 108, touch});
        right -= gap;
    }
    for (const Member& mark : Of(members, Part::Mark)) {
        const Vec2 size = mark.item->wanted.x > 0 ? mark.item->wanted : Vec2{52, 26};
        PlaceAt(*mark.area, {right -= size.x, middle(size.y), size.x, size.y});
        right -= 8;
    }

    const float top = middle(text);
    const float width = right - left;
    const float share = lines.size() > 1 ? width / static_cast<float>(lines.size() - 1) : width;
    for (size_t i = 0; i < lines.size(); ++i) {
        const float before = lines[i].item->before.x;
        const Rect place =
            i == 0 ? Rect{left, top, width, first_line}
                   : Rect{left + share * static_cast<float>(i - 1), top + first_line, share - 8, other_line};
        PlaceAt(*lines[i].area, {place.x + before, place.y, place.width - before, place.height});
    }
    return room.y + height;
}

float FormLayout::PutTile(Members& members, const Rect& room) {
    constexpr float picture = 56;
    float top = room.y;
    for (const Member& cell : Of(members, Part::Cell)) {
        PlaceAt(*cell.area, {room.x + std::round((room.width - picture) / 2), top, picture, picture});
        top += picture + 4;
    }
    for (const Part part : {Part::Line, Part::Mark}) {
        for (const Member& text : Of(members, part)) {
            const Vec2 size = text.item->wanted.x > 0 ? text.item->wanted : Vec2{room.width, 22};
            PlaceAt(*text.area, {room.x + std::round((room.width - size.x) / 2), top, size.x, size.y});
            top += size.y + 2;
        }
    }
    return top;
}

Rect FormLayout::MiddleFor(const std::vector<Member>& cells, const Rect& room) {
    const Usual& cell = usual[static_cast<size_t>(Part::Cell)];
    float width = 0;
    for (const Member& member : cells) width += std::max(cell.least_width, member.item->wanted.x) + cell.gap;
    const float free = room.width - (width - cell.gap);
    if (cells.empty() || free <= 0) return room;
    return {room.x + std::round(free / 2), room.y, room.width - free, room.height};
}

float FormLayout::Put(Members& members, const Rect& room) const {
    switch (shape_) {
        case Shape::Rows:
            return PutRows(members, centred_ ? MiddleFor(Of(members, Part::Cell), room) : room);
        case Shape::Entry:
            return PutEntry(members, room);
        case Shape::Tile:
            return PutTile(members, room);
    }
    return room.y;
}

Rect FormLayout::PutLists(Members& members, const Rect& room) {
    const std::vector<Member>& lists = Of(members, Part::List);
    const float others = Of(members, Part::Scroll).empty() ? PutRows(members, room) - room.y : room.height;
    // Below a line or two they have the whole window; beside more than that its left side.
    const bool below = others <= 70;
    Rect area = room;
    if (below && others > 0) {
        area.y += others + section;
        area.height -= others + section;
    }
    const int count = static_cast<int>(lists.size());
    const int columns = below ? std::min(count, 3) : count > 2 ? 2 : 1;
    const int rows = (count + columns - 1) / columns;
    if (!below) area.width = std::floor((room.width - edge) * (columns > 1 ? 0.6f : 0.4f));
    const auto share = [](float whole, int parts) {
        return (whole - section * static_cast<float>(parts - 1)) / static_cast<float>(parts);
    };
    const Vec2 size = {share(area.width, columns), share(area.height, rows)};
    for (int i = 0; i < count; ++i) {
        const Vec2 step = {static_cast<float>(i % columns), static_cast<float>(i / columns)};
        const Vec2 corner = area.Min() + step * (size + Vec2{section, section});
        PlaceAt(*lists[static_cast<size_t>(i)].area, {corner.x, corner.y, size.x, size.y});
    }
    if (below) return room;
    const float taken = area.width + edge;
    return {room.x + taken, room.y, room.width - taken, room.height};
}

Rect FormLayout::PutWindow(Members& members, const Rect& window) {
    for (const Member& frame : Of(members, Part::Frame)) PlaceAt(*frame.area, window);

    float right = window.x + window.width - 20;
    for (const Member& close : Of(members, Part::Close)) {
        PlaceAt(*close.area, {right - touch, window.y + (head - touch) / 2, touch, touch});
        right -= touch + 8;
    }
    const float left = window.x + edge;
    for (const Member& title : Of(members, Part::Title)) {
        PlaceAt(*title.area, {left, window.y, right - left - 8, head});
    }

    Rect room = {left, window.y + head + section, window.width - 2 * edge,
                 window.height - head - section - edge};
    float end = window.x + window.width - edge;
    std::vector<Member>& actions = Of(members, Part::Action);
    if (!actions.empty()) room.height -= action.y + section;
    for (size_t i = actions.size(); i > 0; --i) {
        const float top = window.y + window.height - edge - action.y;
        PlaceAt(*actions[i - 1].area, {end - action.x, top, action.x, action.y});
        end -= action.x + action_gap;
    }

    if (std::vector<Member>& tabs = Of(members, Part::Tab); !tabs.empty()) {
        const float top = PutPart(tabs, Part::Tab, room) + section;
        room = {room.x, top, room.width, room.height - (top - room.y)};
        tabs.clear();
    }
    if (!Of(members, Part::List).empty()) room = PutLists(members, room);
    for (const Member& scroll : Of(members, Part::Scroll)) PlaceAt(*scroll.area, room);
    return room;
}

bool FormLayout::BecomeWindow() {
    const Members all = VisibleMembers();
    for (const float width : {480.0f, 640.0f, 800.0f, 1000.0f, largest.x}) {
        Members members = all;
        const bool has_list = !Of(members, Part::List).empty();
        const float actions = static_cast<float>(Of(members, Part::Action).size());
        if (has_list && width < 1000) continue;
        if (actions * (action.x + action_gap) > width - 2 * edge) continue;
        const Rect room = PutWindow(members, {0, 0, width, largest.y});
        const float needed = largest.y - room.height + PutRows(members, room) - room.y;
        if (needed > (width == largest.x ? largest.y : width * 0.64f)) continue;
        window_ = {width, has_list ? std::max(needed, width * 0.58f) : std::max(needed, 220.0f)};
        return true;
    }
    window_ = largest;
    return false;
}

void FormLayout::Arrange() {
    Members members = VisibleMembers();
    const Vec2 own = Area::Of(Object())->Size();
    if (window_ == Vec2()) {
        Put(members, {padding.left, padding.top, own.x - padding.left - padding.right, 0});
    } else {
        const Vec2 corner = (own - window_) / 2;
        const Rect window = {std::round(corner.x), std::round(corner.y), window_.x, window_.y};
        PutRows(members, PutWindow(members, window));
    }
}

Vec2 FormLayout::NaturalSize(float width) {
    if (!std::isfinite(width)) width = 330;
    Members members = VisibleMembers();
    const Rect room = {padding.left, padding.top, width - padding.left - padding.right, 0};
    return {width, std::max(touch, Put(members, room) + padding.bottom)};
}

}  // namespace engine
