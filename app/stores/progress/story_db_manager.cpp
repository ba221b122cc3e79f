#include "app/stores/progress/story_db_manager.h"

#include <algorithm>

#include "app/stores/player/function_opening.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "config/constants/privileges.h"
#include "config/managers/items/shop_config_manager.h"
#include "net/messages/story.h"

namespace game {

namespace {

using Chapters = std::vector<S2C_StoryChapterInfo>;

constexpr int32_t cards_with_speed[] = {0, 7};

int32_t NobleLevel() {
    return Store<UserCurrentDBVO>().noble_level;
}
int32_t Privilege(int32_t kind) {
    return ShopConfigManager::Instance().GetNoblePrivilege(NobleLevel(), kind);
}

bool HasStoryLevel(const S2C_StoryChapterInfo& chapter, int32_t level) {
    return std::count(chapter.levels.begin(), chapter.levels.end(), level) > 0;
}
const S2C_StoryChapterInfo* FindChapter(const Chapters& chapters, int32_t id) {
    const auto found =
        std::find_if(chapters.begin(), chapters.end(),
                     [&](const S2C_StoryChapterInfo& chapter) { return chapter.chapter == id; });
    return found == chapters.end() ? nullptr : &*found;
}
const S2C_StoryChapterInfo* FindChapterWith(const Chapters& chapters, int32_t level) {
    const auto found =
        std::find_if(chapters.begin(), chapters.end(),
                     [&](const S2C_StoryChapterInfo& chapter) { return HasStoryLevel(chapter, level); });
    return found == chapters.end() ? nullptr : &*found;
}

}  // namespace

void StoryDBManager::UpdateStoryInfo(const S2C_StoryInfos& story) {
    infos = story;
    EVENT_DEFINE::STORY_REFRESH_DATA.Raise();
}

void StoryDBManager::Clear() {
    infos = {};
    vipInfo = {};
}

void StoryDBManager::SendSweep(int32_t chapter, int32_t level) {
    Server::Send(C2S_MESSAGE_TYPE::STORY_PASS_LEVEL, {.chapter = chapter, .level = level});
    isSweep = true;
}

void StoryDBManager::SendIntoBattle(int32_t level) const {
    BattleReadyManager::Instance().battle_level = level;
    EVENT_DEFINE::STORY_INTO_BATTLE.Raise();
}

// ---- levels

bool StoryDBManager::StoryIsOpenLevel(int32_t chapter, int32_t level) const {
    const S2C_StoryChapterInfo* open = FindChapter(infos.unlocked_infos, chapter);
    return open && HasStoryLevel(*open, level);
}
bool StoryDBManager::StoryIsPassLevel(int32_t chapter, int32_t level) const {
    const S2C_StoryChapterInfo* passed = FindChapter(infos.passed_infos, chapter);
    return passed && HasStoryLevel(*passed, level);
}
bool StoryDBManager::StoryIsOpenLevel(int32_t level) const {
    return FindChapterWith(infos.unlocked_infos, level);
}
bool StoryDBManager::StoryIsPassLevel(int32_t level) const {
    return FindChapterWith(infos.passed_infos, level);
}

int32_t StoryDBManager::GetStoryMaxLevel() const {
    const bool has_levels = !infos.unlocked_infos.empty() && !infos.unlocked_infos.back().levels.empty();
    return has_levels ? infos.unlocked_infos.back().levels.back() : 0;
}
int32_t StoryDBManager::GetStoryMaxChapter() const {
    if (infos.unlocked_infos.empty()) return 0;
    return std::min(Store<FunctionOpening>().story_open_max_chapter, infos.unlocked_infos.back().chapter);
}
int32_t StoryDBManager::GetStoryMinChapter() const {
    return infos.unlocked_infos.empty() ? 0 : infos.unlocked_infos.front().chapter;
}
int32_t StoryDBManager::GetChapterByLevel(int32_t level) const {
    const S2C_StoryChapterInfo* chapter = FindChapterWith(infos.unlocked_infos, level);
    return chapter ? chapter->chapter : -1;
}
int32_t StoryDBManager::GetMaxOpenLevelByChapter(int32_t chapter) const {
    const S2C_StoryChapterInfo* open = FindChapter(infos.unlocked_infos, chapter);
    return open && !open->levels.empty() ? open->levels.back() : -1;
}
int32_t StoryDBManager::GetStartLevelByChapter(int32_t chapter, int32_t current_level) const {
    const S2C_StoryChapterInfo* open = FindChapter(infos.unlocked_infos, chapter);
    if (!open || open->levels.empty()) return -1;
    return HasStoryLevel(*open, current_level) ? current_level : open->levels.front();
}

// ---- what the player has paid for

int32_t StoryDBManager::GetTopMaxStamina() const {
    return Store<UserCurrentDBVO>().story_stamina_topmax;
}
int32_t StoryDBManager::GetMaxStamina() const {
    return Store<UserCurrentDBVO>().story_stamina_max + Privilege(ForNobles::stamina);
}
int32_t StoryDBManager::GetBuyStaminaMaxCount() const {
    return Store<UserCurrentDBVO>().story_stamina_buy_init_count + Privilege(ForNobles::stamina_purchases);
}
int32_t StoryDBManager::GetNoblelevelByBuyStaminaCountUp() const {
    return ShopConfigManager::Instance().GetNobleLevelWithMore(NobleLevel(), ForNobles::stamina_purchases);
}
bool StoryDBManager::IsCanPassFight() const {
    return Privilege(ForNobles::skipped_battles) != 0;
}
int32_t StoryDBManager::GetNoblelevelByPassFight() const {
    return ShopConfigManager::Instance().GetNobleLevelWithMore(NobleLevel(), ForNobles::skipped_battles);
}

const S2CVipInfo* StoryDBManager::GetVipInfoByType(int32_t type) const {
    const auto found = std::find_if(vipInfo.vip_infos.begin(), vipInfo.vip_infos.end(),
                                    [&](const S2CVipInfo& card) { return card.type == type; });
    return found == vipInfo.vip_infos.end() ? nullptr : &*found;
}
bool StoryDBManager::IsSpeedSold() {
    return std::ranges::any_of(cards_with_speed,
                               [](int32_t id) { return ShopConfigManager::Instance().GetVipCardVO(id); });
}
bool StoryDBManager::IsCanSpeed() const {
    constexpr int64_t never = -1;
    return std::any_of(std::begin(cards_with_speed), std::end(cards_with_speed), [&](int32_t id) {
        const VipCardShopVO* shown = ShopConfigManager::Instance().GetVipCardVO(id);
        if (!shown || shown->vip_type.empty()) return false;
        const S2CVipInfo* card = GetVipInfoByType(shown->vip_type.front());
        return card && (card->expire_time == never || card->expire_time > Server::Now());
    });
}

}  // namespace game
