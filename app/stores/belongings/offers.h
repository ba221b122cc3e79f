#pragma once

#include <cstdint>
#include <vector>

#include "base/ordered_map.h"
#include "base/ordered_set.h"
#include "net/messages/account_records.h"
#include "net/messages/draws_records.h"
#include "net/messages/items_records.h"
#include "net/messages/profile_records.h"
#include "net/messages/recharge_records.h"

namespace game {

struct BattlePassSimpleInfo : S2C_BattlePassSimpleInfo {
    BattlePassSimpleInfo() { self_selected_hero = -1; }
    void SetData(const S2C_BattlePassSimpleInfo& info) {
        static_cast<S2C_BattlePassSimpleInfo&>(*this) = info;
    }
};
struct UserBattlePassVO {
    void SetData(const S2C_BattlePassInfo& info) { simple_info.SetData(info.simple_info); }

    BattlePassSimpleInfo simple_info;
};

using SingleLuckyBox = S2C_SingleLuckyBox;

struct OffersData {
    UserBattlePassVO user_battle_pass_info;

    // For those who pay for the first time.
    bool is_open_first_activity = false;
    bool has_bought = false;
    int32_t login_days = 0;
    std::vector<int32_t> recived_days;
    bool battle_has_bought = true;

    tolvi::OrderedMap<int32_t, int32_t> newboxes;  // times bought, by box
    bool has_signed = false;                       // today
    int32_t next_sign_day = 0;
    int32_t custom_hero_id = 0;

    tolvi::OrderedMap<int32_t, int64_t> gve_shop_gift_map;
    tolvi::OrderedMap<int32_t, int32_t> gve_shop_convert_map;
    tolvi::OrderedMap<int32_t, int32_t> home_show_cup_dict;

    // Expressions: those bought, and those at hand in a battle.
    tolvi::OrderedSet<int32_t> gve_shop_emoji_set;
    tolvi::OrderedSet<int32_t> pvp_shop_emoji_set;
    bool gve_emoji_config_is_manual = false;
    std::vector<int32_t> gve_emoji_config_manual_list;
    std::vector<int32_t> gve_emoji_config_auto_list;
    bool pvp_emoji_config_is_manual = false;
    std::vector<int32_t> pvp_emoji_config_manual_list;
    std::vector<int32_t> pvp_emoji_config_auto_list;

    int32_t card_package_limmit_level = 0;
    int32_t recommond_team_index = 0;
    bool is_jump_advip_out_battle = false;
};

// The battle pass, offers and boxes, and the expressions that players buy.
class Offers : public OffersData {
  public:
    void SetBattlePass(const S2C_BattlePassInfo& info) { user_battle_pass_info.SetData(info); }
    // Whether a reward of the battle pass waits for the player: those for everybody count until he has paid,
    // the others after that.
    bool HasRewardCanReceive() const;

    void UpdateFirstExchargeInfo(const S2C_FirstRechargeInfo& info);
    void UpdateBattleFirstExchargeInfo(const S2C_BattleFirstRechargeInfo& info);
    void UpdateNewBoxInfo(const S2C_NewBoxInfo& info);
    void UpdateDailyBoxInfo(const S2C_DailyBox& info);
    void UpdateLuckyBox(std::vector<SingleLuckyBox> boxes) { luckyBoxList = std::move(boxes); }
    const std::vector<SingleLuckyBox>& GetLuckyBoxList() const { return luckyBoxList; }

    void UpdateEmoji(const S2C_ExpressionPackage& package);
    void UpdateEmojiConfig(const S2C_UserExpressionInfo& info);
    // How often an advert of this type was rewarded.
    int32_t GetAdvertiseReceiveTimes(int32_t ad_type) const;

    S2C_GetAdvertiseInfoAll getAdvertisInfoAll;
    S2C_AdvertiseInfo battle_pass_ad_info;

  private:
    std::vector<SingleLuckyBox> luckyBoxList;
};

}  // namespace game
