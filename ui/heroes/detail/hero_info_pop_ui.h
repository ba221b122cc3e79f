#pragma once

#include <cstdint>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/heroes/detail/hero_change_ui.h"
#include "ui/heroes/detail/hero_illustrated_read_story.h"
#include "ui/heroes/detail/hero_page.h"
#include "ui/heroes/skins/hero_skin_ui.h"
#include "ui/rewards/currency_item.h"

namespace game {

class HeroHandbookUI;

class HeroPageTab : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Callback<void()> pressed;

    Widget<Button> tab_button;
    Widget<Picture> lock_icon;
};

// The window about a hero: himself at the left, and at the right the pages of all families (hero_page.h).
class HeroInfoPopUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void ShowInfo(int32_t skinId, int32_t page);
    void SetPage(int32_t page);
    // Draws everything anew, as something about the hero has changed.
    void SetInfo();
    void UpdateRedDot();
    void Close() { Object().SetActive(false); }
    void CloseUI();  // back to the handbook

    int32_t GetSelectHeroId() const { return select_hero_id; }

    int32_t select_hero_id = -1;  // a skin
    int32_t current_page = 0;

    Widget<Picture> skin_background;  // some skins bring a landscape
    Widget<HeroChangeUI> heroChangeUI;
    Widget<HeroSkinUI> heroSkinUI;
    Widget<Button> left_button, right_button, close_button;
    Widget<Button> read_story_button;
    Widget<HeroIllustratedReadStory> heroIllustratedReadStory;
    engine::Template<CurrencyItem> count_template;
    engine::Template<HeroPageTab> tab_template;
    Widget<SceneObject> pages_gob;
    Widget<HeroHandbookUI> heroHandbookUI;

  private:
    void ChooseSkin(int32_t skin);
    void ShowSkin();
    void HeroChangeInfo(int32_t form);
    void ShowTabs();
    void PressTab(const HeroPageRow& row);
    void ShowCounts();
    void ShowNeighbour(int32_t step);
    HeroPage* PageAt(const HeroPageRow& row);

    std::vector<const HeroPageRow*> rows_;  // of this hero
    RowPool<HeroPageTab> tabs_;
    RowPool<CurrencyItem> counts_;
};

}  // namespace game
