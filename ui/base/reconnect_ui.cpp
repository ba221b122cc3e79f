#include "ui/base/reconnect_ui.h"

#include "app/states/state_events.h"
#include "engine/core/text.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/fields.h"
#include "net/udp_net_manager.h"

namespace game {

FIELDS(ReconnectUI, tip_text);

void ReconnectUI::OnShow() {
    BasicUIScreen::OnShow();
    Object().GetOrAdd<engine::StaysInFront>();
}

void ReconnectUI::OnStep() {
    const UDPNetManager& connection = UDPNetManager::Instance();
    if (connection.IsConnected()) return Close();
    if (!connection.IsWanted()) Object().SetActive(false);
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
