#include "ui/battle/bench/placing.h"

#include "app/services/sound_play_manager.h"
#include "app/text/game_utils.h"
#include "config/constants/sound_define.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "ui/battle/field/placing_view.h"
#include "ui/battle/field/range_markers.h"
#include "ui/battle/hud/battle_board.h"
#include "ui/battle/hud/battle_hud.h"

namespace game {

void PlacedHero::LightPads() const {
    std::vector<engine::Vec3> places;
    for (const BattleField::Pad* pad : pads) places.push_back(pad->place);
    PlacingView::Instance().LightPads(std::move(places));
}

void PlacedHero::ClearWay() {
    BattleHud* hud = BattleHud::Current();
    if (!hud) return;
    hud->CloseOpenUI();
    hud->ShowControls(false);
}

bool PlacedHero::Show(const BoardPoint& point) const {
    LightPads();
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(skin);
    if (!point.ground || !hero) {
        PlacingView::Instance().HideHero();
        RangeMarkers::Instance().Hide(RangeMarker::AttackRange);
        return false;
    }
    const bool is_free = point.pad && Has(pads, point.pad);
    const engine::Vec3 place = is_free ? point.pad->place : *point.ground;
    if (is_card && !PlacingView::Instance().IsHeroShown())
        SoundPlayManager::Instance().PlayFunctionSound(GameUtils::GetRandomValue(
            {SOUND_DEFINE::function_tuozhuaiwujiang1, SOUND_DEFINE::function_tuozhuaiwujiang2}, -1));
    PlacingView::Instance().ShowHero(skin, place, is_card ? hero->population : 0);
    RangeMarkers::Instance().Show(
        RangeMarker::AttackRange,
        {.place = place,
         .range = BattleField::Instance().ToWorld(ReachOf(hero->attack_range, hero->skill_range)),
         .is_allowed = is_free});
    return true;
}

void PlacedHero::Hide() {
    if (BattleHud* hud = BattleHud::Current()) hud->ShowControls(true);
    PlacingView::Instance().Clear();
    RangeMarkers::Instance().Hide(RangeMarker::AttackRange);
}

}  // namespace game
