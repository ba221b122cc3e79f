#include "ui/home/home_hero_info.h"

#include <algorithm>

#include "app/scripts/script_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/store.h"
#include "app/text/quality_colors.h"
#include "app/text/skin_names.h"
#include "app/text/text_of.h"
#include "base/string_data.h"
#include "config/constants/game_function.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/heroes/wing_config_manager.h"
#include "engine/animation/tween.h"
#include "engine/templates/fields.h"
#include "engine/ui/area.h"
#include "engine/ui/look.h"
#include "ui/heroes/bonuses/equipment_bonus.h"
#include "ui/heroes/hero_figure.h"

namespace game {

FIELDS(HomeHeroInfoUI, hero_preview_parent, colour_text, hero_name, quality_item, title_text, wing_icon,
       close_button, attr_button, level_up_button, equip_button, accessories_button, hero_soul_button,
       rune_button, infoAttr, levelUpUI, In(skill_gob, infoSkill), equipUI, accessoriesUI, heroSoulUI, runeUI,
       soulBuffDetailUI);

namespace {

// Scripts have a page of their own for accessories, unless the server has switched it off.
constexpr int32_t script_page = 11;

template <class Page>
Widget<SceneObject> PageOf(const Widget<Page>& page) {
    return page ? &page->Object() : nullptr;
}

bool IsFirstOpen(const std::vector<S2C_BoolHolder>& places) {
    return !places.empty() && places.front().value;
}

}  // namespace

void HomeHeroInfoUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&HomeHeroInfoUI::Close>(this));
    if (infoSkill) infoSkill->is_others = true;
    const auto tabs = TabPages::On(this);
    tabs->chosen = Bind<&HomeHeroInfoUI::OpenPage>(this);
    tabs->SetTabs({{.button = attr_button, .page = PageOf(infoAttr)},
                   {.button = level_up_button, .page = PageOf(levelUpUI)},
                   {.button = equip_button, .page = PageOf(equipUI)},
                   {.button = accessories_button, .page = PageOf(accessoriesUI)},
                   {.button = hero_soul_button, .page = PageOf(heroSoulUI)},
                   {.button = rune_button, .page = PageOf(runeUI)}});
}

void HomeHeroInfoUI::OnHide() {
    BasicUIScreen::OnHide();
    EVENT_DEFINE::YVK_CLOSE_UI.Raise(script_page);
}

void HomeHeroInfoUI::Open(const S2C_OthersHomeHeroInfo& hero, int32_t slot,
                          const S2C_HomeFunctionUnlockInfo& unlocked) {
    hero_info_ = hero;
    unlocked_ = unlocked;
    hero_pos_ = slot;
    Object().SetActive(true);
    close_button.SetActive(false);
    hero_preview_parent.SetActive(false);
    SetLockFunction();
    ShowHero();
    const Widget<Button> buttons[] = {attr_button,        level_up_button,  equip_button,
                                      accessories_button, hero_soul_button, rune_button};
    const int32_t before = std::max<int32_t>(TabPages::On(this)->Selected(), attributes);
    SetPage(TabPages::none);
    SetPage(buttons[before].Active() ? before : attributes);
}

// Shows the pages for functions that the owner of the home has opened.
void HomeHeroInfoUI::SetLockFunction() {
    hero_soul_button.SetActive(unlocked_.soul_unlock_flag);
    accessories_button.SetActive(IsFirstOpen(unlocked_.accessory_unlock_flag));
    rune_button.SetActive(IsFirstOpen(unlocked_.rune_unlock_flag));
}

void HomeHeroInfoUI::ShowHeroPreview() {
    close_button.SetActive(true);
    hero_preview_parent.SetActive(true);
    if (hero_preview_parent) HeroFigure::On(*hero_preview_parent).Show(hero_info_.hero_info.wear_skin_id);
    EVENT_DEFINE::HOME_SHOW_HERO_INFO.Raise(int32_t{hero_pos_}, true);
}

void HomeHeroInfoUI::GrowFrom(const engine::Rect& shelf) {
    using engine::Area;
    constexpr float seconds = 0.25f;
    if (!hero_preview_parent) return;
    SceneObject& hero = *hero_preview_parent;
    Area& area = *Area::Of(hero);
    engine::StopTweensOf(hero);
    engine::StopTweensOf(area);
    hero.SetLocalScale({1, 1, 1});
    area.SetShift({});
    const engine::Rect whole = area.ScreenRect();
    const float pixels = whole.width / area.Size().x;  // a point
    const float size = shelf.height / whole.height;
    if (size <= 0 || size >= 1) return;
    hero.SetLocalScale({size, size, 1});
    area.SetShift((shelf.Center() - area.ScreenRect().Center()) / pixels);
    engine::PlayTween(engine::ScaleTo(hero, {1, 1, 1}, seconds).Ease(engine::easing::OutCubic));
    engine::PlayTween(engine::ChangeTo<&Area::Shift, &Area::SetShift>(area, engine::Vec2(), seconds)
                          .Ease(engine::easing::OutCubic));
}

