#include "ui/tips/item_showcase.h"

#include "app/assets/download_sync_keeper.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "config/constants/adorn_type.h"
#include "config/managers/items/item_config_manager.h"
#include "config/managers/lobby/playwith_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/painted_picture.h"
#include "engine/ui/look.h"
#include "ui/base/ui_utils.h"
#include "ui/players/ornament_art.h"
#include "ui/players/worn_name.h"

namespace game {

FIELDS(ItemShowcase, landscape_gob, preview_gob, cardUI, card_face, card_name, face, icon, icontext,
       emoji_anim);

namespace {

constexpr std::string_view none = "-1";  // of what an ornament may have

// The suffix that turns the address of an ornament's icon into that of its large picture.
std::string_view LargeForm(const PlayWithOrnament& ornament) {
    switch (static_cast<ADORN_TYPE>(ornament.ornament_type)) {
        case ADORN_TYPE::CARD:
        case ADORN_TYPE::ROOM:
        case ADORN_TYPE::INDIVIDUALBG:
        case ADORN_TYPE::RANKBG:
        case ADORN_TYPE::BATTLE_FLAG:
            return "_big";
        case ADORN_TYPE::CHAT:
            return "_dj";
        case ADORN_TYPE::ACHIEVE:
            return ornament.rank_icon == none ? "_big" : "_dj";
        default:
            return "";
    }
}

bool Moves(const PlayWithOrnament& ornament) {
    const auto kind = static_cast<ADORN_TYPE>(ornament.ornament_type);
    return ornament.effect_type != 0 &&
           (kind == ADORN_TYPE::SHOW || kind == ADORN_TYPE::RANKBG || kind == ADORN_TYPE::BATTLE_FLAG);
}

// The address of the backdrop, if the ornament is one; else empty.
std::string LandscapeOf(const PlayWithOrnament& ornament) {
    if (ornament.ornament_type == static_cast<int32_t>(ADORN_TYPE::MAINBG))
        return engine::Concat("backdrop/", ornament.effect);
    return ornament.icon.starts_with("backdrop/") ? ornament.icon : std::string();
}

void ShowFace(const Widget<PlayerIconItem>& face, const PlayerCard& player) {
    face.SetActive(true);
    face->SetData(player);
    face->SetVipLevel(0);
    face->click_btn.SetActive(false);
}

// The words on a title; empty for other ornaments.
std::string WordsOn(const PlayWithOrnament& ornament) {
    const auto kind = static_cast<ADORN_TYPE>(ornament.ornament_type);
    const bool has_words =
        kind == ADORN_TYPE::ACHIEVE && ornament.rank_icon == none && ornament.color_number != none;
    return has_words ? TextOf(ornament.color_number) : std::string();
}

}  // namespace

void ItemShowcase::SetData(const ItemAnyInfo& info) {
    const PlayWithOrnament* ornament =
        info.item_type == ITEM_TYPE::ornament
            ? PlaywithConfigManager::Instance().GetPlayWithOrnament(info.item_id)
            : nullptr;
    const ExpressionInfo* emoji = info.item_type == ITEM_TYPE::emoji
                                      ? ItemConfigManager::Instance().GetEmojiConfig(info.item_id)
                                      : nullptr;
    Object().SetActive(ornament || emoji);
    emoji_anim.SetActive(emoji);
    if (emoji) emoji_anim->ShowAni(emoji->gif, true);
    for (const auto& part : {landscape_gob, preview_gob}) part.SetActive(false);
    icon.SetActive(false);
    icontext.SetActive(false);
    face.SetActive(false);
    cardUI.SetActive(false);
    card_face.SetActive(false);
    card_name.SetActive(false);
    if (ornament) ShowOrnament(*ornament);
}

// As others will see him with this ornament.
void ItemShowcase::ShowPlayer(const PlayWithOrnament& ornament) {
    PlayerCard self = OwnCard();
    self.ornaments[ornament.ornament_type] = {.id = ornament.id};
    card_name.SetActive(true);
    ShowPlayerName(card_name, self.name, self.ornaments);
    ShowFace(card_face, self);
    card_face->session_id_text->SetValue(engine::Concat("ID:", self.session_id));
}

void ItemShowcase::ShowOrnament(const PlayWithOrnament& ornament) {
    const auto kind = static_cast<ADORN_TYPE>(ornament.ornament_type);
    const std::string words = WordsOn(ornament);
    const bool is_on_him = kind == ADORN_TYPE::NAME || kind == ADORN_TYPE::MAINBG ||
                           kind == ADORN_TYPE::INDIVIDUALBG || kind == ADORN_TYPE::RANKBG;
    if (kind == ADORN_TYPE::CARD || (shows_player && is_on_him)) ShowPlayer(ornament);
    if (shows_player && kind == ADORN_TYPE::NAME) return;
    icontext.SetActive(!words.empty() || kind == ADORN_TYPE::NAME);
    if (kind == ADORN_TYPE::NAME) return ShowPlayerName(icontext, Store<UserCurrentDBVO>().name, ornament.id);
    icontext->SetValue(words);
    const std::string landscape = LandscapeOf(ornament);
    if (kind == ADORN_TYPE::CARD && cardUI) {
        cardUI.SetActive(true);
        cardUI->SetData(ornament);
    } else if (kind == ADORN_TYPE::HEAD && face) {
        PlayerCard self = OwnCard();
        self.ornaments[ornament.ornament_type] = {.id = ornament.id};
        ShowFace(face, self);
    } else if (!landscape.empty() && landscape_gob) {
        landscape_gob.SetActive(true);
        using engine::PaintedPicture;
        PaintedPicture::On(*landscape_gob, PaintedPicture::Style::Card).SetAddress(landscape);
    } else if (Moves(ornament) && preview_gob) {
        preview_gob.SetActive(true);
        UIUtils::SetSpineUrl(*preview_gob, engine::Concat("ui_prefabs/", ornament.effect, ".prefab"));
    } else {
        icon.SetActive(true);
        // Without a large picture the sign of the small one is drawn.
        const std::string sign = ornament.icon.substr(ornament.icon.rfind('/') + 1);
        DownloadSyncKeeper::SetAddressableRawImage(
            icon, GameUtils::GetInsertPath(ornament.icon, LargeForm(ornament)),
            {.name = sign.substr(0, sign.find('.')),
             .color = ColorFrom(ornament.color_number, engine::look::text)});
    }
}

}  // namespace game
