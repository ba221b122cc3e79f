#include "ui/base/ui_loading.h"

#include "engine/assets/assets.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(UILoading, img_bg, tr_loading);

void UILoading::OnStep() {
    time_ += static_cast<float>(engine::Runtime::Current().Clock().delta);
    if (time_ > delay_display_time_) tr_loading.SetActive(true);
    if (tr_loading) tr_loading->SetLocalRotation(engine::Quaternion::AngleAxis(time_ / 3 * 360, {0, 0, 1}));
    if (time_ > longest) Close();
}

void UILoading::Open(float delayDisplayTime, bool clearBgColor) {
    time_ = 0;
    delay_display_time_ = delayDisplayTime;
    img_bg->SetTexture(engine::Assets::Current().BuiltIn<engine::Texture>("engine/white"));
    img_bg->SetTint({0, 0, 0, clearBgColor ? 0 : 0.4f});
    img_bg->SetBlocksTouches(true);
    tr_loading.SetActive(false);
    Object().SetActive(true);
}

void UILoading::Close() {
    Object().SetActive(false);
}

}  // namespace game
