/*
 * Answers questions about payments and rewards out of the shop table and serves as the base of
 * ShopConfigManager. Most getters read Data() directly; those by group, error type or hero level
 * go through the PurchaseIndex that is built from the same table. Singular lookups give a pointer
 * into the table, while lists are either references to shared data or new vectors of such
 * pointers. Noble levels and daily boxes count from 1 and are shifted to rows here. Privileges are
 * searched by type in the .cpp file.
 */
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/items/shop_index.h"
#include "config/managers/lookup.h"
#include "config/records/shop.h"

namespace game {

// Enough of a declaration for the template argument below; the full class derives from
// ShopPurchases and so can only come later.
class ShopConfigManager;

// What ShopConfigManager knows of payments and of what they bring: VIP cards, noble levels, gifts and boxes,
// festival rewards, exchanges and hero privileges.
class ShopPurchases : public tolvi::ManifestData<ShopConfigManager, ShopConfigVO, ShopIndex> {
  public:
    // Whether a message of this type tells that a purchase failed.
    bool HasMessageError(int32_t message_error_type) const {
        return Purchases().by_error_message.Has(message_error_type);
    }
    // Load passes this list to the message decoder, so it must hold the same types that
    // HasMessageError knows; both read one index.
    const std::vector<int32_t>& GetMoneyMessageErrorList() const {
        return Purchases().by_error_message.Keys();
    }
    // Searches by the key of the table, not by error_message_id as HasMessageError does, so the
    // two numbers are not interchangeable.
    const MoneyMessageVO* GetMoneyMessageVO(int32_t type) const { return Data().money_message.Find(type); }

    // Products, by the id that is paid with.
    const VipShopVO* GetVipShopVO(std::string_view shop_id) const { return Data().money.Find(shop_id); }
    // The keys are the shop ids that GetVipShopVO takes.
    const tolvi::RowMap<std::string, VipShopVO>& GetVipShopList() const { return Data().money; }
    // Null for a product without a discount. The first row with this id counts.
    const PayIdDiscountVO* GetDiscountVO(std::string_view pay_id) const {
        return FirstWhere(Data().pay_id_discount, &PayIdDiscountVO::pay_id, pay_id);
    }
    const OtherPayIdVO* GetOtherPayInfoById(std::string_view pay_id) const {
        return Required(Data().other_pay_id, pay_id);
    }
    // Read from first_pay_reward; the getter below reads a separate table of the same shape, so
    // ids of one need not exist in the other.
    const tolvi::RowMap<int32_t, FirstPayReward>& GetFirstPayRewardList() const {
        return Data().first_pay_reward;
    }
    const tolvi::RowMap<int32_t, FirstPayReward>& GetNewFirstPayRewardList() const {
        return Data().first_pay_reward_new;
    }

    // A new vector at each call, with pointers to rows that the table keeps. Callers that loop
    // often should hold on to the list.
    std::vector<const VipCardShopVO*> GetVipCardList() const { return AllRows(Data().vip_shop); }
    const VipCardShopVO* GetVipCardVO(int32_t id) const { return Data().vip_shop.Find(id); }
    const VipConfigVO* GetVipConfig(int32_t id) const { return Data().vip_config.Find(id); }
    // Grouped by the index field of the privilege rows, so one index can bring several privileges.
    const std::vector<const VipPrivilegeVO*>& GetVipPrivileges(int32_t index) const {
        return FindAll(Purchases().vip_dict, index);
    }
    // Worked out at load from the privilege rows with vip_type 4; 0 when the table has none.
    int32_t GetVipPrivilegeHeroShopNum() const { return Purchases().hero_shop_num; }

    // Normal and VIP offers lie in separate tables, and the same index can be asked of both.
    const InvestShopVO* GetInvestShopVO(int32_t index) const { return Data().invest_money.Find(index); }
    const InvestShopVipVO* GetInvestShopVipVO(int32_t index) const {
        return Data().invest_money_vip.Find(index);
    }
    const tolvi::RowMap<int32_t, InvestShopVO>& GetInvestShopList() const { return Data().invest_money; }
    const tolvi::RowMap<int32_t, FundShopVO>& GetFundList() const { return Data().fund; }
    // Prices are text and come back as references into the table; copy one that must outlive it.
    const std::string& GetFundPrice() const { return Data().fund_price; }
    const std::string& GetFundDiscountPrice() const { return Data().fund_discount_price; }
    const std::string& GetBreakFundPrice() const { return Data().fund_break_price; }
    const std::string& GetBreakFundDiscountPrice() const { return Data().fund_break_discount_price; }
    int32_t GetDiscountTime() const { return Data().discount_time; }

