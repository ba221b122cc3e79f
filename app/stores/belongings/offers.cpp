#include "app/stores/belongings/offers.h"

#include "app/stores/lookups.h"
#include "app/stores/question.h"
#include "config/managers/lobby/pass_rules.h"
#include "net/messages/profile.h"

namespace game {

bool Offers::HasRewardCanReceive() const {
    const S2C_BattlePassSimpleInfo& own = user_battle_pass_info.simple_info;
    for (int32_t level = 0; level <= own.level; ++level) {
        if (!PassRules::IsTaken(own, level, own.is_senior)) return true;
    }
    return false;
}

void Offers::UpdateFirstExchargeInfo(const S2C_FirstRechargeInfo& info) {
    is_open_first_activity = true;
    has_bought = info.has_bought;
    login_days = info.login_days;
    recived_days = info.recived_days;
}
void Offers::UpdateBattleFirstExchargeInfo(const S2C_BattleFirstRechargeInfo& info) {
    battle_has_bought = info.battle_has_bought;
}
void Offers::UpdateNewBoxInfo(const S2C_NewBoxInfo& info) {
    newboxes.Clear();
    for (const S2C_SingleNewBoxInfo& box : info.infos) {
        if (box.id != -1) newboxes[box.id] = box.has_bought_times;
    }
}
void Offers::UpdateDailyBoxInfo(const S2C_DailyBox& info) {
    has_signed = info.has_signed;
    next_sign_day = info.next_sign_day;
    custom_hero_id = info.custom_hero_id;
}

void Offers::UpdateEmoji(const S2C_ExpressionPackage& package) {
    gve_shop_emoji_set.Clear();
    for (const int32_t id : package.expression_list) gve_shop_emoji_set.Add(id);
    pvp_shop_emoji_set.Clear();
    for (const int32_t id : package.pvp_expression_list) pvp_shop_emoji_set.Add(id);
}
void Offers::UpdateEmojiConfig(const S2C_UserExpressionInfo& info) {
    // What the player has chosen since is there already.
    if (Question::OnTheirWay(C2S_MESSAGE_TYPE::SET_EXPRESSION_INFO) > 0) return;
    // Whatever the server says of that: players always choose by hand.
    gve_emoji_config_is_manual = pvp_emoji_config_is_manual = true;
    gve_emoji_config_manual_list = info.gve_expression_config_info.manual_expression_list;
    gve_emoji_config_auto_list = info.gve_expression_config_info.automatic_expression_list;
    pvp_emoji_config_manual_list = info.pvp_expression_config_info.manual_expression_list;
    pvp_emoji_config_auto_list = info.pvp_expression_config_info.automatic_expression_list;
}

int32_t Offers::GetAdvertiseReceiveTimes(int32_t ad_type) const {
    return FieldOf(
        FindWith(getAdvertisInfoAll.advertise_info_all, &S2C_AdvertiseInfo::advertise_type, ad_type),
        &S2C_AdvertiseInfo::received_times);
}

}  // namespace game
