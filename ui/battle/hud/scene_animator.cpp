#include "ui/battle/hud/scene_animator.h"

#include "app/services/scene_object_pool_manager.h"
#include "config/managers/lookup.h"
#include "engine/animation/animation_controller.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(SceneAnimator, text);

void PopLevelUpSceneAnimator::ListFields(engine::FieldList& list) {
    SceneAnimator::ListFields(list);
    list.Add(NAMED_FIELDS(txt_hero_step, is_up));
}

void SceneAnimator::Init(std::string_view effect, std::string_view state, const std::string& caption,
                         double seconds) {
    effect_name_ = effect;
    seconds_left_ = seconds;
    text->SetValue(caption);
    // The pool places its objects in the world, so the message has to be moved into its parent.
    Object().SetLocalPosition({});
    Object().GetOrAdd<engine::AnimationController>().Play(state);
    PlayAnimation();
}

void SceneAnimator::OnStep() {
    seconds_left_ -= engine::Runtime::Current().Clock().delta;
    if (seconds_left_ < 0) SceneObjectPoolManager::Instance().RemoveGobIntoPool(Object(), effect_name_);
}

void PopLevelUpSceneAnimator::SetSteps(const std::vector<int32_t>& before, const std::vector<int32_t>& now) {
    for (size_t i = 0; i < txt_hero_step.size(); ++i) {
        const auto step = static_cast<int32_t>(i);
        txt_hero_step[i]->SetValue(engine::Concat(ItemAt(now, step), '%'));
        is_up[i].SetActive(ItemAt(before, step) < ItemAt(now, step));
    }
}

}  // namespace game