    // Noble levels count from 1; 0 is a player without one.
    const tolvi::Rows<MoneyRewardVO>& GetMoneyRewards() const { return Data().money_reward; }
    // Level 1 is row 0. Callers must deal with level 0 themselves, as GetNoblePrivilege does.
    const MoneyRewardVO* GetMoneyRewardByNobleLvl(int32_t noble_level) const {
        return Required(Data().money_reward, noble_level - 1);
    }
    // Reads the level field of the last row, so the highest level must stand last.
    // GetNobleLevelWithMore stops at it.
    int32_t GetNoblePrivilegeMax() const {
        return FieldOf(LastRow(Data().money_reward), &MoneyRewardVO::level);
    }
    // 0 for a player without a noble level and for a level that lacks the type.
    int32_t GetNoblePrivilege(int32_t noble_level, int32_t type) const;
    // The next noble level that has more of a privilege; -1 without one.
    int32_t GetNobleLevelWithMore(int32_t noble_level, int32_t type) const;
    // Both levels are included, and a range that goes beyond the table is cut rather than refused.
    std::vector<const MoneyRewardVO*> GetMoneyRewardList(int32_t start_level, int32_t end_level) const;

    // Goes by the id field, not by position, so rows can be reordered freely as long as ids are
    // not repeated; the first of a repeated id counts.
    const PopUpGoodsVO* GetNewGiftPackById(int32_t id) const {
        return FirstWhere(Data().pop_up_goods, &PopUpGoodsVO::id, id);
    }
    const tolvi::Rows<NewBoxVO>& GetNewBoxList() const { return Data().new_box; }
    // Box 1 is row 0, so the boxes must stand in the order of their ids.
    const DailyBoxVO* GetDailyBoxById(int32_t box_id) const { return Required(Data().daily_box, box_id - 1); }
    const std::vector<int32_t>& GetDailyBoxHeroPool() const { return Data().daily_box_optional_hero_ids; }
    // Gathers the rows of one pool into a new vector; it is empty for a pool without rows.
    std::vector<const DailyBoxPoolVO*> GetDailyBoxInfoById(int32_t pool_id) const {
        return AllWhere(Data().daily_box_pool, &DailyBoxPoolVO::pool_id, pool_id);
    }
    std::vector<const SelectedGiftsVO*> GetSelectedGiftList() const { return AllRows(Data().selected_gifts); }
    const SelectedGiftsVO* GetSelectedGift(int32_t id) const {
        return FirstWhere(Data().selected_gifts, &SelectedGiftsVO::id, id);
    }
    // Looks in the table of pools, not in that of the gifts themselves, so it needs the id of a
    // pool.
    const SelectedGiftsPoolVO* GetSelectedGiftPool(int32_t id) const {
        return FirstWhere(Data().selected_gifts_pool, &SelectedGiftsPoolVO::id, id);
    }
    int32_t GetSelectedGiftMaxRefreshNum() const { return Data().reset_num; }
    const tolvi::Rows<ResourceCountVO>& GetSelectedGiftRefreshCost() const { return Data().reset_cost; }
    // The id is passed on unshifted, unlike that of a daily box.
    const LuckyGiftsOptionalVO* GetLuckyGiftsOptional(int32_t id) const {
        return Required(Data().lucky_gifts_optional, id);
    }
    // One entry by its own id; GetLuckyGiftsOptionalPoolList takes a pool_id and gives the entries
    // that share it.
    const LuckyGiftsOptionalPoolVO* GetLuckyGiftsOptionalPool(int32_t id) const {
        return Required(Data().lucky_gifts_optional_pool, id);
    }
    // The same split applies here: a single entry by id, the group by pool_id in
    // GetLuckyOptionalPoolList.
    const LuckyOptionalPoolVO* GetLuckyOptionalPool(int32_t id) const {
        return Required(Data().lucky_optional_pool, id);
    }
    // The group is made at load, so repeated calls cost one lookup and give the same vector.
    const std::vector<const LuckyGiftsOptionalPoolVO*>& GetLuckyGiftsOptionalPoolList(int32_t pool_id) const {
        return FindAll(Purchases().lucky_gifts_pools, pool_id);
    }
    const std::vector<const LuckyOptionalPoolVO*>& GetLuckyOptionalPoolList(int32_t pool_id) const {
        return FindAll(Purchases().lucky_pools, pool_id);
    }
    int32_t GetMaxLuckyBoxNum() const { return Data().lucky_gifts_num; }
    // No table has any.
    std::vector<const ItemRewardConfigVO*> GetBackRewardGiftHeroList() const { return {}; }

