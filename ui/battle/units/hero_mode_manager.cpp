#include "ui/battle/units/hero_mode_manager.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "app/services/setting_manager.h"
#include "app/services/sound_play_manager.h"
#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/hero_info_vo.h"
#include "config/managers/heroes/wing_config_manager.h"
#include "config/records/cards.h"
#include "config/records/heroes.h"
#include "engine/core/text.h"
#include "engine/render/paint_list.h"
#include "engine/render/world/draw_queue.h"
#include "engine/ui/look.h"
#include "ui/battle/effects/battle_effects.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/field/placing_view.h"
#include "ui/battle/units/unit_figures.h"

namespace game {

using engine::Bind;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float pad_top = 0.22f;
constexpr float hero_size = 1.2f;  // larger than enemies, as the player looks at them most

// The names that the battle and skills have for a hero's clips.
constexpr struct {
    std::string_view name;
    Clip clip;
} clips[] = {{"enter", Clip::Enter}, {"stand", Clip::Idle}, {"attack", Clip::Attack},
             {"skill", Clip::Cast},  {"jump", Clip::Jump},  {"show", Clip::Cast}};

constexpr int32_t best_quality = 2;  // of pictures: others' heroes look like themselves
constexpr float largest_star = 15;   // points
constexpr float name_height = 18;
constexpr float seconds_to_ground = 0.13f;  // of who arrives

// The figure of the wings that the hero wears, -1 without any.
int FindWings(const BasicHero& hero) {
    if (!hero.heroInfoVO || SettingManager::Instance().GetEffectType() == 0) return -1;
    const HeroWingInfo& worn = hero.heroInfoVO->wear_wing_info;
    const WingConfigManager& wings = WingConfigManager::Instance();
    const WingVO* wing = worn.wing_quality != 0 ? wings.GetWingVOById(worn.wing_config_id) : nullptr;
    if (!wing) return -1;
    const WingPlumageShowVO* look =
        wings.GetPlumageShowVO(wing->plumage_id, worn.wing_quality, worn.wing_level);
    return look ? UnitFigures::Instance().Find(engine::Concat("wing/", look->prefab)) : -1;
}

// Effects around a hero who has reached his awakened quality; empty before.
std::vector<const EffectLook*> AwakeningOf(const BasicHero& hero) {
    const GveHeroDataPropertyVO* growth =
        hero.heroLevelProperty && hero.quality_level >= 0
            ? hero.heroLevelProperty->property.Find(static_cast<size_t>(hero.quality_level))
            : nullptr;
    std::vector<const EffectLook*> looks;
    if (!hero.heroSkinData || !growth || growth->show_effect != 1) return looks;
    for (const std::string& effect : hero.heroSkinData->awake_effect_prefabs) {
        const EffectLook& look = EffectLook::Of(effect);
        if (look.shape != EffectLook::Shape::None) looks.push_back(&look);
    }
    return looks;
}

}  // namespace

HeroModel::HeroModel(const BasicHero& hero)
    : smid_(hero.SMID()),
      is_own_(hero.player_session_id == BattleUserDBManager::Instance().current_session_id.Get()),
      is_plain_(!is_own_ && SettingManager::Instance().GetImageQualityType() != best_quality),
      figure_(UnitFigures::Instance().Find(is_plain_ ? "role_xiao_hei_ren"
                                                     : engine::Concat("hero/", hero.skin_id))),
      quality_(hero.heroConfigData ? std::clamp(hero.heroConfigData->colour, 0, 3) : 0),
      star_(hero.star),
      place_(BattleField::Instance().ToWorld(hero.hero_pos.Get())),
      target_(place_),
      aim_(0, 0, hero.is_blue_team ? -1.0f : 1.0f) {
    Listen(EVENT_DEFINE::HERO_MODE_PLAY_ANIMATION(smid_), Bind<&HeroModel::PlayAnimation>(this));
    Listen(EVENT_DEFINE::HERO_MODE_SET_ANIMATION_SPEED(smid_), Bind<&HeroModel::SetAnimationSpeed>(this));
    Listen(EVENT_DEFINE::HERO_MODE_SET_FORWARD(smid_), Bind<&HeroModel::SetForward>(this));
    Listen(EVENT_DEFINE::HERO_MODE_PLAY_SOUND(smid_), Bind<&HeroModel::PlaySound>(this));
    if (hero.heroConfigData) {
        attack_sound_ = hero.heroConfigData->attack_sound;
        mana_color_ = QualityColors::GetHeroMpColor(hero.heroConfigData->mp_type);
    }
    if (is_own_ && hero.heroSkinData) voice_ = hero.heroSkinData->hero_sound;
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    shows_marker_ = is_own_ || !(battle.is_bsyz() || battle.is_raid());
    if (!is_plain_) {
        awakening_ = AwakeningOf(hero);
        wings_ = FindWings(hero);
    }
    if (hero.heroSkinData) name_ = TextOf(hero.heroSkinData->name);
}

