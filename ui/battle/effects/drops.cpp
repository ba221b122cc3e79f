/*
 * Keeps a list of fallen things and draws each as an icon that hops out, rests, and then flies to
 * a goal on the screen or fades. Add settles colour, direction and landing place once. Draw moves
 * each drop's clock on, and DrawOne works out the whole picture from that clock and tells when the
 * drop is over. Enter forgets the goals, so they have to be set after it.
 */
#include "ui/battle/effects/drops.h"

#include <algorithm>
#include <cmath>
#include <string_view>

#include "app/services/setting_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/angels/angels_events.h"
#include "engine/render/paint_list.h"
#include "engine/render/world/draw_queue.h"

namespace game {

using engine::Color;
using engine::Hex;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr size_t most_drops = 80;

struct Row {
    std::string_view icon;
    float size;            // points
    float reach;           // metres from where it fell
    float pop, rest, fly;  // seconds
};
constexpr std::array<Row, static_cast<size_t>(Drops::Kind::Count)> rows = {{
    {"two-coins", 22, 0.9f, 0.45f, 0.15f, 0.55f},
    {"open-treasure-chest", 34, 2, 1.5f, 1, 0.9f},
    {"open-treasure-chest", 34, 2, 1.5f, 1, 0.9f},
    {"round-bottom-flask", 34, 2, 1.5f, 1, 0.9f},
    {"crystal-shine", 34, 2, 1.5f, 1, 0.9f},
}};
constexpr std::array qualities = {Hex(0x66e08a), Hex(0x4fb4ff), Hex(0xc77bff),
                                  Hex(0xffcf54), Hex(0xff5a4a), Hex(0xff8fc8)};
constexpr Color coin = Hex(0xffcb3d);

}  // namespace

void Drops::Add(Kind kind, Vec3 from, int32_t quality) {
    // quality is an index into the six colours, so only 0 to 5 pass, for coins too. Above the
    // limit a new drop is discarded, not queued.
    if (drops_.size() >= most_drops || quality < 0 || quality >= static_cast<int32_t>(qualities.size()))
        return;
    if (SettingManager::Instance().GetEffectType() == 0 || (kind == Kind::Coin && !HasGoal(kind))) return;
    // 2.4 radians is close to the golden angle, so drops that follow each other land well apart.
    const float angle = static_cast<float>(++count_) * 2.4f;
    const Vec3 aside = Vec3(std::cos(angle), 0, std::sin(angle)) * rows[static_cast<size_t>(kind)].reach;
    drops_.push_back(
        {.kind = kind,
         .color = kind == Kind::Coin ? coin : qualities[static_cast<size_t>(quality)],
         .from = from,
         .to = Vec3(from.x, 0.35f, from.z) + aside,
         .waits = kind != Kind::Coin && BattleUserDBManager::Instance().userDB.is_angle_and_demon()});
}

void Drops::Enter(const StageStart&, engine::SceneObject&) {
    goals_ = {};
    Listen(EVENT_DEFINE::ANGLE_AND_DEMON_START_READY, engine::Bind<&Drops::LetGo>(this));
}

// Between two waves there is time to look at what has fallen, so it waits for this call.
void Drops::LetGo() {
    for (Drop& drop : drops_) drop.waits = false;
}

void Drops::Draw(const StageFrame& frame) {
    for (Drop& drop : drops_) {
        const Row& row = rows[static_cast<size_t>(drop.kind)];
        drop.seconds += frame.seconds;
        // The clock of a waiting drop stops at the end of its rest, 2.5 seconds for a chest, so it
        // doesn't fly before LetGo.
        if (drop.waits) drop.seconds = std::min(drop.seconds, row.pop + row.rest);
    }
    // The predicate also draws; erase_if calls it just once for each drop.
    std::erase_if(drops_, [&](const Drop& drop) { return !DrawOne(frame, drop); });
}

bool Drops::DrawOne(const StageFrame& frame, const Drop& drop) const {
    const Row& row = rows[static_cast<size_t>(drop.kind)];
    const std::optional<Vec2>& goal = goals_[static_cast<size_t>(drop.kind)];
    const float popped = std::min(1.0f, drop.seconds / row.pop);
    const float flown = std::clamp((drop.seconds - row.pop - row.rest) / row.fly, 0.0f, 1.0f);
    if (flown == 1) return false;
    // The hop is a parabola: 5 * 0.5 * 0.5 = 1.25 up at its middle, and 0 at both ends.
    const Vec3 place = Lerp(drop.from, drop.to, popped) + Vec3(0, 5 * popped * (1 - popped), 0);
    const std::optional<Vec2> pixel = frame.ToScreen(place);
    // A place without a pixel ends the drop for good, not only for this frame.
    if (!pixel) return false;
    const float left = goal ? 1 : 1 - flown;
    if (drop.kind != Kind::Coin && flown == 0) {
        frame.world.DrawSprite(place, {2.2f, 2.2f}, {.color = drop.color.WithAlpha(0.7f), .glow = 0.2f});
    }
    const Vec2 at = goal ? Lerp(*pixel, *goal, flown * flown * (3 - 2 * flown)) : *pixel;
    const float size = row.size * frame.point * (1 - 0.3f * flown);
    const auto draw = [&](Vec2 offset, const Color& color) {
        frame.above.Icon(row.icon, {at.x - size / 2 + offset.x, at.y - size / 2 + offset.y, size, size},
                         color.WithAlpha(left));
    };
    draw({frame.point, -1.5f * frame.point}, Hex(0x3a2203));
    draw({}, drop.color);
    return true;
}

}  // namespace game

INSTANCE(game::Drops)
