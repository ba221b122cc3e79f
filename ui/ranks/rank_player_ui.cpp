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
    constexpr int32_t battle_flag = 15;  // a kind of ornament
    FriendInfoUI::Fill(panel);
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