void HeroModel::Arrive() {
    clip_ = Clip::Enter;
    clip_seconds_ = 0;
    if (voice_ != 0) SoundPlayManager::Instance().PlayHeroSound(voice_);
}

Vec3 HeroModel::Head() const {
    return place_ + Vec3(0, pad_top + UnitFigures::Instance().Height(figure_) * hero_size, 0);
}

Vec3 HeroModel::GetAttackPosition() const {
    return place_ + Vec3(0, pad_top + UnitFigures::Instance().Height(figure_) * hero_size * 0.65f, 0) +
           aim_ * 0.3f;
}

void HeroModel::PlayAnimation(std::string_view name) {
    const auto row =
        std::find_if(std::begin(clips), std::end(clips), [&](const auto& clip) { return clip.name == name; });
    clip_ = row == std::end(clips) ? Clip::Cast : row->clip;
    clip_seconds_ = 0;
}

// Only attacks are told how fast they are.
void HeroModel::SetAnimationSpeed(std::string_view, float speed) {
    attack_speed_ = std::max(speed, 1.0f);
}

void HeroModel::SetForward(engine::FixedVec3 forward) {
    const Vec3 direction = Normalized(BattleField::Instance().ToWorld(forward));
    if (direction != Vec3()) aim_ = direction;
}

void HeroModel::PlaySound(int32_t sound) {
    if (sound == static_cast<int32_t>(BasicHero::Sound::ATTACK) && attack_sound_ != 0) {
        SoundPlayManager::Instance().PlayBattleSound(attack_sound_);
    }
}

namespace {

// The mana to show as a part of the whole, or -1: the player may hide the bars, also those of single heroes.
float ShownMana(const BasicHero& hero) {
    const SettingManager& settings = SettingManager::Instance();
    const bool is_own = hero.player_session_id == BattleUserDBManager::Instance().current_session_id.Get();
    if (!settings.GetIsHasMpBar()) return -1;
    if (is_own && settings.GetIsHideHeroMPBar(hero.hero_original_id)) return -1;
    if (hero.mp_limit() <= 0) return 1;
    return std::clamp(hero.current_mp().ToFloat() / hero.mp_limit().ToFloat(), 0.0f, 1.0f);
}

}  // namespace

void HeroModel::Rise(int stars) {
    if (stars > star_) {
        old_stars_ = star_ + 1;
        rising_seconds_ = 0;
        clip_ = Clip::Jump;
        clip_seconds_ = 0;
    }
    star_ = stars;
}

void HeroModel::Follow(const BasicHero& hero, float seconds) {
    Rise(hero.star);
    is_super_ = hero.is_supper_hero;
    mana_ = ShownMana(hero);
    Glide(BattleField::Instance().ToWorld(hero.hero_pos.Get()), seconds);
}

// Who changes his pad leaps up first, and then glides.
void HeroModel::Glide(Vec3 target, float seconds) {
    constexpr float leaps = 5.0f / 30, glides = 10.0f / 30;
    if (target != target_) {
        target_ = target;
        way_left_ = leaps + glides;
    }
    const float before = std::min(way_left_, glides);
    way_left_ = std::max(way_left_ - seconds, 0.0f);
    if (before > 0 && way_left_ < glides) place_ = Lerp(place_, target_, 1 - way_left_ / before);
}

