#include "app/handlers/into_store.h"
#include "app/handlers/message_handler.h"
#include "app/later/chat.h"
#include "app/later/story.h"
#include "app/later/tutorials.h"
#include "app/states/current_state.h"
#include "base/game_event_manager.h"
#include "base/string_data.h"
#include "config/constants/event_define.h"
#include "ui/canvases/main_scene_canvas_ui.h"

namespace game {

namespace {

using Store = UserDBManager;

void GetGveData(const S2C_MessageVO& message) {
    IntoStore<&Store::SetGveLevelInfo>(message);
    ChatDataManager::Instance().TryInit();
}

void GetEndlessData(const S2C_MessageVO& message) {
    IntoStore<&Store::SetEndlessInfo>(message);
    if (Store::Instance().IsShowEndlessOpenTips(1)) {
        Store::Instance().AddAnyPop({.pop_type = AnyUpPop_Type::ENDLESS_OPEN, .pop_value = 1});
    }
}

void UpdateStoryInfo(const S2C_MessageVO& message) {
    StoryDBManager::Instance().UpdateStoryInfo(message.GetData<S2C_StoryInfos>());
}
void UpdateStoryStamina(const S2C_MessageVO& message) {
    UpdateStoryInfo(message);
    if (auto* hall = MainSceneCanvasUI::Instance()) {
        hall->tipUI->ShowTipLabel(tolvi::StringData::Instance().GetString("GVE_WARNING_02"));
    }
}
void UpdateStorySweep(const S2C_MessageVO& message) {
    StoryDBManager::Instance().infos.used_stamina = message.GetData<S2C_StoryPassLevel>().used_stamina;
}

void GettedRankInfo(const S2C_MessageVO& message) {
    // The settlement tells of new ranks itself.
    if (!CurrentState::Is("GAME_STATE_PVP_SETTLEMENT")) IntoStore<&Store::SetPvpRankInfo>(message);
    KeepInStore<&Store::getPVPRankInfo>(message);
}

void UpdateSkillWake(const S2C_MessageVO& message) {
    Store::Instance().UpdateBattleSkill(message.GetData<S2C_BattleSkillInfo>().map);
}
void GetAllSkillInfo(const S2C_MessageVO& message) {
    const S2C_BattleSkillInfoShow& skills = message.GetData<S2C_BattleSkillInfoShow>();
    Store::Instance().UpdateActivePetSkill(skills.now_skill_id);
    Store::Instance().UpdatePetBattleSkill(skills.map);
}

void GetedHeroStateInfo(const S2C_MessageVO& message) {
    Store::Instance().heroStateInfo.UpdateNewHeroStateInfo(message.GetData<S2C_NewHeroState>());
}
void GetStarMapActivateList(const S2C_MessageVO& message) {
    Store::Instance().UpdateStarMapActivateList(message.GetData<S2C_MapHolder>().map);
}

void UpdateLuckyBox(const S2C_MessageVO& message) {
    Store::Instance().UpdateLuckyBox(message.GetData<S2C_LuckyBox>().boxes);
    tolvi::GameEventManager& events = tolvi::GameEventManager::Instance();
    events.DispatchEvent(EVENT_DEFINE::LUCKY_BOX_UPDATE);
    if (GuideManager::Instance().isRuning()) events.DispatchEvent(EVENT_DEFINE::GUIDE_CHANGE_LUCKYBOX);
}

constexpr MessageHandler handlers[] = {
    {S2C_MESSAGE_TYPE::GVE_INFO, GetGveData},
    {S2C_MESSAGE_TYPE::GET_ALCHEMY_INFO, GetEndlessData, EVENT_DEFINE::ENDLESS_UPDATA},
    {S2C_MESSAGE_TYPE::STORY_INFO, UpdateStoryInfo},
    {S2C_MESSAGE_TYPE::STORY_CHALLENGE_RESULT, UpdateStoryInfo},
    {S2C_MESSAGE_TYPE::BUY_STORY_STAMINA, UpdateStoryStamina},
    {S2C_MESSAGE_TYPE::STORY_PASS_LEVEL, UpdateStorySweep, EVENT_DEFINE::STORY_SWEEP_REFRESH_DATA},

    {S2C_MESSAGE_TYPE::PVP_GET_RANK_INFO, GettedRankInfo, EVENT_DEFINE::REFRESF_PVP_RANK},
    {S2C_MESSAGE_TYPE::PVP_GET_SEASON_HEROES, IntoStore<&Store::UpdateSeasonHeroes>},
    {S2C_MESSAGE_TYPE::NEW_HERO_STATE, GetedHeroStateInfo, EVENT_DEFINE::REFRESH_HERO_LIST},
    {S2C_MESSAGE_TYPE::STAR_MAP_ACTIVATE_LIST, GetStarMapActivateList},
    {S2C_MESSAGE_TYPE::BATTLE_SKILL_UPLEVEL, UpdateSkillWake, EVENT_DEFINE::REFRESH_USER_BATTLE_SKILL},
    {S2C_MESSAGE_TYPE::BATTLE_SKILL_AWAKEN, UpdateSkillWake, EVENT_DEFINE::REFRESH_USER_BATTLE_SKILL},
    {S2C_MESSAGE_TYPE::BATTLE_SKILL_ALL_MAP, GetAllSkillInfo, EVENT_DEFINE::REFRESH_USER_BATTLE_SKILL},

    {S2C_MESSAGE_TYPE::BATTLEPASS_INFO, IntoStore<&Store::SetBattlePass>},
    {S2C_MESSAGE_TYPE::BATTLEPASS_UPDATE_INFO, IntoStore<&Store::SetBattlePass>},
    {S2C_MESSAGE_TYPE::FIRST_RECHARGE_INFO, IntoStore<&Store::UpdateFirstExchargeInfo>,
     EVENT_DEFINE::REFRESH_FIRST_EXCHARGE},
    {S2C_MESSAGE_TYPE::BATTLE_FIRST_RECHARGE_INFO, IntoStore<&Store::UpdateBattleFirstExchargeInfo>},
    {S2C_MESSAGE_TYPE::NEW_BOX_INFO, IntoStore<&Store::UpdateNewBoxInfo>, EVENT_DEFINE::REFRESH_NEW_BOX},
    {S2C_MESSAGE_TYPE::DAILY_BOX_INFO, IntoStore<&Store::UpdateDailyBoxInfo>,
     EVENT_DEFINE::REFRESH_DAILY_BOX},
    {S2C_MESSAGE_TYPE::LUCKY_BOX, UpdateLuckyBox},
    {S2C_MESSAGE_TYPE::GET_EXPRESSION_INFO, IntoStore<&Store::UpdateEmojiConfig>,
     EVENT_DEFINE::EMOJI_CONFIG_UPDATE},
    {S2C_MESSAGE_TYPE::GET_EXPRESSION_CONFIG_INFO, IntoStore<&Store::UpdateEmojiConfig>,
     EVENT_DEFINE::EMOJI_CONFIG_UPDATE},
};

}  // namespace

std::span<const MessageHandler> ProgressHandlers() {
    return handlers;
}

}  // namespace game
