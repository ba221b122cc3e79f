/*
 * Gives access to the item table and the smaller tables kept with it. Most getters look up a key
 * or scan for a field in Data(). The expression lists by type and the default map skin come from
 * ItemIndex, which InitData fills beforehand. The search by use is a static function over a table,
 * so the manager here and the emoji rules share one way of matching.
 */
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/items.h"

namespace game {

// InitData fills the two fields, but ForUse needs neither of them, so it can be called with a
// table and no index.
struct ItemIndex {
    tolvi::OrderedMap<int32_t, std::vector<int32_t>> hero_emoji_dict;  // expressions by type, in rising order
    // Stays 0 unless some skin has is_default set.
    int32_t defult_map_skin_id = 0;

    void InitData(const ItemConfigVO& table);
    // The first thing with this use; null without one.
    static const ItemInfo* ForUse(const ItemConfigVO& table, int32_t use, int32_t use_id);
};

// Items, gift bags, hero fragments, resources, map skins, expressions and quick-chat phrases. Lookups answer
// null or empty for what is not there, or as they tell.
class ItemConfigManager : public tolvi::ManifestData<ItemConfigManager, ItemConfigVO, ItemIndex> {
  public:
    const ItemConfigVO& GetItemConfigVO() const { return Data(); }

    const ItemInfo* GetItemInfoByID(int32_t id) const { return Data().item.Find(id); }
    // Scans the items with each call; of several items with the same use, the first one is given.
    const ItemInfo* GetItemInfoByUse(int32_t use, int32_t use_id) const {
        return ItemIndex::ForUse(Data(), use, use_id);
    }
    // Matches pool_id, so one gift id can lead to several rows, all of them in the result.
    std::vector<const GiftBagInfo*> GetGiftBagInfoById(int32_t gift_id) const {
        return AllWhere(Data().gift_bag, &GiftBagInfo::pool_id, gift_id);
    }
    const HeroChipInfo* GetHeroChipInfoById(int32_t id) const { return Required(Data().hero_chip, id); }
    const ResourceInfo* GetResourceInfoById(int32_t type) const { return Required(Data().resource, type); }
    const JumpInfo* GetJumpInfo(int32_t id) const { return Data().item_jump.Find(id); }

    const MapSkinConfigVO* GetMapSkinConfigById(int32_t id) const { return Required(Data().map_skin, id); }
    const tolvi::RowMap<int32_t, MapSkinConfigVO>& GetMapSkinShop() const { return Data().map_skin; }
    // 0 without one.
    int32_t GetDefaultMapSkinId() const { return Lookup().defult_map_skin_id; }
    const MapSkinLevelUp* GetMapSkinLevelUp(int32_t level) const {
        return Required(Data().map_skin_level_up, level);
    }
    // The top level is the row whose map_num is -1. With 2, 4 and -1 at levels 1, 2 and 3 the
    // answer is 3; without such a row it is 1.
    int32_t GetMapSkinMaxLevel() const {
        return FieldOr(FirstWhere(Data().map_skin_level_up, &MapSkinLevelUp::map_num, -1),
                       &MapSkinLevelUp::level, 1);
    }

    const ExpressionInfo* GetEmojiConfig(int32_t id) const { return Data().expression.Find(id); }
    // Refers to the list in the index, with its ids in rising order. An unknown type gives an
    // empty list.
    const std::vector<int32_t>& GetEmojiIdsByType(int32_t type) const {
        return FindAll(Lookup().hero_emoji_dict, type);
    }

    const tolvi::Rows<QuickChatInfo>& GetQuickChatInfos() const { return Data().quick_chat; }
    // The id is compared with the index field of the phrase, so it doesn't depend on the phrase's
    // place in the list.
    const QuickChatInfo* GetQuickChatInfoById(int32_t id) const {
        return FirstWhere(Data().quick_chat, &QuickChatInfo::index, id);
    }
    // Expects the text key as the table has it, not the translated phrase. The first phrase with
    // that key is given.
    const QuickChatInfo* GetQuickChatInfoByDesc(std::string_view text_key) const {
        return FirstWhere(Data().quick_chat, &QuickChatInfo::chat_desc, text_key);
    }
    const tolvi::Rows<QuickChatDefault>& GetQuickChatDefault() const { return Data().quick_chat_default; }
};

}  // namespace game
