#include "ui/base/captcha_ui.h"

#include "app/stores/server.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "config/constants/define.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/fields.h"
#include "net/messages/account.h"
#include "net/udp_net_manager.h"
#include "ui/canvases/main_scene_canvas_ui.h"

namespace game {

FIELDS(CaptchaUI, In(captcha_obj, image, input_text, txt_countdown, btn_refresh, txt_refresh, btn_submit),
       In(wait_obj, txt_next_captcha_time, btn_recaptcha));

namespace {

constexpr engine::Color grey = {0.6667f, 0.6667f, 0.6667f};
constexpr engine::Color yellow = {1, 1, 0};

// Sends at once, or as soon as there is a connection.
template <class Record>
void SendWhenConnected(Request<Record> request, const Record& record) {
    if (UDPNetManager::Instance().IsConnected()) return Server::Send(request, record);
    UDPNetManager::Instance().MustBeConnet(DEFINE::CURRENT_SERVER, DEFINE::Port,
                                           [request, record](bool connected) {
                                               if (connected) Server::Send(request, record);
                                           });
}

void AskForPicture() {
    SendWhenConnected(C2S_MESSAGE_TYPE::REFRESH_VERIFY_CODE, C2S_EmptyVO());
}

void AskForAnswer() {
    MainSceneCanvasUI* canvas = MainSceneCanvasUI::Instance();
    if (canvas) canvas->tipUI->ShowTipLabel(TextOf("SYSTEM_TIPS_728"));
}

}  // namespace

void CaptchaUI::OnShow() {
    BasicUIScreen::OnShow();
    Object().GetOrAdd<engine::StaysInFront>().order = 0;
    Listen(btn_refresh, Bind<&CaptchaUI::Refresh>(this));
    Listen(btn_submit, Bind<&CaptchaUI::Submit>(this));
    Listen(btn_recaptcha, Bind<&CaptchaUI::Recaptcha>(this));
    input_text->SetContent(engine::InputField::Content::Integer);
    EndCountdown();
}

void CaptchaUI::OnStep() {
    if (countdown_ > 0) {
        countdown_ -= static_cast<float>(engine::Runtime::Current().Clock().delta);
        txt_countdown->SetValue(engine::Concat('(', static_cast<int>(countdown_), "s)"));
        if (countdown_ <= 0) EndCountdown();
    }
    if (next_login_time_ == no_time) return;
    const int64_t left = next_login_time_ - Server::Now();
    txt_next_captcha_time->SetValue(
        GameUtils::GetTimeDownMillSec(static_cast<float>(std::max<int64_t>(left, 0))));
    if (left > 0) return;
    next_login_time_ = no_time;
    btn_recaptcha->SetInteractable(true);
}

void CaptchaUI::Open(int32_t state, engine::ByteView captcha, int64_t next_login_time) {
    if (state != Ask && state != AskAgain && state != Wait) return Close();
    Object().SetActive(true);
    captcha_obj.SetActive(state != Wait);
    wait_obj.SetActive(state == Wait);
    if (state == Wait) return UpdateWaitTime(next_login_time);
    SetImageByBytes(image, captcha, Size::Native);
    if (state == AskAgain) AskForAnswer();
}

void CaptchaUI::UpdateWaitTime(int64_t next_login_time) {
    next_login_time_ = next_login_time;
    btn_recaptcha->SetInteractable(false);
}

void CaptchaUI::Close() {
    Object().SetActive(false);
}

void CaptchaUI::Refresh() {
    constexpr int pause = 10;  // seconds
    AskForPicture();
    countdown_ = pause;
    txt_countdown->SetValue(engine::Concat('(', pause, "s)"));
    btn_refresh->SetInteractable(false);
    txt_refresh->SetColor(grey);
}

void CaptchaUI::EndCountdown() {
    countdown_ = 0;
    txt_countdown->SetValue("");
    btn_refresh->SetInteractable(true);
    txt_refresh->SetColor(yellow);
}

void CaptchaUI::Recaptcha() {
    AskForPicture();
    LockUntilAnswer(btn_recaptcha, {S2C_MESSAGE_TYPE::VERIFY_CODE});
}

void CaptchaUI::Submit() {
    const std::string answer = input_text->Value();
    int32_t number = 0;
    if (!engine::ParseNumber(answer, number)) return AskForAnswer();
    SendWhenConnected(C2S_MESSAGE_TYPE::SUBMIT_VERIFY_CODE, C2S_IntHolder{.int_value = number});
    input_text->SetValue("");
}

}  // namespace game