    // The day is passed on unshifted, here and in GetYearPaySignIn, though free and paid rewards
    // have separate tables.
    const FestivalSignReward* GetYearSignIn(int32_t day) const { return Required(Data().year_sign_in, day); }
    const FestivalSignReward* GetYearPaySignIn(int32_t day) const {
        return Required(Data().year_pay_sign_in, day);
    }
    std::vector<const FestivalAccumulateReward*> GetYearAccumulateRecharge() const {
        return AllRows(Data().accumulate_pay);
    }
    int32_t GetOptionalHeroNum() const { return Data().year_optional_hero_num; }
    const std::string& GetGoldenHeroPayId() const { return Data().year_optional_hero_pay_id; }
    // The heroes to pick from; GetGoldenHeroShowList reads another list, so an entry there is not
    // necessarily a choice.
    const tolvi::Rows<ItemRewardConfigVO>& GetGoldenHeroPickList() const {
        return Data().year_optional_hero_ids;
    }
    const tolvi::Rows<ItemRewardConfigVO>& GetGoldenHeroShowList() const { return Data().year_regular_heros; }
    const tolvi::Rows<QQGamePrivilege>& GetQQGamePrivileges() const { return Data().qqgame_privilege; }

    // Null for an unknown exchange.
    const ExchangeConfigVo* GetExchangeConfig(int32_t id) const { return Data().exchange_config.Find(id); }
    std::vector<const ExchangeConfigVo*> GetExchangeConfigList() const {
        return AllRows(Data().exchange_config);
    }

    const tolvi::Rows<HeroPrivilegesVO>& GetHeroPrivilegeList() const { return Data().hero_privileges; }
    // Goes by the level field through the index, not by position as noble levels do, so a gap in
    // the levels does not shift the others.
    const HeroPrivilegesVO* GetHeroPrivilegeByLevel(int32_t god_level) const {
        return Find(Purchases().hero_privileges, god_level);
    }
    // 0 for an unknown level or one without the type.
    int32_t GetHeroPrivilege(int32_t god_level, int32_t type) const;
    // The first level that has it; -1 when none has.
    int32_t GetGodLevelByPrivilegeType(int32_t type) const;
    // All that it takes to get there from nothing.
    int32_t GetHeroPrivilegesLevelNeedExp(int32_t level) const;
    // Rows in the order of the table; GetHeroPrivilegesRightsVO finds one of them by its id.
    const tolvi::Rows<HeroPrivilegesRightsVO>& GetHeroPrivilegesRightsList() const {
        return Data().hero_privileges_rights;
    }
    const HeroPrivilegesRightsVO* GetHeroPrivilegesRightsVO(int32_t id) const {
        return Find(Purchases().hero_rights, id);
    }
    const std::vector<int32_t>& GetHeroPrivilegesRightsShow() const { return Data().hero_rights_show; }
    const tolvi::Rows<HeroPrivilegesShopVO>& GetHeroPrivilegesShops() const {
        return Data().hero_privileges_shop;
    }
    // By the id field through the index, so the position in GetHeroPrivilegesShops does not serve
    // as an id.
    const HeroPrivilegesShopVO* GetHeroPrivilegesShopVO(int32_t id) const {
        return Find(Purchases().hero_privileges_shop, id);
    }

  protected:
    // Protected, so that the class exists only as the base of a manager.
    ShopPurchases() = default;
    // Also tells the decoder of messages which of them are about failed purchases.
    void Load(tolvi::ByteBuf& file) override;

  private:
    // The purchases half of ShopIndex, filled by PurchaseIndex::InitData.
    const PurchaseIndex& Purchases() const { return Lookup().purchases; }
};

}  // namespace game
