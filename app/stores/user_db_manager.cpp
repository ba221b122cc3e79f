#include "app/stores/user_db_manager.h"

#include "app/stores/belongings/pet_collection.h"
#include "app/stores/lookups.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/settings.h"
#include "app/stores/store_row.h"
#include "app/text/game_clock.h"
#include "app/tutorials/guide_manager.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_main_manager.h"
#include "base/storage/json_manager.h"
#include "base/storage/save_queue.h"
#include "base/utils.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/constants/adorn_type.h"
#include "config/constants/define.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/items/item_config_manager.h"
#include "config/managers/lobby/playwith_config_manager.h"
#include "engine/core/log.h"
#include "engine/io/preferences.h"

namespace game {

namespace {

engine::Preferences& Preferences() {
    return engine::Preferences::Shared();
}

// Saved numbers are written as JSON.
int32_t SavedNumber(const std::string& key) {
    return tolvi::JsonManager::ReadVO<int32_t>(key, Preferences().GetText(key)).value_or(0);
}

}  // namespace

void UserDBManager::InitUserData() {
    const std::string key(DEFINE::current_user_vo);
    if (const auto saved = tolvi::SaveQueue::Instance().ReadEncryptionDB(key)) {
        DEFINE::wechat_id = *saved;
    } else {
        // Earlier versions left it where everybody can read it.
        InitUserData(Preferences().GetText(key, tolvi::Utils::GuidTo16String()));
    }
}
// The game server lets in whoever shows it, so it's kept as the accounts are.
void UserDBManager::InitUserData(std::string_view wechat_id) {
    DEFINE::wechat_id = wechat_id;
    const std::string key(DEFINE::current_user_vo);
    if (!wechat_id.empty()) tolvi::SaveQueue::Instance().SaveEncryptionDB(key, std::string(wechat_id));
    Preferences().Delete(key);
}

void UserDBManager::InitPlayerPrefsData() {
    SavePlayerPrefsData();
    ClearCurrentData();
    ban_card_pool_index = SavedNumber(CetUserPlayerPrefsKey("ban_card_pool_index"));
    liked_cost_hint = SavedNumber(CetUserPlayerPrefsKey("liked_cost_hint"));
    current_use_pet_id = Preferences().GetInt(CetUserPlayerPrefsKey("pet_id"), 900001);
    LoadQuickChatData();
    LoadDefaultUserIcon();
    LoadNoblePrivilegeShowIcon();
}

void UserDBManager::ClearCurrentData() {
    const int32_t session = Store<UserCurrentDBVO>().session_id;
    const bool is_other = std::exchange(session_of_data_, session) != session;
    quick_chat_list.clear();
    ban_card_pool_index = 0;
    liked_cost_hint = 0;
    RenewStores(is_other);
}

void UserDBManager::SavePlayerPrefsData() const {
    // The next player may be known already.
    const int32_t owner = session_of_data_;
    if (owner < 1) return;
    const auto save = [&](std::string_view key, int32_t number) {
        Preferences().SetText(engine::Concat(owner, key), tolvi::JsonManager::JsonVoToString(number));
    };
    save("ban_card_pool_index", ban_card_pool_index);
    save("liked_cost_hint", liked_cost_hint);
    Preferences().SetInt(engine::Concat(owner, "pet_id"), current_use_pet_id);
}

std::string UserDBManager::CetUserPlayerPrefsKey(std::string_view key) const {
    return engine::Concat(Store<UserCurrentDBVO>().session_id, key);
}
void UserDBManager::SaveUsePet() const {
    Preferences().SetInt(CetUserPlayerPrefsKey("pet_id"), current_use_pet_id);
}

int32_t UserDBManager::LoadLastSkillCardNum() const {
    return Preferences().GetInt(CetUserPlayerPrefsKey("last_skill_card_num"));
}
void UserDBManager::SaveLastSkillCardNum() const {
    const PetCollection& pets = Store<PetCollection>();
    const int32_t id = pets.gve_player_skill_id;
    const PlayerSkillConfigVO* skill = HeroConfigManager::Instance().GetPlayerSkillVOByID(id);
    const bool needs_cards = skill && skill->skill_use_type == 0;
    Preferences().SetInt(CetUserPlayerPrefsKey("last_skill_card_num"),
                         needs_cards ? pets.GetPetSkillCardNum(id) : 0);
}
void UserDBManager::SavePopFristPayState(int32_t state) const {
    Preferences().SetInt(CetUserPlayerPrefsKey("popFristPay"), state);
}

std::string UserDBManager::MGveRewardKey() const {
    return CetUserPlayerPrefsKey(
        engine::Concat("mgve_rank_reward_state",
                       GameClock::GetWeekIndexByYear(GameClock::GetDateTime(Server::Now() / 1000))));
}
void UserDBManager::SaveMGveRankReward(const S2C_MGVEAllServerRewards& rewards) const {
    Preferences().SetText(MGveRewardKey(), tolvi::JsonManager::JsonVoToString(rewards));
}
bool UserDBManager::LoadMGveRankReward(S2C_MGVEAllServerRewards& rewards) const {
    const auto saved = tolvi::JsonManager::ReadVO<S2C_MGVEAllServerRewards>(
        "saved rewards", Preferences().GetText(MGveRewardKey()));
    rewards = saved.value_or(S2C_MGVEAllServerRewards());
    return saved.has_value();
}

void UserDBManager::ForgetMGveRankReward() const {
    Preferences().Delete(MGveRewardKey());
}

bool UserDBManager::IsAdDayFirstLogin() const {
    const std::tm today = GameClock::GetDateTime(GameClock::GetCurrentSecond());
    const std::string date = engine::Concat(today.tm_year + 1900, '-', today.tm_mon + 1, '-', today.tm_mday);
    return Preferences().GetText(GetAdVipLoginDateKey()) != date;
}

void UserDBManager::LoadDefaultUserIcon() {
    for (const int32_t id : SettingList(SYSTEMCONFIG_ID::USER_DEFAULT_VISITING_CARD)) {
        const PlayWithOrnament* ornament = PlaywithConfigManager::Instance().GetPlayWithOrnament(id);
        if (!ornament || ornament->ornament_type != static_cast<int32_t>(ADORN_TYPE::ROOM)) continue;
        RoomDefaultPath = ornament->icon;
        return;
    }
}
void UserDBManager::LoadNoblePrivilegeShowIcon() {
    if (const SystemVO* icons = Setting(SYSTEMCONFIG_ID::NOBLEPRIVILEGE_SHOW_ICON)) {
        NoblePrivilegeShowIocnAry = icons->param;
    }
}

std::string UserDBManager::QuickChatPath() const {
    return DEFINE::QUICK_CHAT_PATH() + CetUserPlayerPrefsKey("quick_chat_cache_data");
}
void UserDBManager::LoadQuickChatData() {
    const std::string saved = tolvi::SaveQueue::Instance().ReadText(QuickChatPath()).value_or("");
    if (auto own = tolvi::JsonManager::ReadVO<std::vector<std::string>>("quick chat", saved)) {
        quick_chat_list = std::move(*own);
        return;
    }
    quick_chat_list.clear();
    for (const QuickChatDefault& phrase : ItemConfigManager::Instance().GetQuickChatDefault()) {
        quick_chat_list.push_back(phrase.chat_desc);
    }
}
void UserDBManager::SaveQuickChatData() const {
    tolvi::SaveQueue::Instance().SaveText(QuickChatPath(),
                                          tolvi::JsonManager::JsonVoToString(quick_chat_list));
}

namespace {

S2C_ServerInfo ServerIn(const std::vector<S2C_ServerInfo>& servers, int32_t server_id) {
    const S2C_ServerInfo* server = FindWith(servers, &S2C_ServerInfo::server_id, server_id);
    return server ? *server : S2C_ServerInfo();
}

}  // namespace

S2C_ServerInfo UserDBManager::GetLoggedServerInfo(int32_t server_id) const {
    return ServerIn(Store<UserCurrentDBVO>().logged_servers, server_id);
}
S2C_ServerInfo UserDBManager::GetServerInfo(int32_t server_id) const {
    return ServerIn(Store<UserCurrentDBVO>().all_servers, server_id);
}
std::string UserDBManager::GetServerName(int32_t server_id) const {
    return GetServerInfo(server_id).name;
}

bool UserDBManager::IsRunTutorialBattle() const {
    const TutorialType type = BattleUserDBManager::Instance().curTutorial_type;
    return type == TutorialType::BASE || type == TutorialType::GVE;
}
bool UserDBManager::IsRunMainTutorial() const {
    if (!is_init_main_ui_control) return true;
    const TutorialDBManager& tutorials = TutorialDBManager::Instance();
    const TutorialMainManager& running = TutorialMainManager::Instance();
    const bool is_over = tutorials.IsFinish(TutorialType::MAIN) && tutorials.IsFinish(TutorialType::RAID);
    const bool is_idle = running.current_step_id == -1 && !running.is_has_step_run;
    return tutorials.GetIsOpenTutorial(TutorialType::MAIN, false) && !is_over && !is_idle;
}
bool UserDBManager::GetIsTutotialSummonOne() const {
    const TutorialDBManager& tutorials = TutorialDBManager::Instance();
    return tutorials.GetIsOpenTutorial(TutorialType::MAIN, false) &&
           !tutorials.IsFinish(TutorialType::MAIN) && TutorialMainManager::Instance().current_step_id != -1;
}
bool UserDBManager::IsSendMainTutorialEvent() const {
    const TutorialDBManager& tutorials = TutorialDBManager::Instance();
    return BattleUserDBManager::Instance().curTutorial_type == TutorialType::MAIN &&
           tutorials.GetIsOpenTutorial(TutorialType::MAIN, false) && !tutorials.IsFinish(TutorialType::MAIN);
}
bool UserDBManager::IsSendMainGuideEvent() const {
    return GuideManager::Instance().GetIsOpenGuide() && !Store<UserCurrentDBVO>().guide_Main_isfinish;
}
void UserDBManager::SendTutorialFinish(TutorialType type) const {
    TutorialDBManager::Instance().SetTutorialFinishValue(type, 0);
    TutorialDBManager::Instance().SendUpdateTutorial();
}
bool UserDBManager::IsTutorialFinish(TutorialType type) const {
    return TutorialDBManager::Instance().IsFinishGroup(type, 0);
}

}  // namespace game
