#include "ui/developer/buff_manager_test.h"

#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/loop/time_utils.h"
#include "config/constants/battle_define.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(BuffManagerTest, buffType, buffValue, duration, override_id, add_button, remove_source_button,
       remove_target_button, frame_text, totals_text);

namespace {

constexpr int32_t source_Id = 1, target_id = 2;

int32_t NumberIn(const Widget<engine::InputField>& field, int32_t usual) {
    int32_t number = usual;
    return engine::ParseNumber(field->Value(), number) ? number : usual;
}

}  // namespace

void BuffManagerTest::OnShow() {
    BasicUIScreen::OnShow();
    BuffManagerV2::Instance().Init({});
    Listen(add_button, Bind<&BuffManagerTest::AddBuff>(this));
    Listen(remove_source_button, [] { BuffManagerV2::Instance().RemoveBuff(source_Id); });
    Listen(remove_target_button, [] { BuffManagerV2::Instance().RemoveBuff(target_id); });
}

void BuffManagerTest::OnHide() {
    BuffManagerV2::Instance().Clear();
    TimeUtils::SetCurrentTimeIndex(0);
    BasicUIScreen::OnHide();
}

void BuffManagerTest::AddBuff() {
    BuffManagerV2::Instance().AddBuff({.source = source_Id,
                                       .target = target_id,
                                       .type = static_cast<TriggerBuffType>(NumberIn(buffType, 0)),
                                       .BuffValue = NumberIn(buffValue, 10),
                                       .duration = NumberIn(duration, -1),
                                       .override_id = NumberIn(override_id, -1)});
}

void BuffManagerTest::OnStep() {
    due_ += engine::Runtime::Current().Clock().delta * BATTLE_DEFINE::FRAME_RATE;
    for (; due_ >= 1; --due_) {
        TimeUtils::SetCurrentTimeIndex(TimeUtils::GetCurrentTimeIndex() + 1);
        BuffManagerV2::Instance().FrameUpdate();
    }
    frame_text->SetValue(engine::Concat("第 ", TimeUtils::GetCurrentTimeIndex(), " 帧"));
    BuffManagerV2::AllBuffs totals;
    BuffManagerV2::Instance().GetAllBuff(target_id, totals);
    std::string text;
    for (const auto& [type, value] : totals)
        text += engine::Concat(static_cast<int32_t>(type), " = ", value.ToInt(), "\n");
    totals_text->SetValue(text.empty() ? "目标身上没有增益" : text);
}

}  // namespace game
