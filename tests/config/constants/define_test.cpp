#include "config/constants/define.h"

#include <gtest/gtest.h>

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

TEST(HostSettings, ComeFromOptions) {
    HostSettings hosts;
    EXPECT_TRUE(hosts.ReadOption("--host", "https://content.example/game"));
    EXPECT_TRUE(hosts.ReadOption("--user-center", "https://accounts.example/"));
    EXPECT_TRUE(hosts.ReadOption("--lobby", "lobby.example:7000"));
    EXPECT_TRUE(hosts.ReadOption("--web-pages", "https://pages.example/"));
    const auto check = [&] {
        EXPECT_EQ(hosts.content_host, "https://content.example/game/");
        EXPECT_EQ(hosts.user_center, "https://accounts.example");
        EXPECT_EQ(hosts.lobby_server, "lobby.example");
        EXPECT_EQ(hosts.lobby_port, 7000);
        EXPECT_EQ(hosts.web_pages, "https://pages.example");
    };
    check();
    const struct {
        std::string option, value;
    } wrong[] = {{"--host", "content.example"}, {"--host", "http://"}, {"--user-center", ""},
                 {"--lobby", "lobby"},          {"--lobby", ":7000"},  {"--lobby", "lobby:70000"},
                 {"--lobby", "lobby:7x"},       {"--size", "http://a"}};
    for (const auto& one : wrong) EXPECT_FALSE(hosts.ReadOption(one.option, one.value)) << one.value;
    check();
}

}  // namespace
}  // namespace game
