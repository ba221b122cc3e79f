#include "ui/heroes/hero_quality_item.h"

#include <algorithm>

#include "engine/templates/fields.h"

namespace game {

FIELDS(HeroQualityItem, In(blue_gob, blue_stars), In(purple_gob, purple_stars), In(orange_gob, orange_stars),
       In(red_gob, red_stars));

HeroQualityItem::Lit HeroQualityItem::ShowTier(int32_t quality, int32_t colour) {
    constexpr int32_t best_colour = 3;
    constexpr int32_t stars_of_a_tier = 5;
    const bool is_red = colour == best_colour;
    const int32_t tier = quality < 1 ? 0 : (quality - 1) / stars_of_a_tier + 1;
    blue_gob.SetActive(!is_red && tier == 1);
    purple_gob.SetActive(!is_red && tier == 2);
    orange_gob.SetActive(!is_red && tier == 3);
    red_gob.SetActive(is_red);
    if (is_red) return {&red_stars, quality};
    if (tier == 0) return {};
    Stars* const stars[] = {&blue_stars, &purple_stars, &orange_stars};
    return {stars[std::min(tier, 3) - 1], quality - stars_of_a_tier * (tier - 1)};
}

void HeroQualityItem::SetQuality(int32_t quality, int32_t colour) {
    const Lit lit = ShowTier(quality, colour);
    if (!lit.stars) return;
    int32_t index = 0;
    for (const Widget<Picture>& star : *lit.stars) star.SetActive(index++ < lit.count);
}

Widget<Picture> HeroQualityItem::GetLastLitStar(int32_t quality, int32_t colour) {
    const Lit lit = ShowTier(quality, colour);
    const bool is_there = lit.stars && lit.count >= 1 && lit.count <= static_cast<int32_t>(lit.stars->size());
    return is_there ? (*lit.stars)[static_cast<size_t>(lit.count) - 1] : Widget<Picture>();
}

}  // namespace game
