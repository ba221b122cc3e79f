#include "config/constants/define.h"

#include <gtest/gtest.h>

#include "config/constants/event_define.h"
#include "config/constants/host_settings.h"

namespace game {
namespace {

TEST(Define, AddressesFollowTheSettings) {
    HostSettings::Set({.content_host = "http://127.0.0.1:5/", .lobby_server = "lobby", .lobby_port = 6});
    DEFINE::BRANCE_NAME = "local";
    DEFINE::CHAT_PREFIX = "test_";
    DEFINE::LOBBY_CHAT_CHANNEL = "7";
    EXPECT_EQ(DEFINE::SERVER_CONFIG_URL(),
              "http://127.0.0.1:5/brenkvale/config/publish/official_p1/1782291616.json");
    EXPECT_EQ(DEFINE::CDN_MAINFEST_URL(),
              "http://127.0.0.1:5/brenkvale/config/mainfest/mainfest_config_local.json");
    EXPECT_EQ(DEFINE::CURRENT_SERVER.Get(), "lobby");
    EXPECT_EQ(DEFINE::Port, 6);
    EXPECT_EQ(DEFINE::CHAT_LOBBY_CHANNLE_ID(), "test_lobby_channel_id_17822916167");
    EXPECT_FALSE(DEFINE::IsGameMaintenance());
    HostSettings::Set({});
}

TEST(EventDefine, SomeEventsHaveTwoNames) {
    EXPECT_EQ(EVENT_DEFINE::RESET_SYSTEM_NOTICE, "SHOW_SYSTEM_NOTICE");
    EXPECT_EQ(EVENT_DEFINE::GUIDE_GOBATTLE_HERO, " GUIDE_GOBATTLE_HERO");
    EXPECT_EQ(EVENT_DEFINE::REFRESH_USER_INFO, "REFRESH_USER_INFO");
}

}  // namespace
}  // namespace game
