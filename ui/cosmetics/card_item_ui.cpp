#include "ui/cosmetics/card_item_ui.h"

#include <string_view>

#include "app/text/game_utils.h"
#include "config/managers/lobby/playwith_config_manager.h"
#include "engine/assets/assets.h"
#include "engine/render/texture.h"
#include "engine/templates/fields.h"
#include "ui/players/ornament_art.h"

namespace game {

FIELDS(CardItemUI,
       In(card_gob, cardBg_middle, cardBg_leftup, cardBg_rightup, cardBg_leftdown, cardBg_rightdown));

void CardItemUI::SetInfo(int32_t ornament_id) {
    const PlayWithOrnament* ornament = PlaywithConfigManager::Instance().GetPlayWithOrnament(ornament_id);
    card_gob.SetActive(ornament != nullptr);
    if (ornament) SetData(*ornament);
}

void CardItemUI::SetData(const PlayWithOrnament& ornament) {
    if (!card_gob) return;
    card_gob.SetActive(true);
    const OrnamentArt art = OrnamentArt::Of(ornament);
    const auto show = [&](const Widget<Picture>& picture, std::string_view part, const std::string& icon) {
        SetAddressableRawImage(picture, GameUtils::GetInsertPath(ornament.icon, part), {icon, art.color});
    };
    for (const Widget<Picture>& corner : {cardBg_leftup, cardBg_rightup}) show(corner, "_up", art.icon);
    for (const Widget<Picture>& corner : {cardBg_leftdown, cardBg_rightdown}) show(corner, "_down", art.icon);
    // Without a picture for the middle that stays empty, as other widgets lie there.
    const std::string middle = GameUtils::GetInsertPath(ornament.icon, "_s");
    cardBg_middle.SetActive(engine::Assets::Current().HasFile<engine::Texture>(middle));
    if (cardBg_middle.Active()) SetAddressableRawImage(cardBg_middle, middle);
}

void CardItemUI::SetData(const Ornaments& worn, const std::vector<int32_t>& defaults, bool show_default) {
    const int32_t own = Worn(worn, OrnamentKind::card);
    const bool is_usual = own == 0 || Has(defaults, own);
    card_gob.SetActive(show_default || !is_usual);
    if (!card_gob || !card_gob.Active()) return;
    if (own != 0) return SetInfo(own);
    for (const int32_t id : defaults) {
        const PlayWithOrnament* ornament = PlaywithConfigManager::Instance().GetPlayWithOrnament(id);
        if (ornament && ornament->ornament_type == OrnamentKind::card) return SetData(*ornament);
    }
}

}  // namespace game
