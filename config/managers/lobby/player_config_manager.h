#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/player.h"

namespace game {

struct PlayerIndex {
    RowIndex<int32_t, TrophyConfigVO> trophy_dict;  // by index
    RowGroups<int32_t, TrophyConfigVO> trophy_map;  // by id: the levels of each trophy
    RowIndex<int32_t, IllustratedFettersVO> illustrated_fetters_dict;
    RowGroups<int32_t, LineupConfigVO> level_recommond_hero_dict;  // for battle levels
    std::vector<int32_t> loft_hero_skin_list;
    std::vector<int32_t> loft_ornament_list;

    void InitData(const PlayerConfigVO& table);
};

// What belongs to an account: its level, open functions, trophies, line-ups, the collection book and the
// loft. Lookups answer null, 0 or empty for what is not there, or as they tell.
class PlayerConfigManager : public tolvi::ManifestData<PlayerConfigManager, PlayerConfigVO, PlayerIndex> {
  public:
    const PlayerConfigVO& GetPlayerConfigVO() const { return Data(); }

    // Account levels count from 0; the last row serves higher ones.
    const PlayerUserExpConfigVO* GetUserLevelData(int32_t level) const {
        return NearestRow(Data().user_exp, level);
    }
    int32_t GetUserLevelUpNeedEXP(int32_t level) const {
        return FieldOf(GetUserLevelData(level), &PlayerUserExpConfigVO::user_exp);
    }
    int32_t GetUserLevelLimit() const {
        return FieldOf(LastRow(Data().user_exp), &PlayerUserExpConfigVO::user_level);
    }
    int32_t GetUserLevelNum() const { return static_cast<int32_t>(Data().user_exp.Count()); }
    // Whether it is the highest one.
    bool UserLevelLimit(int32_t level) const { return level >= GetUserLevelNum() - 1; }

    // A function that the table doesn't name is open, though it isn't shown. `tips` becomes the text key of
    // the reason why it is closed, or empty.
    bool GetIsShowFunction(int32_t type) const {
        return FieldOf(Data().open_function.Find(type), &OpenFunctionVO::is_open) == 1;
    }
    bool GetIsOpenFunction(int32_t type, int32_t level, std::string* tips = nullptr) const;
    bool GetOtherIsOpenFunction(int32_t type, int32_t level, std::string* tips = nullptr) const {
        return GetIsOpenFunction(type, level, tips);
    }
    bool GetIsChannelOpenFunction(int32_t type, int32_t level, std::string* tips = nullptr) const;
    const std::string& GetIsOpenFunctionTips(int32_t type) const {
        return FieldOf(Data().open_function.Find(type), &OpenFunctionVO::function_tips);
    }
    // The same for what the server opens, which may also ask for progress in the modes.
    bool GetIsOpenPvp(int32_t type, int32_t level, int32_t gve_level, int32_t pvp_rank_level,
                      std::string* tips = nullptr) const;
    const tolvi::RowMap<int32_t, ServerOpenFunctionConfigVO>& GetServerOpenFunction() const {
        return Data().server_open_function;
    }

    const tolvi::Rows<TrophyConfigVO>& GetTrophy() const { return Data().trophy; }
    const TrophyConfigVO* GetTrophyById(int32_t index) const { return Find(Lookup().trophy_dict, index); }
    // The first row of the trophy that is for this level or for all.
    const TrophyConfigVO* GetTrophyByIdAndLevel(int32_t id, int32_t level) const;
    const std::vector<const TrophyConfigVO*>& GetTrophyListById(int32_t id) const {
        return FindAll(Lookup().trophy_map, id);
    }
    const TrophyCaseVO* GetTrophyCaseByLevel(int32_t id, int32_t level) const {
        return FirstWhere(Data().trophy_case, &TrophyCaseVO::id, id, &TrophyCaseVO::level, level);
    }
    const AchievementTitleVO* GetTitleVO(int32_t id) const { return Required(Data().achievement_title, id); }

