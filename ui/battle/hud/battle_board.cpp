#include "ui/battle/hud/battle_board.h"

#include <cmath>
#include <limits>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "engine/render/world/camera.h"
#include "engine/ui/pointer.h"
#include "ui/base/drag_item.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/units/hero_mode_manager.h"

namespace game {

bool BoardPoint::IsOn(const engine::Ref<engine::SceneObject>& other) const {
    return widget && other && widget->IsBelow(*other);
}

namespace {

template <class Ids>
int32_t NearestOf(const Ids& heroes, engine::Vec2 pixel) {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return -1;
    int32_t nearest = -1;
    float depth = std::numeric_limits<float>::max();
    for (const int32_t smid : heroes) {
        const HeroModel* hero = HeroModeManager::Instance().GetModel(smid);
        if (!hero) continue;
        const engine::Vec3 feet = camera->ToScreen(hero->Place());
        const float height = camera->ToScreen(hero->Head()).y - feet.y;
        const bool is_on = std::abs(pixel.x - feet.x) < height / 2 && pixel.y > feet.y - height / 4 &&
                           pixel.y < feet.y + height;
        if (!is_on || feet.z >= depth) continue;
        depth = feet.z;
        nearest = smid;
    }
    return nearest;
}

int32_t OnPad(const BoardPoint& point) {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    return players && point.pad ? players->GetHeroInBattleSMID(point.pad->index) : -1;
}

// Buttons that are away while something is pulled can still be hit.
bool IsAway(const engine::SceneObject& hit) {
    if (!DragItem::IsDragging()) return false;
    for (const engine::SceneObject* part = &hit; part; part = part->Parent()) {
        const engine::Area* area = engine::Area::Of(*part);
        if (area && area->Opacity() == 0) return true;
    }
    return false;
}

bool CanBePressed(const engine::SceneObject& hit) {
    const BattleHud* hud = BattleHud::Current();
    const auto* view = hit.GetAbove<BasicUIScreen>();
    if (!hud || !view || !hit.IsBelow(hud->Object())) return true;
    return hit.GetAbove<engine::PointerHandler>() || view->Object().GetBelow<engine::PointerHandler>(true);
}

}  // namespace

std::vector<engine::SceneObject*> BattleBoard::WidgetsAt(engine::Vec2 pixel) {
    std::vector<engine::SceneObject*> hits = engine::Pointer::HitsAt(pixel);
    std::erase_if(hits, [](const engine::SceneObject* hit) { return IsAway(*hit) || !CanBePressed(*hit); });
    return hits;
}

BoardPoint BattleBoard::At(engine::Vec2 pixel) {
    const auto widgets = WidgetsAt(pixel);
    return widgets.empty() ? OnField(pixel) : BoardPoint{.widget = widgets.front()};
}

BoardPoint BattleBoard::OnField(engine::Vec2 pixel) {
    const BattleField& field = BattleField::Instance();
    BoardPoint point{.ground = field.Ground(pixel)};
    if (!point.ground) return point;
    float nearest = BattleField::pad_radius;
    for (const BattleField::Pad& pad : field.Pads()) {
        const float distance = Distance(pad.place, *point.ground);
        if (distance >= nearest) continue;
        nearest = distance;
        point.pad = &pad;
    }
    if (const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(HeroAt(pixel)))
        point.hero_pad = field.FindPad(hero->ditai_index);
    return point;
}

int32_t BattleBoard::HeroAt(engine::Vec2 pixel) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    return me ? NearestOf(me->heroInBattleSMID.GetReadOnlyArray(), pixel) : -1;
}

int32_t BattleBoard::AnyHeroAt(engine::Vec2 pixel) {
    const int32_t hero = NearestOf(BasicHeroManager::Instance().GetHeroes(), pixel);
    return hero != -1 ? hero : OnPad(At(pixel));
}

int32_t BattleBoard::HeroOn(engine::Vec2 pixel) {
    const BoardPoint point = At(pixel);
    if (point.widget) return -1;
    const int32_t hero = HeroAt(pixel);
    return hero != -1 ? hero : OnPad(point);
}

}  // namespace game
