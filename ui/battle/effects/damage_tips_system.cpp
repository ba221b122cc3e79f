#include "ui/battle/effects/damage_tips_system.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "app/text/number_texts.h"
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

constexpr float seconds_shown = 0.85f;
constexpr size_t most_waiting = 200;  // more than anybody can read

// The player chooses how many numbers are shown at most; the latest ones are left out.
size_t MostTips() {
    constexpr int32_t fewer = 1;
    return BattleSettingManager::Instance().GetIsHasDamageTip() == fewer ? 30 : 100;
}

struct Look {
    int32_t kind;  // DamageTips::damage_type; its lowest bit says that the hit is critical
    float size;    // points
    Color color;
};
constexpr int32_t no_kind = -1;
enum LookIndex : int { Usual, Critical, Missed, KeptOff, ChargingBoss, Gold, CrystalLoss };
constexpr Look looks[] = {
    {no_kind, 20, Hex(0xffffff)},  // Usual
    {no_kind, 31, Hex(0xffc832)},  // Critical
    {no_kind, 17, Hex(0xc6d3e2)},  // Missed
    {no_kind, 17, Hex(0xa8dcff)},  // KeptOff: by a shield
    {no_kind, 22, Hex(0x5dff7c)},  // ChargingBoss
    {no_kind, 20, Hex(0xffd75a)},  // Gold: what a fallen enemy has brought
    {no_kind, 28, Hex(0xff4a3a)},  // CrystalLoss
    {2, 20, Hex(0xff9600)},        // of weapons
    {3, 31, Hex(0xff9600)},        // and a critical one
    {4, 20, Hex(0xeab8ff)},        // of magic
    {5, 31, Hex(0xeab8ff)},        //
    {8, 20, Hex(0xfff07a)},        // of another kind
    {9, 31, Hex(0xfff07a)},        //
    {16, 20, Hex(0xffe3a0)},       // of summons
    {17, 31, Hex(0xffe3a0)},       //
};

int LookOf(const DamageTips& hit) {
    if (hit.is_shield) return KeptOff;
    if (hit.damage <= 0) return Missed;
    if (hit.is_charge_boss) return ChargingBoss;
    const auto row = std::ranges::find(looks, hit.damage_type, &Look::kind);
    if (row != std::end(looks)) return static_cast<int>(row - looks);
    return hit.damage_type & 1 ? Critical : Usual;
}

// Numbers stand in rows above each other, as close as their sizes let them.
constexpr float most_rows = 9;
constexpr float row_height = 13, column_width = 60;  // points

// A number jumps out, stays, and fades.
struct Step {
    float until;  // part of its time
    float size;
    float alpha;
};
constexpr Step steps[] = {{0.06f, 1.45f, 1}, {0.12f, 1.2f, 1}, {0.7f, 1, 1},
                          {0.8f, 1, 0.75f},  {0.9f, 1, 0.5f},  {1, 1, 0.25f}};
constexpr int resting = 2;

size_t BytesOf(char first) {
    const auto byte = static_cast<unsigned char>(first);
    return byte < 0x80 ? 1 : byte < 0xe0 ? 2 : byte < 0xf0 ? 3 : 4;
}

}  // namespace

void DamageTipsSystem::Enter(const StageStart&, engine::SceneObject&) {
    Listen(EVENT_DEFINE::DAMAGE_TIPS, Bind<&DamageTipsSystem::Add>(this));
    Listen(EVENT_DEFINE::RESOURCE_TIPS, Bind<&DamageTipsSystem::AddResource>(this));
}

void DamageTipsSystem::Clear() {
    waiting_.clear();
    coming_.clear();
    tips_.clear();
}

void DamageTipsSystem::Add(const DamageTips& hit) {
    const auto same = std::ranges::find_if(waiting_, [&](const DamageTips& other) {
        return other.target_smid == hit.target_smid && other.damage_type == hit.damage_type &&
               other.is_shield == hit.is_shield;
    });
    if (same != waiting_.end()) {
        // A miss has no damage to add.
        if (hit.damage > 0) same->damage = std::max<engine::BigInt>(same->damage, 0) + hit.damage;
    } else if (waiting_.size() < most_waiting) {
        waiting_.push_back(hit);
    }
}

void DamageTipsSystem::AddResource(const ShowResourceTipVO& gold) {
    const bool is_counted = Drops::Instance().HasGoal(Drops::Kind::Coin);
    if (gold.num <= 0 || !is_counted || coming_.size() >= most_waiting) return;
    coming_.push_back({.place = gold.position, .text = engine::Concat('+', gold.num), .look = Gold});
}

