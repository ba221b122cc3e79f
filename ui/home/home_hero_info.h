#pragma once

#include <cstdint>

#include "base/event.h"
#include "net/messages/profile_records.h"
#include "ui/base/tab_pages.h"
#include "ui/heroes/bonuses/hero_soul_buff_detail_ui.h"
#include "ui/heroes/hero_quality_item.h"
#include "ui/heroes/hero_traits.h"
#include "ui/home/home_hero_growth.h"
#include "ui/home/home_hero_wearing.h"

namespace game {

namespace EVENT_DEFINE {
// The hero of this slot has gone from his shelf into the window about him (true), or is back.
EVENT(HOME_SHOW_HERO_INFO, int32_t, bool)
EVENT(HOME_RESET_POSITION)  // nobody is looked at any more
}  // namespace EVENT_DEFINE

// The window about a hero on somebody's shelves: his skills, and what he wears. All data is handed to Open;
// it asks no server.
class HomeHeroInfoUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    // Opens on the first page. If another hero is shown already, the page stays.
    void Open(const S2C_OthersHomeHeroInfo& hero, int32_t slot, const S2C_HomeFunctionUnlockInfo& unlocked);
    // Called once the shelves have made room for the hero.
    void ShowHeroPreview();
    // Out of his place there, in pixels of the screen.
    void GrowFrom(const engine::Rect& shelf);
    void Close();

    enum Page { attributes, quality, equipment, accessories, souls, runes };
    void SetPage(int32_t page) { TabPages::On(this)->Select(page); }

    Widget<SceneObject> hero_preview_parent;
    Widget<Text> colour_text, hero_name, title_text;
    Widget<HeroQualityItem> quality_item;
    Widget<Picture> wing_icon;  // paintings have no shoulders for what he wears there
    Widget<Button> close_button;
    Widget<Button> attr_button, level_up_button, equip_button, accessories_button, hero_soul_button,
        rune_button;

    Widget<HomeHeroInfoAttr> infoAttr;
    Widget<HomeHeroLevelUpUI> levelUpUI;
    Widget<SceneObject> skill_gob;  // beside these two
    Widget<HeroTraitsAdapter> infoSkill;
    Widget<HomeHeroEquipUI> equipUI;
    Widget<HomeHeroAccessoriesUI> accessoriesUI;
    Widget<HomeHeroSoulUI> heroSoulUI;
    Widget<HomeHeroRuneWearingUI> runeUI;
    Widget<HeroSoulBuffDetailUI> soulBuffDetailUI;  // beside the others

  private:
    void SetLockFunction();
    void ShowHero();
    void OpenPage(int page);
    void ShowTraits();
    void ShowBonuses(int page);

    S2C_OthersHomeHeroInfo hero_info_;
    S2C_HomeFunctionUnlockInfo unlocked_;
    int32_t hero_pos_ = 0;
};
// Other names for parts of this class: its pages with accessories and souls.
using HomeHeroStrengthenUI = HomeHeroInfoUI;

using HomeHeroInfoSkill = HeroTraitsAdapter;
using HomeHeroInfoFetter = HeroTraitsAdapter;
using HomeHeroInfoSkillItem = SkillRow;
using HomeHeroInfoFetterItem = FetterItem;
using HomeHeroSoulBuffDetailUI = HeroSoulBuffDetailUI;
using HomeHeroSoulBuffDetailItem = HeroSoulBuffDetailItem;
using HomeHeroSoulBuffInfoVO = BonusLine;

}  // namespace game
