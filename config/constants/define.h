#pragma once

#include <atomic>
#include <cstdint>
#include <string>
#include <string_view>

#include "config/constants/setting.h"
#include "net/socket_utils.h"

// The client's constants, and the settings that change while it runs: the server configuration, the manifest
// and the login set them, on the main thread. Any thread may read them.
namespace game::DEFINE {

inline constexpr int32_t CLIENT_VERSION = SocketUtils::CLIENT_VERSION;
inline constexpr std::string_view CHAT_PROJECT_ID = "pmmfatzho4";
inline constexpr std::string_view GameId = "brenkvale";  // until the server configuration names another
inline constexpr std::string_view EMPTY = "empty";       // "none" in tables, keys and paths
inline constexpr std::string_view EMPTY_ICON = "props/wujin_jia.ec";
inline constexpr std::string_view UNKNOWN_NAME = "???";
inline constexpr std::string_view SYSTEM = "system";  // marks a chat message of the system

// How an advert has ended.
inline constexpr std::string_view VIDEOAD_EVENT_FINISH = "VIDEOAD_EVENT_FINISH";
inline constexpr std::string_view VIDEOAD_EVENT_SKIP = "VIDEOAD_EVENT_SKIP";
inline constexpr std::string_view VIDEOAD_EVENT_ADFUCKED = "VIDEOAD_EVENT_ADFUCKED";

// What is stored under which name.
inline constexpr std::string_view NEED_DOWNLOAD_AB = "NEED_DOWNLOAD_AB";
inline constexpr std::string_view CLINET_VERSION_KEY = "CLINET_VERSION_KEY";
inline constexpr std::string_view AB_VERSION_KEY = "AB_VERSION_KEY";
inline constexpr std::string_view current_user_vo = "current_user_vo_wechatid";
inline constexpr std::string_view LOGIN_DB = "LOGIN_DB";
inline constexpr int32_t LOGIN_DB_VERSION = 3;
inline constexpr std::string_view RED_DOT_DB = "RED_DOT_DB";
inline constexpr std::string_view LOGO_VIDEO_KEY = "LOGO_VIDEO_KEY_V1";
inline constexpr std::string_view LOGO_IMAGE_KEY = "LOGO_IMAGE_KEY_V1";

inline constexpr std::string_view PRE_DOWNLOAD_LABLE_KEY = "pre_download";  // a label of bundles

// Rooms without a server.
inline constexpr int32_t TRAIN_ROOM_ID = -999;
inline constexpr int32_t BASE_ROOM_ID = -900;
inline constexpr int32_t PVPTUTORIAL_ROOM_ID = -901;
inline constexpr int32_t GVETUTORIAL_ROOM_ID = -902;

inline constexpr int32_t HERO_FINAL_DAMAGE_BUFF_ID = 1789;  // of the triggers that all cards of a level start
inline constexpr int32_t pve_refresh_card_list_cost = 500;
inline constexpr int32_t mpve_each_ditai_count = 24;
inline constexpr int32_t RUBBISH_DISTANCE = 60;
inline constexpr float INVITATION_CD = 30;     // seconds
inline constexpr float MATCH_CONFIRM_CD = 15;  // seconds
inline constexpr int32_t TASK_GO_TO = 0;
inline constexpr int32_t game_id = 1;
inline constexpr int32_t FindDataMax = 15;
inline constexpr int32_t END_LESS_LEVEL = 11;
inline constexpr bool UseMainTuorial = true;
inline constexpr float LOAD_SCENE_DELAY = 1;  // seconds

// This build's channel: the maker's own.
inline constexpr int32_t channel_id = 1;
inline constexpr std::string_view channel_value = "qd";
inline constexpr std::string_view login_id = "";
inline constexpr int32_t version_type = 2;
inline constexpr int32_t channel_type = 1;

// From the server configuration.
extern TextSetting CURRENT_AB_VERSION;
extern TextSetting CURRENT_SERVER;  // the lobby's
extern std::atomic<int32_t> Port;
extern std::atomic<bool> IS_IP;       // CURRENT_SERVER is a numeric address
extern TextSetting GUILD_WAR_SERVER;  // the lobby's, too, if it has none of its own
extern std::atomic<int32_t> GUILD_WAR_PORT;
extern TextSetting BRANCE_NAME;  // of the resources
// Paths of documents on the content host; empty: there is none.
extern TextSetting GAMENOTE;
extern TextSetting GAMEDECLARE;
extern TextSetting MAINTENANCE;
extern TextSetting CHAT_PREFIX;  // of channel ids
extern TextSetting LOGO_VIDEO;
extern TextSetting LOGO_IMAGE;
extern std::atomic<bool> IsShowAccountLogin;
extern TextSetting USER_CENTER_HOST;
extern std::atomic<int64_t> server_open_time;  // ms of server time; 0: open
extern TextSetting GAME_ID;                    // for payments

// From the manifest.
inline std::atomic<int32_t>& RES_VERSION = SocketUtils::RES_VERSION;
extern TextSetting AVPK_URL;  // the folder of packed videos

// From the login.
extern TextSetting LOBBY_CHAT_CHANNEL;
extern TextSetting CALLUP_CHAT_CHANNEL;
extern std::atomic<int64_t> AccountCreatTime;
extern std::atomic<bool> isCanSetHighFrameRate;
extern TextSetting wechat_id;  // the account that this device signs in with; never log it

// Addresses on the content host.
std::string ContentUrl(std::string_view path);
std::string SERVER_CONFIG_URL();       // one document for each version of the client
std::string CDN_MAINFEST_URL();        // of all resources
std::string CDN_IMAGE_MAINFEST_URL();  // of all pictures
std::string CDN_IMAGE_URL();           // the folder of the pictures
std::string CDN_ULR_ICON();
std::string QQGAME_PAY_IMAGE_URL();
std::string URL_VIDEO();
std::string ROOT_VOREL_ASSET_CDN_PATH();                        // the folder of the bundles
std::string BUNDLE_CDN_PATH(std::string_view ab_version);       // of one version
std::string BUNDLE_CATALOGUE_URL(std::string_view ab_version);  // what is in them
std::string GAMENOTE_CONFIG_URL();
std::string GAMEDECLARE_CONFIG_URL();
std::string GAME_MAINTENANCE_CONFIG_URL();
std::string GAME_DOWNLOAD_URL();

inline bool IsGameNote() {
    return !GAMENOTE.Empty();
}
inline bool IsGameDeclare() {
    return !GAMEDECLARE.Empty();
}
inline bool IsGameMaintenance() {
    return !MAINTENANCE.Empty();
}

std::string CHAT_LOBBY_CHANNLE_ID();
std::string CHAT_LOBBY_HORN_CHANNLE_ID();  // shared by all lobbies of this version

// Below the persistent folder.
std::string LOCAL_MAINFEST_PATH();
std::string LOCAL_IMAGE_MAINFEST_PATH();
std::string LOCAL_BUNDLE_CATALOGUE_PATH();
std::string REPLAY_SAVE_FILE_PATH();
std::string GVE_REPLAY_SAVE_FILE_PATH();
std::string CUSTOM_RAWIMAGE_CACHE_FILE_PATH();
std::string CUSTOM_SOUND_CACHE_FILE_PATH();
std::string CUSTOM_UPIMAGE_CACHE_FILE_PATH();
std::string CUSTOM_BANNER_RAWIMAGE_CACHE_FILE_PATH();
std::string LOCAL_TEST_CONFIG_PATH();
std::string QUICK_CHAT_PATH();
std::string GVE_FILE_PATH();
std::string HERO_MP_BAR_PATH();
std::string APPSTORECOMMENT_FILE_PATH();
std::string DOWNLOAD_APK_PATH();

}  // namespace game::DEFINE
