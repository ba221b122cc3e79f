#include "ui/battle/jskp/monster_manual.h"

#include "app/text/text_of.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/players/jskp_players.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/jskp/enemy_cards.h"

namespace game {

FIELDS(JSKPMonsterManualItem, color_box, icon, name_text, txt_count, cost, desc_text);
FIELDS(JSKPMonsterManualUI, btn_close, monsterManualGridAdapter);

void JSKPMonsterManualItem::SetData(const std::string& enemy_id) {
    const JSKPEnemyBattleVO* monster = JSKPBattleConfigManager::Instance().GetBattleEnemyVO(enemy_id);
    if (!monster) return;
    ShowMonster(enemy_id, icon, name_text, color_box);
    txt_count->SetValue(engine::Concat("×", monster->count));
    cost->Set({BattleCurrencyType::gold, monster->cost});
    desc_text->SetValue(TextOf(monster->desc));
}

void JSKPMonsterManualUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&JSKPMonsterManualUI::Close>(this));
}

void JSKPMonsterManualUI::Open() {
    if (BattleHud* hud = BattleHud::Current()) hud->OpenSidePanel(*this);
    Object().SetActive(true);
    const auto* me = dynamic_cast<const JSKPPlayerInGameVO*>(OwnPlayer::Vo());
    if (!me) return;
    constexpr int32_t colours = 3;
    std::vector<std::string> ids;
    for (int32_t colour = 0; colour < colours; ++colour) {
        for (const std::string& monster : me->monsters) {
            std::string id = engine::Concat(monster, '_', colour);
            if (Has(ids, id) || !JSKPBattleConfigManager::Instance().GetBattleEnemyVO(id)) continue;
            ids.push_back(std::move(id));
        }
    }
    FillLater(monsterManualGridAdapter, [this, ids] { monsterManualGridAdapter->SetData(ids); });
}

}  // namespace game
