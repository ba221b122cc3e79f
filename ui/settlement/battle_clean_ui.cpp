#include "ui/settlement/battle_clean_ui.h"

#include <algorithm>

#include "app/text/number_texts.h"
#include "base/string_data.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(BattleCleanUI, win_gob, lose_gob, wave_text, best_hero_text, damage_text, clean_gob, btn_continue);

void BattleCleanUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_continue, Bind<&BattleCleanUI::Close>(this));
}

void BattleCleanUI::Open(const BattleEnd& end) {
    Object().SetActive(true);
    win_gob.SetActive(end.IsWon());
    lose_gob.SetActive(!end.IsWon());
    wave_text->SetValue(engine::Concat("第 ", std::max(end.wave, 1), " 波"));
    const SkinDataVO* best =
        end.best_hero ? HeroConfigManager::Instance().GetSkinData(end.best_hero->skin_id) : nullptr;
    best_hero_text->SetValue(best ? tolvi::StringData::Instance().GetString(best->name) : "");
    damage_text->SetValue(
        NumberTexts::GetDamageSimpleValue(end.all_heroes ? end.all_heroes->damage.Get() : engine::BigInt()));
    SetContinue(false);
}

void BattleCleanUI::SetContinue(bool is_continue) {
    clean_gob.SetActive(!is_continue);
    btn_continue.SetActive(is_continue);
}

}  // namespace game
