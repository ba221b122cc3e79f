#pragma once

#include <string_view>

#include "base/singleton.h"

namespace game {

// A service outside the client that counts new players and purchases, behind the native side. Properties are
// one JSON object. Main thread only.
class GravityEngineScriptSDK : public tolvi::Singleton<GravityEngineScriptSDK> {
  public:
    GravityEngineScriptSDK();

    // Any event does this, too, until the service has started. One start goes on at a time.
    void Init();

    void TrackRegister();
    // "price" in yuan, "orderId", "productName", "paymentType".
    void TrackPayEvent(std::string_view purchase);
    void Track(std::string_view event, std::string_view properties);
    void Flush();

  private:
    enum class State { Off, Starting, Started };

    State state_ = State::Off;
};

// The same for an advertising network.
struct GDTSDK {
    static void OnRegister(std::string_view login_type);
    static void OnLoginSuccess(std::string_view login_type);
    static void onPaySuccess(std::string_view purchase);
};

}  // namespace game
