#include "ui/battle/skills/skill_slot.h"

#include <algorithm>

#include "battle/loop/time_utils.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/base/drag_item.h"
#include "ui/base/long_press.h"
#include "ui/battle/hud/battle_board.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/frame_countdown.h"

namespace game {

FIELDS(SkillSlot, Hidden(cancel_button),
       In(face_gob, ring, icon, Hidden(cd_bar), Hidden(skill_cd_text), skill_button));

void SkillRing::Paint(const engine::Sheet& sheet) {
    const float radius = sheet.area.width / 2;
    const bool is_lit = state_ != State::Waits;
    const engine::Color light = state_ == State::WorksOn ? engine::look::bad : engine::look::gold;
    if (is_lit) {
        sheet.list.Shadow(sheet.area, radius,
                          {.offset = {}, .blur = sheet.Size(8), .color = light.WithAlpha(0.5f)});
    }
    sheet.list.Box(sheet.area, {.top = engine::look::field,
                                .bottom = engine::look::field,
                                .radius = radius,
                                .border = is_lit ? light : engine::Hex(0x3a5880),
                                .border_width = sheet.Line(3)});
}

void SkillSlot::OnShow() {
    BasicUIScreen::OnShow();
    Listen(skill_button, Bind<&SkillSlot::Use>(this));
    LongPress::On(skill_button)->held = Bind<&SkillSlot::Explain>(this);
    const Widget<DragItem> drag = DragItem::On(face_gob);
    drag->MayLift = [this] { return IsAimed(); };
    drag->OnOver = Bind<&SkillSlot::Follow>(this);
    drag->OnDrop = Bind<&SkillSlot::Release>(this);
    drag->OnEnd = Bind<&SkillSlot::GoHome>(this);
}

void SkillSlot::ShowRest(int32_t until, int32_t length) {
    const int32_t left = until - TimeUtils::GetCurrentTimeIndex();
    FrameCountdown::On(skill_cd_text)->Until(until);
    ring->SetReady(left <= 0);
    cd_bar.SetActive(left > 0);
    cd_bar->SetFill(engine::Fill::CounterClockwise);
    cd_bar->SetAmount(static_cast<float>(left) / static_cast<float>(std::max(length, 1)));
}

void SkillSlot::ShowShare(float share) {
    skill_cd_text.SetActive(false);
    ring->SetReady(share >= 1);
    cd_bar.SetActive(share < 1);
    cd_bar->SetFill(engine::Fill::TopToBottom);
    cd_bar->SetAmount(1 - share);
}

void SkillSlot::ShowCount(int32_t left, int32_t whole) {
    ShowShare(1 - static_cast<float>(left) / static_cast<float>(std::max(whole, 1)));
    ring->SetReady(false);
}

void SkillSlot::ShowWorking() {
    ShowShare(1);
    ring->SetState(SkillRing::State::WorksOn);
}

void SkillSlot::HideFace(bool is_hidden) const {
    if (face_gob) engine::Area::Of(*face_gob)->SetOpacity(is_hidden ? 0.0f : 1.0f);
}

void SkillSlot::CancelDrag() const {
    DragItem::On(face_gob)->Cancel();
}

BoardPoint SkillSlot::AimedAt(engine::Vec2 point) const {
    return BattleBoard::At(point);
}

void SkillSlot::Follow(engine::Vec2 point) {
    cancel_button.SetActive(true);
    if (BattleHud* hud = BattleHud::Current()) hud->ShowControls(false);
    const BoardPoint board = AimedAt(point);
    HideFace(board.ground && !board.widget);
    Over(board);
}

void SkillSlot::Release(engine::Vec2 point) {
    Drop(AimedAt(point));
}

void SkillSlot::GoHome() {
    cancel_button.SetActive(false);
    if (BattleHud* hud = BattleHud::Current()) hud->ShowControls(true);
    HideFace(false);
    EndDrag();
}

}  // namespace game
