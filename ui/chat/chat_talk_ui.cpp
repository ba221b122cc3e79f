#include "ui/chat/chat_talk_ui.h"

#include <algorithm>
#include <cmath>
#include <random>
#include <string>
#include <utility>
#include <vector>

#include "app/chat/voice/game_voice_manager.h"
#include "app/chat/voice/voice_messages.h"
#include "app/platform/permitted.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(SoundRecordAnimationUI, animationObj);
FIELDS(ChatTalkUI, talk_down_animation_ui, leftTime_Text, talk_down, talk_up);

namespace {

constexpr double limitMaxTime = 10, shortest = 1;  // seconds

double Now() {
    return engine::Runtime::Current().Clock().real_total;
}

}  // namespace

// ---- how loud he is

void SoundRecordAnimationUI::OnShow() {
    constexpr float period = 0.1f;  // seconds
    BasicUIScreen::OnShow();
    Move();
    CallEvery(period, period, Bind<&SoundRecordAnimationUI::Move>(this));
}

void SoundRecordAnimationUI::OnHide() {
    CancelCalls();
    BasicUIScreen::OnHide();
}

// Bars of a single unit mean silence.
void SoundRecordAnimationUI::Move() {
    constexpr size_t bars = 21;
    constexpr float highest = 3;
    static std::minstd_rand random;
    const int32_t level = GameVoiceManager::Instance().Engine().GetMicLevel();
    const auto most = static_cast<float>(level <= 0 ? 1 : level / 100 + 2);
    std::vector<float> heights(bars);
    std::ranges::generate(heights, [&] {
        const float value = std::uniform_real_distribution(1.0f, most)(random);
        return (value > 1 ? value - 0.02f : 1) / highest;
    });
    animationObj->Show(std::move(heights), 1);
}

// ---- as long as he holds the button

void ChatTalkUI::TalkDown(const ChatAddress& to) {
    if (const std::string why_not = ChatSender::WhyNot(to); !why_not.empty())
        return UIUtils::ShowTip(why_not);
    if (const auto why_not = GameVoiceManager::Instance().WhyNotSpeak(); !why_not.empty())
        return UIUtils::ShowTip(why_not);
    isdown_ = true;
    to_ = to;
    IfPermitted(EnumPermissions::Microphone, "SYSTEM_TIPS_841", [self = engine::Ref(this)] {
        if (self && self->isdown_) self->StartRecording();
    });
}

void ChatTalkUI::StartRecording() {
    if (GameVoiceManager::Instance().Engine().StartRecording() != 0) {
        isdown_ = false;
        return UIUtils::ShowTip("CHAT_NO_MICROPHONE");
    }
    down_time_ = Now();
    Object().SetActive(true);
    Show(true);
    OnStep();
}

void ChatTalkUI::Show(bool is_sent) {
    talk_down_animation_ui.SetActive(is_sent);
    leftTime_Text.SetActive(is_sent);
    talk_down.SetActive(is_sent);
    talk_up.SetActive(!is_sent);
}

void ChatTalkUI::OnStep() {
    BasicUIScreen::OnStep();
    if (!isdown_) return;
    const double left = limitMaxTime - (Now() - down_time_);
    leftTime_Text->SetValue(std::to_string(std::max(0, static_cast<int>(std::ceil(left)))));
    if (left <= 0) End(true);
}

void ChatTalkUI::TalkExit() {
    if (!std::exchange(isdown_, false)) return;
    GameVoiceManager::Instance().Engine().CancelRecording();
    Show(false);
}

void ChatTalkUI::TalkUp() {
    const bool is_long_enough = Now() - down_time_ >= shortest;
    if (isdown_ && Object().Active() && !is_long_enough) UIUtils::ShowTip("SYSTEM_TIPS_241");
    End(is_long_enough);
    isdown_ = false;  // also when he hasn't been asked yet
}

void ChatTalkUI::End(bool is_sent) {
    if (is_sent && isdown_) {
        VoiceMessages::Instance().SendMessageRecord(to_);
        isdown_ = false;
    }
    Object().SetActive(false);
}

void ChatTalkUI::OnHide() {
    if (std::exchange(isdown_, false)) GameVoiceManager::Instance().Engine().CancelRecording();
    Object().SetActive(false);  // or it would come back with the window
    BasicUIScreen::OnHide();
}

}  // namespace game
