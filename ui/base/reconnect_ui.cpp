#include "ui/base/reconnect_ui.h"

#include "app/game.h"
#include "app/states/state_events.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/fields.h"
#include "net/udp_net_manager.h"

namespace game {

FIELDS(ReconnectUI, tip_text, In(Hidden(restart_gob), reason_text, restart_button));

void ReconnectUI::OnShow() {
    constexpr double patience = 10;  // seconds
    BasicUIScreen::OnShow();
    Object().GetOrAdd<engine::StaysInFront>();
    restart_gob.SetActive(false);
    shown_for_ = 0;
    asks_at_ = patience;
    Listen(restart_button, &Game::Restart);
}

void ReconnectUI::OnStep() {
    const UDPNetManager& connection = UDPNetManager::Instance();
    if (connection.IsConnected()) return Close();
    if (!connection.IsWanted()) return Object().SetActive(false);
    shown_for_ += engine::Runtime::Current().Clock().real_delta;
    if (shown_for_ < asks_at_ || !OffersRestart()) return;
    constexpr double pause = 30;  // seconds
    asks_at_ = shown_for_ + pause;
    if (!restart_gob.Active()) Explain("");
    StartUpDocuments::ExplainSilence(engine::Bind<&ReconnectUI::Explain>(this));
}

void ReconnectUI::Explain(const std::string& reason) {
    restart_gob.SetActive(true);
    std::string text = reason.empty() ? "还是连不上？可以重新启动游戏。" : reason;
    if (const Game* game = Game::Instance(); game && game->IsInOwnBattle()) text += "这场战斗不会保留。";
    reason_text->SetValue(text);
}

void ReconnectUI::OpenTip(int32_t attempt, int32_t limit) {
    Object().SetActive(true);
    tip_text->SetValue(engine::Concat(attempt, '/', limit));
}

void ReconnectUI::Close() {
    Object().SetActive(false);
    EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
}

void StartReconnectUI::OnShow() {
    ReconnectUI::OnShow();
    Object().MoveToFront();
}

}  // namespace game
