#include <functional>
#include <gtest/gtest.h>
#include <vector>

#include "app/accounts/login_http.h"
#include "app/platform/device_info.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/services/setting_manager.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "base/game_event_manager.h"
#include "base/storage/download_manager.h"
#include "battle/loop/battle_setting_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/constants/define.h"
#include "config/constants/host_settings.h"
#include "video/avpk_device_util.h"

namespace game {
namespace {

// One process may run several tests of the game, which share all that its managers and settings hold. After
// each of them this puts back what the next one would stumble over. Tables have a way of their own
// (tests/battle/sample_tables.h).
class LeftBehind : public testing::EmptyTestEventListener {
    void OnTestProgramStart(const testing::UnitTest&) override {
        using namespace DEFINE;
        Keep(CURRENT_AB_VERSION, BRANCE_NAME, GAMENOTE, GAMEDECLARE, MAINTENANCE, CHAT_PREFIX, LOGO_VIDEO,
             LOGO_IMAGE, IsShowAccountLogin, server_open_time, GAME_ID, IS_IP);  // server configuration
        Keep(RES_VERSION, AVPK_URL);                                             // manifest
        Keep(LOBBY_CHAT_CHANNEL, CALLUP_CHAT_CHANNEL, AccountCreatTime, isCanSetHighFrameRate, wechat_id);
        Keep(LoginHttp::timeout, tolvi::DownLoadManager::stall_timeout, DeviceInfo::DeviceAndroidVersion);
        Keep(TutorialDBManager::is_on);
        BattleSettingManager& battle = BattleSettingManager::Instance();
        Keep(battle.effect_level, battle.is_has_damage_tips, battle.is_alliance_message);
        BattleUserDBManager& latest = BattleUserDBManager::Instance();
        Keep(latest.userDB, latest.current_session_id);  // of the battle that was fought last
        Keep(AvpkDeviceUtil::GammaOverride, AvpkDeviceUtil::HardwareAccel);
    }
    void OnTestEnd(const testing::TestInfo&) override {
        // Nobody listens any more to what is still on its way.
        tolvi::GameEventManager::Instance().MainThreadUpdate();
        HostSettings::Set({});
        YVKBridgeManager::Instance().Dispose();
        SettingManager::Instance().Forget();
        for (const std::function<void()>& put_back : kept_) put_back();
    }

    template <class... Setting>
    void Keep(Setting&... settings) {
        (kept_.push_back([&settings, value = ValueOf(settings)] { settings = value; }), ...);
    }
    static std::string ValueOf(const TextSetting& setting) { return setting; }
    template <class T>
    static T ValueOf(const std::atomic<T>& setting) {
        return setting;
    }
    template <class T>
    static T ValueOf(const T& setting) {
        return setting;
    }

    std::vector<std::function<void()>> kept_;
};

const bool is_listening = [] {
    testing::UnitTest::GetInstance()->listeners().Append(new LeftBehind);
    return true;
}();

}  // namespace
}  // namespace game