void HeroModel::Draw(const StageFrame& frame) {
    const float before = clip_seconds_;
    clip_seconds_ += frame.seconds * (clip_ == Clip::Attack ? attack_speed_ : 1);
    rising_seconds_ += frame.seconds;
    shown_seconds_ += frame.seconds;
    if (clip_ == Clip::Enter && before < seconds_to_ground && clip_seconds_ >= seconds_to_ground)
        BattleEffects::Instance().Play({.address = "fx/battle/landing.prefab", .place = place_, .size = 2});
    if (clip_ != Clip::Idle && clip_seconds_ > GPUSkinningAnimation::Length(clip_)) {
        clip_ = Clip::Idle;
        clip_seconds_ = 0;
    }
    UnitFigures& figures = UnitFigures::Instance();
    ShownFigure shown = {.figure = figure_,
                         .place = place_ + Vec3(0, pad_top, 0),
                         .forward = aim_,
                         .size = hero_size,
                         .shadow_size = hero_size,
                         .clip = clip_,
                         .seconds = clip_seconds_,
                         .is_somebody = true};
    figures.Show(shown);
    if (wings_ >= 0) {  // on the same bones
        shown.figure = wings_;
        shown.size *= figures.Height(figure_) / figures.Height(wings_);
        shown.shadow_size = 0;
        figures.Show(shown);
    }
    DrawAwakening(frame);
    DrawMarker(frame);
}

// Draws the lights that circle around an awakened hero.
void HeroModel::DrawAwakening(const StageFrame& frame) const {
    if (SettingManager::Instance().GetEffectType() == 0) return;
    const Vec3 middle = Lerp(place_, Head(), 0.5f);
    constexpr float round = 2 * std::numbers::pi_v<float>, seconds_for_it = 3;
    for (size_t i = 0; i < awakening_.size(); ++i) {
        const float part = static_cast<float>(i) / static_cast<float>(awakening_.size());
        const float angle = round * (shown_seconds_ / seconds_for_it + part);
        const Vec3 place = middle + Vec3(std::cos(angle), 0.4f * std::sin(2 * angle), std::sin(angle));
        const engine::Color& color = awakening_[i]->color;
        frame.world.DrawSprite(middle, {2.6f, 2.6f}, {.color = color.WithAlpha(0.35f), .glow = 0.5f});
        frame.world.DrawSprite(place, {0.6f, 0.6f}, {.color = color, .glow = 0.8f});
    }
}

bool HeroModel::HasStars() const {
    constexpr int most_stars = 4;
    return shows_marker_ && !PlacingView::Instance().HasBadges() && !(is_own_ && star_ == most_stars);
}

float HeroModel::BelowName() const {
    const PlacingView& held = PlacingView::Instance();
    return held.HasBadges() ? held.BadgeHeight() : HasStars() ? largest_star : 0;
}

std::optional<Vec2> HeroModel::AboveName(const StageFrame& frame) const {
    std::optional<Vec2> head = frame.ToScreen(MarkerPlace());
    if (head && (shows_marker_ || is_plain_)) head->y += (BelowName() + name_height) * frame.point;
    return head;
}

// Above the head: the name, the stars and the mana. While the player holds an item or a formation, badges
// take the place of the stars.
void HeroModel::DrawMarker(const StageFrame& frame) const {
    const std::optional<Vec2> head = frame.ToScreen(MarkerPlace());
    if (!head || !(shows_marker_ || is_plain_)) return;
    if (shows_marker_ && mana_ >= 0) DrawMana(frame, *head);
    if (HasStars()) DrawStars(frame, *head);
    const float height = name_height * frame.point, width = 200 * frame.point;
    frame.Write(name_, {head->x - width / 2, head->y + BelowName() * frame.point, width, height},
                {.size = 13 * frame.point,
                 .color = engine::look::quality[static_cast<size_t>(quality_)],
                 .outline = 2 * frame.point},
                engine::AlignX::Center);
}

