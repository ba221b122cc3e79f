#include "ui/base/ping_ui.h"

#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/udp_net_manager.h"

namespace game {

FIELDS(PingUI, signal, text);

void PingUI::OnShow() {
    constexpr float interval = 3;  // seconds
    ShowPing();
    CallEvery(interval, interval, Bind<&PingUI::ShowPing>(this));
}

// A lost connection is to be seen at once, and so is a new one.
void PingUI::OnStep() {
    if (connected_ != UDPNetManager::Instance().IsConnected()) ShowPing();
}

void PingUI::OnHide() {
    CancelCalls();
}

void PingUI::ShowPing() {
    constexpr int32_t without_connection = 460;
    const UDPNetManager& connection = UDPNetManager::Instance();
    connected_ = connection.IsConnected();
    const int32_t delay = connected_ ? connection.net_lag_time() : without_connection;
    text->SetValue(engine::Concat(delay, "ms"));
    text->SetColor(delay <= 250 ? engine::Color{0, 1, 0} : engine::Color{1, 0, 0});
    signal[0].SetActive(delay < 80);
    signal[1].SetActive(delay >= 80 && delay < 150);
    signal[2].SetActive(delay >= 150 && delay < 250);
}

}  // namespace game
