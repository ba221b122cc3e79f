#include "ui/battle/effects/unit_marks.h"

#include <cmath>
#include <iterator>
#include <string_view>

#include "app/services/setting_manager.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/soldier_system.h"
#include "battle/loop/battle_user_db_manager.h"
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

// What the battle knows of a unit; summons have no `soldier`.
struct Marked {
    int32_t smid;
    const SoliderData* soldier;

    bool Has(TriggerBuffType type) const {
        engine::Fixed value;
        return BuffManagerV2::Instance().GetBuffValue(smid, type, value);
    }
    static bool IsInDuel() {
        return IsMode(BattleUserDBManager::Instance().userDB.current_game_mode, ModeFamily::versus);
    }
};

struct Mark {
    bool (*is_on)(const Marked& unit);
    struct Spot {
        Color color;
        float height;  // of the unit's, 0 to 1
        float size;    // metres
        float glow;
        float flicker;
        std::string_view icon = {};  // none: a soft spot
    } spots[2];
};
constexpr Mark marks[] = {
    // Slow
    {[](const Marked& unit) { return unit.Has(TriggerBuffType::slow_move_speed); },
     {{Hex(0x4fc0ff, 0.7f), 0.15f, 1.7f, 0.2f, 0.05f}, {Hex(0xe2f6ff), 0.2f, 0.6f, 0, 0.05f, "snowflake-1"}}},
    // Fast
    {[](const Marked& unit) { return unit.soldier && unit.soldier->add_speed_value.Get() > 0; },
     {{Hex(0xd8ff5a, 0.6f), 0.1f, 1.5f, 0.5f, 0.25f}}},
    // Burning
    {[](const Marked& unit) { return unit.Has(TriggerBuffType::burn); },
     {{Hex(0xff7a1f, 0.7f), 0.35f, 1.6f, 0.4f, 0.25f}, {Hex(0xffc23a), 0.35f, 0.85f, 0.2f, 0.15f, "flame"}}},
    // Behind a shield, in a duel
    {[](const Marked& unit) {
         const HpComponentData* health =
             ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(unit.smid);
         return health && health->shield.Get() > 0 && Marked::IsInDuel();
     },
     {{Hex(0xbfe4ff, 0.5f), 0.5f, 2.6f, 0.3f, 0.04f}, {Hex(0xe2f6ff), 0.5f, 0.8f, 0, 0.05f, "shield"}}},
    // Drains mana
    {[](const Marked& unit) { return unit.Has(TriggerBuffType::enemy_buff_absorb_hero_mp); },
     {{Hex(0xb06bff, 0.8f), 1.1f, 0.8f, 0.3f, 0.1f}}},
    // Stunned, in a duel: stars, see below
    {[](const Marked& unit) { return unit.soldier && unit.soldier->is_dizzy && Marked::IsInDuel(); }, {}},
};
constexpr uint8_t stunned = 1 << (std::size(marks) - 1);

uint8_t MarksOf(const Marked& unit) {
    uint8_t bits = 0;
    for (size_t i = 0; i < std::size(marks); ++i) {
        if (marks[i].is_on(unit)) bits = static_cast<uint8_t>(bits | 1 << i);
    }
    return bits;
}

engine::GlyphPicture PictureOf(std::string_view icon) {
    return icon.empty() ? engine::GlyphPicture() : engine::Icons::Shared().Find(icon, 48);
}

// Stars that go round above a head.
void DrawStunned(const StageFrame& frame, Vec3 head, float size, float seconds) {
    const engine::GlyphPicture star = PictureOf("round-star");
    constexpr int stars = 3;
    for (int i = 0; i < stars; ++i) {
        const float angle = seconds * 4 + static_cast<float>(i) / stars * 6.2831853f;
        const Vec3 place = head + Vec3(std::cos(angle) * 0.45f, 0.12f, std::sin(angle) * 0.45f) * size;
        frame.world.DrawSprite(place, engine::Vec2{0.34f, 0.34f} * size, {.color = Hex(0xffdc4a)}, star);
    }
}

// Names are written over all that stands in the world: the sign has its place above them.
void DrawSilenced(const StageFrame& frame, const HeroModel& hero) {
    const std::optional<engine::Vec2> above = hero.AboveName(frame);
    if (!above) return;
    const float size = 26 * frame.point, edge = 2 * frame.point;
    const engine::Rect sign = {std::round(above->x - size / 2), std::round(above->y + edge), size, size};
    frame.above.Icon("silenced", sign.Grown(edge), Hex(0x3a2a5c));
    frame.above.Icon("silenced", sign, Hex(0xd6c2ff));
}

}  // namespace

void UnitMarks::Draw(const StageFrame& frame) {
    constexpr int32_t no_effects = 0;
    if (SettingManager::Instance().GetEffectType() == no_effects) return;
    seconds_ += frame.seconds;
    ++frame_;
    const BattleUnits& units = BattleUnits::Instance();
    const SoldierSystem* soldiers =
        SoldierSystem::Of(BattleUserDBManager::Instance().userDB.current_game_mode);
    for (const Unit& unit : units.All()) {
        bool is_new = false;
        uint8_t& bits = marks_.Of(unit.smid, is_new);
        // Asks the battle about a unit only in every eighth frame.
        if (is_new || (frame_ + static_cast<uint32_t>(unit.smid)) % 8 == 0) {
            bits = MarksOf({unit.smid, soldiers ? soldiers->FindData(unit.smid) : nullptr});
        }
        if (bits == 0 || unit.clip == Clip::Death || !frame.Sees(unit.place, 2)) continue;
        const Vec3 head = units.HeadOf(unit);
        for (size_t i = 0; i < std::size(marks); ++i) {
            if ((bits >> i & 1) == 0) continue;
            for (const Mark::Spot& spot : marks[i].spots) {
                const float beat = std::sin(seconds_ * 17 + static_cast<float>(unit.smid) + spot.height * 9);
                const float size = spot.size * unit.size * (1 + spot.flicker * beat);
                if (size <= 0) continue;
                const Vec3 middle = Lerp(unit.place, head, spot.height);
                const Vec3 before = Normalized(frame.eye - middle) * (0.7f * unit.size);
                frame.world.DrawSprite(middle + before, {size, size},
                                       {.color = spot.color, .glow = spot.glow}, PictureOf(spot.icon));
            }
        }
        if (bits & stunned) DrawStunned(frame, head, unit.size, seconds_);
    }
    for (const int32_t smid : BasicHeroManager::Instance().GetHeroes()) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        const HeroModel* model = HeroModeManager::Instance().GetModel(smid);
        if (hero && model && hero->silence_finish_time > 0) DrawSilenced(frame, *model);
    }
}

}  // namespace game

INSTANCE(game::UnitMarks)
