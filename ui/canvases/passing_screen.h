#pragma once

#include <cstdint>

#include "ui/canvases/hall_screens.h"

namespace game {

// A screen of the hall about something that passes, such as a match that was found. It takes a while to load:
// when that is over by then it isn't shown, as nobody would close it.
//
//     PassingScreen<PvpMatchSuccessUI>::Open([match](PvpMatchSuccessUI& screen) { screen.Open(match); });
//     PassingScreen<PvpMatchSuccessUI>::End();
template <class Screen>
class PassingScreen {
  public:
    template <class Done>
    static void Open(Done done) {
        HallScreens::Open<Screen>([done, ends = ends_](Screen& screen) {
            if (ends == ends_) done(screen);
        });
    }
    static void End() {
        ++ends_;
        HallScreens::Held<Screen>().SetActive(false);
    }

  private:
    inline static int64_t ends_ = 0;  // so many are over
};

}  // namespace game
