#include "app/platform/sdk_manager.h"

#include <algorithm>
#include <charconv>
#include <random>

#include "app/accounts/login_http.h"
#include "app/payment/pay_sdk.h"
#include "app/platform/analytics.h"
#include "app/platform/device_info.h"
#include "app/stores/player/held_records.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "config/constants/define.h"
#include "config/constants/host_settings.h"
#include "config/managers/lobby/system_config_manager.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/io/choose_files.h"
#include "engine/io/device.h"
#include "engine/io/native_calls.h"
#include "engine/io/preferences.h"
#include "engine/render/display.h"

namespace game {

using engine::Concat;

namespace {

enum DeviceIdType : int32_t { ForAdvertisers = 1, OfDevice = 2, MadeUp = 3 };

constexpr std::string_view device_id_key = "GetDeviceId_Game_Key";
constexpr std::string_view device_type_key = "GetDeviceType_Key";

engine::Preferences& Preferences() {
    return engine::Preferences::Shared();
}

std::string Call(std::string_view operation, std::string_view argument = {}) {
    return engine::NativeCalls::Shared().Call(operation, argument);
}

// What devices answer that do not want to be known.
bool NamesNobody(std::string_view id) {
    constexpr std::string_view placeholders[] = {"", "unknown", "-", "_", "windows"};
    return std::find(std::begin(placeholders), std::end(placeholders), id) != std::end(placeholders) ||
           id.find("0000") != std::string_view::npos;
}

struct DeviceId {
    std::string id;
    DeviceIdType type;
};
DeviceId GetDeviceId_Android() {
    DeviceId found{DeviceInfo::OAID, ForAdvertisers};
    if (found.id.empty()) found = {Call("getDeviceId_Android"), OfDevice};
    return NamesNobody(found.id) ? DeviceId{SDKManager::GetUUID(), MadeUp} : found;
}

// Numbers between dots; what is none counts as 0.
std::vector<int32_t> VersionParts(std::string_view version) {
    std::vector<int32_t> parts;
    while (true) {
        const std::string_view part = version.substr(0, version.find('.'));
        std::from_chars(part.data(), part.data() + part.size(), parts.emplace_back());
        if (part.size() == version.size()) return parts;
        version.remove_prefix(part.size() + 1);
    }
}

void ChangeAlias(std::string_view operation) {
    const int32_t session_id = Store<UserCurrentDBVO>().session_id;
    if (session_id != 0) Call(operation, Concat("publish_", session_id, "~account_id"));
}

void OpenPage(std::string_view path) {
    engine::OpenWebAddress(Concat(HostSettings::Current().web_pages, path));
}

}  // namespace

void SDKManager::SDKInit() {
    static constexpr struct {
        const char* operation;
        const char* answer;  // the method that hears it
        std::string* fact;
    } facts[] = {
        {"getDeviceBrand", "GetDeviceBrandCallBack", &DeviceInfo::DeviceBrand},
        {"getDeviceModel", "GetDeviceModelCallBack", &DeviceInfo::DeviceModel},
        {"getDeviceAndroidVersion", "GetDeviceAndroidVersion", &DeviceInfo::DeviceAndroidVersion},
        {"getTotalInternalMemorySize", "GetTotalInternalMemorySize", &DeviceInfo::TotalInternalMemorySize},
        {"getAvailableInternalMemorySize", "GetAvailableInternalMemorySize",
         &DeviceInfo::AvailableInternalMemorySize},
        {"getOAID", "GetOAIDCallback", &DeviceInfo::OAID},
    };
    PaySDK::Connect();
    // Fixes the device's id before an advertisers' id is known, so that it stays what it is.
    GravityEngineScriptSDK::Instance().Init();
    for (const auto& asked : facts) {
        engine::NativeCalls::Shared().Listen(sdk_object, asked.answer,
                                             [fact = asked.fact](std::string_view text) { *fact = text; });
        Call(asked.operation, Concat(sdk_object, "~", asked.answer));
    }
}

std::string SDKManager::GetDeviceId_Game() {
    const std::string kept = Preferences().GetText(device_id_key);
    if (!NamesNobody(kept)) return kept;
    const DeviceId found = GetDeviceId_Android();
    Preferences().SetText(device_id_key, found.id);
    Preferences().SetInt(device_type_key, found.type);
    return found.id;
}

int32_t SDKManager::GetDeviceType() {
    return Preferences().GetInt(device_type_key, ForAdvertisers);
}

std::string SDKManager::GetDeviceIdInfo() {
    return GetDeviceId_Android().id;
}

std::string SDKManager::MakeUUID() {
    std::random_device random;
    std::string id = "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx";
    for (char& c : id) {
        const uint32_t digit = random() % 16;
        if (c == 'x') c = "0123456789abcdef"[digit];
        if (c == 'y') c = "89ab"[digit % 4];  // 4 and this say that it is random
    }
    return id;
}

std::string SDKManager::GetUUID() {
    constexpr std::string_view key = "GetUUIDKey";
    if (!Preferences().Has(key)) Preferences().SetText(key, MakeUUID());
    return Preferences().GetText(key);
}

std::string SDKManager::GetChannelName() {
    return DEFINE::login_id.empty() ? "cpa" : std::string(DEFINE::login_id);
}

void SDKManager::OnEventObject(std::string_view event_id, std::string_view parameters) {
    Call("onEventObject", Concat(event_id, "~", parameters));
}

void SDKManager::OnRegister(std::string_view) {
    const std::string key = GetDeviceId_ReYun();
    if (Preferences().Has(key)) return;
    Preferences().SetInt(key, 1);
    GravityEngineScriptSDK::Instance().TrackRegister();
}

void SDKManager::GetChannelAttribution() {
    LoginHttp::SendChannelAttribution();
}

void SDKManager::SetAlias() {
    ChangeAlias("setAlias");
}
void SDKManager::DeleteAlias() {
    ChangeAlias("deleteAlias");
}

// A desktop asks nobody: whoever has started the client has said what he gives away.
void SDKManager::CheckAndRequestPermissions(PermissionCallBack callback, std::string_view permission,
                                            const std::string&) {
    constexpr int32_t granted = 0, denied = -1;
    const bool is_denied =
        (permission == EnumPermissions::FineLocation && !engine::Device().position) ||
        (permission == EnumPermissions::ExternalStorageWrite && !engine::PictureChoice::IsPossible());
    if (callback) callback(is_denied ? denied : granted);
}

void SDKManager::PrivacyPolicyBtnOnClick() {
    OpenPage("/proto/kelda-privacy.html");
}
void SDKManager::UserAgreementBtnOnclick() {
    OpenPage("/proto/kelda-agreement.html");
}
void SDKManager::ChildPrivacyPolicyBtnOnClick() {
    OpenPage("/proto/kelda-children-privacy.html");
}

void SDKManager::ShowWebPage(const std::string& url) {
    engine::OpenWebAddress(url);
}
void SDKManager::UpdateGame(int32_t, const std::string& url) {
    engine::OpenWebAddress(url);
}

void SDKManager::JoinQQGroup() {
    constexpr int32_t group_setting = 10007;
    const SystemVO* setting = SystemConfigManager::Instance().GetSystemVOByIndex(group_setting);
    if (setting) Call("JoinQQGroup", Concat("Test~JoinQQGroupCallBack~", setting->qq_group_key));
}
void SDKManager::JumpToCustomerService() {
    const S2C_DedicatedUser& user = Store<HeldRecords>().dedictedUserInfo;
    if (user.jump_type == 0) return;
    Call("jumpToCustomerService", Concat(user.jump_type, "~", user.android_address, "~", user.company_id));
}
void SDKManager::AndroidAutoUpApkInstall(std::string_view apk_path) {
    Call("AutoUpApkInstall", apk_path);
}

void SDKManager::Share(const std::string& text) {
    engine::Display::Current().Screen().SetClipboardText(text);
}

std::vector<std::string> SDKManager::GetAllAssetsByPath(std::string_view path) {
    std::vector<std::string> names;
    const std::string list = Call("getAllAssetsByPath", path);
    for (size_t start = 0; start < list.size();) {
        const size_t end = std::min(list.find(',', start), list.size());
        names.push_back(list.substr(start, end - start));
        start = end + 1;
    }
    return names;
}

std::string SDKManager::GetParamBody(const tolvi::OrderedMap<std::string, std::string>& parameters) {
    std::string body;
    for (const auto& [name, value] : parameters) {
        body += Concat(body.empty() ? "" : "&", name, "=", value);
    }
    return body;
}

bool SDKManager::versionCompare(std::string_view current, std::string_view needed) {
    if (current == needed) return true;
    const std::vector<int32_t> has = VersionParts(current);
    const std::vector<int32_t> wants = VersionParts(needed);
    for (size_t i = 0; i < has.size() && i < wants.size(); ++i) {
        if (has[i] != wants[i]) return has[i] > wants[i];
    }
    return false;
}

bool SDKManager::IsSupportOsVersion(std::string_view needed) {
    const std::string& system = engine::Device().operating_system;
    const size_t blank = system.rfind(' ');
    if (blank != std::string::npos) return versionCompare(std::string_view(system).substr(blank + 1), needed);
    engine::LogWarning("无法获取OS系统版本");
    return false;
}

void SDKManager::ShowRewardVideo(engine::Callback<void(int32_t state)> callback, int32_t) {
    if (callback) callback(0);
}

void SDKManager::QQLogin(std::string_view object, std::string_view method) {
    Call("QQLogin", Concat(object, "~", method));
}
void SDKManager::WXLogin(std::string_view object, std::string_view method) {
    Call("WXLogin", Concat(object, "~", method));
}

}  // namespace game
