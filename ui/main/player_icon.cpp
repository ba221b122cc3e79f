#include "ui/main/player_icon.h"

#include "app/stores/belongings/backpack.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/text/game_utils.h"
#include "config/managers/lobby/playwith_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/main/hall_events.h"

namespace game {

FIELDS(PlayerIcon, icon, frame_icon, vip_icon, txt_vip_level, Hidden(closureImg), click_btn);

void PlayerIcon::OnShow() {
    BasicUIScreen::OnShow();
    Listen(click_btn, Bind<&PlayerIcon::OpenUserInfo>(this));
}

void PlayerIcon::SetIcon(int32_t image_type, const std::string& preview_url, const std::string& url) {
    if (image_type == 0) {
        SetUrlRawImage(icon, UserDBManager::Instance().domain + preview_url);
    } else if (url != "empty") {
        // The same address as that of a guild's icon.
        SetAddressableRawImage(icon, GameUtils::GetGuildIcon(url));
    }
}

void PlayerIcon::SetIconFrame(int32_t ornament_id) {
    const PlayWithOrnament* ornament =
        ornament_id == 0 ? nullptr : PlaywithConfigManager::Instance().GetPlayWithOrnament(ornament_id);
    const bool is_still = ornament && ornament->effect_type == 0;
    frame_icon.SetActive(is_still);
    if (is_still) SetAddressableRawImage(frame_icon, ornament->icon);
}

void PlayerIcon::SetVip(int32_t level) {
    vip_icon.SetActive(level >= 1);
    txt_vip_level.SetActive(level >= 1);
    if (level < 1) return;
    txt_vip_level->SetValue(engine::Concat(level));
    SetAddressableRawImage(vip_icon, engine::Concat("vip/vip_icon_kuang_0", (level - 1) / 3 + 1, ".ec"));
}

void PlayerIcon::SetClosure(bool is_closure) {
    closureImg.SetActive(is_closure);
}

void PlayerIcon::SetUserInfo() {
    constexpr int32_t frames = 5;  // the kind of ornament
    SetIcon(Store<UserCurrentDBVO>().image);
    const S2C_AccompanyOrnament* frame = Store<Backpack>().use_ornament_dict.Find(frames);
    SetIconFrame(frame ? frame->id : 0);
}

void PlayerIcon::OpenUserInfo() {
    if (session_id == -1) return;
    EVENT_DEFINE::INDIVIDUA_OPEN_USER_INFO.Raise(session_id);
}

}  // namespace game
