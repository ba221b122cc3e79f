#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "app/stores/store.h"
#include "config/constants/tutorial_type.h"
#include "net/messages/account_records.h"
#include "net/messages/mgve_records.h"

namespace game {

// The sign-in of a player, and what of him belongs to no other store. Main thread only.
class UserDBManager {
  public:
    static UserDBManager& Instance() { return Store<UserDBManager>(); }

    // Which account this device signs in with. The first form keeps what is there, or makes a new one.
    void InitUserData();
    void InitUserData(std::string_view wechat_id);

    // Once the server has told who plays: saves and forgets what belongs to the last player, and reads what
    // this one has left on the device.
    void InitPlayerPrefsData();
    void ClearCurrentData();
    // At the end of the program. Does nothing before a player is known.
    void SavePlayerPrefsData() const;

    // Phrases for quick chat: the player's own, or those of the tables.
    void LoadQuickChatData();
    void SaveQuickChatData() const;

    // The key of a player's own preference.
    std::string CetUserPlayerPrefsKey(std::string_view key) const;
    void SaveUsePet() const;
    // How many skill cards the player had when the last battle began.
    int32_t LoadLastSkillCardNum() const;
    void SaveLastSkillCardNum() const;
    void SavePopFristPayState(int32_t state) const;
    // Rewards of this week that could not be shown at once.
    void SaveMGveRankReward(const S2C_MGVEAllServerRewards& rewards) const;
    bool LoadMGveRankReward(S2C_MGVEAllServerRewards& rewards) const;
    void ForgetMGveRankReward() const;

    // Adverts: the key of the day's first login, which whoever shows them writes, and of the first choice.
    static std::string_view GetAdVipLoginDateKey() { return "advip_login_date"; }
    static std::string_view GetAdVipFirstChooseKey() { return "advip_first_choose_lookAd"; }
    bool IsAdDayFirstLogin() const;

    // Default records, or an empty name, for unknown servers.
    S2C_ServerInfo GetLoggedServerInfo(int32_t server_id) const;
    S2C_ServerInfo GetServerInfo(int32_t server_id) const;
    std::string GetServerName(int32_t server_id) const;

    // Tutorials and guides.
    bool IsRunTutorialBattle() const;
    bool IsRunTutorialBattleGveMode() const { return IsRunTutorialBattle(); }
    bool IsRunMainTutorial() const;
    bool GetIsTutotialSummonOne() const;
    // Whether the tutorial, or the guides, of the hall want to hear what happens.
    bool IsSendMainTutorialEvent() const;
    bool IsSendMainGuideEvent() const;
    void SendTutorialFinish(TutorialType type) const;
    bool IsTutorialFinish(TutorialType type) const;

    int32_t current_use_pet_id = 0;
    int32_t ban_card_pool_index = 0;
    int32_t liked_cost_hint = 0;  // not 0: the player knows that likes cost something
    std::vector<std::string> quick_chat_list;

    std::string domain;                     // stands before the addresses of images
    std::string RoomDefaultPath = "empty";  // icon of the visiting card of players without one
    std::vector<int32_t> NoblePrivilegeShowIocnAry;
    bool isFirstOpen = true;
    bool is_switch_hero_flag = false;
    bool is_init_main_ui_control = false;  // the scripts have taken over the hall

  private:
    std::string QuickChatPath() const;
    std::string MGveRewardKey() const;
    void LoadDefaultUserIcon();
    void LoadNoblePrivilegeShowIcon();

    int32_t session_of_data_ = 0;  // whose data this is
};

}  // namespace game
