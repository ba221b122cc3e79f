/*
 * Tells which levels of the co-operative and endless modes are open, passed or next to each other.
 * SetGveLevelInfo takes in what the server sends, has the chapters set anew, raises the red dot
 * marks, saves them and then tells listeners. Open levels are read from the server's data kept
 * here, while passed co-operative levels and the chapters come from the shared UserCurrentDBVO.
 */
#include "app/stores/progress/campaign_progress.h"

#include "app/stores/belongings/offers.h"
#include "app/stores/lookups.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_levels.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/progress/pvp_ranks.h"
#include "app/stores/store.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "battle/tutorials/battle_tutorial_manager.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"

namespace game {

namespace {

UserCurrentDBVO& User() {
    return Store<UserCurrentDBVO>();
}
const LevelInfo* LevelOf(int32_t level) {
    return LevelCampaignConfigManager::Instance().GetLevelInfo(level);
}

}  // namespace

void CampaignProgress::SetGveLevelInfo(const S2C_GVEInfo& info) {
    gveLevelInfo = info;
    IsOpenSpecialChannel = info.guide_level_open;
    BattleTutorialManager::Instance().is_special_channel = IsOpenSpecialChannel;
    TutorialDBManager::Instance().CheckVerData();
    // Reads IsOpenSpecialChannel by way of IsHasPrologue, so the flag must be set before this.
    SetPrologueChapter();

    // The marks only rise: with 3 marked, an open chapter 4 makes it 4, while -1 for no open
    // chapter leaves 3.
    newChpater_Redpoint() = std::max(newChpater_Redpoint(), User().OpenMaxChapter(false));
    newChpater_Redpointhall() = std::max(newChpater_Redpointhall(), User().OpenMaxChapter(true));
    SaveGveData();
    // Raised last, so that listeners find the chapters and marks already up to date.
    EVENT_DEFINE::GVE_INFO_UPDATA.Raise();
}

void CampaignProgress::SetSecretRoomInfo(const S2C_EndlessGVERoomInfo& room) {
    // The whole record is replaced, so no key of the room before stays behind.
    secret_room_info = {
        .room_id = room.room_id,
        .room_name = room.room_name,
        .level = room.level,
        .room_leader_session_id = room.room_leader_session_id,
        .select_apply_flag = room.select_apply_flag,
        .mainland_level = room.mainland_level,
        .index_to_key_info = {},
    };
    for (const auto& [index, key] : room.index_to_key_info) {
        // A key names its holder by session_id only; the name comes from the room's list of
        // players.
        const S2C_RoomPlayerInfo* holder =
            FindWith(room.player_state_list, &S2C_RoomPlayerInfo::session_id, key.session_id);
        secret_room_info.index_to_key_info.Add(
            index, {key.session_id, key.goods_uid, key.goods_id, FieldOf(holder, &S2C_RoomPlayerInfo::name),
                    key.straight_entry_ids, key.burden_entry_ids});
    }
    EVENT_DEFINE::ENDLESS_GET_SECRET_ROOM_INFO.Raise();
}

void CampaignProgress::ResetGve() {
    // current_GveData_List, and with it currentSelectLevel, keeps its values here.
    isHall = false;
    isGuildToRank = false;
    currentSelectChapter = -1;
    Store<Offers>().is_open_first_activity = false;
}

void CampaignProgress::SetPrologueChapter() {
    const bool has_prologue = IsHasPrologue();
    // initChapter and the chapters are set from the same answer, so that they agree on whether the
    // prologue is there.
    initChapter = has_prologue ? 0 : 1;
    User().SetAllChapter(has_prologue);
}
bool CampaignProgress::IsPassPrologue() const {
    // An end of 0 means no prologue, which counts as passed. Otherwise the last level alone
    // decides.
    return User().prologueLevelEndID == 0 || GveIsPassLevel(User().prologueLevelEndID);
}
bool CampaignProgress::IsHasPrologue() const {
    return IsOpenSpecialChannel && !User().prologue_chapterDic.Empty() && !IsPassPrologue();
}
int32_t CampaignProgress::GetNextPrologueLevel() const {
    // Once the last level is passed this gives 0, even if an earlier one was left out.
    if (!IsHasPrologue()) return 0;
    for (const auto& [id, chapter] : User().prologue_chapterDic) {
        for (const LevelOpenData& level : chapter.levelList) {
            if (!GveIsPassLevel(level.levelID)) return level.levelID;
        }
    }
    return 0;
}

bool CampaignProgress::GveIsOpenLevel(int32_t level) const {
    return IsOpenLevel(gveLevelInfo.unlock_gve_level, level);
}
bool CampaignProgress::GveIsPassLevel(int32_t level) const {
    return User().IsPassLevel(level);
}
bool CampaignProgress::isPassLevelByChapterAndIndex(int32_t chapter, int32_t index) const {
    // index counts from 1 and the list from 0, so IsOpenStory, with 1 and 10, asks for item 9 of
    // chapter 1.
    const std::vector<LevelOpenData>& levels =
        FieldOf(User().all_chapterDic.Find(chapter), &ChapterInfo::levelList);
    // An unknown level has no number, and isn't passed.
    return GveIsPassLevel(ItemAt(levels, index - 1).levelID);
}
bool CampaignProgress::IsRankLevelOpenGve() const {
    // INT32_MIN as the fallback lets every rank through when there is no such setting.
    return Store<PvpRanks>().MaxRankLevel() >= SettingOr(SYSTEMCONFIG_ID::GVEOPEN_PVPPOINT, INT32_MIN);
}

const Chapters& CampaignProgress::GetChapters(bool is_has_prologue) const {
    return is_has_prologue ? User().all_chapterDic : User().gve_chapterDic;
}
std::optional<ChapterInfo> CampaignProgress::GetChapterInfo(int32_t chapter, bool is_has_week) const {
    const ChapterInfo* found = User().all_chapterDic.Find(chapter);
    if (!found) return std::nullopt;
    // The list that was asked for goes into levelList, so callers read the same field either way;
    // levelWeekList stays empty in this copy.
    return ChapterInfo{
        .chapterID = found->chapterID,
        .levelList = is_has_week ? found->levelWeekList : found->levelList,
        .hallLevelList = found->hallLevelList,
        .levelWeekList = {},
    };
}

int32_t CampaignProgress::GetNextLevel(int32_t level) const {
    return GetNeighbour(level, Towards::Next);
}
int32_t CampaignProgress::GetPreviousLevel(int32_t level) const {
    return GetNeighbour(level, Towards::Previous);
}
// With levels 7, 8, 9 in chapter 1 and 10, 11 in chapter 2, the next after 8 is 9 and after 9 is
// 10, and the one before 10 is 9. Without a chapter 3, the next after 11 is 11 itself.
int32_t CampaignProgress::GetNeighbour(int32_t level, Towards direction) const {
    const auto levels_of = [](int32_t chapter) -> const std::vector<LevelOpenData>& {
        return FieldOf(User().all_chapterDic.Find(chapter), &ChapterInfo::levelList);
    };
    // Holds for both directions. If chapter 1 has no levels, 0 is looked up like any other number.
    if (level == 0 && !levels_of(1).empty()) return levels_of(1).front().levelID;

    const LevelInfo* info = LevelOf(level);
    if (!info || Is(info, GVELevelType::HALL)) return -1;
    const std::vector<LevelOpenData>& levels = levels_of(info->chapter);
    const LevelOpenData* present = FindWith(levels, &LevelOpenData::levelID, level);
    // The tables may know a level that its chapter's levelList lacks, such as one of the weekly
    // challenge.
    if (!present) return -1;

    const bool is_next = direction == Towards::Next;
    // present points into levels itself, so it can be compared with the ends and moved by one.
    // That needs levels_of to return a reference, not a copy.
    if (present != (is_next ? &levels.back() : &levels.front()))
        return (present + (is_next ? 1 : -1))->levelID;
    const std::vector<LevelOpenData>& beyond = levels_of(info->chapter + (is_next ? 1 : -1));
    // Only the chapter with the adjoining number is tried; when that has no levels, the way ends
    // here.
    if (beyond.empty()) return level;
    return (is_next ? beyond.front() : beyond.back()).levelID;
}

int32_t CampaignProgress::GetGveMaxOpenLevel(LevelKinds kinds) const {
    return MaxGveLevel(kinds, [this](int32_t level) { return GveIsOpenLevel(level); });
}
int32_t CampaignProgress::GetGveMaxPassLevel() const {
    // Levels of the weekly challenge count here, those of the hall don't.
    return User().GetGveMaxPassLevel(LevelKinds::WithoutHall);
}
bool CampaignProgress::isUseGveSelectGuide() const {
    const std::vector<int32_t>& levels = User().gve_select_guide_level;
    // True while at least one of these levels is still closed. An empty list gives false, as
    // all_of holds for it.
    return !std::all_of(levels.begin(), levels.end(),
                        [this](int32_t level) { return GveIsOpenLevel(level); });
}

bool CampaignProgress::IsHasHallByChapter(int32_t chapter) const {
    return !FieldOf(User().all_chapterDic.Find(chapter), &ChapterInfo::hallLevelList).empty();
}
bool CampaignProgress::IsOpenHallByChapter(int32_t chapter) const {
    const std::vector<LevelOpenData>& levels =
        FieldOf(User().all_chapterDic.Find(chapter), &ChapterInfo::hallLevelList);
    // The first level of the hall decides for the whole hall; the check for an empty list has to
    // come before front().
    return !levels.empty() && GveIsOpenLevel(levels.front().levelID);
}
bool CampaignProgress::IsShowHallOpenTips(int32_t chapter) const {
    return IsOpenHallByChapter(chapter) &&
           !TutorialDBManager::Instance().IsFinishGroup(TutorialType::HALL_TIPS, chapter);
}

bool CampaignProgress::IsOpenEndless() const {
    const EndlessLevelInfo* first = RowAt(EndlessLevelCampaignConfigManager::Instance().GetLevelInfos(), 0);
    // The first row of the table stands for the whole mode, and an empty table leaves it closed.
    return first && EndlessIsOpenLevel(first->level);
}
bool CampaignProgress::IsShowEndlessOpenTips(int32_t level) const {
    // level only picks the tutorial group; whether the mode is open doesn't depend on it.
    return IsOpenEndless() && !TutorialDBManager::Instance().IsFinishGroup(TutorialType::ENDLESS, level);
}
bool CampaignProgress::EndlessIsOpenLevel(int32_t level) const {
    return IsOpenLevel(endlessInfo.unlock_level, level);
}
bool CampaignProgress::EndlessIsPassLevel(int32_t level) const {
    // IsOpenLevel just looks a level up in a set, so it serves for the passed ones as well.
    return IsOpenLevel(endlessInfo.passed_level, level);
}
int32_t CampaignProgress::EndlessGetMaxWave(int32_t level) const {
    return ValueOf(endlessInfo.level_to_recevied_wave, level);
}
int32_t CampaignProgress::EndlessSweepTimes(int32_t level) const {
    return ValueOf(endlessInfo.level_to_sweep_info, level);
}
int32_t CampaignProgress::EndlessSinglePassWave(int32_t level) const {
    return ValueOf(endlessInfo.level_to_stage_info, level);
}
int32_t CampaignProgress::EndlessGetMainLandExp(int32_t endless_level) const {
    // level_infos is a list of records, so it's searched by level, unlike the maps above.
    return FieldOf(FindWith(endlessInfo.level_infos, &S2C_GVELevelInfo::level, endless_level),
                   &S2C_GVELevelInfo::total_mainland_exp);
}

}  // namespace game
