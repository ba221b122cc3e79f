#include "ui/battle/heroes/hero_card_desc_ui.h"

#include "config/managers/heroes/hero_config_manager.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(HeroCardDescUI, face, bonds);

void HeroCardDescUI::SetData(int32_t skin_id, const PlayerInGameVO& me) {
    Object().SetActive(HeroConfigManager::Instance().GetHeroData(skin_id) != nullptr);
    if (!Object().Active()) return;
    face->ShowCard(skin_id);
    bonds->Show(skin_id, me);
}

}  // namespace game
