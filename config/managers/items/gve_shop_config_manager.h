/*
 * Reads the shop tables of the lobby. Shops with keys of their own are looked up directly, and the
 * others are scanned for the first row, or all rows, with a given field. A conversion row doesn't
 * carry the type of its activity, so the two conversion lists go through ConvertList, which joins
 * each conversion to its row in activity_shop. Filtered lists are new vectors whose pointers lead
 * to the table's rows.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/items.h"

namespace game {

// The lobby's shops of activities. Many a thing on sale belongs to an activity, which says when it is there.
class GveShopConfigManager : public tolvi::ManifestData<GveShopConfigManager, GveShopConfigVO> {
  public:
    const GveShopConfigVO& GetShopConfigVO() const { return Data(); }

    const tolvi::RowMap<int32_t, MapSkinShopVO>& GetMapSkinShop() const { return Data().map_skin; }
    const MapSkinShopVO* GetMapSkinById(int32_t map_id) const { return Required(Data().map_skin, map_id); }
    const tolvi::RowMap<int32_t, HeroShopConfigVO>& GetHeroShopDic() const { return Data().hero_shop; }
    // The key is the hero's id, so a hero can have one row here at most.
    const HeroShopConfigVO* GetHeroShopById(int32_t hero_id) const {
        return Required(Data().hero_shop, hero_id);
    }
    const tolvi::Rows<SkinShopVO>& GetSkins() const { return Data().skin; }
    const SkinShopVO* GetSkinShopById(int32_t id) const {
        return FirstWhere(Data().skin, &SkinShopVO::id, id);
    }
    // Compares the activity, not the row's own id as GetSkinShopById does. When several skins
    // share an activity, the first one in the list is given.
    const SkinShopVO* GetSkinShopByActivityId(int32_t id) const {
        return FirstWhere(Data().skin, &SkinShopVO::activity_id, id);
    }
    const tolvi::Rows<PetShopVO>& GetPets() const { return Data().pet; }
    const PetShopVO* GetPetShopById(int32_t id) const { return FirstWhere(Data().pet, &PetShopVO::id, id); }

    // The row at place 0 is card 1; GetWeekCardById takes 1 away from the id to get the place.
    const tolvi::Rows<WeekCardVO>& GetWeekCard() const { return Data().week_card; }
    // From 1.
    const WeekCardVO* GetWeekCardById(int32_t id) const { return Required(Data().week_card, id - 1); }
    // Gives all packs of the type in a new vector, which is empty when there are none.
    std::vector<const DailyPackVO*> GetDailyPackListByType(int32_t type) const {
        return AllWhere(Data().daily_pack, &DailyPackVO::type, type);
    }
    // Stops at the first pack of the activity, even if the activity has more.
    const DailyPackVO* GetDailyShopByActivityId(int32_t id) const {
        return FirstWhere(Data().daily_pack, &DailyPackVO::activity_id, id);
    }

    // Activities are keyed by their own id. ConvertList calls this once for every conversion it
    // tests.
    const GveActivityShopVO* GetActivityShop(int32_t activity_id) const {
        return Data().activity_shop.Find(activity_id);
    }
    // The type is that of the activity, not of the conversion, which is why a plain scan of
    // convert_shop by field wouldn't do.
    std::vector<const ChipConvertShopVO*> GetConvertListByType(int32_t type) const {
        return ConvertList(&GveActivityShopVO::type, type);
    }
    // Narrows GetConvertListByType: with type 2 and sub_type 1, an activity of type 2 and sub_type
    // 3 is left out.
    std::vector<const ChipConvertShopVO*> GetConvertListBySubType(int32_t type, int32_t sub_type) const {
        return ConvertList(&GveActivityShopVO::type, type, &GveActivityShopVO::sub_type, sub_type);
    }

    // Builds a vector of pointers at each call, so keep the result when it is needed more than
    // once.
    std::vector<const RefreshShopVO*> GetRefreshShop() const { return AllRows(Data().refresh_shop); }
    const RefreshShopVO* GetRefreshShopVO(int32_t id) const { return Required(Data().refresh_shop, id); }
    const RefreshPoolVO* GetRefreshPoolVO(int32_t id) const { return Required(Data().refresh_pool, id); }

    // Gives the whole list; the overload with an index gives one row of it.
    const tolvi::Rows<ExpressionShopVO>& GetEmojiVO() const { return Data().expression; }
    // By position, whatever its id.
    const ExpressionShopVO* GetEmojiVO(int32_t index) const { return Required(Data().expression, index); }
    // Goes by the id field, which need not be the place. A row with id 5 at place 0 is found here
    // by 5 and by GetEmojiVO with 0.
    const ExpressionShopVO* GetEmojiShopById(int32_t id) const {
        return FirstWhere(Data().expression, &ExpressionShopVO::id, id);
    }

  private:
    // The conversions whose activity has these values.
    template <class... FieldsAndValues>
    std::vector<const ChipConvertShopVO*> ConvertList(const FieldsAndValues&... of_activity) const {
        // Capturing by reference is enough, as the filter has done its work once AllWhere returns
        // the finished vector.
        return AllWhere(Data().convert_shop, [&](const ChipConvertShopVO& conversion) {
            const GveActivityShopVO* activity = GetActivityShop(conversion.activity_id);
            // A conversion whose activity has no row is left out. The test for null comes first
            // because the row is then read through a reference.
            return activity && Holds(*activity, of_activity...);
        });
    }
};

}  // namespace game
