#include "ui/team_preparation/recommend_hero_item.h"

#include "config/managers/lobby/player_config_manager.h"

namespace game {

void RecommendHeroItem::ListFields(engine::FieldList& list) {
    HeroFace::ListFields(list);
    list.Add(NAMED_FIELDS(equip_item));
}

void RecommendHeroItem::SetCoreHeroData(int32_t hero) {
    Show(hero);
    const LineupEquipsVO* advice = PlayerConfigManager::Instance().GetLineupEquips(hero);
    equip_item_list_.Show(equip_item, FieldOf(advice, &LineupEquipsVO::equip_id),
                          [](RecommendEquipItem& item, int32_t equipment) {
                              item.SetData({equipment, ITEM_TYPE::equip, 0});
                              item.HideNum();
                          });
}

}  // namespace game
