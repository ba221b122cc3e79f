#include "ui/battle/field/placing_view.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "app/text/text_of.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "engine/core/text.h"
#include "engine/render/paint_list.h"
#include "engine/render/world/draw_queue.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/units/hero_mode_manager.h"
#include "ui/battle/units/unit_figures.h"

namespace game {

using engine::PropertyIdOf;
using engine::Vec3;

namespace {

constexpr float lifted = 0.5f, hero_size = 1.2f;   // while he is held
constexpr float badge_size = 20, badge_name = 16;  // of the design

}  // namespace

void PlacingView::ShowHero(int32_t skin, Vec3 place, int32_t population) {
    if (std::exchange(hero_, skin) != skin) {
        figure_ = UnitFigures::Instance().Find(engine::Concat("hero/", skin));
    }
    place_ = place;
    population_ = population;
}

void PlacingView::AwaitHero(int32_t skin, int32_t pad) {
    constexpr float patience = 0.5f;
    const BattleField::Pad* found = BattleField::Instance().FindPad(pad);
    if (!found) return;
    awaited_ = {.figure = UnitFigures::Instance().Find(engine::Concat("hero/", skin)),
                .pad = pad,
                .place = found->place,
                .seconds = patience};
}

void PlacingView::DrawAwaited(const StageFrame& frame) {
    if (awaited_.seconds <= 0) return;
    if (!OwnPlayer::Current().AwaitsBattle()) awaited_.seconds -= frame.seconds;
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    const bool is_there =
        players && HeroModeManager::Instance().GetModel(players->GetHeroInBattleSMID(awaited_.pad));
    if (is_there) awaited_ = {};
    if (awaited_.seconds > 0) DrawFigure(awaited_.figure, awaited_.place);
}

void PlacingView::DrawFigure(int figure, Vec3 place) const {
    UnitFigures::Instance().Show({.figure = figure,
                                  .place = place + Vec3(0, lifted, 0),
                                  .size = hero_size,
                                  .shadow_size = hero_size,
                                  .seconds = seconds_});
}

float PlacingView::BadgeHeight() const {
    const bool has_names =
        std::ranges::any_of(badges_, [](const Badge& badge) { return !badge.name.empty(); });
    return badge_size + (has_names ? badge_name : 0);
}

void PlacingView::Draw(const StageFrame& frame) {
    seconds_ += frame.seconds;
    DrawAwaited(frame);
    const float pulse = 0.5f + 0.5f * std::sin(seconds_ * 5);
    for (const Vec3& pad : pads_) {
        constexpr float above_stone = 0.32f;
        const float size = 2.7f + 0.25f * pulse;
        properties_.Set(PropertyIdOf("_Color"), engine::look::good);
        properties_.Set(PropertyIdOf("_FlowColor"), engine::look::gold);
        properties_.Set(PropertyIdOf("_Angle"), 360.0f);
        frame.world.Draw(
            *square_, circle_,
            engine::Matrix::Placement(pad + Vec3(0, above_stone, 0),
                                      engine::Quaternion::AngleAxis(90, {1, 0, 0}), {size, size, 1}),
            properties_);
    }
    for (const Badge& badge : badges_) {
        const std::optional<engine::Vec2> pixel = frame.ToScreen(badge.place);
        if (!pixel) continue;
        const float size = badge_size * frame.point;
        const engine::Rect place = {pixel->x + (badge.shift - 0.5f) * size, pixel->y, size, size};
        frame.above.Box(place,
                        {.top = engine::look::field, .bottom = engine::look::field, .radius = size / 4});
        frame.above.Icon(badge.icon, place, badge.color);
        if (badge.name.empty()) continue;
        const float height = badge_name * frame.point;
        frame.Write(badge.name, {pixel->x - 3 * size, place.y + size, 6 * size, height},
                    {.size = height, .color = badge.color, .outline = 2 * frame.point},
                    engine::AlignX::Center);
    }
    if (hero_ == -1) return;
    DrawFigure(figure_, place_);
    const Vec3 head = place_ + Vec3(0, lifted + UnitFigures::Instance().Height(figure_) * hero_size, 0);
    DrawNotes(frame, head);
}

// Above the hero: how much room all heroes would take with him, how much there is, and whether he may stand
// there at all.
void PlacingView::DrawNotes(const StageFrame& frame, Vec3 head) const {
    const PlayerInGameVO* player =
        PlayerInGameManager::GetPlayer(BattleUserDBManager::Instance().current_session_id);
    const std::optional<engine::Vec2> pixel = frame.ToScreen(head + Vec3(0, 0.3f, 0));
    if (!player || !pixel) return;
    const int32_t most = player->population_limit;
    const int32_t now = most - player->population + population_;
    const engine::Color color = now > most ? engine::look::bad : engine::Color{1, 1, 1, 1};
    const float size = 18 * frame.point;
    frame.above.Icon("character", {pixel->x - 2 * size, pixel->y, size, size}, color);
    frame.Write(engine::Concat(now, '/', most), {pixel->x - 0.8f * size, pixel->y, 5 * size, size},
                {.size = size, .color = color, .outline = 2 * frame.point}, engine::AlignX::Left);
    if (!player->HasHeroCondition() || player->trigger_dispatch.PreviewBattleCondition(hero_)) return;
    frame.Write(engine::Concat('[', TextOf("SYSTEM_TIPS_828"), ']'),
                {pixel->x - 10 * size, pixel->y - 1.5f * size, 20 * size, size},
                {.size = size, .color = engine::look::bad, .outline = 2 * frame.point},
                engine::AlignX::Center);
}

void PlacingView::Clear() {
    pads_.clear();
    badges_.clear();
    hero_ = -1;
}

}  // namespace game

INSTANCE(game::PlacingView)
