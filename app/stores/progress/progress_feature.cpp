#include "app/chat/chat_data_manager.h"
#include "app/feature.h"
#include "app/states/current_state.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/belongings/offers.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/player/held_records.h"
#include "app/stores/player/pop_up_queue.h"
#include "app/stores/progress/battle_editor_db_manager.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/progress/pvp_ranks.h"
#include "app/stores/progress/replay_db_manager.h"
#include "app/stores/progress/story_db_manager.h"
#include "app/stores/store.h"
#include "app/tutorials/guide_manager.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "net/messages/draws.h"
#include "net/messages/endless.h"
#include "net/messages/gve.h"
#include "net/messages/heroes.h"
#include "net/messages/profile.h"
#include "net/messages/pvp.h"
#include "net/messages/raid_alone.h"
#include "net/messages/recharge.h"
#include "net/messages/story.h"

namespace game {

namespace {

void GetGveData(const S2C_GVEInfo& data) {
    Store<CampaignProgress>().SetGveLevelInfo(data);
    ChatDataManager::Instance().TryInit(ChatDataManager::LEVELS);
}

void GetEndlessData(const S2C_EGVEAlchemyInfo& data) {
    constexpr int32_t opened = 1;
    Store<CampaignProgress>().SetEndlessInfo(data);
    if (Store<CampaignProgress>().IsShowEndlessOpenTips(opened))
        Store<PopUpQueue>().AddAnyPop({.pop_type = AnyUpPop_Type::ENDLESS_OPEN, .pop_value = opened});
}

void UpdateStoryInfo(const S2C_StoryInfos& data) {
    StoryDBManager::Instance().UpdateStoryInfo(data);
}
void UpdateStorySweep(const S2C_StoryPassLevel& data) {
    StoryDBManager::Instance().infos.used_stamina = data.used_stamina;
}

void GettedRankInfo(const S2C_PVPRankInfo& data) {
    // The settlement tells of new ranks itself.
    if (!CurrentState::Is("GAME_STATE_PVP_SETTLEMENT")) Store<PvpRanks>().SetPvpRankInfo(data);
    Store<HeldRecords>().getPVPRankInfo = data;
}

void KeepRaidProgress(const S2C_RaidProgress& told) {
    Store<S2C_RaidProgress>() = told;
}

void UpdateSkillWake(const S2C_BattleSkillInfo& data) {
    Store<PetCollection>().UpdateBattleSkill(data.map);
}
void GetAllSkillInfo(const S2C_BattleSkillInfoShow& skills) {
    Store<PetCollection>().UpdateActivePetSkill(skills.now_skill_id);
    Store<PetCollection>().UpdatePetBattleSkill(skills.map);
}

void GetedHeroStateInfo(const S2C_NewHeroState& data) {
    Store<HeroCollection>().heroStateInfo.UpdateNewHeroStateInfo(data);
}
void GetStarMapActivateList(const S2C_MapHolder& data) {
    Store<HeroCollection>().UpdateStarMapActivateList(data.map);
}

void UpdateLuckyBox(const S2C_LuckyBox& data) {
    Store<Offers>().UpdateLuckyBox(data.boxes);
    EVENT_DEFINE::LUCKY_BOX_UPDATE.Raise();
    if (GuideManager::Instance().isRuning()) EVENT_DEFINE::GUIDE_CHANGE_LUCKYBOX.Raise();
}

constexpr MessageHandler handlers[] = {
    On<S2C_MESSAGE_TYPE::GVE_INFO, GetGveData>(),
    On<S2C_MESSAGE_TYPE::GET_ALCHEMY_INFO, GetEndlessData>(EVENT_DEFINE::ENDLESS_UPDATA),
    On<S2C_MESSAGE_TYPE::STORY_INFO, UpdateStoryInfo>(),
    On<S2C_MESSAGE_TYPE::STORY_CHALLENGE_RESULT, UpdateStoryInfo>(),
    On<S2C_MESSAGE_TYPE::BUY_STORY_STAMINA, UpdateStoryInfo>(EVENT_DEFINE::STORY_STAMINA_BOUGHT),
    On<S2C_MESSAGE_TYPE::STORY_PASS_LEVEL, UpdateStorySweep>(EVENT_DEFINE::STORY_SWEEP_REFRESH_DATA),

    On<S2C_MESSAGE_TYPE::RAID_PROGRESS, KeepRaidProgress>(EVENT_DEFINE::RAID_PROGRESS_UPDATE),

    On<S2C_MESSAGE_TYPE::PVP_GET_RANK_INFO, GettedRankInfo>(EVENT_DEFINE::REFRESF_PVP_RANK),
    On<S2C_MESSAGE_TYPE::PVP_GET_SEASON_HEROES, &HeroCollection::UpdateSeasonHeroes>(),
    On<S2C_MESSAGE_TYPE::NEW_HERO_STATE, GetedHeroStateInfo>(EVENT_DEFINE::REFRESH_HERO_LIST),
    On<S2C_MESSAGE_TYPE::STAR_MAP_ACTIVATE_LIST, GetStarMapActivateList>(),
    On<S2C_MESSAGE_TYPE::BATTLE_SKILL_UPLEVEL, UpdateSkillWake>(EVENT_DEFINE::REFRESH_USER_BATTLE_SKILL),
    On<S2C_MESSAGE_TYPE::BATTLE_SKILL_AWAKEN, UpdateSkillWake>(EVENT_DEFINE::REFRESH_USER_BATTLE_SKILL),
    On<S2C_MESSAGE_TYPE::BATTLE_SKILL_ALL_MAP, GetAllSkillInfo>(EVENT_DEFINE::REFRESH_USER_BATTLE_SKILL),

    On<S2C_MESSAGE_TYPE::FIRST_RECHARGE_INFO, &Offers::UpdateFirstExchargeInfo>(
        EVENT_DEFINE::REFRESH_FIRST_EXCHARGE),
    On<S2C_MESSAGE_TYPE::BATTLE_FIRST_RECHARGE_INFO, &Offers::UpdateBattleFirstExchargeInfo>(),
    On<S2C_MESSAGE_TYPE::NEW_BOX_INFO, &Offers::UpdateNewBoxInfo>(EVENT_DEFINE::REFRESH_NEW_BOX),
    On<S2C_MESSAGE_TYPE::DAILY_BOX_INFO, &Offers::UpdateDailyBoxInfo>(EVENT_DEFINE::REFRESH_DAILY_BOX),
    On<S2C_MESSAGE_TYPE::LUCKY_BOX, UpdateLuckyBox>(),
    On<S2C_MESSAGE_TYPE::GET_EXPRESSION_INFO, &Offers::UpdateEmojiConfig>(EVENT_DEFINE::EMOJI_CONFIG_UPDATE),
    On<S2C_MESSAGE_TYPE::GET_EXPRESSION_CONFIG_INFO, &Offers::UpdateEmojiConfig>(
        EVENT_DEFINE::EMOJI_CONFIG_UPDATE),
};

constexpr StoreRow stores[] = {
    StoreOf<CampaignProgress, CampaignProgressData>(),
    {.each_login = [] { Store<CampaignProgress>().LoadGveData(); }},
    StoreOf<PvpRanks, PvpRanksData>(),
    StoreOf<StoryDBManager>(),
    {.each_login = [] { Store<StoryDBManager>().Clear(); }},
    StoreOf<BattleReadyManager>(),
    {.each_login = [] { Store<BattleReadyManager>().room_id = -1; }},
    StoreOf<S2C_RaidProgress>(),
    StoreOf<ReplayDBManager>(),
    StoreOf<BattleEditorDBManager>(),
};

}  // namespace

namespace features {
extern const Feature progress{.handlers = handlers, .stores = stores};
}

}  // namespace game
