#include "ui/battle/effects/unit_marks.h"

#include <algorithm>
#include <cmath>

#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/units/ecs_data_manager.h"
#include "engine/render/icons.h"
#include "engine/render/world/draw_queue.h"
#include "ui/battle/units/battle_units.h"
#include "ui/battle/units/hero_mode_manager.h"

namespace game {

using engine::Color;
using engine::Hex;
using engine::Vec3;

namespace {

bool HasBuff(int32_t smid, TriggerBuffType type) {
    engine::Fixed value;
    return BuffManagerV2::Instance().GetBuffValue(smid, type, value);
}
const SoliderData* SoldierOf(int32_t smid) {
    return GVESoldierSystem::Instance().soldier_data_list.TryGetRefValue(smid);
}

struct Mark {
    bool (*is_on)(int32_t smid);
    Color color;
    float height;  // of the unit's, 0 to 1
    float size;    // metres
    float glow;
    float flicker;
};
constexpr Mark marks[] = {
    // Slow
    {[](int32_t smid) {
         const SoliderData* soldier = SoldierOf(smid);
         return soldier && soldier->slow_speed_value.Get() > 0;
     },
     Hex(0x58c4ff, 0.75f), 0.12f, 1.9f, 0.25f, 0.05f},
    // Fast
    {[](int32_t smid) {
         const SoliderData* soldier = SoldierOf(smid);
         return soldier && soldier->add_speed_value.Get() > 0;
     },
     Hex(0xd8ff5a, 0.6f), 0.1f, 1.5f, 0.5f, 0.25f},
    // Burning
    {[](int32_t smid) { return HasBuff(smid, TriggerBuffType::burn); }, Hex(0xff7a1f, 0.85f), 0.45f, 1.5f,
     0.8f, 0.3f},
    {[](int32_t smid) { return HasBuff(smid, TriggerBuffType::burn); }, Hex(0xffe07a, 0.9f), 0.7f, 0.6f, 0.8f,
     0.4f},
    // Behind a shield
    {[](int32_t smid) {
         const HpComponentData* health = ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(smid);
         return health && health->shield.Get() > 0;
     },
     Hex(0xbfe4ff, 0.5f), 0.5f, 2.6f, 0.5f, 0.04f},
    // Drains mana
    {[](int32_t smid) { return HasBuff(smid, TriggerBuffType::enemy_buff_absorb_hero_mp); },
     Hex(0xb06bff, 0.8f), 1.1f, 0.8f, 0.7f, 0.1f},
};

// Stars that go round above a head.
void DrawStunned(const StageFrame& frame, Vec3 head, float size, float seconds) {
    const engine::GlyphPicture& star = engine::Icons::Shared().Find("round-star", 24);
    constexpr int stars = 3;
    for (int i = 0; i < stars; ++i) {
        const float angle = seconds * 4 + static_cast<float>(i) / stars * 6.2831853f;
        const Vec3 place = head + Vec3(std::cos(angle) * 0.45f, 0.12f, std::sin(angle) * 0.45f) * size;
        frame.world.DrawSprite(place, engine::Vec2{0.34f, 0.34f} * size, {.color = Hex(0xffdc4a)}, star);
    }
}

}  // namespace

void UnitMarks::Draw(const StageFrame& frame) {
    seconds_ += frame.seconds;
    const BattleUnits& units = BattleUnits::Instance();
    for (const Unit& unit : units.All()) {
        if (unit.clip == Clip::Death || !frame.Sees(unit.place, 2)) continue;
        const Vec3 head = units.HeadOf(unit);
        for (const Mark& mark : marks) {
            if (!mark.is_on(unit.smid)) continue;
            const float beat = std::sin(seconds_ * 17 + static_cast<float>(unit.smid) + mark.height * 9);
            const float size = mark.size * unit.size * (1 + mark.flicker * beat);
            frame.world.DrawSprite(Lerp(unit.place, head, mark.height), {size, size},
                                   {.color = mark.color, .glow = mark.glow});
        }
        const SoliderData* soldier = SoldierOf(unit.smid);
        if (soldier && soldier->is_dizzy) DrawStunned(frame, head, unit.size, seconds_);
    }
    for (const int32_t smid : BasicHeroManager::Instance().GetHeroes()) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        const HeroModel* model = HeroModeManager::Instance().GetModel(smid);
        if (!hero || !model || hero->silence_finish_time < 1) continue;
        frame.world.DrawSprite(model->Head() + Vec3(0, 0.3f, 0), {0.7f, 0.7f}, {.color = Hex(0xd6c2ff)},
                               engine::Icons::Shared().Find("silenced", 48));
    }
}

}  // namespace game

INSTANCE(game::UnitMarks)
