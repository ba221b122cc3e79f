#include "tools/local_server/local_server.h"

#include <chrono>
#include <utility>

#include "base/serialization/byte_buf.h"
#include "base/storage/json_manager.h"
#include "config/constants/define.h"
#include "config/records/downloads.h"
#include "config/records/player.h"
#include "engine/core/error.h"
#include "engine/core/text.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/pictures/sample_photos.h"
#include "tools/local_server/settings/gift_codes.h"
#include "tools/pack_content/pack_content.h"

namespace game {

using far_end::GameServer;

namespace {

// In bytes. The results of endless battles are the longest requests.
constexpr size_t longest_request = 200'000;

// The number for the protocol in the server configuration that clients read.
int32_t NetworkType(GameServer::Speaks speaks) {
    switch (speaks) {
        case GameServer::Speaks::Kcp:
            return 0;
        case GameServer::Speaks::WebSocket:
            return 1;
        default:
            return 2;
    }
}

std::vector<PlayerLevel> ReadLevels(engine::ByteView player_config) {
    tolvi::ByteBuf bytes(player_config, tolvi::ByteBuf::Content::Borrowed);
    PlayerConfigVO table;
    table.read(bytes);
    std::vector<PlayerLevel> levels;
    for (const PlayerUserExpConfigVO& row : table.user_exp) {
        Goods goods = GoodsOf(row.reward, row.item_reward);
        levels.push_back({row.user_exp, std::move(goods.resources), std::move(goods.items)});
    }
    return levels;
}

}  // namespace

LocalServer::LocalServer(const Options& options)
    : players_(options.players),
      service_(players_, [this](int connection, const auto& message) { game_.Send(connection, message); }),
      http_(
          options.http_port,
          {.longest = longest_request, .remembers = options.remembers, .patience = std::chrono::minutes(1)}),
      user_centre_(http_, players_, options.remembers ? 100'000 : 100),
      chat_(players_, options.speaks),
      game_(options.speaks, {.port = options.game_port,
                             .longest = longest_request,
                             .patience = std::chrono::minutes(1),
                             .pace = std::chrono::milliseconds(2),
                             .remembered = options.remembers ? size_t{10'000} : 0}) {
    service_.age = options.age;
    service_.seed = options.seed;
    service_.for_developers = options.for_developers;
    service_.rooms.relay.speed = options.speed;
    service_.rooms.wants_time = !options.remembers;
    // With WebSockets the client checks the server's certificate, which is for this name.
    service_.rooms.ip_address =
        options.speaks == GameServer::Speaks::WebSocket ? "localhost" : Hosts().lobby_server;
    service_.rooms.port = game_.Port();
    service_.rooms.voices = &voices_;
    service_.chat_url = engine::Concat(service_.rooms.ip_address, ':', chat_.Wire().Port());
    service_.blow_horn = [this](const std::string& text, const ChatVO& sender) {
        chat_.Wire().Do([&] { chat_.Service().Blow(text, sender); });
    };
    chat_.Wire().Do([this] {
        chat_.Service().is_in_room = [this](int32_t player, std::string_view place) {
            return service_.rooms.MayHear(player, place);
        };
    });
    service_.say_in_guild = [this](int32_t guild, const std::string& text, const ChatVO& sender) {
        chat_.Wire().Do([&] { chat_.Service().SayInGuild(guild, text, sender); });
    };
    ServeContent(options);
    service_.uploads.Serve(
        http_.Url("/uploads/"), options.players.empty() ? "" : options.players + ".uploads",
        [this](const std::string& path, Uploads::Read read) {
            const auto answer = [read = std::move(read)](const auto&) {
                std::string file = read();
                const int status = file.empty() ? 404 : 200;
                return far_end::HttpServer::Reply{.status = status, .body = std::move(file)};
            };
            http_.ServeWith("/uploads/" + path, answer);
        });
    // Sample photos are painted when a client asks for them.
    for (const std::string& path : SamplePhotos::Paths()) {
        http_.ServeWith("/uploads/" + path, [path](const far_end::HttpServer::Request&) {
            return far_end::HttpServer::Reply{.body = SamplePhotos::FileOf(path)};
        });
    }
    game_.AnswerWith([this](const GameServer::Message& message) { return service_.Answer(message); });
    game_.ShareTurns([this](int connection, const auto& next) { return service_.OwnerOf(connection, next); });
    game_.PartWith([this](int connection) { service_.Part(connection); });
    service_.send_frames = [this] { service_.rooms.relay.Tick(GameService::Clock::now()); };
    game_.WorkWith([this] {
        service_.Tick(GameService::Clock::now(), std::chrono::milliseconds(2));
        return service_.Pause();
    });
}

HostSettings LocalServer::Hosts() const {
    return {.content_host = http_.Url("/"),
            .user_center = http_.Url("/uc"),
            .lobby_server = "127.0.0.1",
            .lobby_port = game_.Port(),
            .web_pages = http_.Url(""),
            .download_page = http_.Url("/")};
}

void LocalServer::ServeContent(const Options& options) {
    PackedContent content =
        options.packed ? *options.packed : PackContent(options.content, {}, options.art, options.films);
    if (!content.problems.empty()) engine::Throw(engine::ErrorKind::Format, content.problems.front());
    content.SetHosts(Hosts());
    players_.BeginWith(NewPlayer(content.Resource("new_player.bytes")),
                       ReadLevels(content.Resource("player_config.bytes")));
    service_.tables = ServerTables(content);
    if (!options.content.empty()) service_.Remember<GiftCodes>() = GiftCodes::Read(options.content);
    const std::string configuration = DEFINE::SERVER_CONFIG_URL().substr(DEFINE::ContentUrl("").size());
    for (const auto& [path, bytes] : content.files) {
        std::string body(engine::AsText(bytes));
        if (path == configuration) {
            auto server = *tolvi::JsonManager::StringToVO<ServerCustomConfigVO>(body);
            server.network_types = {NetworkType(options.speaks)};
            server.lobby_server = service_.rooms.ip_address;
            server.is_ip = options.speaks != GameServer::Speaks::WebSocket;
            body = tolvi::JsonManager::JsonVoToString(server);
        }
        far_end::HttpServer::Reply reply{.body = std::move(body)};
        if (path.ends_with(".html")) reply.headers = {{"Content-Type", "text/html; charset=utf-8"}};
        http_.Serve("/" + path, std::move(reply));
    }
    std::erase_if(content.files, [](const auto& file) { return !file.first.ends_with(".bytes"); });
    service_.content = [tables = std::make_shared<const PackedContent>(std::move(content))](
                           std::string_view path) { return tables->Resource(path); };
}

}  // namespace game
