#include "app/accounts/window_login_tools.h"

#include <gtest/gtest.h>

#include "config/constants/define.h"

namespace game {
namespace {

TEST(WindowLoginTools, ThePageKnowsWhereToAnswer) {
    int answers = 0;
    const engine::Callback<void(const std::string&)> count = [&](const std::string&) { ++answers; };
    WindowLoginTools::WXLogin(count);
    EXPECT_EQ(answers, 0) << "there's no page";
    DEFINE::USER_CENTER_HOST = "https://uc.example/a";
    WindowLoginTools::service = "https://other.example";
    WindowLoginTools::app_id = "x&y";
    EXPECT_EQ(WindowLoginTools::PageFor("77"),
              "https://other.example/connect/qrconnect?appid=x%26y&redirect_uri="
              "https%3A%2F%2Fuc.example%2Fa%2Fwx%2Fcallback&response_type=code&scope=snsapi_login&state=77"
              "#wechat_redirect");
    WindowLoginTools::service.clear();
}

}  // namespace
}  // namespace game
