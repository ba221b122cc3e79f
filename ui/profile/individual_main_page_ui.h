#pragma once

#include <array>
#include <cstdint>

#include "ui/lists/fixed_pages.h"
#include "ui/profile/game_user_ui.h"
#include "ui/profile/individual_home_ui.h"
#include "ui/profile/photo_user_ui.h"

namespace game {

enum class IndividuaMainPage : int32_t { None = -1, Home, Game, Photo };

struct IndividualMainPageAdapter : FixedPages {};
using ExclusivePageListAdapter = IndividualMainPageAdapter;

// The window about a player: pages for his profile, his battles and his photos. Its state leads back.
class IndividualMainPageUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    // `open_visitor` also opens the list of visitors, which belongs to the first page.
    void Open(int32_t player, IndividuaMainPage page = IndividuaMainPage::Home, bool open_visitor = false,
              bool comes_from_home = false);
    void Close();
    // Opens a page; the open one isn't loaded again.
    void SetPage(IndividuaMainPage page);
    void SetSuspended(bool suspended) { suspendedMask.SetActive(suspended); }
    void RefreshHonorRedInfo();

    Widget<SceneObject> pages_gob;
    Widget<SceneObject> suspendedMask;
    Widget<Button> btn_back, btn_close;
    Widget<Button> home_button, game_button, photo_button;  // the tabs

    Widget<IndividualMainPageAdapter> mainUIPageViewAdapter;
    Widget<IndividualHomeUI> homeUI;
    Widget<GameUserUI> gameUserUI;
    Widget<PhotoUserUI> photoUserUI;

    IndividuaMainPage current_page = IndividuaMainPage::None;
    int32_t session_id = PlayerCard::nobody;

  private:
    void MakePages();
    void OpenPages(int32_t player);
    void PageChange(int index) { SetPage(static_cast<IndividuaMainPage>(index)); }
    std::array<Widget<Button>, 3> Tabs() const { return {home_button, game_button, photo_button}; }
};

}  // namespace game