void DamageTipsSystem::AddLoss(int32_t hp, Vec3 place) {
    if (coming_.size() >= most_waiting) return;
    coming_.push_back({.place = place, .text = engine::Concat(hp), .look = CrystalLoss});
}

void DamageTipsSystem::ShowWaiting(const StageFrame& frame) {
    for (const DamageTips& hit : waiting_) {
        const std::optional<Vec3> head = BattleUnits::Instance().HeadOf(hit.target_smid);
        Show(frame, {.place = head ? *head : BattleField::Instance().ToWorld(CVector3{hit.x, hit.y, hit.z}),
                     .text = hit.is_shield ? NumberTexts::GetShieldHurtStr(false)
                                           : NumberTexts::GetDamageSimpleValue(hit.damage),
                     .look = LookOf(hit)});
    }
    waiting_.clear();
    for (Tip& tip : coming_) Show(frame, std::move(tip));
    coming_.clear();
}

// Shows a number as near to its place as it touches no other one. Where there's no room, it's left out.
void DamageTipsSystem::Show(const StageFrame& frame, Tip tip) {
    if (tips_.size() >= MostTips() || !frame.Sees(tip.place, 0)) return;
    ForEachCharacter(tip, {tip.look, resting, false},
                     [&](const TextBlock& block) { tip.width += block.Size().x; });
    for (float row = 0; row < most_rows; ++row) {
        for (const float column : {0.f, 1.f, -1.f}) {
            tip.aside = Vec2{column * column_width, row * row_height} * frame.point;
            tip.area = AreaOf(frame, tip);
            if (std::ranges::any_of(tips_, [&](const Tip& other) { return other.area.Overlaps(tip.area); }))
                continue;
            tips_.push_back(std::move(tip));
            return;
        }
    }
}

// Where the number stands on the screen, in pixels, with the room for a jump.
engine::Rect DamageTipsSystem::AreaOf(const StageFrame& frame, const Tip& tip) {
    const std::optional<Vec2> pixel = frame.ToScreen(tip.place + Vec3(0, 1, 0));
    if (!pixel) return {};
    const Vec2 size = {1.2f * tip.width, 1.1f * looks[tip.look].size * frame.point};
    const Vec2 corner = *pixel + tip.aside - size / 2;
    return {corner.x, corner.y, size.x, size.y};
}

void DamageTipsSystem::Draw(const StageFrame& frame) {
    if (std::exchange(point_, frame.point) != frame.point) characters_.clear();
    for (Tip& tip : tips_) tip.area = AreaOf(frame, tip);  // the camera moves
    ShowWaiting(frame);
    for (Tip& tip : tips_) {
        tip.shown += frame.seconds;
        if (tip.shown < seconds_shown) DrawTip(frame, tip);
    }
    std::erase_if(tips_, [](const Tip& tip) { return tip.shown >= seconds_shown; });
}

void DamageTipsSystem::DrawTip(const StageFrame& frame, const Tip& tip) {
    if (tip.area.width <= 0) return;
    const float part = tip.shown / seconds_shown;
    const auto step = std::ranges::find_if(steps, [&](const Step& one) { return part < one.until; });
    const auto step_index = static_cast<int>(std::min(step, std::end(steps) - 1) - steps);
    // Draws the dark edges of all characters first, so that none lies on its neighbour.
    for (const bool is_edge : {true, false}) {
        const CharacterLook look = {tip.look, step_index, is_edge};
        float width = 0;
        ForEachCharacter(tip, look, [&](const TextBlock& block) { width += block.Size().x; });
        float x = std::round(tip.area.Center().x - width / 2);
        ForEachCharacter(tip, look, [&](const TextBlock& block) {
            const Vec2 size = block.Size();
            frame.above.Text(block, {x, std::round(tip.area.Center().y - size.y / 2), size.x + 1, size.y});
            x += size.x;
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
    const Look& row = looks[look.look];
    const Step& step = steps[look.step];
    const Color edge = Hex(0x14100a).WithAlpha(0.85f * step.alpha * step.alpha);
    const Color color = row.color.WithAlpha(step.alpha);
    // Drawn with an edge of the same colour, the characters look bold.
    const engine::TextStyle style = {.size = std::round(row.size * step.size * point_),
                                     .color = look.is_edge ? edge : color,
                                     .outline = (look.is_edge ? 2.4f : 0.6f) * point_,
                                     .outline_color = look.is_edge ? edge : color,
                                     .markup = engine::Markup::None};
    return characters_.emplace(key, TextBlock(character, style)).first->second;
}

}  // namespace game

INSTANCE(game::DamageTipsSystem)
