#include "app/feature.h"
#include "app/later/chat.h"
#include "app/later/story.h"
#include "app/later/tutorials.h"
#include "app/states/current_state.h"
#include "app/stores/user_db_manager.h"
#include "base/game_event_manager.h"
#include "base/string_data.h"
#include "config/constants/event_define.h"
#include "ui/canvases/main_scene_canvas_ui.h"

namespace game {

namespace {

void GetGveData(const S2C_GVEInfo& data) {
    UserDBManager::Instance().SetGveLevelInfo(data);
    ChatDataManager::Instance().TryInit();
}

void GetEndlessData(const S2C_EGVEAlchemyInfo& data) {
    UserDBManager::Instance().SetEndlessInfo(data);
    if (UserDBManager::Instance().IsShowEndlessOpenTips(1)) {
        UserDBManager::Instance().AddAnyPop({.pop_type = AnyUpPop_Type::ENDLESS_OPEN, .pop_value = 1});
    }
}

void UpdateStoryInfo(const S2C_StoryInfos& data) {
    StoryDBManager::Instance().UpdateStoryInfo(data);
}
void UpdateStoryStamina(const S2C_StoryInfos& data) {
    UpdateStoryInfo(data);
    if (auto* hall = MainSceneCanvasUI::Instance()) {
        hall->tipUI->ShowTipLabel(tolvi::StringData::Instance().GetString("GVE_WARNING_02"));
    }
}
void UpdateStorySweep(const S2C_StoryPassLevel& data) {
    StoryDBManager::Instance().infos.used_stamina = data.used_stamina;
}

void GettedRankInfo(const S2C_PVPRankInfo& data) {
    // The settlement tells of new ranks itself.
    if (!CurrentState::Is("GAME_STATE_PVP_SETTLEMENT")) UserDBManager::Instance().SetPvpRankInfo(data);
    UserDBManager::Instance().getPVPRankInfo = data;
}

void UpdateSkillWake(const S2C_BattleSkillInfo& data) {
    UserDBManager::Instance().UpdateBattleSkill(data.map);
}
void GetAllSkillInfo(const S2C_BattleSkillInfoShow& skills) {
    UserDBManager::Instance().UpdateActivePetSkill(skills.now_skill_id);
    UserDBManager::Instance().UpdatePetBattleSkill(skills.map);
}

void GetedHeroStateInfo(const S2C_NewHeroState& data) {
    UserDBManager::Instance().heroStateInfo.UpdateNewHeroStateInfo(data);
}
void GetStarMapActivateList(const S2C_MapHolder& data) {
    UserDBManager::Instance().UpdateStarMapActivateList(data.map);
}

void UpdateLuckyBox(const S2C_LuckyBox& data) {
    UserDBManager::Instance().UpdateLuckyBox(data.boxes);
    tolvi::GameEventManager& events = tolvi::GameEventManager::Instance();
    events.DispatchEvent(EVENT_DEFINE::LUCKY_BOX_UPDATE);
    if (GuideManager::Instance().isRuning()) events.DispatchEvent(EVENT_DEFINE::GUIDE_CHANGE_LUCKYBOX);
}

constexpr MessageHandler handlers[] = {
    On<S2C_MESSAGE_TYPE::GVE_INFO, GetGveData>(),
    On<S2C_MESSAGE_TYPE::GET_ALCHEMY_INFO, GetEndlessData>(EVENT_DEFINE::ENDLESS_UPDATA),
    On<S2C_MESSAGE_TYPE::STORY_INFO, UpdateStoryInfo>(),
    On<S2C_MESSAGE_TYPE::STORY_CHALLENGE_RESULT, UpdateStoryInfo>(),
    On<S2C_MESSAGE_TYPE::BUY_STORY_STAMINA, UpdateStoryStamina>(),
    On<S2C_MESSAGE_TYPE::STORY_PASS_LEVEL, UpdateStorySweep>(EVENT_DEFINE::STORY_SWEEP_REFRESH_DATA),

    On<S2C_MESSAGE_TYPE::PVP_GET_RANK_INFO, GettedRankInfo>(EVENT_DEFINE::REFRESF_PVP_RANK),
    On<S2C_MESSAGE_TYPE::PVP_GET_SEASON_HEROES, &UserDBManager::UpdateSeasonHeroes>(),
    On<S2C_MESSAGE_TYPE::NEW_HERO_STATE, GetedHeroStateInfo>(EVENT_DEFINE::REFRESH_HERO_LIST),
    On<S2C_MESSAGE_TYPE::STAR_MAP_ACTIVATE_LIST, GetStarMapActivateList>(),
    On<S2C_MESSAGE_TYPE::BATTLE_SKILL_UPLEVEL, UpdateSkillWake>(EVENT_DEFINE::REFRESH_USER_BATTLE_SKILL),
    On<S2C_MESSAGE_TYPE::BATTLE_SKILL_AWAKEN, UpdateSkillWake>(EVENT_DEFINE::REFRESH_USER_BATTLE_SKILL),
    On<S2C_MESSAGE_TYPE::BATTLE_SKILL_ALL_MAP, GetAllSkillInfo>(EVENT_DEFINE::REFRESH_USER_BATTLE_SKILL),

    On<S2C_MESSAGE_TYPE::BATTLEPASS_INFO, &UserDBManager::SetBattlePass>(),
    On<S2C_MESSAGE_TYPE::BATTLEPASS_UPDATE_INFO, &UserDBManager::SetBattlePass>(),
    On<S2C_MESSAGE_TYPE::FIRST_RECHARGE_INFO, &UserDBManager::UpdateFirstExchargeInfo>(
        EVENT_DEFINE::REFRESH_FIRST_EXCHARGE),
    On<S2C_MESSAGE_TYPE::BATTLE_FIRST_RECHARGE_INFO, &UserDBManager::UpdateBattleFirstExchargeInfo>(),
    On<S2C_MESSAGE_TYPE::NEW_BOX_INFO, &UserDBManager::UpdateNewBoxInfo>(EVENT_DEFINE::REFRESH_NEW_BOX),
    On<S2C_MESSAGE_TYPE::DAILY_BOX_INFO, &UserDBManager::UpdateDailyBoxInfo>(EVENT_DEFINE::REFRESH_DAILY_BOX),
    On<S2C_MESSAGE_TYPE::LUCKY_BOX, UpdateLuckyBox>(),
    On<S2C_MESSAGE_TYPE::GET_EXPRESSION_INFO, &UserDBManager::UpdateEmojiConfig>(
        EVENT_DEFINE::EMOJI_CONFIG_UPDATE),
    On<S2C_MESSAGE_TYPE::GET_EXPRESSION_CONFIG_INFO, &UserDBManager::UpdateEmojiConfig>(
        EVENT_DEFINE::EMOJI_CONFIG_UPDATE),
};

}  // namespace

namespace features {
extern const Feature progress{.handlers = handlers};
}

}  // namespace game
