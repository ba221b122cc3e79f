#include "ui/players/player_icon_item.h"

#include "app/assets/download_sync_keeper.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "battle/tutorials/battle_tutorial_manager.h"
#include "config/constants/define.h"
#include "config/managers/lobby/player_config_manager.h"
#include "config/managers/lobby/playwith_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/player_name.h"
#include "ui/base/ui_utils.h"
#include "ui/main/hall_events.h"

namespace game {

FIELDS(PlayerIconItem, ring, icon, frame_icon, Hidden(preview_gob), vip_icon, txt_vip_level,
       Hidden(closureImg), lv_text, name_text, aname_text, age_text, session_id_text, location_text, sex_icon,
       Hidden(In(damage_gob, damage_text)), Hidden(In(wave_gob, wave_text)), click_btn);

using engine::Concat;

void PlayerIconItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(click_btn, Bind<&PlayerIconItem::OpenUserInfo>(this));
}

void PlayerIconItem::SetData(const PlayerCard& card, NameColor color) {
    SetUserSessionId(card.session_id);
    SetIcon(card.image);
    SetIconFrame(card.ornaments);
    SetVipLevel(card.vip);
    SetClosure(card.suspended);
    SetLevel(card.level);
    SetSex(card.gender);
    SetName(card.name, card.ornaments, color);
    SetAccompanyName({});
    SetAge(PlayerCard::unknown);
    SetLocation(card.location);
    SetSessionId(card.session_id);
    SetDamage({}, false);
    SetWave({}, false);
}

void PlayerIconItem::SetIcon(const S2C_ImageInfo& image) {
    const std::string& path = image.image_type == 0 ? image.image_preview_url : image.imageurl;
    if (path.empty() || path == DEFINE::EMPTY) {
        // A player without a picture gets the first usual one.
        const auto& avatars = PlayerConfigManager::Instance().GetUserAvatars();
        if (!avatars.Empty()) SetAddressableRawImage(icon, avatars[0].icon);
    } else if (image.image_type == 0) {
        SetUrlRawImage(icon, UserDBManager::Instance().domain + path);
    } else {
        // GetGuildIcon makes the same address that faces have.
        SetAddressableRawImage(icon, GameUtils::GetGuildIcon(path));
    }
}

void PlayerIconItem::SetIconFrame(const Ornaments& ornaments) {
    const int32_t worn = Worn(ornaments, OrnamentKind::frame);
    const PlayWithOrnament* frame =
        worn != 0 ? PlaywithConfigManager::Instance().GetPlayWithOrnament(worn) : nullptr;
    const bool moves = frame && frame->effect_type != 0;
    OrnamentArt art = frame ? OrnamentArt::Of(*frame) : OrnamentArt{.icon = {}, .color = FaceRing::plain};
    if (moves) art.icon.clear();
    ring->SetFrame(art);
    frame_icon.SetActive(art.has_picture && !moves);
    preview_gob.SetActive(moves);
    if (frame_icon.Active()) SetAddressableRawImage(frame_icon, frame->icon);
    if (moves && preview_gob) {
        UIUtils::SetSpineUrl(*preview_gob, Concat("ui_prefabs/", frame->effect, ".prefab"));
    }
}

void PlayerIconItem::SetVipLevel(int32_t level) {
    vip_icon.SetActive(level >= 1);
    txt_vip_level.SetActive(level >= 1);
    if (level < 1) return;
    txt_vip_level->SetValue(Concat(level));
    SetAddressableRawImage(vip_icon, Concat("vip/vip_icon_kuang_0", (level - 1) / 3 + 1, ".ec"));
}

void PlayerIconItem::SetClosure(bool is_closure) {
    closureImg.SetActive(is_closure);
}

void PlayerIconItem::SetLevel(int32_t level) {
    lv_text->SetValue(Concat(level));
}

void PlayerIconItem::SetSex(int32_t gender) {
    static constexpr struct {
        const char* icon;
        engine::Color color;
    } signs[] = {{"male", engine::Hex(0x79c0ff)}, {"female", engine::Hex(0xff9bce)}};
    const bool is_told = gender >= 0;
    const auto& sign = signs[is_told ? static_cast<size_t>(gender) % std::size(signs) : 0];
    sex_icon->SetSprite({.name = is_told ? sign.icon : ""});
    sex_icon->SetTint(sign.color);
}

void PlayerIconItem::SetName(const std::string& name, const Ornaments& ornaments, NameColor color) {
    ShowPlayerName(name_text, name, color == NameColor::Worn ? Worn(ornaments, OrnamentKind::name_color) : 0);
}

void PlayerIconItem::SetNameChat(const std::string& name,
                                 const tolvi::OrderedMap<int32_t, int32_t>& ornament_ids) {
    const int32_t* worn = ornament_ids.Find(OrnamentKind::name_color);
    ShowPlayerName(name_text, name, worn ? *worn : 0);
}

void PlayerIconItem::SetAge(int32_t age) {
    age_text->SetValue(age == PlayerCard::unknown ? "" : Concat(age));
}

void PlayerIconItem::SetLocation(const std::string& location) {
    location_text->SetValue(location == DEFINE::EMPTY ? TextOf("AGE_TIPS_05") : location);
}

void PlayerIconItem::SetSessionId(int32_t id) {
    session_id_text->SetValue(id == PlayerCard::nobody ? "" : Concat(id));
}

void PlayerIconItem::SetDamage(const std::string& text, bool is_shown) {
    damage_gob.SetActive(is_shown);
    damage_text->SetValue(text);
}

void PlayerIconItem::SetWave(const std::string& text, bool is_shown) {
    wave_gob.SetActive(is_shown);
    wave_text->SetValue(text);
}

void PlayerIconItem::OpenUserInfo() {
    if (touched) return touched();
    const bool has_page = session_id_ >= 1 && session_id_ < first_companion;  // robots have none
    if (!has_page || session_id_ == Store<UserCurrentDBVO>().session_id) return;
    EVENT_DEFINE::INDIVIDUA_OPEN_USER_INFO.Raise(session_id_);
}

}  // namespace game
