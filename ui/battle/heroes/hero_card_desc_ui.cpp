#include "ui/battle/heroes/hero_card_desc_ui.h"

#include "config/managers/heroes/hero_config_manager.h"
#include "engine/templates/fields.h"
#include "ui/battle/field/range_events.h"

namespace game {

FIELDS(HeroCardDescUI, face, bonds);

void HeroCardDescUI::SetData(int32_t skin_id, const PlayerInGameVO& me) {
    Object().SetActive(HeroConfigManager::Instance().GetHeroData(skin_id) != nullptr);
    if (!Object().Active()) return;
    face->ShowCard(skin_id);
    bonds->Show(skin_id, me);
}

void HeroCardDescUI::Close() {
    if (!Object().Active()) return;
    Object().SetActive(false);
    EVENT_DEFINE::CLOSE_SKILL_SHOW_RANGE.Raise();
}

}  // namespace game
