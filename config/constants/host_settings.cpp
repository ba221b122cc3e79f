#include "config/constants/host_settings.h"

#include <utility>

#include "config/constants/define.h"
#include "engine/core/text.h"

namespace game {

namespace {

HostSettings& Hosts() {
    static HostSettings hosts;
    return hosts;
}

bool ReadUrl(std::string_view text, std::string& url) {
    if (!text.starts_with("http://") && !text.starts_with("https://")) return false;
    while (text.ends_with('/')) text.remove_suffix(1);
    if (text.ends_with(':')) return false;  // no host
    url = text;
    return true;
}

bool ReadAddress(std::string_view text, std::string& server, int32_t& port) {
    const size_t colon = text.rfind(':');
    if (colon == std::string_view::npos || colon == 0) return false;
    int32_t number = 0;
    if (!engine::ParseNumber(text.substr(colon + 1), number) || number < 1 || number > 65535) return false;
    server = text.substr(0, colon);
    port = number;
    return true;
}

}  // namespace

bool HostSettings::ReadOption(std::string_view option, std::string_view value) {
    if (option == "--host") {
        if (!ReadUrl(value, content_host)) return false;
        content_host += '/';
        return true;
    }
    if (option == "--user-center") return ReadUrl(value, user_center);
    if (option == "--lobby") return ReadAddress(value, lobby_server, lobby_port);
    if (option == "--web-pages") return ReadUrl(value, web_pages);
    if (option == "--download-page") return ReadUrl(value, download_page);
    return false;
}

const HostSettings& HostSettings::Current() {
    return Hosts();
}

void HostSettings::Set(HostSettings settings) {
    Hosts() = std::move(settings);
    DEFINE::CURRENT_SERVER = Hosts().lobby_server;
    DEFINE::Port = Hosts().lobby_port;
    DEFINE::USER_CENTER_HOST = Hosts().user_center;
}

}  // namespace game
