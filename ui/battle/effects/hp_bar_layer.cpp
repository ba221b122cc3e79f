#include "ui/battle/effects/hp_bar_layer.h"

#include <algorithm>
#include <cmath>
#include <string_view>

#include "app/text/number_texts.h"
#include "app/text/text_of.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "engine/render/paint_list.h"
#include "engine/ui/look.h"
#include "ui/battle/units/battle_units.h"

namespace game {

using engine::BigInt;
using engine::Color;
using engine::Hex;
using engine::Rect;
using engine::Vec2;
using engine::Vec3;

namespace {

float PartOf(const BigInt& amount, const BigInt& total) {
    if (total <= 0) return 0;
    return static_cast<float>(std::clamp(amount.ToDouble() / total.ToDouble(), 0.0, 1.0));
}

// Rounds to a whole pixel. Thousands of bars are drawn in a frame, so this is no call of a library.
float Snap(float pixels) {
    return static_cast<float>(static_cast<int>(pixels + 0.5f));
}

// Rows by EnemyType. Types without a row have a plain bar.
struct Style {
    enum class Shows : uint8_t { Bar, Damage, BarAndHealth, Nothing };
    int32_t type;
    float width = 74;  // points
    float height = 9;
    std::optional<Color> frame = engine::look::gold;
    Shows shows = Shows::Bar;
    bool is_for_clones = true;
};
constexpr Style plain = {-1, 40, 8, std::nullopt};
constexpr Style styles[] = {
    {.type = EnemyType::GOLD_ENEMY, .width = 46, .height = 7, .is_for_clones = false},
    {.type = EnemyType::NORMAL_BOSS, .width = 58, .height = 8, .is_for_clones = false},
    {.type = EnemyType::GOLD_BOSS, .shows = Style::Shows::Damage, .is_for_clones = false},
    {EnemyType::WAVE_BOSS},
    {EnemyType::FINAL_BOSS_1},
    {EnemyType::SOUL_BOSS},
    {EnemyType::EQUIT_CHARGING_BOSS},
    {EnemyType::EQUIT_BOSS},
    {EnemyType::SMELT_EQUIP_BOSS},
    {EnemyType::ALCHEMY_EQUIP_BOSS},
    {.type = EnemyType::PVP_CHARGE_BOSS_BASE, .shows = Style::Shows::Damage},
    {.type = EnemyType::PVP_CHARGE_BOSS_ATTAKC, .shows = Style::Shows::BarAndHealth},
    {.type = EnemyType::SUMMON_NORMAL,
     .width = 40,
     .height = 6,
     .frame = engine::look::note,
     .is_for_clones = false},
    {.type = EnemyType::FINAL_DAMAGE_ENEMY, .shows = Style::Shows::Damage, .is_for_clones = false},
    {EnemyType::LIMITED_TIME_BOSS},
    {.type = EnemyType::PHASE_3_BOSS, .shows = Style::Shows::Nothing},
    {EnemyType::FINAL_BOSS_2},
};

const Style& StyleOf(const Unit& unit) {
    const int32_t type = unit.is_enemy ? unit.type : EnemyType::SUMMON_NORMAL;
    const auto found = std::ranges::find(styles, type, &Style::type);
    return found == std::end(styles) || (unit.is_black && !found->is_for_clones) ? plain : *found;
}

// In one fight enemies charge a cannon: how far that has come stands above them in place of a bar.
std::string_view TipOf(const Unit& unit) {
    constexpr int32_t level = 3, phase = 2;
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    if (!battle.is_raid() || battle.level != level || battle.phase != phase) return {};
    if (unit.type == EnemyType::ALCHEMY_EQUIP_BOSS) return "SYSTEM_TIPS_1514";
    if (unit.type != EnemyType::NORMAL_BOSS) return {};
    const EnemyConfigComponent* enemy =
        ECSDataManager::Instance().soliderConfigDataDict.TryGetRefValue(unit.smid);
    return enemy && enemy->config->drop_args != 0 ? "SYSTEM_TIPS_1515" : std::string_view();
}

// His armour stops less.
bool IsWeak(const Unit& unit) {
    engine::Fixed value;
    return BuffManagerV2::Instance().GetBuffValue(unit.smid, TriggerBuffType::reduce_enemy_armor, value) &&
           value > 0;
}

}  // namespace

std::optional<HpBarLayer::Health> HpBarLayer::HealthOf(const Unit& unit) {
    const ECSDataManager& tables = ECSDataManager::Instance();
    if (const HpComponentData* enemy = tables.soliderHpDataDict.TryGetRefValue(unit.smid)) {
        return Health{enemy->hp, enemy->total_hp, enemy->shield, enemy->total_shield};
    }
    if (const SummonSoliderData* summon = tables.summonSoliderDataDict.TryGetRefValue(unit.smid)) {
        return Health{summon->hp, summon->total_hp, 0, 0};
    }
    return std::nullopt;
}

void HpBarLayer::Read(const Unit& unit, Bar& bar) {
    const std::optional<Health> health = HealthOf(unit);
    bar.is_shown =
        health && health->hp > 0 && (health->hp < health->total || health->shield < health->total_shield);
    if (!bar.is_shown) return;
    const BigInt whole = std::max(health->total, health->hp + health->shield);
    bar.left = PartOf(health->hp, whole);
    bar.shield = PartOf(health->shield, whole);
}

void HpBarLayer::Draw(const StageFrame& frame) {
    ++frame_;
    const auto& units = BattleUnits::Instance().All();
    // The battle has half as many ticks as the screen has frames, and in a crowd a bar may come even later.
    const uint32_t turns = units.size() < 2000 ? 2 : 3;
    for (const Unit& unit : units) {
        bool is_new = false;
        Bar& bar = bars_.Of(unit.smid, is_new);
        const uint32_t turn = frame_ + static_cast<uint32_t>(unit.smid);
        if (is_new || turn % turns == 0) Read(unit, bar);
        if (!bar.is_shown || !unit.is_there) continue;
        if (is_new || turn % 8 == 0) bar.is_weak = IsWeak(unit);
        DrawBar(frame, unit, bar);
    }
}

void HpBarLayer::DrawBar(const StageFrame& frame, const Unit& unit, Bar& bar) {
    const Style& style = StyleOf(unit);
    if (style.shows == Style::Shows::Nothing) return;
    const std::optional<Vec2> head = frame.ToScreen(BattleUnits::Instance().HeadOf(unit) + above_head);
    if (!head) return;
    const float point = std::max(1.0f, Snap(frame.point));
    const float width = Snap(style.width * std::clamp(unit.size, 1.0f, 1.7f) * point);
    const float height = Snap(style.height * point);
    const Rect area = {Snap(head->x - width / 2), Snap(head->y), width, height};
    const auto write = [&](const BigInt& number, float y) {
        frame.Write(NumberTexts::GetSimpleValue(number), {area.x - width, y, width * 3, 20 * point},
                    {.size = 16 * point, .color = engine::look::gold, .outline = 2 * point},
                    engine::AlignX::Center);
    };
    if (const std::string_view tip = TipOf(unit); !tip.empty()) {
        frame.Write(TextOf(tip), {area.x - width, area.y, width * 3, 20 * point},
                    {.size = 16 * point, .color = engine::look::gold, .outline = 2 * point},
                    engine::AlignX::Center);
        return;
    }
    if (style.shows != Style::Shows::Bar) {
        const std::optional<Health> health = HealthOf(unit);
        if (!health) return;
        if (style.shows == Style::Shows::Damage) return write(health->total - health->hp, area.y);
        write(health->hp, area.y + height);
    }

    bar.lost = std::max(bar.left, bar.lost - (bar.lost - bar.left) * 2 * frame.seconds);
    if (style.frame) frame.above.Box(area.Grown(point), *style.frame, 2 * point);
    frame.above.Box(area, engine::look::field, point);
    const Rect inside = area.Grown(-point);
    const auto fill = [&](float from, float to, const Color& top, const Color& bottom) {
        const float begin = Snap(inside.width * from);
        const float end = Snap(inside.width * to);
        if (end <= begin) return;
        frame.above.Box({inside.x + begin, inside.y, end - begin, inside.height}, {top, bottom, 0});
    };
    fill(bar.left, bar.lost, Hex(0xfff3d0), Hex(0xf0c890));
    if (bar.left > 0.35f) {
        fill(0, bar.left, Hex(0x96f2ae), Hex(0x49bd74));
    } else {
        fill(0, bar.left, Hex(0xff8a74), Hex(0xd83a36));
    }
    fill(bar.left, bar.left + bar.shield, Hex(0xffffff), Hex(0xa9cdf5));
    if (bar.is_weak) {
        const float size = 14 * point;
        frame.above.Icon("cracked-shield", {area.Max().x + 2 * point, area.y - 3 * point, size, size},
                         Hex(0xffb36a));
    }
}

}  // namespace game

INSTANCE(game::HpBarLayer)
