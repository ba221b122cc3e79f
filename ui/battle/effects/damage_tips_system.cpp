#include "ui/battle/effects/damage_tips_system.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "app/text/number_texts.h"
#include "base/math_ease.h"
#include "battle/combat/effect_events.h"
#include "battle/loop/battle_setting_manager.h"
#include "engine/core/text.h"
#include "engine/render/paint_list.h"
#include "ui/battle/effects/drops.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/notices/notice_events.h"
#include "ui/battle/units/battle_units.h"

namespace game {

using engine::Bind;
using engine::Color;
using engine::Hex;
using engine::TextBlock;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float seconds_shown = 0.5f;
constexpr size_t most_waiting = 200;  // more than anybody can read

// The player chooses how many numbers are shown at most; the latest ones are left out.
size_t MostTips() {
    constexpr int32_t fewer = 1;
    return BattleSettingManager::Instance().GetIsHasDamageTip() == fewer ? 30 : 100;
}

struct Look {
    int32_t kind;  // DamageTips::damage_type without its lowest bit, which says that the hit is critical
    Color color;
};
constexpr int32_t no_kind = -1;
enum LookIndex : int { Usual, ChargingBoss, Gold, CrystalLoss };
constexpr Look looks[] = {
    {no_kind, Hex(0xffffff)},  // Usual
    {no_kind, Hex(0x34ff58)},  // ChargingBoss
    {no_kind, Hex(0xffd75a)},  // Gold: what a fallen enemy has brought
    {no_kind, Hex(0xff0000)},  // CrystalLoss
    {1, Hex(0xff9600)},        // of weapons
    {2, Hex(0xdc5aff)},        // of magic
    {4, Hex(0xffeb04)},        // of another kind
    {8, Hex(0xffe380)},        // of summons
};

bool IsCritical(const DamageTips& hit) {
    return hit.damage_type & 1;
}

int LookOf(const DamageTips& hit) {
    if (hit.is_charge_boss) return ChargingBoss;
    const auto row = std::ranges::find(looks, hit.damage_type >> 1, &Look::kind);
    return row != std::end(looks) ? static_cast<int>(row - looks) : Usual;
}

std::string TextOfHit(const DamageTips& hit) {
    if (hit.is_shield) return NumberTexts::GetShieldHurtStr(IsCritical(hit));
    return engine::Concat(IsCritical(hit) ? "# " : "", NumberTexts::GetDamageSimpleValue(hit.damage));
}

// A number rises and grows, a critical one more. Lengths are points.
constexpr float size_at_first = 20;
constexpr float growth = 1.2f, critical_growth = 1.5f;
constexpr float rise = 30;
constexpr int32_t most_aside = 20;

size_t BytesOf(char first) {
    const auto byte = static_cast<unsigned char>(first);
    return byte < 0x80 ? 1 : byte < 0xe0 ? 2 : byte < 0xf0 ? 3 : 4;
}

}  // namespace

void DamageTipsSystem::Enter(const StageStart&, engine::SceneObject&) {
    Listen(EVENT_DEFINE::DAMAGE_TIPS, Bind<&DamageTipsSystem::OnDamageTip>(this));
    Listen(EVENT_DEFINE::RESOURCE_TIPS, Bind<&DamageTipsSystem::ShowResourceTipLabel>(this));
}

void DamageTipsSystem::Clear() {
    waiting_.clear();
    coming_.clear();
    tips_.clear();
}

void DamageTipsSystem::OnDamageTip(const DamageTips& hit) {
    const auto same = std::ranges::find_if(waiting_, [&](const DamageTips& other) {
        return other.target_smid == hit.target_smid && other.damage_type == hit.damage_type;
    });
    if (same != waiting_.end()) {
        // A miss has no damage to add.
        if (hit.damage > 0) same->damage = std::max<engine::BigInt>(same->damage, 0) + hit.damage;
    } else if (waiting_.size() < most_waiting) {
        waiting_.push_back(hit);
    }
}

void DamageTipsSystem::ShowResourceTipLabel(const ShowResourceTipVO& gold) {
    const bool is_counted = Drops::Instance().HasGoal(Drops::Kind::Coin);
    if (gold.num <= 0 || !is_counted || coming_.size() >= most_waiting) return;
    coming_.push_back({.place = gold.position, .text = engine::Concat('+', gold.num), .look = Gold});
}

