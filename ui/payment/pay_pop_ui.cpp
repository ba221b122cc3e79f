#include "ui/payment/pay_pop_ui.h"

#include "app/stores/server.h"
#include "engine/core/log.h"
#include "engine/templates/fields.h"
#include "net/messages/recharge.h"
#include "net/messages/shared_records.h"

namespace game {

FIELDS(PayPopAndroidUI, confirmBtn, closeBtn);
FIELDS(PayPopPCUI, confirmBtn, closeBtn);

void PayPopAndroidUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(confirmBtn, Bind<&PayPopAndroidUI::Close>(this));
    Listen(closeBtn, Bind<&PayPopAndroidUI::Close>(this));
}

void PayPopAndroidUI::Open() {
    Object().SetActive(true);
}

void PayPopAndroidUI::Close() {
    Object().SetActive(false);
}

void PayPopPCUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(confirmBtn, Bind<&PayPopPCUI::Jump>(this));
    Listen(closeBtn, Bind<&PayPopPCUI::Close>(this));
    Listen(S2C_MESSAGE_TYPE::PC_RECHARGE_LINK, Bind<&PayPopPCUI::PCRechargeLink>(this));
}

void PayPopPCUI::Open() {
    Object().SetActive(true);
}

void PayPopPCUI::Close() {
    engine::LogInfo("PayPopPCUI --- Close");
    Object().SetActive(false);
}

void PayPopPCUI::Jump() {
    Server::Send(C2S_MESSAGE_TYPE::PC_RECHARGE_LINK);
}

void PayPopPCUI::PCRechargeLink(const S2C_StrHolder&) {
    // The link isn't logged: whoever has it can pay for this account.
    engine::LogInfo("PayPopPCUI --- PCRechargeLink");
    Close();
}

}  // namespace game
