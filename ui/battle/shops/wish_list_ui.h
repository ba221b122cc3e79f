#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/ui/drop_down.h"
#include "ui/base/quality_frame.h"
#include "ui/battle/hud/own_player_view.h"
#include "ui/lists/list_adapter.h"

namespace game {

// A hero for whom the player may wish, with a touch. Another one, in the places for wishes, takes that back.
class WishHeroItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // -1 is an empty place.
    void SetData(int32_t skin_id, bool is_wish = false);
    static void ShowWishes(const PlayerInGameVO& me, const std::array<Widget<WishHeroItem>, 5>& places);

    Widget<QualityFrame> clour;
    Widget<Picture> hero_icon;
    Widget<Text> name_text;
    Widget<SceneObject> has_obj;          // seen in the lists on whom his field lacks
    Widget<SceneObject> choose_wish_obj;  // and on whom he wishes for
    Widget<SceneObject> delete_obj;       // in the row of wishes, where a touch takes them back
    Widget<Button> btn_choose;

  private:
    void ChooseWish();

    int32_t skin_id_ = -1;
};
using WishItem = WishHeroItem;
using WishFetterHeroItem = WishHeroItem;

// All heroes of a bond.
class WishFetterItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const std::string& fetter_id);

    Widget<Text> fetter_name;
    std::array<Widget<WishHeroItem>, 5> wishFetterHeroItem;
};

struct WishFetterBasicGridAdapter : ListOf<std::string, WishFetterItem> {};
struct WishHeroBasicGridAdapter : GridOf<int32_t, WishHeroItem> {};

// The list of heroes for whom the player wishes: they come into his shop more often.
class WishListUI : public OwnPlayerView {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;

    // Whether this battle has a list.
    static bool IsOffered();
    void Open();
    void Close() { Object().SetActive(false); }

    Widget<SceneObject> window_gob;
    Widget<Button> btn_close;
    std::array<Widget<WishHeroItem>, 5> wishItem;
    Widget<engine::DropDown> dropdown;
    Widget<WishFetterBasicGridAdapter> wishFetterBasicGridAdapter;
    Widget<WishHeroBasicGridAdapter> wishHeroBasicGridAdapter;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void DropDwonChange(int value);
    void RefreshScreenList(const PlayerInGameVO& me, Then then = Then::Stay);
    void ShowHeroes(const std::vector<std::vector<int32_t>>& cards, Then then);  // by colour
};

// Opens the list; hidden in levels without it.
class WishListButton : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<Button> btn_open_wish_list;

  private:
    static void OpenWishList();
};

}  // namespace game
