#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/ordered_map.h"
#include "engine/core/callback.h"

namespace game {

// What players are asked for before a phone lets the client do something.
namespace EnumPermissions {
inline constexpr std::string_view Camera = "android.permission.CAMERA";
inline constexpr std::string_view Microphone = "android.permission.RECORD_AUDIO";
inline constexpr std::string_view FineLocation = "android.permission.ACCESS_FINE_LOCATION";
inline constexpr std::string_view ExternalStorageWrite = "android.permission.WRITE_EXTERNAL_STORAGE";
inline constexpr std::string_view ReadPhoneState = "android.permission.READ_PHONE_STATE";
inline constexpr std::string_view PostNotifications = "android.permission.POST_NOTIFICATIONS";
}  // namespace EnumPermissions

// Hears the answers of the native side.
inline constexpr const char* sdk_object = "SDKGameObject";

// The platform around the game: its native side (engine/io/native_calls.h), the player's browser and the
// clipboard. What is asked of the native side is answered in a later frame. Main thread only.
class SDKManager {
  public:
    // At start: asks for the facts about the device.
    static void SDKInit();

    // ---- who the device is
    // Stays the same for this installation.
    static std::string GetDeviceId_Game();
    // How that was found: 1 advertisers' id, 2 the device's own, 3 made up.
    static int32_t GetDeviceType();
    // The same question, asked anew.
    static std::string GetDeviceIdInfo();
    static std::string GetUUID();
    // A new one each time.
    static std::string MakeUUID();
    static std::string GetDeviceId_ReYun() { return "unknown"; }  // of a service that counts installations
    static std::string GetDevice_OAID() { return GetDeviceIdInfo(); }
    static std::string GetDevice_IDFV() { return {}; }
    static std::string GetChannelName();

    // ---- counted events. The parameters are one JSON object.
    static void OnEventObject(std::string_view event_id, std::string_view parameters);
    static void OnRegister(std::string_view login_type);  // told once for each installation
    static void SetLoginSuccessBusiness(std::string_view) {}
    static void CreateRole() {}
    static void OnRegister_Second() {}
    static void ReportGameRole() {}
    static void SetAppDuration() {}
    static void GetChannelAttribution();  // tells the user centre where the player comes from

    // ---- the signed-in player, for notifications
    static void SetAlias();
    static void DeleteAlias();

    // ---- permissions
    // Answers 0 granted, -1 denied, -2 denied for good.
    using PermissionCallBack = engine::Callback<void(int32_t answer)>;
    static void CheckAndRequestPermissions(PermissionCallBack callback, std::string_view permission,
                                           const std::string& reason);

    // ---- pages and the program
    static void PrivacyPolicyBtnOnClick();
    static void UserAgreementBtnOnclick();
    static void ChildPrivacyPolicyBtnOnClick();
    static void ShowWebPage(const std::string& url);
    static void UpdateGame(int32_t jump_type, const std::string& url);
    static void Share(const std::string& text);  // into the clipboard
    static void JoinQQGroup();
    static void JumpToCustomerService();  // for players who have one of their own
    static void AndroidAutoUpApkInstall(std::string_view apk_path);
    static void Exit() {}
    // Packaged archives, by the path of their folder.
    static std::vector<std::string> GetAllAssetsByPath(std::string_view path);

    // "a=1&b=2", as it stands.
    static std::string GetParamBody(const tolvi::OrderedMap<std::string, std::string>& parameters);

    // "12.1" supports what needs "12.0"; of equal length, or the same.
    static bool versionCompare(std::string_view current, std::string_view needed);
    static bool IsSupportOsVersion(std::string_view needed);

    // ---- not on this platform
    // Adverts count as watched.
    static void ShowRewardVideo(engine::Callback<void(int32_t state)> callback, int32_t ad_type);
    static void QQLogin(std::string_view object, std::string_view method);
    static void WXLogin(std::string_view object, std::string_view method);
    static void TapTapLogin() {}
};

}  // namespace game
