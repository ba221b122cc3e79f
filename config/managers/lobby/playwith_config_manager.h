#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/ordered_map.h"
#include "base/storage/manifest_data.h"
#include "config/constants/adorn_type.h"
#include "config/managers/lookup.h"
#include "config/records/play_with.h"

namespace game {

// The ornaments of players; and the service by which players hire others to play with them. Without a remark,
// an id is the place of the row in its list.
class PlaywithConfigManager : public tolvi::ManifestData<PlaywithConfigManager, PlayWithConfigVO> {
  public:
    const PlayWithOrnament* GetPlayWithOrnament(int32_t id) const {
        return Required(Data().play_with_ornament, id);
    }
    std::vector<const PlayWithOrnament*> GetPlayWithOrnamentListByType(ADORN_TYPE type) const {
        return AllWhere(Data().play_with_ornament, &PlayWithOrnament::ornament_type,
                        static_cast<int32_t>(type));
    }
    // The background of a player's chat messages, given the ornaments that the player wears by type.
    const std::string& GetChatBgByType(const tolvi::OrderedMap<int32_t, int32_t>& worn) const {
        const int32_t* id = worn.Find(static_cast<int32_t>(ADORN_TYPE::CHAT));
        return FieldOf(id ? GetPlayWithOrnament(*id) : nullptr, &PlayWithOrnament::effect);
    }

    const tolvi::Rows<PlayWithPrice>& GetPrice() const { return Data().play_with_price; }
    const PlayWithPrice* GetPrice(int32_t id) const { return Required(Data().play_with_price, id); }
    const tolvi::Rows<PlayWithDiscount>& GetDiscounts() const { return Data().play_with_discount; }
    const tolvi::Rows<PlayWithPreferential>& GetPreferentials() const {
        return Data().play_with_preferential;
    }
    const tolvi::Rows<PlayWithCoupon>& GetCoupons() const { return Data().play_with_coupon; }
    // By its own id.
    const PlayWithCoupon* GetCouponById(int32_t id) const {
        return FirstWhere(Data().play_with_coupon, &PlayWithCoupon::id, id);
    }

    const tolvi::Rows<PlayWithTrait>& GetTrait() const { return Data().play_with_trait; }
    // Reviews stand behind the five traits.
    const PlayWithTrait* GetReviewById(int32_t id) const { return Required(Data().play_with_trait, id + 5); }
    const tolvi::Rows<PlayWithLineup>& GetLineup() const { return Data().play_with_lineup; }
    const tolvi::Rows<PlayWithAppeal>& GetAppeal() const { return Data().play_with_appeal; }
    const tolvi::Rows<PlayWithLabel>& GetLabels() const { return Data().play_with_label; }

    const tolvi::Rows<PlayWithTask>& GetDailyTasks() const { return Data().play_with_dailytask; }
    const PlayWithTask* GetDailyTask(int32_t id) const { return Required(Data().play_with_dailytask, id); }
    const tolvi::Rows<PlayWithTask>& GetWeeklyTasks() const { return Data().play_with_weeklytask; }
    const PlayWithTask* GetWeeklyTask(int32_t id) const { return Required(Data().play_with_weeklytask, id); }
    const tolvi::Rows<PlayWithQuestion>& GetQuestions() const { return Data().play_with_question; }
    const PlayWithQuestion* GetQuestionsById(int32_t id) const {
        return Required(Data().play_with_question, id);
    }
    const tolvi::Rows<PlayWithWeekrank>& GetWeekranks() const { return Data().play_with_weekrank; }
    const PlayWithPvprank* GetPvpRank(int32_t level) const {
        return Required(Data().play_with_pvprank, level);
    }
    const tolvi::Rows<PlayWithPerformance>& GetPerformances() const { return Data().play_with_performance; }
    const tolvi::Rows<PlayWithConvert>& GetPlayWithConvert() const { return Data().play_with_convert; }

    int32_t ExchangeRate() const { return Data().exchange_rate; }
    int32_t GetPlatformfeeRatio() const { return Data().platformfee_ratio; }
    int32_t GetMaxWaitTime() const { return Data().refund_forboss; }
    int32_t GetAutoPraiseTime() const { return Data().auto_praise; }
    int32_t GetAutoPraiseAfterConfirmTime() const { return Data().auto_praise_after_confirm; }
    // An order can be commented and refunded for the same time.
    int32_t GetCommentsOperationTime() const { return Data().comments_operation; }
    int32_t GetMaxRefundTime() const { return Data().comments_operation; }
    int32_t GetDefaultRefundTime() const { return Data().default_refund; }
    int32_t GetMaxRefunddefaultTime() const { return Data().default_refund; }
    int32_t GetMaxRefundAppealTime() const { return Data().refund_appeal; }
    int32_t GetPlayWithCounterclaimTime() const { return Data().play_with_counterclaim; }
};

}  // namespace game