void HomeHeroInfoUI::Close() {
    if (!Object().Active()) return;
    Object().SetActive(false);
    EVENT_DEFINE::HOME_SHOW_HERO_INFO.Raise(int32_t{hero_pos_}, false);
    EVENT_DEFINE::HOME_RESET_POSITION.Raise();
}

void HomeHeroInfoUI::ShowHero() {
    const S2C_HomeHeroInfo& info = hero_info_.hero_info;
    const SkinDataVO* look = HeroConfigManager::Instance().GetSkinData(info.wear_skin_id);
    const int32_t colour = HeroUtils::ColourOf(info.hero_id);
    hero_name->SetValue(TextOf(FieldOf(look, &SkinDataVO::name)));
    hero_name->SetColor(QualityColors::GetHeroColorByIndex(colour));
    colour_text->SetValue(tolvi::StringData::Instance().GetStringOffset("HANDBOOK_COLOUR", colour + 1));
    colour_text->SetColor(QualityColors::GetHeroColorByIndex(colour));
    title_text->SetValue(look ? LevelAndSkin(info.level + 1, *look) : "");
    quality_item->SetQuality(info.quality, colour);
    const S2C_HomeWingInfo& worn = hero_info_.wing_info;
    const WingConfigManager& wings = WingConfigManager::Instance();
    const auto* wing = worn.wing_id == 0 ? nullptr : wings.GetWingVOById(worn.wing_id);
    const WingPlumageShowVO* plumage =
        wing ? wings.GetPlumageShowVO(wing->plumage_id, worn.quality, worn.level) : nullptr;
    wing_icon.SetActive(plumage != nullptr);
    if (plumage) SetAddressableRawImage(wing_icon, plumage->icon, {"feathered-wing", engine::look::gold});
}

void HomeHeroInfoUI::OpenPage(int page) {
    if (page == TabPages::none) return;
    const bool is_scripts =
        page == accessories && !Store<FunctionOpening>().IsFunctionOff(GameFunction::solar_terms);
    skill_gob.SetActive(page < equipment);
    soulBuffDetailUI.SetActive(page >= equipment && !is_scripts);
    if (page != accessories) EVENT_DEFINE::YVK_CLOSE_UI.Raise(script_page);
    ShowBonuses(page);
    soulBuffDetailUI->EndBelowLines();
    switch (page) {
        case attributes:
            infoAttr->Open(hero_info_.hero_info);
            return ShowTraits();
        case quality:
            levelUpUI->Open(hero_info_.hero_info);
            return ShowTraits();
        case equipment:
            return equipUI->Open(hero_info_.hero_equip_map, hero_info_.hero_cell_level_map);
        case accessories:
            if (!is_scripts)
                return accessoriesUI->Open(hero_info_.hero_info.hero_id, hero_info_.accessory_infos);
            accessoriesUI->Close();
            return EVENT_DEFINE::YVK_OPEN_UI.Raise(script_page, int32_t{hero_info_.hero_info.hero_id});
        case souls:
            return heroSoulUI->Open(hero_info_);
        default:
            return runeUI->Open(hero_info_.rune_infos);
    }
}

// Heroes of his bonds count as present if the visitor has them himself.
void HomeHeroInfoUI::ShowTraits() {
    FillLater(infoSkill, [list = infoSkill, info = hero_info_.hero_info] {
        list->SetHero(info.wear_skin_id, info.quality,
                      [](int32_t hero) { return Store<HeroCollection>().HasGveHero(hero); });
    });
}

void HomeHeroInfoUI::ShowBonuses(int page) {
    const S2C_HomeHeroInfo& info = hero_info_.hero_info;
    BonusLines lines;
    switch (page) {
        case equipment: {
            const auto& worn = hero_info_.hero_equip_map.Values();
            const auto bonus = EquipmentBonus::Of(info.hero_id, {worn.begin(), worn.end()});
            return soulBuffDetailUI->SetData(bonus.base.All(), {}, bonus.texts);
        }
        case accessories:
            for (const auto& piece : hero_info_.accessory_infos)
                lines.AddAccessory(piece.config_id, piece.star);
            return soulBuffDetailUI->SetData(lines.All(), {});
        case souls: {
            const HeroSoulInfo known(hero_info_.soul_info);
            return soulBuffDetailUI->SetData(BonusLines::OfSouls(info.hero_id, info.level + 1, &known).All(),
                                             BonusLines::OfSoulsDrawn(&known).All());
        }
        case runes:
            for (const auto& rune : hero_info_.rune_infos) lines.AddRune(rune.level, rune.buffs);
            return soulBuffDetailUI->SetData(lines.All(), {});
        default:
            return soulBuffDetailUI->Clear();
    }
}

}  // namespace game
