#include "ui/home/home_show_item.h"

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "engine/assets/assets.h"
#include "engine/core/text.h"
#include "engine/render/texture.h"
#include "engine/templates/fields.h"
#include "engine/templates/painted_picture.h"
#include "ui/base/ui_utils.h"
#include "ui/home/home_hero_info.h"
#include "ui/home/home_show_ui.h"

namespace game {

FIELDS(HomeThingUI, hero_icon, hero_gob, showcase, icon);
FIELDS(HomeShowItem, showUI, niche, thing, hero_info_button, In(empty_gob, add_gob, empty_text, add_button),
       Hidden(badge_lock_gob), change_button, In(name_gob, name_text));
FIELDS(HomeShowShelfItem, board, items);

// ---- what stands there

// Figures of heroes are larger than their places, so they are cut off.
void HomeThingUI::OnCreate() {
    BasicUIScreen::OnCreate();
    engine::Area::Of(Object())->SetClips(true);
}

void HomeThingUI::SetData(const ShelfLook& look) {
    const bool is_hero = look.skin != 0;
    hero_gob.SetActive(is_hero);
    hero_icon.SetActive(is_hero);
    if (is_hero && hero_gob) {
        using engine::PaintedPicture;
        const std::string portrait = engine::Concat("hero/", look.skin, "/portrait");
        PaintedPicture::On(*hero_gob, PaintedPicture::Style::Portrait).SetAddress(portrait);
        hero_icon.SetActive(!engine::Assets::Current().HasFile<engine::Texture>(portrait));
    }
    hero_icon->SetTint(look.color);
    showcase->SetData(ItemAnyInfo::OfItem(look.ornament, 1));
    icon.SetActive(!look.icon.empty());
    if (!look.icon.empty())
        SetAddressableRawImage(icon, look.icon, {look.icon.substr(look.icon.rfind('/') + 1), look.color});
}

// ---- a place

void HomeShowItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(hero_info_button, Bind<&HomeShowItem::OpenHeroInfoUI>(this));
    for (const Widget<Button>& button : {add_button, change_button})
        Listen(button, Bind<&HomeShowItem::ChangeClick>(this));
    Listen(EVENT_DEFINE::HOME_SHOW_HERO_INFO, Bind<&HomeShowItem::HideHeroIcon>(this));
}

bool HomeShowItem::IsLocked() const {
    const bool is_for_gods = place_.type == HOME_SHOW_TYPE::BADGE && place_.thing.id == -1;
    return is_for_gods && Store<UserCurrentDBVO>().god_level < place_.thing.lv;
}

void HomeShowItem::SetData(const HomePlace& place) {
    place_ = place;
    Object().SetActive(place.pos >= 0);
    if (place.pos < 0) return;
    const ShelfKind& kind = ShelfKind::Of(place.type);
    const bool is_empty = place.thing.id == -1;
    const ShelfLook look = is_empty ? ShelfLook() : kind.look(place.thing);
    using enum HomeNiche::Glow;
    niche->SetGlow(is_empty ? None : look.is_best ? Strong : Quiet, look.color);
    thing.SetActive(!is_empty);
    if (!is_empty) thing->SetData(look);
    name_gob.SetActive(!is_empty);
    name_text->SetValue(look.name);
    name_text->SetColor(look.color);

    // Only heroes have a window with more about them.
    hero_info_button.SetActive(!is_empty && (place.type == HOME_SHOW_TYPE::HERO || place.is_own));
    change_button.SetActive(place.is_own && !is_empty);
    empty_gob.SetActive(is_empty);
    const bool is_locked = IsLocked(), can_add = place.is_own && !is_locked;
    badge_lock_gob.SetActive(is_locked);
    add_gob.SetActive(can_add);
    add_button.SetActive(place.is_own || is_locked);
    empty_text->SetValue(TextOf("SYSTEM_TIPS_86"));
    if (!empty_text) return;
    constexpr float below_sign = -45, in_the_middle = 0;
    engine::Area::Of(empty_text->Object())
        ->SetPosition({0, can_add || is_locked ? below_sign : in_the_middle});
}

void HomeShowItem::ChangeClick() {
    if (IsLocked()) return UIUtils::ShowTip(TextOf("SYSTEM_TIPS_1668", {std::to_string(place_.thing.lv)}));
    if (place_.is_own) showUI->ShowSet(place_.pos);
}

void HomeShowItem::OpenHeroInfoUI() {
    if (place_.type != HOME_SHOW_TYPE::HERO) return ChangeClick();
    showUI->OpenHeroInfo(place_.pos, engine::Area::Of(Object())->ScreenRect());
}

// While the hero is in the window about him, his place is empty.
void HomeShowItem::HideHeroIcon(int32_t pos, bool is_away) {
    if (pos != place_.pos || place_.type != HOME_SHOW_TYPE::HERO || place_.thing.id == -1) return;
    thing.SetActive(!is_away);
    hero_info_button.SetActive(!is_away);
    change_button.SetActive(!is_away && place_.is_own);
}

void HomeShowShelfItem::SetData(const HomeShelf& shelf) {
    for (size_t at = 0; at < shelf.size(); ++at) items[at]->SetData(shelf[at]);
}

}  // namespace game
