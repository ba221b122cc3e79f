#include "ui/battle/units/hero_mode_manager.h"

#include <algorithm>
#include <cmath>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/unit_events.h"
#include "config/records/heroes.h"
#include "engine/core/text.h"
#include "engine/render/paint_list.h"
#include "engine/render/world/draw_queue.h"
#include "engine/ui/look.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/units/unit_figures.h"

namespace game {

using engine::Bind;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float pad_top = 0.22f;
constexpr float hero_size = 1.2f;  // they are what the player looks at

// As the battle and skills name what he does.
constexpr struct {
    std::string_view name;
    Clip clip;
} clips[] = {{"enter", Clip::Enter}, {"stand", Clip::Idle}, {"attack", Clip::Attack},
             {"skill", Clip::Cast},  {"jump", Clip::Jump},  {"show", Clip::Cast}};

}  // namespace

HeroModel::HeroModel(const BasicHero& hero)
    : smid_(hero.SMID()),
      figure_(UnitFigures::Instance().Find(engine::Concat("hero/", hero.skin_id))),
      quality_(hero.heroConfigData ? std::clamp(hero.heroConfigData->colour, 0, 3) : 0),
      place_(BattleField::Instance().ToWorld(hero.hero_pos.Get())) {
    Listen(EVENT_DEFINE::HERO_MODE_PLAY_ANIMATION(smid_), Bind<&HeroModel::PlayAnimation>(this));
    Listen(EVENT_DEFINE::HERO_MODE_SET_ANIMATION_SPEED(smid_), Bind<&HeroModel::SetAnimationSpeed>(this));
    Listen(EVENT_DEFINE::HERO_MODE_SET_FORWARD(smid_), Bind<&HeroModel::SetForward>(this));
}

Vec3 HeroModel::Head() const {
    return place_ + Vec3(0, pad_top + UnitFigures::Instance().Height(figure_) * hero_size, 0);
}

Vec3 HeroModel::GetAttackPosition() const {
    return place_ + Vec3(0, pad_top + UnitFigures::Instance().Height(figure_) * hero_size * 0.65f, 0) +
           forward_ * 0.3f;
}

void HeroModel::PlayAnimation(std::string_view name) {
    const auto row =
        std::find_if(std::begin(clips), std::end(clips), [&](const auto& clip) { return clip.name == name; });
    clip_ = row == std::end(clips) ? Clip::Cast : row->clip;
    clip_seconds_ = 0;
}

void HeroModel::SetAnimationSpeed(std::string_view, float speed) {
    clip_speed_ = std::max(speed, 1.0f);
}

void HeroModel::SetForward(engine::FixedVec3 forward) {
    const Vec3 direction = Normalized(BattleField::Instance().ToWorld(forward));
    if (direction != Vec3()) forward_ = direction;
}

void HeroModel::Follow(const BasicHero& hero, float seconds) {
    star_ = hero.star;
    // Somebody who changes his pad is there after a third of a second.
    const Vec3 target = BattleField::Instance().ToWorld(hero.hero_pos.Get());
    place_ = Lerp(place_, target, std::min(1.0f, seconds * 10));
}

void HeroModel::Draw(const StageFrame& frame) {
    clip_seconds_ += frame.seconds * clip_speed_;
    if (clip_ != Clip::Idle && clip_seconds_ > FigureMotion::Length(clip_)) {
        clip_ = Clip::Idle;
        clip_speed_ = 1;
    }
    UnitFigures::Instance().Show({.figure = figure_,
                                  .place = place_ + Vec3(0, pad_top, 0),
                                  .forward = forward_,
                                  .size = hero_size,
                                  .shadow_size = hero_size,
                                  .clip = clip_,
                                  .seconds = clip_seconds_});
    DrawStars(frame);
}

void HeroModel::DrawStars(const StageFrame& frame) const {
    const std::optional<Vec2> head = frame.ToScreen(Head() + Vec3(0, 0.5f, 0));
    if (!head) return;
    const float size = 15 * frame.point;
    const auto count = static_cast<float>(star_ + 1);
    for (int i = 0; i <= star_; ++i) {
        const float x = head->x + (static_cast<float>(i) - count / 2) * size;
        frame.above.Icon("round-star", {std::round(x), std::round(head->y), size, size}, engine::look::gold);
    }
}

void HeroModeManager::DrawRing(const StageFrame& frame, const HeroModel& model) {
    static const engine::PropertyId color = engine::PropertyIdOf("_Color");
    const auto draw = [&](float height, float radius, const engine::Color& tint) {
        tint_.Set(color, tint);
        frame.world.Draw(
            *disc_, stone_,
            engine::Matrix::Placement(model.Place() + Vec3(0, height, 0), {}, {radius, 1, radius}), tint_);
    };
    draw(0.2f, 1.02f, engine::look::quality[static_cast<size_t>(model.Quality())]);
    draw(0.215f, 0.85f, engine::Hex(0xd9d5c8));
}

HeroModel* HeroModeManager::GetModel(int32_t smid) const {
    const auto found = models_.find(smid);
    return found == models_.end() ? nullptr : found->second.get();
}

void HeroModeManager::Follow(float seconds) {
    const BasicHeroManager& heroes = BasicHeroManager::Instance();
    std::erase_if(models_, [&](const auto& model) { return !heroes.GetHero(model.first); });
    for (const int32_t smid : heroes.GetHeroes()) {
        const engine::Shared<BasicHero> hero = heroes.GetHero(smid);
        if (!hero) continue;
        std::unique_ptr<HeroModel>& model = models_[smid];
        if (!model) model = std::make_unique<HeroModel>(*hero);
        model->Follow(*hero, seconds);
    }
}

void HeroModeManager::Draw(const StageFrame& frame) {
    for (const auto& [smid, model] : models_) {
        DrawRing(frame, *model);
        model->Draw(frame);
    }
}

}  // namespace game

INSTANCE(game::HeroModeManager)
