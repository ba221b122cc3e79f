#pragma once

#include <string>

#include "engine/core/callback.h"

namespace game {

// Signs in through another service's page in the browser, where there's no code of that service on the
// device.
struct WindowLoginTools {
    // Opens the page, and answers the word by which the user centre knows whoever signs in there:
    // LoginHttp::LoginByWX_Windows asks with it. Nothing happens without a page.
    static void WXLogin(const engine::Callback<void(const std::string& state)>& callback);
    static std::string PageFor(const std::string& state);

    // The same for accounts that the user centre's own page asks for.
    static void QQLogin();
    // Where players meet: the tables know it, or the build does.
    static void JoinQQGroup();

    // Of the build: where the page is, without a "/", and what this game is called there; the address of the
    // group.
    static inline std::string service, app_id, group;
};

}  // namespace game
