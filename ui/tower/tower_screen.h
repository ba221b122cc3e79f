#pragma once

#include <string>
#include <type_traits>

#include "app/stores/tower/tower_db_manager.h"
#include "app/stores/tower/tower_requests.h"
#include "engine/ui/look.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// Base of the tower's screens. They send actions (see tower_requests.h), which become the right message for
// each kind of climb. TowerDBManager has stored an answer before screens hear of it.
class TowerScreen : public BasicUIScreen {
  protected:
    using BasicUIScreen::Listen;
    template <class Argument, class Record, class Handler>
    void Listen(const tower::Action<Argument, Record>& action, const Handler& handler) {
        action.ForEachAnswer([&](auto reply) { BasicUIScreen::Listen(reply, handler); });
    }

    // Sends a request, and locks the button until it's answered.
    template <class Argument, class Record>
    static void Ask(const Widget<Button>& button, const tower::Action<Argument, Record>& action,
                    const std::type_identity_t<Argument>& argument = {}) {
        TowerRequests::Send(action, argument);
        Lock(button, action);
    }
    template <class Argument, class Record>
    static void Lock(const Widget<Button>& button, const tower::Action<Argument, Record>& action) {
        LockUntilAnswer(button, {action.alone.id, action.team.id, action.activity.id});
    }

    // After a lost connection the climb is asked for anew: until it's there, the button would belong to an
    // old state of it.
    static void LockUntilClimb(const Widget<Button>& button);

    // Shows a picture. If there is none at this address, an icon in `color` is drawn.
    static void ShowSign(const Widget<Picture>& picture, const std::string& address,
                         const engine::Color& color = engine::look::gold);

    // The dates between which rankings and exchanges are open; empty without a season.
    static std::string SeasonDates();

    static TowerDBManager& Store() { return TowerDBManager::Instance(); }
    static TowerInfo& Climb() { return Store().towerInfo; }
};

}  // namespace game