    int32_t GetWeelyLimitGold() const { return Data().weekly_limit_gold_num; }
    int32_t GetWeelyLimitExp() const { return Data().weekly_limit_exp_num; }
    const DailyTaskExpVO* GetDailyTaskExp(int32_t level) const {
        return Required(Data().daily_task_exp, level);
    }

    const tolvi::Rows<UserAvatarConfigVO>& GetUserAvatars() const { return Data().user_avatar; }
    // By its place in the table.
    const UserAvatarConfigVO* GetUserAvatarById(int32_t id) const { return Required(Data().user_avatar, id); }
    const tolvi::Rows<UserCoverConfigVO>& GetUserCovers() const { return Data().user_cover; }
    // The picture of who has chosen none.
    const std::string& UsualCover() const {
        return FieldOf(RowAt(GetUserCovers(), 0), &UserCoverConfigVO::icon);
    }
    const tolvi::Rows<CustomerReviewVO>& GetCustomerReview() const { return Data().customer_review; }

    const tolvi::Rows<LineupConfigVO>& GetLineup() const { return Data().lineup; }
    // From line-up 1.
    const LineupConfigVO* GetLineupByID(int32_t id) const { return RowAt(Data().lineup, id - 1); }
    const std::vector<const LineupConfigVO*>& TryGetRecommondHeroByLevel(int32_t battle_level) const {
        return FindAll(Lookup().level_recommond_hero_dict, battle_level);
    }
    const LineupEquipsVO* GetLineupEquips(int32_t hero_id) const {
        return Data().lineup_equips.Find(hero_id);
    }
    // The most that the cooldown of a skill can be reduced by; 1 is all of it.
    engine::Fixed GetSkillCDLimit() const { return Data().cd_limit; }
    int32_t GetDefaultPetId() const { return Data().default_pet_id; }

    const tolvi::Rows<IllustratedConfigVO>& GetIllustrated() const { return Data().illustrated; }
    int32_t GetIllustratedMaxID() const {
        return FieldOf(LastRow(Data().illustrated), &IllustratedConfigVO::id);
    }
    // By its place in the table.
    const IllustratedConfigVO* GetIllustratedByID(int32_t id) const {
        return Required(Data().illustrated, id);
    }
    const IllustratedExpConfigVO* GetIllustratedExp(int32_t type, int32_t colour) const {
        return FirstWhere(Data().illustrated_exp, &IllustratedExpConfigVO::type, type,
                          &IllustratedExpConfigVO::colour, colour);
    }
    const tolvi::Rows<IllustratedFettersVO>& GetIllustratedFetters() const {
        return Data().illustrated_fetters;
    }
    const IllustratedFettersVO* GetIllustratedFettersVO(int32_t id) const {
        return Find(Lookup().illustrated_fetters_dict, id);
    }

    const std::vector<int32_t>& GetLoftHeroSkinList() const { return Lookup().loft_hero_skin_list; }
    const std::vector<int32_t>& GetLoftOrnament() const { return Lookup().loft_ornament_list; }
    const LoftConfigVO* TryGetLoftConfigVO(int32_t id) const { return Data().loft.Find(id); }
    const tolvi::Rows<LoftLevelVO>& GetLoftLevels() const { return Data().loft_level; }
    const tolvi::Rows<LoftExpVO>& GetLoftExps() const { return Data().loft_exp; }
    // From level 1.
    const LoftLevelVO* GetLoftLevelVO(int32_t level) const { return Required(Data().loft_level, level - 1); }
    int32_t GetLoftLevelByExp(int64_t exp) const;
    int32_t GetLoftMaxLevel() const { return FieldOf(LastRow(Data().loft_level), &LoftLevelVO::level); }
    std::vector<const LoftGroupVO*> GetLoftGroupByType(int32_t type) const {
        return AllWhere(Data().loft_group, &LoftGroupVO::type, type);
    }
};

}  // namespace game