void DamageTipsSystem::ShowDamageTipLabel(int32_t hp, Vec3 place) {
    if (coming_.size() >= most_waiting) return;
    coming_.push_back({.place = place, .text = engine::Concat(hp), .look = CrystalLoss});
}

void DamageTipsSystem::ShowWaiting(const StageFrame& frame) {
    for (const DamageTips& hit : waiting_) {
        const Vec3 told = BattleField::Instance().ToWorld(CVector3{hit.x, hit.y, hit.z});
        Show(frame, {.place = BattleUnits::Instance().GetSoldierGraphPos(hit.target_smid).value_or(told),
                     .text = TextOfHit(hit),
                     .look = LookOf(hit),
                     .is_critical = IsCritical(hit)});
    }
    waiting_.clear();
    for (Tip& tip : coming_) Show(frame, std::move(tip));
    coming_.clear();
}

void DamageTipsSystem::Show(const StageFrame& frame, Tip tip) {
    if (tips_.size() >= MostTips() || !frame.Sees(tip.place, 0)) return;
    tip.aside = static_cast<float>(random_.Range(-most_aside, most_aside + 1));
    tips_.push_back(std::move(tip));
}

void DamageTipsSystem::Draw(const StageFrame& frame) {
    if (std::exchange(point_, frame.point) != frame.point) characters_.clear();
    ShowWaiting(frame);
    for (Tip& tip : tips_) {
        tip.shown += frame.seconds;
        if (tip.shown < seconds_shown) DrawTip(frame, tip);
    }
    std::erase_if(tips_, [](const Tip& tip) { return tip.shown >= seconds_shown; });
}

void DamageTipsSystem::DrawTip(const StageFrame& frame, const Tip& tip) {
    const float height = tip.look == Gold ? 0 : 1;  // so that it doesn't cover the hit that has brought it
    const std::optional<Vec2> start = frame.ToScreen(tip.place + Vec3(0, height, 0));
    if (!start) return;
    const float part =
        tolvi::MathEase::Ease(tolvi::MathEaseType::easeInOutCubic, 0, 1, tip.shown / seconds_shown);
    const Vec2 middle = *start + Vec2{tip.aside, rise} * (part * frame.point);
    const float scale = std::lerp(1.0f, tip.is_critical ? critical_growth : growth, part);
    const int size = static_cast<int>(std::lround(size_at_first * scale * frame.point));
    // Draws the dark edges of all characters first, so that none lies on its neighbour.
    for (const bool is_edge : {true, false}) {
        const CharacterLook look = {tip.look, size, is_edge};
        float width = 0;
        ForEachCharacter(tip, look, [&](const TextBlock& block) { width += block.Size().x; });
        float x = std::round(middle.x - width / 2);
        ForEachCharacter(tip, look, [&](const TextBlock& block) {
            const Vec2 area = block.Size();
            frame.above.Text(block, {x, std::round(middle.y - area.y / 2), area.x + 1, area.y});
            x += area.x;
        });
    }
}

template <typename Call>
void DamageTipsSystem::ForEachCharacter(const Tip& tip, const CharacterLook& look, const Call& call) {
    for (size_t at = 0; at < tip.text.size(); at += BytesOf(tip.text[at]))
        call(Character(std::string_view(tip.text).substr(at, BytesOf(tip.text[at])), look));
}

const TextBlock& DamageTipsSystem::Character(std::string_view character, const CharacterLook& look) {
    const std::pair key(look, std::string(character));  // short enough to ask for no memory
    const auto found = characters_.find(key);
    if (found != characters_.end()) return found->second;
    const Color color = look.is_edge ? Hex(0x14100a).WithAlpha(0.85f) : looks[look.look].color;
    // Drawn with an edge of the same colour, the characters look bold.
    const engine::TextStyle style = {.size = static_cast<float>(look.size),
                                     .color = color,
                                     .outline = (look.is_edge ? 2.4f : 0.6f) * point_,
                                     .outline_color = color,
                                     .markup = engine::Markup::None};
    return characters_.emplace(key, TextBlock(character, style)).first->second;
}

}  // namespace game

INSTANCE(game::DamageTipsSystem)
