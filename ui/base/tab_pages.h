#pragma once

#include <string>
#include <vector>

#include "app/handlers/listener.h"
#include "engine/core/callback.h"
#include "engine/ui/control.h"
#include "ui/base/add_on.h"

namespace game {

// A tab: its button, and what follows it. All but the button may be absent.
struct Tab {
    engine::Widget<engine::Button> button;
    engine::Widget<engine::SceneObject> mark = {};  // seen on the chosen one; without it the button shows it
    engine::Widget<engine::SceneObject> page = {};  // seen while it's chosen
    // The key of the tip that says why players can't open the page yet; empty when they can. Asked again at
    // every press.
    engine::Callback<std::string()> lock = {};
    engine::Widget<engine::SceneObject> lock_mark = {};  // seen while it can't
};

// Buttons of which one is chosen, each with its page.
//
//     void HomeUI::OnShow() {
//         BasicUIScreen::OnShow();
//         const auto tabs = TabPages::On(this);
//         tabs->chosen = Bind<&HomeUI::Fill>(this);  // void Fill(int page), after each change
//         tabs->SetTabs({{.button = hero_button, .page = heroes}, {.button = pet_button, .page = pets}});
//         tabs->Select(0);
//     }
class TabPages final : public AddOn<TabPages>, Listener {
  public:
    static constexpr int none = -1;

    TabPages() = default;
    TabPages(const TabPages& other) : AddOn(other), Listener(other) {}

    // Numbers the tabs in this order. None is chosen, and no page is seen.
    void SetTabs(std::vector<Tab> tabs);
    // Chooses a tab, also one that players can't open yet. The page that is there already is not opened
    // again.
    void Select(int page);
    int Selected() const { return selected_; }

    engine::Callback<void(int page)> chosen;

    void OnShow() override;
    void OnHide() override;

  private:
    void Press(int page);
    void ShowSelected();

    std::vector<Tab> tabs_;
    std::vector<engine::Button::Style> styles_;  // of the buttons while they are not chosen
    int selected_ = none;
};
using TableButtonCom = TabPages;

}  // namespace game
