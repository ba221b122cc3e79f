#include "ui/battle/equipment/worn_items.h"

#include <algorithm>
#include <cmath>

#include "base/string_data.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/players/wearing.h"
#include "engine/core/text.h"
#include "engine/render/paint_list.h"
#include "engine/ui/look.h"
#include "ui/battle/equipment/equipment_advice.h"
#include "ui/battle/equipment/equipment_look.h"
#include "ui/battle/units/hero_mode_manager.h"

namespace game {

namespace {

constexpr float long_ago = 1e3f;  // seconds
constexpr float told_for = 1.6f;

}  // namespace

// Compares first: most of the time nothing has changed.
void WornItems::Dress(Wearer& wearer, const BasicHero& hero, bool is_news) {
    worn_.clear();
    for (const Wearing::Sort sort : {Wearing::Sort::usual, Wearing::Sort::alchemy}) {
        for (const Equipment& item : Wearing::WornBy(hero, sort)) worn_.push_back(item);
    }
    const auto is_shown = [](const Item& shown, const Equipment& item) { return shown.smid == item->smid; };
    if (std::ranges::equal(wearer.items, worn_, is_shown)) return;
    std::vector<Item> items;
    for (const Equipment& item : worn_) {
        const auto known = std::ranges::find(wearer.items, item->smid, &Item::smid);
        if (known != wearer.items.end()) {
            items.push_back(*known);
            continue;
        }
        const EquipmentLook look = EquipmentLook::Of(*item);
        items.push_back({item->smid, look.IconWithoutArt(), look.Color(), is_news ? 0 : long_ago});
        if (!is_news) continue;
        const int64_t attack = EquipmentAdvice::Worn(hero, *item).attack;
        wearer.gain =
            attack > 0 ? tolvi::StringData::Instance().GetString("EQUIPMENT_GAIN", {std::to_string(attack)})
                       : look.name;
    }
    wearer.items = std::move(items);
}

void WornItems::Follow(float seconds) {
    const BasicHeroManager& heroes = BasicHeroManager::Instance();
    std::erase_if(heroes_, [&](const auto& wearer) { return !heroes.GetHero(wearer.first); });
    for (const int32_t smid : heroes.GetHeroes()) {
        const engine::Shared<BasicHero> hero = heroes.GetHero(smid);
        if (!hero) continue;
        const auto [wearer, is_new] = heroes_.try_emplace(smid);
        for (Item& item : wearer->second.items) item.seconds += seconds;
        Dress(wearer->second, *hero, !is_new);
    }
}

void WornItems::Draw(const StageFrame& frame) {
    constexpr float growing = 0.3f;  // seconds
    for (const auto& [smid, wearer] : heroes_) {
        const HeroModel* model = HeroModeManager::Instance().GetModel(smid);
        const std::optional<engine::Vec2> below =
            model && !wearer.items.empty() ? model->BelowPad(frame) : std::nullopt;
        if (!below) continue;
        const float usual = 20 * frame.point;
        const float y = below->y;
        float x = below->x - usual * static_cast<float>(wearer.items.size() - 1) / 2;
        float latest = long_ago;
        for (const Item& item : wearer.items) {
            latest = std::min(latest, item.seconds);
            const float size = usual * (1 + 1.5f * std::max(0.0f, 1 - item.seconds / growing));
            const engine::Rect place = {std::round(x - size / 2), std::round(y - size / 2), size, size};
            frame.above.Box(place, {.top = engine::look::field,
                                    .bottom = engine::look::field,
                                    .radius = size / 2,
                                    .border = item.color,
                                    .border_width = 1.5f * frame.point});
            frame.above.Icon(item.icon, place.Grown(-3 * frame.point), engine::look::text);
            x += usual;
        }
        const std::optional<engine::Vec2> head = frame.ToScreen(model->Head());
        if (latest >= told_for || !head) continue;
        const float height = 28 * frame.point, width = 260 * frame.point;
        const float risen = (30 + 30 * std::min(1.0f, latest / told_for)) * frame.point;
        frame.Write(wearer.gain, {head->x - width / 2, head->y + risen, width, height},
                    {.size = 20 * frame.point, .color = engine::look::gold, .outline = 2 * frame.point},
                    engine::AlignX::Center);
    }
}

}  // namespace game

INSTANCE(game::WornItems)
