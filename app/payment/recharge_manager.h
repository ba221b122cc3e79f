#pragma once

#include <cstdint>
#include <deque>
#include <string>

#include "app/handlers/listener.h"
#include "app/payment/pay_param.h"
#include "base/singleton.h"
#include "engine/core/callback.h"

namespace game {

struct S2C_RechargeCheckVO;
struct S2C_Lobby_Error;
struct S2C_RechargeReport;
struct S2C_StrHolder;
struct VipShopVO;

// The only way to buy something of the shop's table, with money or with what the player has:
//
//     RechargeManager::Instance().AddRecharge("gems_60", RechargeType::COMMON);
//
// For money it goes: the player confirms the order (PaySDK), the game server holds the goods back for him, he
// pays, the server is told that no more comes, and hands the goods over if they are paid. Main thread only.
class RechargeManager : public tolvi::Singleton<RechargeManager>, Listener {
  public:
    // False when nothing comes of it, which the player has been told.
    bool AddRecharge(const std::string& recharge_id, RechargeType type, int32_t type_id = -1);

    // For whoever takes the money: the goods are held back, and `pay` follows unless the server refuses.
    void SendRechargeMoneyQuery(const PayParam& param, const std::string& open_id,
                                const engine::Callback<void()>& pay);
    // After every payment, whatever has become of it.
    void SendRechargeQueryInventoryRelease();

    // With another player: an order that the server has yet to answer is not paid any more.
    void ForgetPayment();

    // Payments that are made elsewhere: on a page in the browser, or on the phone.
    void PayPopPC();
    void OpenPayPopPCUI();
    void PayPopAndroid();

    // ---- what the server says
    void RechargeMoneyQuery(const S2C_RechargeCheckVO& answer);
    void RechargeFinishError(const S2C_Lobby_Error& error);
    void PCRechargeLink(const S2C_StrHolder& link);
    // Money has come in, which is counted.
    void ChargeReport(const S2C_RechargeReport& report);

  private:
    bool BuyWithResources(const VipShopVO& product, RechargeType type, int32_t type_id);
    bool CallPay(const VipShopVO& product, const std::string& recharge_id, RechargeType type,
                 int32_t type_id);
    bool IsCanClick();
    static void Release(const PayParam& param, int32_t inventory_id);

    // An order whose goods the server is to hold back. Its answers come in this order, and the latest one
    // counts.
    struct Asked {
        int64_t connection;  // a lost one may bring no answer
        int64_t time;        // ms, by the server's clock
        PayParam param;
        engine::Callback<void()> pay;
    };

    int64_t click_time_ = 0;  // of the last purchase, in ms of the server
    PayParam param_;          // of the latest one
    int32_t inventory_id_ = 0;
    std::deque<Asked> asked_;
};

}  // namespace game
