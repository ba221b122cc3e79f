#pragma once

#include "tests/ui/screen_test.h"
#include "ui/canvases/hall_screens.h"
#include "ui/tower/tower_main_ui.h"

namespace game {

// The tower is open, with none of its pages.
class TowerScreenTest : public ScreenTest {
  protected:
    TowerScreenTest() {
        LoadScene("main");
        HallScreens::Open<TowerMainUI>([](TowerMainUI& tower) { tower.Open(TowerUI::None); });
        EXPECT_TRUE(Wait([] { return HallScreens::Held<TowerMainUI>().Active(); }));
        screen = HallScreens::Held<TowerMainUI>();
    }

    Widget<TowerMainUI> screen;
};

}  // namespace game
