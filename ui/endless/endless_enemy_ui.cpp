#include "ui/endless/endless_enemy_ui.h"

#include <set>

#include "base/string_data.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/units/unit_records.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"
#include "ui/collection/shelves/shelf.h"

namespace game {

FIELDS(EndlessEnemyItem, icon, name_text, desc, level_text, boss_gob, skill_button);
FIELDS(EndlessEnemyUI, button_close, normalEnemyListAdapter);

void EndlessEnemyItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(skill_button, [this] { HomeEnemyPageUI::TellOfSkill(enemy_id_); });
}

void EndlessEnemyItem::SetData(const EndlessEnemyModel& enemy) {
    const tolvi::StringData& texts = tolvi::StringData::Instance();
    const EnemyPrefabVO* look = EnemyConfigManager::Instance().GetEnemyPrefabVO(enemy.prefab);
    ShowAsset(icon, FieldOf(look, &EnemyPrefabVO::enemy_icon));
    name_text->SetValue(look ? texts.GetString(look->name) : "");
    desc->SetValue(enemy.desc.empty() || enemy.desc == "empty" ? "" : texts.GetString(enemy.desc));
    level_text->SetValue(enemy.wave > 0 ? texts.GetString("WAVE_NUMBER", {std::to_string(enemy.wave)})
                         : enemy.enemy_level > 0
                             ? texts.GetString("ENEMY_LEVEL", {std::to_string(enemy.enemy_level)})
                             : "");
    boss_gob.SetActive(enemy.is_boss);
    enemy_id_ = enemy.enemy_id;
    skill_button.SetActive(enemy_id_ != 0);
}

void EndlessEnemyUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(button_close, Bind<&EndlessEnemyUI::Close>(this));
}

void EndlessEnemyUI::Open(int32_t level) {
    Object().SetActive(true);
    FillLater(
        normalEnemyListAdapter, [this, level] { normalEnemyListAdapter->SetItems(EnemiesOf(level)); },
        Then::ToStart);
}

std::vector<EndlessEnemyModel> EndlessEnemyUI::EnemiesOf(int32_t level) {
    std::vector<EndlessEnemyModel> enemies;
    const EnemyConfigManager& table = EnemyConfigManager::Instance();
    // In a battle its waves know more than the table of levels.
    const BattleConfigManager& battle = BattleConfigManager::Instance();
    std::set<std::string> known;
    for (int32_t wave = 1; wave <= battle.GetWavesLength(); ++wave) {
        for (const EnemyVO* enemy : battle.GetEnemiesOfWave(wave)) {
            const EnemyPrefabVO* look = table.GetEnemyPrefabVO(enemy->prefab);
            if (!look || !known.insert(enemy->prefab).second) continue;
            enemies.push_back({.prefab = enemy->prefab,
                               .desc = look->desc,
                               .wave = wave,
                               .is_boss = EnemyType::IsBoss(enemy->type)});
        }
    }
    const LevelInfo* info = LevelCampaignConfigManager::Instance().GetLevelInfo(level);
    if (!enemies.empty() || !info) return enemies;
    for (size_t i = 0; i < info->battle_enemy_id.size(); ++i) {
        const BattleEnemyInfoVO* enemy = table.GetEnemyInfoVO(info->battle_enemy_id[i]);
        if (!enemy) continue;
        enemies.push_back(
            {.prefab = enemy->prefab,
             .desc = enemy->skill_desc,
             .enemy_level = i < info->battle_enemy_level.size() ? info->battle_enemy_level[i] : -1,
             .enemy_id = info->battle_enemy_id[i]});
    }
    return enemies;
}

}  // namespace game
