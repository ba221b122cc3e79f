#include "ui/endless/endless_enemy_ui.h"

#include <utility>

#include "app/services/sprite_manager.h"
#include "app/text/text_of.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"
#include "ui/base/tab_pages.h"
#include "ui/collection/shelves/shelf.h"

namespace game {

FIELDS(EndlessEnemyItem, icon, icon_map, name_text, desc, level_text, enemy_styles, skill_button);
FIELDS(EndlessEnemyUI, button_close, des, In(button_gob, normal_button, outside_button),
       normalEnemyListAdapter);

namespace {

std::vector<EndlessEnemyModel> Named(const std::vector<int32_t>& ids, const std::vector<int32_t>& levels) {
    std::vector<EndlessEnemyModel> enemies;
    for (size_t i = 0; i < ids.size(); ++i) {
        const BattleEnemyInfoVO* enemy = EnemyConfigManager::Instance().GetEnemyInfoVO(ids[i]);
        if (!enemy) continue;
        enemies.push_back({.prefab = enemy->prefab,
                           .desc = enemy->skill_desc,
                           .enemy_level = i < levels.size() ? levels[i] : -1,
                           .enemy_id = ids[i]});
    }
    return enemies;
}

std::vector<EndlessEnemyModel> BookOf(const EndlessLevelInfo& level) {
    std::vector<EndlessEnemyModel> enemies;
    for (const int32_t id : level.enemybook) {
        const EndlessBookConfigVO* entry =
            EndlessLevelCampaignConfigManager::Instance().GetEndlessIllustratedByID(id);
        if (entry)
            enemies.push_back({.prefab = entry->enemy_prefab,
                               .desc = entry->desc,
                               .icon = entry->icon,
                               .icon_map = entry->icon_map});
    }
    return enemies;
}

}  // namespace

void EndlessEnemyItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(skill_button, [this] { HomeEnemyPageUI::TellOfSkill(enemy_id_); });
}

void EndlessEnemyItem::SetData(const EndlessEnemyModel& enemy) {
    const EnemyPrefabVO* look = EnemyConfigManager::Instance().GetEnemyPrefabVO(enemy.prefab);
    ShowAsset(icon, enemy.icon.empty() ? FieldOf(look, &EnemyPrefabVO::enemy_icon) : enemy.icon);
    ShowAsset(icon_map, enemy.icon_map.empty() ? FieldOf(look, &EnemyPrefabVO::map_icon) : enemy.icon_map);
    name_text->SetValue(look ? TextOf(look->name) : "");
    desc->SetValue(enemy.desc.empty() || enemy.desc == "empty" ? "" : TextOf(enemy.desc));
    level_text->SetValue(enemy.enemy_level > 0 ? TextOf("ENEMY_LEVEL", {std::to_string(enemy.enemy_level)})
                                               : "");
    SpriteManager::SetEnemyStyles(enemy_styles, FieldOf(look, &EnemyPrefabVO::enemy_label));
    enemy_id_ = enemy.enemy_id;
    skill_button.SetActive(enemy_id_ != 0);
}

void EndlessEnemyUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(button_close, Bind<&EndlessEnemyUI::Close>(this));
    const auto tabs = TabPages::On(this);
    tabs->chosen = Bind<&EndlessEnemyUI::Fill>(this);
    tabs->SetTabs({{.button = normal_button}, {.button = outside_button}});
}

void EndlessEnemyUI::Open(bool is_gve, int32_t level) {
    is_gve_ = is_gve;
    level_ = level;
    Object().SetActive(true);
    des->SetValue(TextOf("SYSTEM_TIPS_964"));
    button_gob.SetActive(!is_gve);
    const auto tabs = TabPages::On(this);
    if (tabs->Selected() == normal) {
        Fill(normal);
    } else {
        tabs->Select(normal);
    }
}

void EndlessEnemyUI::Fill(int page) {
    const EndlessLevelInfo* info = EndlessLevelCampaignConfigManager::Instance().GetLevelInfo(level_);
    std::vector<EndlessEnemyModel> enemies;
    if (is_gve_) {
        enemies = EnemiesOf(level_);
    } else if (info && page == outside) {
        enemies = BookOf(*info);
    } else if (info) {
        enemies = Named(info->battle_enemy_id, info->battle_enemy_level);
    }
    FillLater(
        normalEnemyListAdapter,
        [this, enemies = std::move(enemies)] { normalEnemyListAdapter->SetItems(enemies); }, Then::ToStart);
}

std::vector<EndlessEnemyModel> EndlessEnemyUI::EnemiesOf(int32_t level) {
    const LevelInfo* info = LevelCampaignConfigManager::Instance().GetLevelInfo(level);
    return info ? Named(info->battle_enemy_id, info->battle_enemy_level) : std::vector<EndlessEnemyModel>();
}

}  // namespace game
