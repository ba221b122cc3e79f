#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace game {

// Where the client finds its servers: a setting of each run. The defaults are those of the local server
// (tools/local_server). The server configuration, which lies on the content host, may name others.
struct HostSettings {
    std::string content_host = "http://127.0.0.1:18080/";   // with its "/": tables, texts, pictures
    std::string user_center = "http://127.0.0.1:18080/uc";  // accounts, without a "/"
    std::string lobby_server = "127.0.0.1";
    int32_t lobby_port = 11869;
    std::string web_pages = "http://127.0.0.1:18080";       // the maker's, without a "/": agreements
    std::string download_page = "http://127.0.0.1:18080/";  // where players get a new client

    // Takes over an option of a command line: --host URL, --user-center URL, --lobby ADDRESS:PORT,
    // --web-pages URL or --download-page URL. False, and nothing changes, when it's another one or the value
    // makes no sense.
    bool ReadOption(std::string_view option, std::string_view value);

    static const HostSettings& Current();
    // At start, before DEFINE is used.
    static void Set(HostSettings settings);
};

}  // namespace game
