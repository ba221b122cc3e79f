#include "ui/battle/effects/damage_tips_system.h"

#include <algorithm>

#include "battle/combat/effect_events.h"
#include "engine/render/paint_list.h"
#include "engine/ui/look.h"
#include "ui/battle/units/battle_units.h"

namespace game {

using engine::Bind;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float seconds_shown = 0.8f;
constexpr size_t most_tips = 40;  // the oldest go first

}  // namespace

void DamageTipsSystem::Enter(const StageStart&, engine::SceneObject&) {
    Listen(EVENT_DEFINE::DAMAGE_TIPS, Bind<&DamageTipsSystem::Add>(this));
}

void DamageTipsSystem::Add(DamageTips hit) {
    const std::optional<Vec3> head = BattleUnits::Instance().HeadOf(hit.target_smid);
    if (!head) return;
    if (tips_.size() >= most_tips) tips_.erase(tips_.begin());
    tips_.push_back({*head, hit.damage < 0 ? "MISS" : hit.damage.ToText(), hit.damage_type % 2 != 0});
}

void DamageTipsSystem::Draw(const StageFrame& frame) {
    for (Tip& tip : tips_) {
        tip.shown += frame.seconds;
        const float part = std::min(1.0f, tip.shown / seconds_shown);
        const std::optional<Vec2> place = frame.ToScreen(tip.place + Vec3(0, 0.6f + part, 0));
        if (!place) continue;
        const float size = (tip.is_critical ? 24.0f : 17.0f) * frame.point;
        const engine::Color color = tip.is_critical ? engine::look::gold : engine::look::text;
        frame.above.Text(
            tip.text, {place->x - size * 4, place->y, size * 8, size * 1.4f},
            {.size = size, .color = color.WithAlpha(std::min(1.0f, (1 - part) * 3)), .outline = 1},
            engine::AlignX::Center);
    }
    std::erase_if(tips_, [](const Tip& tip) { return tip.shown >= seconds_shown; });
}

}  // namespace game

INSTANCE(game::DamageTipsSystem)
