#include "ui/ranks/rank_player_ui.h"

#include "app/text/asset_paths.h"
#include "config/managers/lobby/playwith_config_manager.h"
#include "engine/templates/fields.h"

namespace game {

void RankPlayerUI::ListFields(engine::FieldList& list) {
    FriendInfoUI::ListFields(list);
    list.Add(NAMED_FIELDS(battleflag_normal_obj, battleflag_img, Hidden(btn_to_recommend)));
}

void RankPlayerUI::Fill(const S2C_SimplePannel& panel) {
    constexpr int32_t battle_flag = 15;  // a kind of ornament
    FriendInfoUI::Fill(panel);
    const S2C_AccompanyOrnament* worn = panel.ornament_map.Find(battle_flag);
    const PlayWithOrnament* flag =
        worn ? PlaywithConfigManager::Instance().GetPlayWithOrnament(worn->id) : nullptr;
    battleflag_img.SetActive(flag != nullptr);
    battleflag_normal_obj.SetActive(!flag);
    if (flag) SetAddressableRawImage(battleflag_img, AssetPaths::GetInsertPath(flag->icon, "_big"));
}

}  // namespace game
