#include "battle/combat/physics/mutlt_phyics_manager.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include "battle/combat/unit_events.h"
#include "engine/core/guard.h"

namespace game {

using engine::Fixed;
using engine::FixedVec2;

namespace {

struct Box {
    FixedVec2 lower;
    FixedVec2 upper;

    bool Touches(const Box& other) const {
        return lower.x <= other.upper.x && other.lower.x <= upper.x && lower.y <= other.upper.y &&
               other.lower.y <= upper.y;
    }
    Box GrownBy(Fixed margin) const {
        return {lower - FixedVec2{margin, margin}, upper + FixedVec2{margin, margin}};
    }
};

Box BoxAround(FixedVec2 center, Fixed radius) {
    return Box{center, center}.GrownBy(radius);
}

Fixed Cross(FixedVec2 a, FixedVec2 b) {
    return a.x * b.y - a.y * b.x;
}

// Whether a circle reaches the side from a to b.
bool ReachesSide(FixedVec2 a, FixedVec2 b, FixedVec2 center, Fixed radius) {
    const FixedVec2 side = b - a;
    const Fixed length = Dot(side, side);
    const Fixed part = length == 0 ? Fixed() : std::clamp<Fixed>(Dot(center - a, side) / length, 0, 1);
    return SquaredDistance(a + side * part, center) <= radius * radius;
}

// A circle, or the corners of a convex shape, counter-clockwise.
struct Shape {
    FixedVec2 center;
    Fixed radius;
    engine::PoolVector<FixedVec2> corners;

    Box Bounds() const {
        if (corners.empty()) return BoxAround(center, radius);
        Box box{corners[0], corners[0]};
        for (const FixedVec2 corner : corners) {
            box.lower = {std::min(box.lower.x, corner.x), std::min(box.lower.y, corner.y)};
            box.upper = {std::max(box.upper.x, corner.x), std::max(box.upper.y, corner.y)};
        }
        return box;
    }
    bool Overlaps(FixedVec2 other, Fixed other_radius) const {
        if (corners.empty()) {
            const Fixed reach = radius + other_radius;
            return SquaredDistance(center, other) <= reach * reach;
        }
        bool is_inside = true;
        for (size_t i = 0; i < corners.size(); ++i) {
            const FixedVec2 a = corners[i];
            const FixedVec2 b = corners[(i + 1) % corners.size()];
            if (ReachesSide(a, b, other, other_radius)) return true;
            is_inside = is_inside && Cross(b - a, other - a) >= 0;
        }
        return is_inside;
    }
};

// The direction, or that of x when it has no length.
FixedVec2 Facing(FixedVec2 direction) {
    return direction == FixedVec2() ? FixedVec2{1, 0} : Normalized(direction);
}
FixedVec2 LeftOf(FixedVec2 facing) {
    return {-facing.y, facing.x};
}

using ContactEvent = tolvi::EventFamily<int32_t>;

// Null for what tells nobody.
const ContactEvent* EventOf(CustomUserData::Type type, bool is_collision) {
    using namespace EVENT_DEFINE;
    switch (type) {
        case CustomUserData::TYPE_HERO_ATTACK_RANG:
            return is_collision ? &ON_COLLISION_ATTACK_RANGE : &ON_SEPARATION_ATTACK_RANGE;
        case CustomUserData::TYPE_HERO_SKILL_RANG:
            return is_collision ? &ON_COLLISION_SKILL_RANGE : &ON_SEPARATION_SKILL_RANGE;
        case CustomUserData::TYPE_SKILL_MANAGER:
            return is_collision ? &ON_COLLISION_SKILL : &ON_SEPARATION_SKILL;
        case CustomUserData::TYPE_BUFF_MANAGER:
            return is_collision ? &ON_COLLISION_BUFF : &ON_SEPARATION_BUFF;
        case CustomUserData::TYPE_PET:
            return is_collision ? &ON_COLLISION_PET : &ON_SEPARATION_PET;
        default:
            return nullptr;
    }
}

}  // namespace

struct MutltPhyicsManager::Area : engine::Pooled {
    CustomUserData data;
    Shape shape;
    // Part of the result: somebody who steps out of an area is looked at while he touches this box. Without
    // its margin many who leave are never noticed.
    Box box;
    int64_t number = 0;  // in the order of creation, in which those that are found are told

    Area(const CustomUserData& user_data, Shape area_shape)
        : data(user_data), shape(std::move(area_shape)), box(shape.Bounds().GrownBy(Fixed::Of("0.1"))) {}
};

struct MutltPhyicsManager::MutlBody : engine::Pooled {
    struct Contact {
        int32_t area;
        CustomUserData::Type type;
    };
    FixedVec2 position;
    const Fixed radius;
    engine::PoolVector<Contact> contacts;  // by ascending area

    MutlBody(FixedVec2 start, Fixed size) : position(start), radius(size) {}
};

// One of the two was made, or both are null: something is to go.
struct MutltPhyicsManager::ProxyCommond {
    int32_t smid;
    bool is_blue_team;
    std::unique_ptr<Area> area;
    std::unique_ptr<MutlBody> mover;

