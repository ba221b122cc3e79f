#include "ui/battle/effects/hp_bar_layer.h"

#include <algorithm>
#include <cmath>

#include "battle/units/ecs_data_manager.h"
#include "engine/render/paint_list.h"
#include "engine/ui/look.h"
#include "ui/battle/units/battle_units.h"

namespace game {

using engine::BigInt;
using engine::Rect;
using engine::Vec2;
using engine::Vec3;

namespace {

float PartOf(const BigInt& amount, const BigInt& total) {
    if (total <= 0) return 0;
    return static_cast<float>(std::clamp(amount.ToDouble() / total.ToDouble(), 0.0, 1.0));
}

}  // namespace

void HpBarLayer::Draw(const StageFrame& frame) {
    const ECSDataManager& tables = ECSDataManager::Instance();
    for (const Unit& unit : BattleUnits::Instance().All()) {
        const HpComponentData* health = tables.soliderHpDataDict.TryGetRefValue(unit.smid);
        if (!health) continue;
        const BigInt hp = health->hp;
        const BigInt total = health->total_hp;
        const BigInt shield = health->shield;
        if (hp <= 0 || (hp >= total && shield >= health->total_shield.Get())) continue;
        const BigInt whole = std::max(total, hp + shield);
        DrawBar(frame, unit, PartOf(hp, whole), PartOf(shield, whole));
    }
}

void HpBarLayer::DrawBar(const StageFrame& frame, const Unit& unit, float health, float shield) {
    const std::optional<Vec2> head = frame.ToScreen(BattleUnits::Instance().HeadOf(unit) + Vec3(0, 0.25f, 0));
    if (!head) return;
    const float unit_size = std::max(1.0f, std::round(frame.point));
    const float width = std::round(std::clamp(30 * unit.size, 26.0f, 70.0f)) * unit_size;
    const Rect bar = {std::round(head->x - width / 2), std::round(head->y), width, 6 * unit_size};
    const Rect inside = bar.Grown(-unit_size);
    frame.above.Box(bar, engine::look::field, 2 * unit_size);
    const float end = std::round(inside.width * health);
    frame.above.Box({inside.x, inside.y, end, inside.height},
                    health > 0.35f ? engine::Hex(0x7fe0a0) : engine::look::bad, unit_size);
    if (shield > 0) {
        frame.above.Box({inside.x + end, inside.y, std::round(inside.width * shield), inside.height},
                        engine::Hex(0xe8f0ff), unit_size);
    }
}

}  // namespace game

INSTANCE(game::HpBarLayer)
