#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "ui/base/tab_pages.h"
#include "ui/heroes/hero_traits.h"
#include "ui/tower/heroes/tower_hero_accessories_ui.h"
#include "ui/tower/heroes/tower_hero_soul_ui.h"
#include "ui/tower/tower_screen.h"

namespace game {

// A hero's attributes in this climb, compared with what they can become.
class TowerHeroAttrInfoUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void Open(int32_t hero);
    void Close() { Object().SetActive(false); }
    void UpdateInfo(int32_t hero);

    Widget<Text> strength, agility, ntelligence, attack, magic, attack_range, crit_chance, crit_damage;
    Widget<ProgressBar> strength_bar, agility_bar, ntelligence_bar, attack_bar, mp_bar, attack_range_bar,
        crit_bar, crit_hurt_bar;
    std::array<Widget<Picture>, 4> hero_styles;
};

// An effect that a hero gains with a quality.
class HeroLevelSkillItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    struct Effect {
        std::string desc;
        int32_t quality = 0;
        bool is_reached = false;
    };
    void SetData(const Effect& effect);

    Widget<Picture> reached_icon;
    Widget<Text> level_text, desc_text;
};

class TowerHeroLevelUpUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void Open(int32_t hero);
    void Close() { Object().SetActive(false); }
    void UpdataLvUpEffect(int32_t hero);

    struct EffectListAdapter : ListOf<HeroLevelSkillItem::Effect, HeroLevelSkillItem> {};
    Widget<EffectListAdapter> effectListAdapter;
};

// All about a hero who may join. The data is that of the climb, so nothing is asked of the server.
class TowerHeroInfoUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    // `is_init` is for the heroes who begin, not for recruits.
    void Open(int32_t hero, bool is_init);
    void Close() { Object().SetActive(false); }

    enum Page { attributes, quality, skills, accessories, souls };
    void SetPage(int32_t page) { TabPages::On(this)->Select(page); }

    Widget<Button> attr_button, lvup_button, skill_button, accessory_button, hero_soul_button;
    Widget<SceneObject> hero_soul_lock_gob;
    Widget<TowerHeroAttrInfoUI> heroAttrInfoUI;
    Widget<TowerHeroLevelUpUI> heroLevelUpUI;
    Widget<HeroTraitsAdapter> fetter_skill_gob;
    Widget<TowerHeroAccessoriesUI> accessoriesUI;
    Widget<TowerHeroSoulUI> heroSoulUI;

  private:
    void OpenPage(int page);
    void FillSkills();
    void OpenAccessories();
    static void CloseScriptPages();

    // Numbers of the scripts' pages for accessories.
    static constexpr int32_t first_heroes_page = 12, recruits_page = 13;

    int32_t hero_id_ = 0;
    bool is_init_ = false;
};

// A hero's souls and accessories, which come from outside of the climb.
class TowerHeroStrengthenUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t skin);
    void Close() { Object().SetActive(false); }
    void SetPage(int32_t page) { TabPages::On(this)->Select(page); }

    Widget<Button> btn_accessories, btn_hero_soul;
    Widget<SceneObject> hero_soul_lock_gob;
    Widget<TowerHeroAccessoriesUI> accessoriesUI;
    Widget<TowerHeroSoulUI> heroSoulUI;

  private:
    void OpenPage(int page);

    int32_t hero_config_id_ = -1;
};

}  // namespace game