    bool IsRemoval() const { return !area && !mover; }
};

// The areas and enemies of one side. Each cell of a grid knows the areas that somebody in it may touch, so
// that an enemy looks at one cell. The grid changes only when areas come and go.
class MutltPhyicsManager::Side {
    using Areas = engine::PoolVector<Area*>;

  public:
    bool Has(int32_t smid) const { return areas_.contains(smid) || movers_.contains(smid); }
    MutlBody* FindMover(int32_t smid) {
        const auto found = movers_.find(smid);
        return found == movers_.end() ? nullptr : found->second.get();
    }

    void Add(int32_t smid, std::unique_ptr<MutlBody> mover) {
        if (mover->radius > widest_mover_) {
            widest_mover_ = mover->radius;
            cells_.clear();
            wide_areas_.clear();
            Areas areas;
            for (const auto& [id, area] : areas_) areas.push_back(area.get());
            std::sort(areas.begin(), areas.end(), [](Area* a, Area* b) { return a->number < b->number; });
            for (Area* area : areas) Enter(*area);
        }
        movers_[smid] = std::move(mover);
    }
    void Add(int32_t smid, std::unique_ptr<Area> area) {
        RemoveArea(smid);
        area->number = ++last_number_;
        Enter(*area);
        areas_[smid] = std::move(area);
    }
    void RemoveArea(int32_t smid) {
        const auto found = areas_.find(smid);
        if (found == areas_.end()) return;
        Area* area = found->second.get();
        std::erase(wide_areas_, area);
        ForEachCell(*area, [&](int64_t cell) {
            const auto at = cells_.find(cell);
            if (at == cells_.end()) return;
            std::erase(at->second, area);
            if (at->second.empty()) cells_.erase(at);
        });
        areas_.erase(found);
    }
    std::unique_ptr<MutlBody> TakeMover(int32_t smid) {
        auto found = movers_.extract(smid);
        return found ? std::move(found.mapped()) : nullptr;
    }

    // Calls it with all areas that the mover may touch, the oldest first.
    template <class Call>
    void ForEachAreaNear(const MutlBody& mover, Call&& call) const {
        static const Areas none;
        const auto found = cells_.find(CellOf(mover.position.x.ToInt(), mover.position.y.ToInt()));
        const Areas& near = found == cells_.end() ? none : found->second;
        auto wide = wide_areas_.begin();
        for (const Area* area : near) {
            for (; wide != wide_areas_.end() && (*wide)->number < area->number; ++wide) call(**wide);
            call(*area);
        }
        for (; wide != wide_areas_.end(); ++wide) call(**wide);
    }

    void AddTo(StateDigest& digest) const {
        std::vector<int32_t> ids;
        for (const auto& [id, mover] : movers_) ids.push_back(id);
        std::sort(ids.begin(), ids.end());
        for (const int32_t id : ids) {
            digest.AddAll(id, movers_.at(id)->position);
            for (const MutlBody::Contact& contact : movers_.at(id)->contacts) digest.Add(contact.area);
        }
        digest.Add(areas_.size());
    }

  private:
    static constexpr int64_t most_cells = 4096;  // an area that covers more is in none of them

    static int64_t CellOf(int32_t x, int32_t y) { return int64_t{x} << 32 | static_cast<uint32_t>(y); }

    void Enter(Area& area) {
        if (!ForEachCell(area, [&](int64_t cell) { cells_[cell].push_back(&area); }))
            wide_areas_.push_back(&area);
    }
    // False, and nothing called, for an area that is too wide.
    template <class Call>
    bool ForEachCell(const Area& area, Call&& call) const {
        const Box reach = area.box.GrownBy(widest_mover_);
        const int64_t left = reach.lower.x.ToInt(), right = reach.upper.x.ToInt();
        const int64_t bottom = reach.lower.y.ToInt(), top = reach.upper.y.ToInt();
        if ((right - left + 1) * (top - bottom + 1) > most_cells) return false;
        for (int64_t x = left; x <= right; ++x) {
            for (int64_t y = bottom; y <= top; ++y)
                call(CellOf(static_cast<int32_t>(x), static_cast<int32_t>(y)));
        }
        return true;
    }

