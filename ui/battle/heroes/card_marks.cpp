#include "ui/battle/heroes/card_marks.h"

#include <algorithm>
#include <iterator>
#include <string>
#include <utility>
#include <vector>

#include "battle/loop/mode_family.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/ui/look.h"
#include "ui/battle/hud/own_player.h"

namespace game {

namespace {

// Whether the hero belongs to a bond that heroes on the field have begun, and that isn't complete.
bool HelpsBond(const PlayerInGameVO& me, int32_t skin) {
    const auto begun = me.has_compose_fetter_list.Get(), ready = me.all_ready_fetter_list.Get();
    if (begun->size() == ready->size() || me.HasHeroInBattleFiled(skin)) return false;
    const std::vector<std::string>& own =
        FieldOf(HeroConfigManager::Instance().GetHeroData(skin), &HeroDataVO::fetters_id);
    return std::any_of(own.begin(), own.end(), [&](const std::string& bond) {
        return begun->contains(bond) && !ready->contains(bond);
    });
}

bool IsInLineUp(const PlayerInGameVO& me, int32_t skin) {
    const std::vector<int32_t>& heroes = me.lineup_hero_info_map.Keys();
    return std::any_of(heroes.begin(), heroes.end(),
                       [&](int32_t hero) { return HeroUtils::IsSameHero(hero, skin); });
}

bool IsWantedByMate(const PlayerInGameVO& me, int32_t skin) {
    constexpr uint32_t told =
        ModeFamily::gve | ModeFamily::raid | ModeFamily::endless | ModeFamily::versus | ModeFamily::mgve;
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    return IsMode(me.game_mode, told) && players && players->IsOtherNeedHero(me.session_id, skin);
}

struct Sign {
    bool (*is_on)(const PlayerInGameVO& me, int32_t skin);
    const char* icon;
    engine::Color color;
};
constexpr Sign signs[] = {
    {HelpsBond, "linked-rings", engine::look::gold},       // fetter
    {IsInLineUp, "tower-flag", engine::look::text},        // recommond_mark
    {IsWantedByMate, "hearts", engine::look::quality[1]},  // obj_is_need
};

}  // namespace

void CardMarks::Show(int32_t skin, bool is_on_offer) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const size_t count = is_on_offer ? std::size(signs) : 1;  // that of a bond is the first
    uint8_t now = 0;
    for (size_t i = 0; me && i < count; ++i) {
        if (signs[i].is_on(*me, skin)) now = static_cast<uint8_t>(now | 1 << i);
    }
    if (std::exchange(shown_, now) != now) Repaint();
}

void CardMarks::Paint(const engine::Sheet& sheet) {
    const float size = sheet.area.width, edge = sheet.Size(2), gap = sheet.Size(2);
    engine::Rect place = {sheet.area.x, sheet.area.Max().y - size, size, size};  // the uppermost one
    for (size_t i = 0; i < std::size(signs); ++i) {
        if ((shown_ >> i & 1) == 0) continue;
        sheet.list.Box(place, engine::look::field.WithAlpha(0.8f), size / 2);
        sheet.list.Icon(signs[i].icon, place.Grown(-edge), signs[i].color);
        place.y -= size + gap;
    }
}

}  // namespace game
