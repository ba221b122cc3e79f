#include "app/text/skin_names.h"

#include "app/text/text_of.h"
#include "config/constants/define.h"
#include "config/records/heroes.h"
#include "engine/core/text.h"

namespace game {

std::string SkinNameOf(const SkinDataVO& skin) {
    const bool has_name = !skin.skin_name.empty() && skin.skin_name != DEFINE::EMPTY;
    return has_name ? TextOf(skin.skin_name) : std::string();
}

std::string HeroAndSkin(const SkinDataVO& skin) {
    const std::string hero = TextOf(skin.name), name = SkinNameOf(skin);
    return name.empty() ? hero : engine::Concat(hero, " · ", name);
}

std::string LevelAndSkin(int32_t level, const SkinDataVO& skin) {
    const std::string name = SkinNameOf(skin), number = std::to_string(level);
    return name.empty() ? TextOf("SETTLEMENT_LEVEL", {number}) : TextOf("HALL_HERO_TITLE", {number, name});
}

}  // namespace game
