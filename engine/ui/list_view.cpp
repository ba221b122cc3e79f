#include "engine/ui/list_view.h"

#include <algorithm>
#include <cmath>

#include "engine/core/error.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/scene/runtime.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/look.h"

namespace engine {

namespace {

constexpr float least_length = 1;  // points: however small its rows, a window holds a limited number
constexpr float close_enough = 0.01f;
constexpr float snap_seconds = 0.25f;
constexpr float flick = 250;         // points a second that turn a page, however short the pull was
constexpr float flick_lasts = 0.2f;  // seconds of its speed that a flick still goes on
constexpr int most_draws = 2000;     // in one go: drawing a row may change the list, but not for ever

float Eased(float share) {
    share = std::clamp(share, 0.0f, 1.0f);
    return share * share * (3 - 2 * share);
}

}  // namespace

// ---- templates

SceneObject& ListView::Content() {
    if (!content_) {
        content_ = SceneObject::Make("content", Object());
        // Pinned by its upper left corner, it can grow without moving the rows.
        content_->Add<Area>(
            AreaLayout{.anchor_min = {0, 1}, .anchor_max = {0, 1}, .pivot = {0, 1}, .size = {0, 0}});
        content_->MoveToBack();  // the first child is what a scroll view moves
    }
    return *content_;
}

SceneObject& ListView::AddTemplate(std::string name, const AreaLayout& layout) {
    SceneObject& object = SceneObject::Make(std::move(name), Object());
    object.Add<Area>(layout);
    UseTemplate(object);
    return object;
}

SceneObject& ListView::AddTemplate(std::string name, float length) {
    if (Vertical()) {
        return AddTemplate(std::move(name),
                           {.anchor_min = {0, 1}, .anchor_max = {1, 1}, .size = {0, length}});
    }
    return AddTemplate(std::move(name), {.anchor_min = {0, 0}, .anchor_max = {0, 1}, .size = {length, 0}});
}

void ListView::UseTemplate(SceneObject& object) {
    Content();
    object.SetActive(false);
    templates_.push_back({object, {}});
}

void ListView::UsePage(SceneObject& object) {
    UseTemplate(object);
    templates_.back().page = object.GetOrAdd<Area>().Layout();
}

int ListView::PageCount() const {
    return static_cast<int>(std::count_if(templates_.begin(), templates_.end(),
                                          [](const Template& t) { return t.page.has_value(); }));
}

int ListView::KindOf(int index) const {
    if (kind) return kind(index);
    return PageCount() > 0 ? index : 0;
}

Vec2 ListView::SizeOfKind(int kind) const {
    if (kind < 0 || kind >= static_cast<int>(templates_.size())) return {};
    const Template& from = templates_[static_cast<size_t>(kind)];
    const Area* area = from.object ? Area::Of(*from.object) : nullptr;
    if (!area) return {};
    const AreaLayout layout = from.page ? *from.page : area->Layout();
    Vec2 size = window_ * (layout.anchor_max - layout.anchor_min) + layout.size;
    // One that stretches across leaves the padding free.
    float& breadth = Vertical() ? size.x : size.y;
    breadth = std::min(breadth, RoomAcross());
    return size;
}

void ListView::OnCopied(const CopyMap& copies) {
    copies.Follow(content_);
    for (Template& from : templates_) copies.Follow(from.object);
    spare_.insert(spare_.end(), leaving_.begin(), leaving_.end());
    for (const auto& [index, row] : rows_) spare_.push_back(row);
    for (Row& row : spare_) {
        copies.Follow(row.object);
        if (!row.object || templates_[static_cast<size_t>(row.kind)].page) continue;
        row.object->SetActive(false);
        row.object->Destroy();
    }
    rows_.clear();
    leaving_.clear();
    spare_.clear();
    draw = {};
    kind = {};
    count_ = -1;
    extents_.Assign({});
    glide_.reset();
    showing_ = filling_ = false;
}

// ---- items

float ListView::ContentLength() const {
    if (extents_.Count() == 0) return 0;
    return StartPadding() + static_cast<float>(extents_.Total()) - spacing + EndPadding();
}

void ListView::FitContent() {
    const float length = ContentLength();
    Area::Of(Content())->SetSize(Vertical() ? Vec2{window_.x, length} : Vec2{length, window_.y});
}

bool ListView::CanShowItems() const {
    const char* problem = nullptr;
    if (templates_.empty()) {
        problem = " has items but no template for them";
    } else if (std::min(window_.x, window_.y) >= 1) {  // else it's not laid out yet
        for (size_t i = 0; i < templates_.size(); ++i) {
            const Vec2 size = SizeOfKind(static_cast<int>(i));
            if (std::min(size.x, size.y) < 1) problem = " has a template without a size";
        }
    }
    if (problem) LogError("The list ", Object().Path(), problem);
    return !problem;
}

void ListView::Arrange(std::vector<float> known) {
    window_ = Area::Of(Object())->Size();
    if (count_ <= 0 || !CanShowItems()) {
        extents_.Assign({});
        return FitContent();
    }
    const float breadth = BreadthOf(SizeOfKind(0));
    across_ =
        columns > 0 ? columns : std::max(1, static_cast<int>((RoomAcross() + spacing) / (breadth + spacing)));
    gap_ = spacing;
    if (columns == 0 && across_ > 1) {
        // What is left over goes between the items, so that both sides are straight.
        const auto gaps = static_cast<float>(across_ - 1);
        gap_ = std::floor((RoomAcross() - breadth * static_cast<float>(across_)) / gaps);
    }

    lengths_of_kinds_.clear();
    for (size_t i = 0; i < templates_.size(); ++i) {
        const float length = LengthOf(SizeOfKind(static_cast<int>(i)));
        lengths_of_kinds_.push_back(std::max(least_length, length) + spacing);
    }
    const auto lines = static_cast<size_t>((count_ + across_ - 1) / across_);
    known.resize(std::min(known.size(), lines));
    known.reserve(lines);
    while (known.size() < lines) known.push_back(Estimate(static_cast<int>(known.size()) * across_));
    extents_.Assign(std::move(known));
    FitContent();
}

float ListView::Estimate(int index) const {
    const auto kind_of_item = static_cast<size_t>(KindOf(index));
    return lengths_of_kinds_[kind_of_item < lengths_of_kinds_.size() ? kind_of_item : 0];
}

std::vector<float> ListView::Measured() const {
    return measured_ && extents_.Count() == Count() ? extents_.Lengths() : std::vector<float>();
}

template <class Change>
void ListView::Keep(Edge held, const Change& change) {
    // Nothing was seen of an empty list: it begins at its start.
    held_ = count_ > 0 ? held : Edge::Start;
    const float to_end = ContentLength() - Moved();
    if (count_ <= 0) Repaint();
    change();
    if (count_ <= 0) Repaint();
    const bool was_filling = std::exchange(filling_, true);  // once, when it has its place
    MoveTo(held_ == Edge::End ? ContentLength() - to_end : Moved());
    filling_ = was_filling;
    FillWindow(none);
}

void ListView::SetCount(int count, Edge held) {
    if (count < 0) Throw(ErrorKind::Argument, "a list cannot have less than no items");
    // Its rows show the next items by now.
    if (count < Count()) Pointer::Current().Forget(Object());
    Keep(held, [&] {
        // Most lists are filled again with nearly the same: what was measured is the best guess.
        std::vector<float> known = Measured();
        count_ = count;
        for (auto& [index, row] : rows_) row.drawn = false;
        Arrange(std::move(known));
    });
}

void ListView::Insert(int index, int count, Edge held) {
    if (index < 0 || index > Count() || count < 0) {
        Throw(ErrorKind::OutOfRange, "items inserted outside of the list");
    }
    Keep(held, [&] {
        std::map<int, Row> moved;
        for (const auto& [item, row] : rows_) moved.emplace(item < index ? item : item + count, row);
        rows_ = std::move(moved);

        std::vector<float> known = Measured();
        count_ = Count() + count;
        if (!known.empty()) {
            std::vector<float> added;
            for (int i = index; i < index + count; ++i) added.push_back(Estimate(i));
            known.insert(known.begin() + index, added.begin(), added.end());
        }
        Arrange(std::move(known));
    });
}

void ListView::Remove(int index, int count, Edge held) {
    if (index < 0 || count < 0 || index + count > Count()) {
        Throw(ErrorKind::OutOfRange, "items removed outside of the list");
    }
    Keep(held, [&] {
        std::map<int, Row> left;
        for (const auto& [item, row] : rows_) {
            if (item >= index && item < index + count) {
                leaving_.push_back(row);
            } else {
                left.emplace(item < index ? item : item - count, row);
            }
        }
        rows_ = std::move(left);

        std::vector<float> known = Measured();
        count_ = Count() - count;
        if (!known.empty()) known.erase(known.begin() + index, known.begin() + index + count);
        Arrange(std::move(known));
    });
}

SceneObject* ListView::RowOf(int index) const {
    const auto row = rows_.find(index);
    return row != rows_.end() ? row->second.object.Get() : nullptr;
}

void ListView::SetEmptyText(std::string text) {
    empty_text_ = std::move(text);
    Repaint();
}

void ListView::Paint(const Sheet& sheet) {
    if (!snaps) ScrollView::Paint(sheet);  // pages and wheels show by themselves where they are
    if (count_ != 0 || empty_text_.empty()) return;
    sheet.list.Text(empty_text_, sheet.area, {.size = sheet.Size(look::body_size), .color = look::note},
                    AlignX::Center);
}

// ---- rows

std::pair<int, int> ListView::ItemsInWindow() const {
    const float length = LengthOf(window_);
    if (extents_.Count() == 0 || length < 1) return {0, 0};
    const double start = Moved() - StartPadding();
    const int first = extents_.At(start);
    const int last = extents_.At(start + length - close_enough);
    return {first * across_, std::min((last + 1) * across_, count_)};
}

void ListView::FillWindow(int first_seen) {
    if (!showing_) return;
    disturbed_ = true;
    if (filling_) return;
    filling_ = true;
    const Ref<ListView> alive = this;
    first_seen_ = first_seen;
    // Hiding, showing and drawing run anybody's code. When that moves or fills this list, look again.
    int draws = 0;
    while (disturbed_ && draws < most_draws) {
        disturbed_ = false;
        const auto [first, end] = ItemsInWindow();
        HideOthers(first, end);
        for (int i = first; alive && i < end && !disturbed_; ++i) {
            const auto row = rows_.find(i);
            if (row != rows_.end() && row->second.drawn) continue;
            DrawItem(i);
            ++draws;
        }
        if (!alive) return;
    }
    if (draws >= most_draws) LogError("The rows of ", Object().Path(), " change their own list without end");
    for (const auto& [index, row] : rows_) {
        if (row.object) Place(*row.object, index, extents_.Length(LineOf(index)) - spacing);
    }
    filling_ = false;
}

int ListView::FirstSeen() const {
    const auto [first, end] = ItemsInWindow();
    for (auto row = rows_.lower_bound(first); row != rows_.end() && row->first < end; ++row) {
        if (row->second.drawn) return row->first;
    }
    return none;
}

void ListView::HideOthers(int first, int end) {
    for (auto row = rows_.begin(); row != rows_.end();) {
        if (row->first >= first && row->first < end) {
            ++row;
        } else {
            leaving_.push_back(row->second);
            row = rows_.erase(row);
        }
    }
    while (!leaving_.empty()) {
        const Row row = leaving_.back();
        leaving_.pop_back();
        if (!row.object) continue;
        spare_.push_back(row);
        // What the item had going on ends here: routines, a press, whatever it listened to.
        row.object->SetActive(false);
    }
}

void ListView::DrawItem(int index) {
    const int kind_of_item = KindOf(index);
    auto found = rows_.find(index);
    if (found != rows_.end() && (found->second.kind != kind_of_item || !found->second.object)) {
        leaving_.push_back(found->second);
        rows_.erase(found);
        disturbed_ = true;
        return;
    }
    if (found == rows_.end()) found = rows_.emplace(index, TakeRow(kind_of_item)).first;
    // Before it's drawn, because that may ask for another drawing.
    found->second.drawn = true;
    const Ref<SceneObject> object = found->second.object;
    if (!object) return;
    Place(*object, index, Estimate(index) - spacing);
    object->SetActive(true);
    if (draw && object) Guard("row of a list", [&] { draw(*object, index); });
    Measure(index);
}

ListView::Row ListView::TakeRow(int kind_of_item) {
    const auto fits = std::find_if(spare_.begin(), spare_.end(),
                                   [&](const Row& row) { return row.kind == kind_of_item && row.object; });
    if (fits != spare_.end()) {
        Row row = *fits;
        row.drawn = false;
        spare_.erase(fits);
        return row;
    }
    if (kind_of_item < 0 || kind_of_item >= static_cast<int>(templates_.size())) {
        LogError("The list ", Object().Path(), " has no template for items of kind ", kind_of_item);
        return {nullptr, kind_of_item};
    }
    const Template& from = templates_[static_cast<size_t>(kind_of_item)];
    if (!from.object) return {nullptr, kind_of_item};
    if (!from.page) return {SceneObject::Copy(*from.object, &Content()), kind_of_item};
    from.object->SetParent(&Content());
    return {from.object, kind_of_item};
}

void ListView::Place(SceneObject& row, int index, float length) const {
    const float breadth = BreadthOf(SizeOfKind(KindOf(index)));
    const float start = static_cast<float>(StartOf(index));
    const float side =
        (Vertical() ? padding.left : padding.top) + static_cast<float>(index % across_) * (breadth + gap_);
    const Vec2 corner = Vertical() ? Vec2{side, start} : Vec2{start, side};
    const Vec2 size = Vertical() ? Vec2{breadth, length} : Vec2{length, breadth};
    Area& area = row.GetOrAdd<Area>();
    AreaLayout layout = AreaLayout::At(corner.x, corner.y, size.x, size.y);
    layout.pivot = area.Pivot();
    layout.position += size * (layout.pivot - Vec2{0.5f, 0.5f});
    area.SetLayout(layout);
}

void ListView::Measure(int index) {
    SceneObject* row = RowOf(index);
    const int line = LineOf(index);
    if (!row || across_ != 1 || line >= extents_.Count()) return;
    Area* area = Area::Of(*row);
    area->FitNow();
    const float length = std::max(least_length, LengthOf(area->Size())) + spacing;
    const float more = length - extents_.Length(line);
    if (std::abs(more) < close_enough) return;

    measured_ = true;
    disturbed_ = true;
    // What is seen stays where it is: rows that come in before it grow away from it, as does one that begins
    // before the window. A list that stands at its end stays there.
    const float range = ContentLength() - LengthOf(window_);
    const bool at_end = Moved() > range - close_enough && (range > 0 || held_ == Edge::End);
    const bool comes_before =
        first_seen_ != none ? index < first_seen_ : StartOf(index) < Moved() - close_enough;
    extents_.SetLength(line, length);
    FitContent();
    MoveTo(at_end ? ContentLength() : comes_before ? Moved() + more : Moved());
}

void ListView::Settle() {
    if (settled_ == Object().Changes()) return;
    if (count_ > 0 && window_ != Area::Of(Object())->Size()) {
        // Another window: the item that was first stays first.
        const int first = ItemsInWindow().first;
        const double into = extents_.Count() > 0 ? Moved() - StartOf(first) : 0;
        for (auto& [index, row] : rows_) row.drawn = false;
        Arrange({});
        if (extents_.Count() > 0) MoveTo(static_cast<float>(StartOf(first) + into));
    } else {
        // Rows whose texts have changed since they were drawn.
        filling_ = true;
        first_seen_ = none;
        const auto [first, end] = ItemsInWindow();
        for (int i = first; i < end; ++i) Measure(i);
        filling_ = false;
    }
    FillWindow(none);
    settled_ = Object().Changes();
}

// ---- movement

bool ListView::Fits() const {
    return ContentLength() <= LengthOf(Area::Of(Object())->Size()) + close_enough;
}

void ListView::MoveTo(float way) {
    // Exactly at the end, whatever was lost in rounding: callers ask whether they are there.
    const float range = ContentLength() - LengthOf(window_);
    if (std::abs(way - range) < close_enough) way = ContentLength();
    SetOffset(Vertical() ? Vec2{0, way} : Vec2{way, 0});
}

float ListView::WayTo(int index, ItemSpot spot) const {
    if (extents_.Count() == 0) return 0;
    index = std::min(index, count_ - 1);
    const float length = extents_.Length(LineOf(index)) - spacing;
    const float way =
        static_cast<float>(StartOf(index)) + length * spot.item - LengthOf(window_) * spot.window;
    return std::clamp(way, 0.0f, std::max(0.0f, ContentLength() - LengthOf(window_)));
}

void ListView::Stop() {
    ScrollView::Stop();
    glide_.reset();
}

void ListView::ScrollTo(int index, ItemSpot spot) {
    if (index < 0 || index >= count_) return;
    Stop();
    // Rows that are measured on the way move the others.
    for (int round = 0; round < 4 && Moved() != WayTo(index, spot); ++round) MoveTo(WayTo(index, spot));
}

bool ListView::SmoothScrollTo(int index, float seconds, ItemSpot spot, Callback<void()> done) {
    if (index < 0 || index >= count_ || Dragged()) return false;
    Stop();
    if (seconds > 0 && showing_) {
        glide_ = {.index = index, .spot = spot, .seconds = seconds, .done = std::move(done)};
        return true;
    }
    ScrollTo(index, spot);
    if (done) Guard("end of a scroll", done);
    return true;
}

void ListView::OnLateStep() {
    ScrollView::OnLateStep();
    if (!glide_) return;
    if (Count() == 0) return Stop();
    glide_->index = std::min(glide_->index, count_ - 1);  // it may have become shorter
    const float before = Eased(glide_->passed / glide_->seconds);
    glide_->passed += static_cast<float>(Runtime::Current().Clock().real_delta);
    const float now = Eased(glide_->passed / glide_->seconds);
    if (now < 1) {
        const float left = WayTo(glide_->index, glide_->spot) - Moved();
        MoveTo(Moved() + left * (now - before) / (1 - before));
    } else {
        const Glide arrived = *glide_;
        ScrollTo(arrived.index, arrived.spot);
        if (arrived.done) Guard("end of a scroll", arrived.done);
    }
}

void ListView::OnPointer(const PointerEvent& event) {
    if (!snaps || count_ <= 0) return ScrollView::OnPointer(event);
    switch (event.step) {
        case PointerStep::Wheel: {
            const int from = glide_ ? glide_->index : Nearest(Moved());
            return SnapTo(from + (event.wheel.x - event.wheel.y > 0 ? 1 : -1));
        }
        case PointerStep::Press:
            was_stopped_ = Scrolling();
            ScrollView::OnPointer(event);
            break;
        case PointerStep::BeginDrag:
            ScrollView::OnPointer(event);
            pulled_from_ = Nearest(Moved());
            break;
        case PointerStep::Release: {
            // A press has stopped it halfway, or at its end, before it has told where it rests.
            const int nearest = Nearest(Moved());
            const bool has_to_go_on =
                std::exchange(was_stopped_, false) || Moved() != WayTo(nearest, centred);
            if (!Dragged() && !glide_ && has_to_go_on) SnapTo(nearest);
            break;
        }
        case PointerStep::EndDrag:
            ScrollView::OnPointer(event);
            Snap();
            break;
        default:
            ScrollView::OnPointer(event);
    }
}

bool ListView::Wants(PointerStep step) const {
    return ScrollView::Wants(step) || (snaps && Movable() && step == PointerStep::Release);
}

void ListView::Snap() {
    const float speed = LengthOf(Speed());
    int index = Nearest(Moved() + speed * flick_lasts);
    if (index == pulled_from_ && std::abs(speed) > flick) index += speed > 0 ? 1 : -1;
    SnapTo(index);
}

void ListView::SnapTo(int index) {
    index = std::clamp(index, 0, count_ - 1);
    SmoothScrollTo(index, snap_seconds, centred,
                   [this, index] { snapped.Raise(std::min(index, count_ - 1)); });
}

int ListView::Nearest(float way) const {
    return std::min(extents_.At(way + LengthOf(window_) / 2 - StartPadding()) * across_, count_ - 1);
}

// ---- life

void ListView::OnCreate() {
    ScrollView::OnCreate();
    Content();
}

void ListView::OnShow() {
    showing_ = true;
    Runtime::Current().Plug(Phase::LayoutAgain, Bind<&ListView::Settle>(this));
}

void ListView::OnHide() {
    Runtime::Current().Unplug(Phase::LayoutAgain, Bind<&ListView::Settle>(this));
    showing_ = false;
    ScrollView::OnHide();
}

template const ComponentType& ComponentType::Of<ListView>();

}  // namespace engine
