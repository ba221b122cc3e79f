#include "ui/settlement/settlement_data_item.h"

#include <string>

#include "base/string_data.h"
#include "config/managers/battles/hykes_config_manager.h"
#include "ui/settlement/settlement_player_item.h"

namespace game {

FIELDS(SettlementHykesItem, In(hykes_parent, hykes_icon));
FIELDS(SettlementDataItem, name_text, value_text, hykes_items);

void SettlementHykesItem::SetData(const tolvi::OrderedMap<int32_t, int32_t>& hykes_dict) {
    icons_.Show(hykes_icon, hykes_dict.Keys(), [](Picture& picture, int32_t perk) {
        const HykesDataVO* data = HykesConfigManager::Instance().GetHykesDataVODyId(perk);
        SetAddressableRawImage(&picture, FieldOf(data, &HykesDataVO::icon));
    });
}

void SettlementDataItem::SetData(PlayerStatisType type, const Players& session_ids) {
    const StatisticsManager& statistics = StatisticsManager::Instance();
    name_text->SetValue(
        tolvi::StringData::Instance().GetStringOffset("STATIS_TYPE_01", static_cast<int32_t>(type)));
    const bool has_pictures = type == PlayerStatisType::HYKES;
    for (size_t i = 0; i < columns; ++i) {
        const bool is_there = session_ids[i] != SettlementPlayerItem::nobody;
        value_text[i].SetActive(is_there && !has_pictures);
        hykes_items[i].SetActive(is_there && has_pictures);
        if (!is_there) continue;
        if (!has_pictures) {
            value_text[i]->SetValue(statistics.GetPlayerStatisticsValue(type, session_ids[i]));
        } else if (const auto player = statistics.GetPlayerStaisVO(session_ids[i])) {
            hykes_items[i]->SetData(*player->hykes_dict.Get());
        }
    }
}

}  // namespace game
