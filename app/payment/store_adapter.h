#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "app/payment/pay_param.h"
#include "base/event.h"
#include "engine/core/ref.h"

namespace game {

// Signs players in and takes their money through the app store that a client comes from: the store's own
// code, on the native side, does both. This client comes from none and pays through PaySDK. Main thread only.
//
//     StoreAdapter store("vivo");
//     store.Login();
class StoreAdapter : public engine::Referable {
  public:
    struct Row;  // what is special about a store

    // Throws for a store that nobody knows.
    explicit StoreAdapter(std::string_view store);
    ~StoreAdapter();

    // Leads to GAME_LOGIN_AUTH, or the player reads what went wrong.
    void Login() const;
    // After the login. The goods are held back meanwhile.
    void SdkPay(const PayParam& param);

    // Whatever else the stores' own code does. Those that can't do it aren't asked.
    void Exit() const;
    void UserLogout() const;
    void ShowRewardVideo() const;
    void JumpToComment() const;
    void SavePlayerRole() const;  // of nobody: who plays is told by the next one
    void ReportGameRole() const;
    void ReportOnAccountRegister() const;
    void ReportOnAccountLogin() const;
    void ReportOnPay(std::string_view json) const;  // more about the payment: one JSON object
    void ReportOrderComplete(std::string_view order_id, bool is_again) const;
    std::string GetTrackId(std::string_view text) const;  // where the player has come from

  private:
    std::string Ask(std::string_view operation, std::string_view argument = {}) const;
    std::string TrackRecord() const;
    void LoginCallBack(std::string_view answer);
    void TokenCallBack(std::string_view answer);
    void PayCallBack(std::string_view answer) const;
    void ConfirmOrderCallback(std::string_view answer) const;
    void CheckReceipt(std::string_view answer) const;
    void HoldGoods(const PayParam& param, const std::string& open_id) const;
    void Pay(const PayParam& param) const;
    void PayWith(const std::string& order) const;

    const Row& row_;
    // Of the store's account. Never log them.
    std::string open_id_, token_;
    std::string game_token_;  // of the user centre
    std::string account_id_;  // by which the store and the user centre know the player
    PayParam wanted_;         // waits for a fresh token
};

namespace EVENT_DEFINE {

// Whoever waits for a payment: 0 no more, 1 for the player, 2 for its receipt.
EVENT(SHOW_PAY_STATE_WAITING, int32_t)

}  // namespace EVENT_DEFINE

}  // namespace game
