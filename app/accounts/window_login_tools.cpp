#include "app/accounts/window_login_tools.h"

#include <random>

#include "config/constants/define.h"
#include "config/managers/lobby/system_config_manager.h"
#include "engine/core/text.h"
#include "engine/io/device.h"
#include "engine/io/http.h"

namespace game {

namespace {

// Whoever knows the state is let in, so nobody must be able to guess it.
std::string MakeState() {
    std::random_device random;
    std::string state;
    for (int i = 0; i < 32; ++i) state += "0123456789abcdef"[random() % 16];
    return state;
}

}  // namespace

void WindowLoginTools::WXLogin(const engine::Callback<void(const std::string& state)>& callback) {
    if (service.empty()) return;
    const std::string state = MakeState();
    if (engine::OpenWebAddress(PageFor(state)) && callback) callback(state);
}

std::string WindowLoginTools::PageFor(const std::string& state) {
    const std::string answer = engine::UrlEncode(DEFINE::USER_CENTER_HOST.Get() + "/wx/callback");
    return engine::Concat(service, "/connect/qrconnect?appid=", engine::UrlEncode(app_id),
                          "&redirect_uri=", answer, "&response_type=code&scope=snsapi_login&state=", state,
                          "#wechat_redirect");
}

void WindowLoginTools::QQLogin() {
    engine::OpenWebAddress(DEFINE::USER_CENTER_HOST.Get() + "/");
}

void WindowLoginTools::JoinQQGroup() {
    constexpr int32_t group_setting = 10009;
    const SystemVO* setting = SystemConfigManager::Instance().GetSystemVOByIndex(group_setting);
    const bool is_set = setting && !setting->qq_group_key.empty();
    engine::OpenWebAddress(is_set ? std::string(setting->qq_group_key) : group);
}

}  // namespace game
