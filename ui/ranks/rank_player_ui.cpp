#include "ui/ranks/rank_player_ui.h"

#include "config/managers/lobby/playwith_config_manager.h"
#include "engine/templates/fields.h"
#include "ui/ranks/rank_board.h"

namespace game {

void RankPlayerUI::ListFields(engine::FieldList& list) {
    FriendInfoUI::ListFields(list);
    list.Add(
        NAMED_FIELDS(battleflag_normal_obj, battleflag_img, Hidden(preview_gob), Hidden(btn_to_recommend)));
}

void RankPlayerUI::Fill(const S2C_SimplePannel& panel) {
    constexpr int32_t name_card = 7, battle_flag = 15;  // kinds of ornaments
    FriendInfoUI::Fill(panel);
    const int32_t card = Worn(panel.ornament_map, name_card);
    const PlayWithOrnament* look =
        card != 0 ? PlaywithConfigManager::Instance().GetPlayWithOrnament(card) : nullptr;
    if (look && look->rank_icon != "-1") SetAddressableRawImage(boardImage, look->rank_icon);
    battleflag_normal_obj.SetActive(
        !ShowWorn(panel.ornament_map, battle_flag, "_big", battleflag_img, preview_gob));
}

void RankPlayerUI::OfferWay(bool is_offered) {
    btn_to_recommend.SetActive(is_offered);
    ShowButtons();
}

void RankPlayerUI::ShowButtons() {
    constexpr float beside_another = 188, alone = 404;
    FriendInfoUI::ShowButtons();
    if (!btn_to_recommend.Active()) FitChat(beside_another, alone);
}

}  // namespace game