void HeroModel::DrawStars(const StageFrame& frame, Vec2 head) const {
    // Five stars are no wider than the pad, so that those of neighbours don't become one row.
    const Vec3 aside = Normalized(Vec3(frame.forward.z, 0, -frame.forward.x));
    const std::optional<Vec2> beside = frame.ToScreen(MarkerPlace() + aside);
    const float metre = beside ? std::abs(beside->x - head.x) : 0;
    const float usual_size = std::clamp(metre * 0.6f, 10 * frame.point, largest_star * frame.point);
    const auto count = static_cast<float>(star_ + 1);
    for (int i = 0; i <= star_; ++i) {
        // New stars fly up from the hero's feet, one after the other, and are large when they arrive.
        constexpr float gap = 0.09f, flight = 0.3f, settling = 0.25f;
        const float seconds =
            i < old_stars_ ? 1e3f : rising_seconds_ - static_cast<float>(i - old_stars_) * gap;
        if (seconds < 0) continue;
        const float left = 1 - std::min(1.0f, seconds / flight);
        const float size =
            usual_size * (1 + 1.2f * std::clamp(1 - (seconds - flight) / settling, 0.0f, 1.0f));
        const Vec2 middle = {head.x + (static_cast<float>(i) + 0.5f - count / 2) * usual_size,
                             head.y + usual_size / 2 - left * left * 90 * frame.point};
        const engine::Rect star = {std::round(middle.x - size / 2), std::round(middle.y - size / 2), size,
                                   size};
        const float edge = frame.point * 1.5f;
        frame.above.Icon("round-star",
                         {star.x - edge, star.y - edge, star.width + 2 * edge, star.height + 2 * edge},
                         engine::Hex(0x4a3208));
        frame.above.Icon("round-star", star, engine::look::gold);
    }
}

// Draws the bar of mana between the stars and the head.
void HeroModel::DrawMana(const StageFrame& frame, Vec2 head) const {
    const float edge = std::max(1.0f, std::round(frame.point));
    const engine::Rect bar = {std::round(head.x - 22 * edge), std::round(head.y - 7 * edge), 44 * edge,
                              5 * edge};
    frame.above.Box(bar, engine::look::field, edge);
    const engine::Rect inside = bar.Grown(-edge);
    frame.above.Box({inside.x, inside.y, std::round(inside.width * mana_), inside.height}, mana_color_);
}

HeroModel* HeroModeManager::GetModel(int32_t smid) const {
    const auto found = models_.find(smid);
    return found == models_.end() ? nullptr : found->second.get();
}

void HeroModeManager::Enter(const StageStart&, engine::SceneObject&) {
    Listen(EVENT_DEFINE::HERO_MODE_ADD, Bind<&HeroModeManager::AddMode>(this));
}

void HeroModeManager::AddMode(int32_t smid) {
    if (HeroModel* model = GetModel(smid)) {
        model->Arrive();
    } else {
        arriving_.insert(smid);
    }
}

void HeroModeManager::Follow(float seconds) {
    const BasicHeroManager& heroes = BasicHeroManager::Instance();
    std::erase_if(models_, [&](const auto& model) { return !heroes.GetHero(model.first); });
    for (const int32_t smid : heroes.GetHeroes()) {
        const engine::Shared<BasicHero> hero = heroes.GetHero(smid);
        if (!hero) continue;
        std::unique_ptr<HeroModel>& model = models_[smid];
        if (!model) {
            model = std::make_unique<HeroModel>(*hero);
            if (arriving_.erase(smid) > 0) model->Arrive();
        }
        model->Follow(*hero, seconds);
    }
}

void HeroModeManager::Draw(const StageFrame& frame) {
    for (const auto& [smid, model] : models_) {
        if (model->IsSuper()) ring_.DrawOuter(frame.world, model->Place(), engine::look::gold);
        ring_.Draw(frame.world, model->Place(), engine::look::quality[static_cast<size_t>(model->Quality())]);
        model->Draw(frame);
    }
}

}  // namespace game

INSTANCE(game::HeroModeManager)
