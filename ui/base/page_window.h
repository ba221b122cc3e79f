#pragma once

#include <optional>

#include "app/handlers/listener.h"
#include "ui/base/add_on.h"

namespace game {

// Makes a part of a screen a window: it closes with the page that has opened it, however that ends. The page
// is the screen around it and the state of the game.
//
//     void LevelLockHelpUI::OnShow() {
//         BasicUIScreen::OnShow();
//         PageWindow::On(this);
//
// HallScreens closes its windows by itself; one of them may also belong to a screen:
// PageWindow::On(&shop)->BelongTo(*this).
class PageWindow final : public AddOn<PageWindow>, Listener {
  public:
    void OnShow() override;
    void OnStep() override;
    void OnHide() override;

    void BelongTo(engine::Component& page) { page_ = page; }

  private:
    std::optional<engine::Ref<engine::Component>> page_;
};

}  // namespace game
