#include "config/constants/define.h"

#include "config/constants/host_settings.h"
#include "engine/core/text.h"
#include "engine/io/files.h"

namespace game {

namespace DEFINE {

TextSetting CURRENT_AB_VERSION;
TextSetting CURRENT_SERVER{HostSettings().lobby_server};
std::atomic<int32_t> Port{HostSettings().lobby_port};
std::atomic<bool> IS_IP{false};
TextSetting GUILD_WAR_SERVER{HostSettings().lobby_server};
std::atomic<int32_t> GUILD_WAR_PORT{HostSettings().lobby_port};
TextSetting BRANCE_NAME{"gve_master"};
TextSetting GAMENOTE;
TextSetting GAMEDECLARE;
TextSetting MAINTENANCE;
TextSetting CHAT_PREFIX;
TextSetting LOGO_VIDEO;
TextSetting LOGO_IMAGE;
std::atomic<bool> IsShowAccountLogin{false};
TextSetting USER_CENTER_HOST{HostSettings().user_center};
std::atomic<int64_t> server_open_time{0};
TextSetting GAME_ID{GameId};
TextSetting AVPK_URL;
TextSetting LOBBY_CHAT_CHANNEL;
TextSetting CALLUP_CHAT_CHANNEL;
std::atomic<int64_t> AccountCreatTime{0};
std::atomic<bool> isCanSetHighFrameRate{true};
TextSetting wechat_id;

namespace {

std::string InFolder(std::string_view path) {
    return engine::Concat(engine::PersistentFolder(), "/", path);
}

}  // namespace

std::string ContentUrl(std::string_view path) {
    return engine::Concat(HostSettings::Current().content_host, path);
}
std::string SERVER_CONFIG_URL() {
    return ContentUrl(engine::Concat("brenkvale/config/publish/official_p1/", CLIENT_VERSION, ".json"));
}
std::string CDN_MAINFEST_URL() {
    return ContentUrl(
        engine::Concat("brenkvale/config/mainfest/mainfest_config_", BRANCE_NAME.Get(), ".json"));
}
std::string CDN_IMAGE_MAINFEST_URL() {
    return ContentUrl(
        engine::Concat("brenkvale/config/mainfest/mainfest_image_", BRANCE_NAME.Get(), ".bytes"));
}
std::string CDN_IMAGE_URL() {
    return ContentUrl(engine::Concat("brenkvale/publish_art_image_resource/", BRANCE_NAME.Get(), "/"));
}
std::string CDN_ULR_ICON() {
    return ContentUrl(engine::Concat("brenkvale/raw_image/", BRANCE_NAME.Get(), "/"));
}
std::string QQGAME_PAY_IMAGE_URL() {
    return ContentUrl("brenkvale/qqgame_pay_image/");
}
std::string URL_VIDEO() {
    return ContentUrl("brenkvale/video/");
}
std::string ROOT_VOREL_ASSET_CDN_PATH() {
    return ContentUrl("brenkvale/vorel_assets/");
}
std::string BUNDLE_CDN_PATH(std::string_view ab_version) {
    return engine::Concat(ROOT_VOREL_ASSET_CDN_PATH(), ab_version, "/Android");
}
std::string BUNDLE_CATALOGUE_URL(std::string_view ab_version) {
    return BUNDLE_CDN_PATH(ab_version) + "/catalogue.json";
}
std::string GAMENOTE_CONFIG_URL() {
    return ContentUrl(GAMENOTE.Get());
}
std::string GAMEDECLARE_CONFIG_URL() {
    return ContentUrl(GAMEDECLARE.Get());
}
std::string GAME_MAINTENANCE_CONFIG_URL() {
    return ContentUrl(MAINTENANCE.Get());
}
std::string GAME_DOWNLOAD_URL() {
    return HostSettings::Current().download_page;
}

std::string CHAT_LOBBY_CHANNLE_ID() {
    return engine::Concat(CHAT_LOBBY_HORN_CHANNLE_ID(), LOBBY_CHAT_CHANNEL.Get());
}
std::string CHAT_LOBBY_HORN_CHANNLE_ID() {
    return engine::Concat(CHAT_PREFIX.Get(), "lobby_channel_id_", CLIENT_VERSION);
}

std::string LOCAL_MAINFEST_PATH() {
    return InFolder("manifest/manifest.data");
}
std::string LOCAL_BUNDLE_CATALOGUE_PATH() {
    return InFolder("manifest/bundles.json");
}
std::string LOCAL_IMAGE_MAINFEST_PATH() {
    return InFolder("manifest/image_manifest.data");
}
std::string REPLAY_SAVE_FILE_PATH() {
    return InFolder("replay_data/");
}
std::string GVE_REPLAY_SAVE_FILE_PATH() {
    return InFolder("gve_replay_data/");
}
std::string CUSTOM_RAWIMAGE_CACHE_FILE_PATH() {
    return InFolder("rawimage_cache_data/");
}
std::string CUSTOM_SOUND_CACHE_FILE_PATH() {
    return InFolder("sound_cache_data/");
}
std::string CUSTOM_UPIMAGE_CACHE_FILE_PATH() {
    return InFolder("upimage_data/");
}
std::string CUSTOM_BANNER_RAWIMAGE_CACHE_FILE_PATH() {
    return InFolder("banner_rawimage_cache_data/");
}
std::string LOCAL_TEST_CONFIG_PATH() {
    return InFolder("test_config/");
}
std::string QUICK_CHAT_PATH() {
    return InFolder("quick_chat_data/");
}
std::string GVE_FILE_PATH() {
    return InFolder("cur_gve_data/");
}
std::string HERO_MP_BAR_PATH() {
    return InFolder("hero_mp_bar_data/");
}
std::string APPSTORECOMMENT_FILE_PATH() {
    return InFolder("appstore_comment/");
}
std::string DOWNLOAD_APK_PATH() {
    return InFolder("download/");
}

}  // namespace DEFINE

}  // namespace game
