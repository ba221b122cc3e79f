#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "ui/home/home_look.h"
#include "ui/home/shelf_kinds.h"
#include "ui/lists/list_adapter.h"
#include "ui/tips/item_showcase.h"

namespace game {

class HomeShowUI;

// A thing on a shelf, or one that could stand there: a hero, an ornament as it's worn, or an icon.
class HomeThingUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;

    void SetData(const ShelfLook& look);

    Widget<Picture> hero_icon;  // until there is a painting of him
    Widget<SceneObject> hero_gob;
    Widget<ItemShowcase> showcase;
    Widget<Picture> icon;
};

// A place on a shelf. The owner of the home can put something there, and everybody can look at a hero more
// closely.
struct HomePlace {
    int32_t pos = -1;  // none: the shelf is shorter
    HOME_SHOW_TYPE type = HOME_SHOW_TYPE::NONE;
    bool is_own = false;
    HomeShowVO thing;  // without one, its level may be that of a god for whom the place opens
};
class HomeShowItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const HomePlace& place);
    void ChangeClick();
    void OpenHeroInfoUI();

    Widget<HomeShowUI> showUI;  // around it
    Widget<HomeNiche> niche;
    Widget<HomeThingUI> thing;
    Widget<Button> hero_info_button;  // all of the place, when something is there
    Widget<SceneObject> empty_gob, add_gob;
    Widget<Button> add_button;
    Widget<Text> empty_text;
    Widget<SceneObject> badge_lock_gob;
    Widget<Button> change_button;
    Widget<SceneObject> name_gob;  // a plate, on the board
    Widget<Text> name_text;

  private:
    void HideHeroIcon(int32_t pos, bool is_away);
    bool IsLocked() const;

    HomePlace place_;
};

using HomeShelf = std::array<HomePlace, 4>;
class HomeShowShelfItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const HomeShelf& shelf);

    Widget<HomeBoard> board;
    std::array<Widget<HomeShowItem>, std::tuple_size_v<HomeShelf>> items;
};
struct HomeShelfAdapter : ListOf<HomeShelf, HomeShowShelfItem> {};

}  // namespace game