    engine::PoolHashMap<int32_t, std::unique_ptr<Area>> areas_;
    engine::PoolHashMap<int32_t, std::unique_ptr<MutlBody>> movers_;
    engine::PoolHashMap<int64_t, Areas> cells_;  // a map unit wide; the oldest area first
    Areas wide_areas_;
    Fixed widest_mover_ = Fixed::Of("0.75");
    int64_t last_number_ = 0;
};

MutltPhyicsManager::MutltPhyicsManager() = default;
MutltPhyicsManager::~MutltPhyicsManager() = default;

void MutltPhyicsManager::Init() {
    Clear();
    for (auto& side : sides_) side = std::make_unique<Side>();
    is_init_ = true;
}

void MutltPhyicsManager::Clear() {
    is_init_ = false;
    for (auto& side : sides_) side.reset();
    changes_.clear();
    messages_.clear();
}

void MutltPhyicsManager::CreatorCircleBody(Fixed radius, FixedVec2 position, const CustomUserData& user_data,
                                           bool is_can_move) {
    if (is_can_move) {
        Add(nullptr, std::make_unique<MutlBody>(position, radius), user_data);
    } else {
        Add(std::make_unique<Area>(user_data, Shape{position, radius, {}}), nullptr, user_data);
    }
}

void MutltPhyicsManager::CreatorSectorBody(Fixed radius, Fixed angle, FixedVec2 position, FixedVec2 direction,
                                           const CustomUserData& user_data) {
    const Fixed half = angle / 2 * Fixed::degree;
    const FixedVec2 facing = Facing(direction);
    const FixedVec2 ahead = facing * (radius * engine::Cos(half));
    const FixedVec2 aside = LeftOf(facing) * (radius * engine::Sin(half));
    Shape shape{position, radius, {position, position + ahead - aside, position + ahead + aside}};
    Add(std::make_unique<Area>(user_data, std::move(shape)), nullptr, user_data);
}

void MutltPhyicsManager::CreatorRectBody(Fixed width, Fixed height, FixedVec2 position, FixedVec2 direction,
                                         const CustomUserData& user_data) {
    const FixedVec2 facing = Facing(direction);
    const FixedVec2 ahead = facing * (width / 2);
    const FixedVec2 aside = LeftOf(facing) * (height / 2);
    Shape shape{position,
                width,
                {position - ahead - aside, position + ahead - aside, position + ahead + aside,
                 position - ahead + aside}};
    Add(std::make_unique<Area>(user_data, std::move(shape)), nullptr, user_data);
}

void MutltPhyicsManager::Add(std::unique_ptr<Area> area, std::unique_ptr<MutlBody> mover,
                             const CustomUserData& user_data) {
    if (!is_init_) return;
    changes_.push_back({user_data.smid, user_data.is_blue_team, std::move(area), std::move(mover)});
}

void MutltPhyicsManager::RemoveBody(int32_t smid, bool is_blue_team) {
    if (!is_init_) return;
    // Bodies that were made since the last tick never come to life.
    std::erase_if(changes_, [&](const ProxyCommond& change) {
        return change.smid == smid && change.is_blue_team == is_blue_team && !change.IsRemoval();
    });
    if (SideOf(is_blue_team).Has(smid)) changes_.push_back({smid, is_blue_team, nullptr, nullptr});
}

void MutltPhyicsManager::FrameUpdate() {
    if (!is_init_) return;
    for (ProxyCommond& change : std::exchange(changes_, {})) {
        Side& side = SideOf(change.is_blue_team);
        if (change.area) {
            side.Add(change.smid, std::move(change.area));
        } else if (change.mover) {
            side.Add(change.smid, std::move(change.mover));
        } else {
            side.RemoveArea(change.smid);
            if (const std::unique_ptr<MutlBody> mover = side.TakeMover(change.smid)) {
                for (const MutlBody::Contact& contact : mover->contacts) {
                    messages_.push_back({false, contact.type, contact.area, change.smid});
                }
            }
        }
    }
    std::swap(messages_, told_);
    for (const SendPhycisMessageVO& message : told_) Raise(message);
    told_.clear();
}

void MutltPhyicsManager::Raise(const SendPhycisMessageVO& message) const {
    const ContactEvent* event = EventOf(message.type, message.is_collision);
    if (event) engine::Guard("contact", [&] { (*event)(message.area).Raise(message.enemy); });
}

void MutltPhyicsManager::MoveAndCheck(int32_t smid, bool is_blue_team, FixedVec2 position) {
    if (!is_init_) return;
    Side& side = SideOf(is_blue_team);
    MutlBody* mover = side.FindMover(smid);
    if (!mover) return;
    mover->position = position;
    const Box box = BoxAround(position, mover->radius);
    side.ForEachAreaNear(*mover, [&](const Area& area) {
        if (!area.box.Touches(box)) return;
        const bool overlaps = area.shape.Overlaps(position, mover->radius);
        const auto contact =
            std::lower_bound(mover->contacts.begin(), mover->contacts.end(), area.data.smid,
                             [](const MutlBody::Contact& present, int32_t id) { return present.area < id; });
        const bool touched = contact != mover->contacts.end() && contact->area == area.data.smid;
        if (overlaps == touched) return;
        if (overlaps) {
            mover->contacts.insert(contact, {area.data.smid, area.data.type});
        } else {
            mover->contacts.erase(contact);
        }
        messages_.push_back({overlaps, area.data.type, area.data.smid, smid});
    });
}

bool MutltPhyicsManager::HasBody(int32_t smid) const {
    return is_init_ && (sides_[0]->Has(smid) || sides_[1]->Has(smid));
}

void MutltPhyicsManager::AddTo(StateDigest& digest) const {
    for (const auto& side : sides_) {
        if (side) side->AddTo(digest);
    }
    digest.Add(messages_.size());
}

}  // namespace game

INSTANCE(game::MutltPhyicsManager)
