#include "ui/chat/chat_talk_ui.h"

#include <algorithm>
#include <cmath>
#include <random>
#include <string>
#include <utility>
#include <vector>

#include "app/chat/chat_cd_time.h"
#include "app/chat/voice/game_voice_manager.h"
#include "app/chat/voice/voice_messages.h"
#include "app/platform/permitted.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(SoundRecordAnimationUI, animationObj);
FIELDS(ChatTalkUI, talk_down_animation_ui, talk_to_text_go_animation_ui, leftTime_Text, text_talk_to,
       talk_down, talk_up, talk_to_text_go);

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

void ChatTalkUI::OnShow() {
    BasicUIScreen::OnShow();
    IGameVoice& engine = GameVoiceManager::Instance().Engine();
    const IGameVoice::Recognised::Handler take = [this](int32_t code, const auto&, const auto&,
                                                        const std::string& text) {
        if (code == 0) ShowWords(text);
    };
    engine.OnStreamingRecognition.Add(take);
    WhenItEnds([&engine, take] { engine.OnStreamingRecognition.Remove(take); });
}

void ChatTalkUI::TalkDown(const ChatAddress& to) {
    if (const std::string why_not = ChatSender::WhyNot(to); !why_not.empty())
        return UIUtils::ShowTip(why_not);
    Begin(to, Then::Sent);
}

// Nobody hears it, so it's no matter whether he may talk to them.
void ChatTalkUI::TalkToTextDown(const ChatAddress& to) {
    Begin(to, Then::Text);
}

void ChatTalkUI::Begin(const ChatAddress& to, Then then) {
    if (const auto why_not = GameVoiceManager::Instance().WhyNotSpeak(); !why_not.empty())
        return UIUtils::ShowTip(why_not);
    isdown_ = true;
    to_ = to;
    then_ = then;
    IfPermitted(EnumPermissions::Microphone, "SYSTEM_TIPS_841", [self = engine::Ref(this)] {
        if (self && self->isdown_) self->StartRecording();
    });
}

void ChatTalkUI::StartRecording() {
    IGameVoice& engine = GameVoiceManager::Instance().Engine();
    const int32_t code =
        then_ == Then::Text ? engine.StartRecordingWithStreamingRecognition() : engine.StartRecording();
    if (code != 0) {
        isdown_ = false;
        return UIUtils::ShowTip("CHAT_NO_MICROPHONE");
    }
    down_time_ = Now();
    Object().SetActive(true);
    Show(then_);
    OnStep();
}

void ChatTalkUI::Show(Then then) {
    talk_down_animation_ui.SetActive(then == Then::Sent);
    talk_to_text_go_animation_ui.SetActive(then == Then::Text);
    leftTime_Text.SetActive(then != Then::Dropped);
    talk_down.SetActive(then == Then::Sent);
    talk_up.SetActive(then == Then::Dropped);
    text_talk_to.SetActive(then == Then::Text);
    ShowWords("");
}

void ChatTalkUI::ShowWords(const std::string& text) {
    text_talk_to->SetValue(text);
    talk_to_text_go.SetActive(text_talk_to.Active() && text.empty());
}

void ChatTalkUI::OnStep() {
    BasicUIScreen::OnStep();
    if (!isdown_) return;
    const double left = limitMaxTime - (Now() - down_time_);
    leftTime_Text->SetValue(std::to_string(std::max(0, static_cast<int>(std::ceil(left)))));
    if (left > 0) return;
    if (then_ == Then::Text) ChatCDTime::Instance().SetTalkCDTime(to_.page);
    End(true);
}

// The pointer may also pass over that button while he holds the other one.
void ChatTalkUI::TalkExit() {
    if (then_ == Then::Text || !std::exchange(isdown_, false)) return;
    GameVoiceManager::Instance().Engine().CancelRecording();
    Show(Then::Dropped);
}

void ChatTalkUI::TalkUp() {
    const bool is_long_enough = Now() - down_time_ >= shortest;
    if (isdown_ && Object().Active() && !is_long_enough) UIUtils::ShowTip("SYSTEM_TIPS_241");
    End(is_long_enough);
    isdown_ = false;  // also when he hasn't been asked yet
}

void ChatTalkUI::TalkToTextUp() {
    End(true);
}

void ChatTalkUI::End(bool is_kept) {
    if (is_kept && std::exchange(isdown_, false)) {
        if (then_ == Then::Text) {
            awaited_text = GameVoiceManager::Instance().Engine().StopRecording();
        } else {
            VoiceMessages::Instance().SendMessageRecord(to_);
        }
    }
    Object().SetActive(false);
}

void ChatTalkUI::OnHide() {
    if (std::exchange(isdown_, false)) GameVoiceManager::Instance().Engine().CancelRecording();
    Object().SetActive(false);  // or it would come back with the window
    BasicUIScreen::OnHide();
}

}  // namespace game
