#include "ui/battle/skills/hero_tutorial_ui.h"

#include <algorithm>
#include <bit>
#include <iterator>
#include <utility>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "config/records/heroes.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/render/world/camera.h"
#include "engine/scene/runtime.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/skills/hero_tutorial_events.h"

namespace game {

using engine::Shared;

FIELDS(HeroTutorialFinger, finger);
FIELDS(HeroTutorialUI, finger, arrow_gob);

namespace {

const tolvi::Rows<HeroAttr>& Taught() {
    return TutorialBaseConfigManager::Instance().GetHeroAttr();
}

// The style of allies whom this hero can help, as a bit; 0 when no tutorial teaches his skill.
uint32_t StyleHelpedBy(const BasicHero& hero) {
    const HeroAttr* taught =
        FirstWhere(Taught(), [&](const HeroAttr& attr) { return attr.hero_id == hero.hero_original_id; });
    return std::bit_floor(static_cast<uint32_t>(FieldOf(taught, &HeroAttr::hero_style)) & 0xffff);
}

// The nearest ally in reach whom the skill helps; -1 without one.
int32_t GetNearHeroSMID(const PlayerInGameVO& me, const BasicHero& caster) {
    const uint32_t style = StyleHelpedBy(caster);
    int32_t nearest = -1;
    engine::Fixed best = 100000;
    for (const int32_t smid : me.heroInBattleSMID.GetReadOnlyArray()) {
        const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
        if (!hero || hero->hero_original_id == caster.hero_original_id) continue;
        const auto styles = static_cast<uint32_t>(FieldOf(hero->heroConfigData, &HeroDataVO::hero_style));
        const engine::Fixed distance = Distance(hero->hero_pos.Get(), caster.hero_pos.Get());
        if ((styles & style) == 0 || distance > caster.skill_range() || distance >= best) continue;
        best = distance;
        nearest = smid;
    }
    return nearest;
}

SceneObject* FindPart(const std::string& path) {
    const BattleHud* hud = BattleHud::Current();
    SceneObject* part = hud ? hud->BattleSceneFind(path) : nullptr;
    if (!part) engine::LogWarning("a tutorial points at ", path, ", which isn't there");
    return part;
}

}  // namespace

// ---- the finger

void HeroTutorialFinger::SetData(const engine::Ref<SceneObject>& start, int32_t target_smid) {
    start_ = start;
    target_ = target_smid;
    seconds_ = 0;
    Object().SetActive(true);
}

void HeroTutorialFinger::OnLateStep() {
    constexpr float pull = 1, rest = 0.2f;
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(target_);
    const engine::Camera* camera = engine::Camera::Main();
    if (!start_ || !hero || !camera || !finger) return;
    seconds_ += static_cast<float>(engine::Runtime::Current().Clock().delta);
    if (seconds_ >= pull + rest) seconds_ = 0;
    const engine::Vec2 from = engine::Area::Of(*start_)->ScreenRect().Center();
    const engine::Vec2 to = camera->ToScreen(BattleField::Instance().ToWorld(hero->hero_pos.Get())).XY();
    const engine::Vec2 now = from + (to - from) * std::min(seconds_ / pull, 1.0f);
    finger->Object().SetPosition({now, 0});
}

// ---- the steps

void HeroTutorialUI::OnShow() {
    OwnPlayerView::OnShow();
    Listen(EVENT_DEFINE::HERO_TUTORIAL_SKILLUSE, Bind<&HeroTutorialUI::OnHeroTutorialSkillUse>(this));
    Listen(EVENT_DEFINE::HERO_TUTORIAL_SET_USE_SKILL_HERO, Bind<&HeroTutorialUI::SetUseSkillHeroSmid>(this));
    HeroTutorialStop();
}

void HeroTutorialUI::Refresh(const PlayerInGameVO& me) {
    BattleUserDBManager& battle = BattleUserDBManager::Instance();
    if (is_finished_ || !battle.is_has_hero_tutorial || Taught().Count() == 0) return;
    const bool casts = me.hand_use_spell_skill_hero_list.Contains(chosen_);
    const Shared<BasicHero> hero = casts ? BasicHeroManager::Instance().GetHero(chosen_) : nullptr;
    target_ = hero ? GetNearHeroSMID(me, *hero) : none;
    if (target_ == none) return HeroTutorialStop();
    if (IsRunning()) return finger->SetTarget(target_);
    if (me.hero_spell_skill_to_ground.ContainsKey(chosen_)) {
        battle.is_hero_tutorial_finish = true;
        HeroTutorialFinish();
    } else if (!battle.is_hero_tutorial_finish) {
        GotoStep(0, 0);
    }
}

const StepVO* HeroTutorialUI::Step() const {
    return TutorialBaseConfigManager::Instance().GetStepConfigByID(step_, TutorialType::HERO_TUTORIAL, false);
}

void HeroTutorialUI::GotoStep(int32_t step, float delay) {
    if (next_step_ != none) return;
    next_step_ = step;
    next_delay_ = delay;
    if (delay <= 0) StartStep();
}

void HeroTutorialUI::StartStep() {
    step_ = std::exchange(next_step_, none);
    ClearUI();
    const StepVO* step = Step();
    if (!step) return;
    if (step->finish_type == "empty") return HeroTutorialFinish();
    const TutorialBaseConfigVO& config = TutorialBaseConfigManager::Instance().GetConfigVO();
    for (const std::string& command : step->commonds) {
        if (const ShowArrowVO* arrow = config.showarrow.Find(command)) ShowArrowTip(*arrow);
        if (const ArrowMoveVO* move = config.arrowmove.Find(command)) ShowFingerMove(*move);
    }
    if (step->finish_type != "time") return;
    float seconds = 0;
    if (!step->finish_value.empty()) engine::ParseNumber(step->finish_value[0], seconds);
    seconds_left_ = seconds;
}

void HeroTutorialUI::OnStep() {
    OwnPlayerView::OnStep();
    const auto passed = static_cast<float>(engine::Runtime::Current().Clock().delta);
    if (next_step_ != none && (next_delay_ -= passed) <= 0) StartStep();
    if (seconds_left_ && (*seconds_left_ -= passed) <= 0) FinishCurretStep();
}

void HeroTutorialUI::OnHeroTutorialSkillUse() {
    const StepVO* step = step_ == none ? nullptr : Step();
    if (step && step->finish_type == "hero_online") FinishCurretStep();
}

void HeroTutorialUI::FinishCurretStep() {
    ClearUI();
    const StepVO* step = Step();
    if (!step) return;
    if (step->record >= 0) BattleUserDBManager::Instance().is_hero_tutorial_finish = true;
    GotoStep(step_ + 1, step->delay);
}

void HeroTutorialUI::HeroTutorialFinish() {
    HeroTutorialStop();
    is_finished_ = true;
}

void HeroTutorialUI::HeroTutorialStop() {
    step_ = next_step_ = none;
    ClearUI();
}

void HeroTutorialUI::ClearUI() {
    seconds_left_.reset();
    finger->Clear();
    arrow_gob->Clear();
}

// ---- what a step shows

void HeroTutorialUI::ShowArrowTip(const ShowArrowVO& arrow) {
    if (SceneObject* part = FindPart(arrow.path)) arrow_gob->Point(ScreenTarget(engine::Ref(*part)), arrow);
}

void HeroTutorialUI::ShowFingerMove(const ArrowMoveVO& move) {
    if (SceneObject* part = FindPart(move.begin_position)) finger->SetData(engine::Ref(*part), target_);
}

}  // namespace game
