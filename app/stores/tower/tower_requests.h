#pragma once

#include <type_traits>

#include "app/stores/server.h"
#include "app/stores/tower/tower_db_manager.h"
#include "net/messages/tower_actions.h"

namespace game {

// Asks for an action in the climb that is played, whichever kind that is.
//
//     TowerRequests::Send(tower::choose_path, node);
struct TowerRequests {
    template <class Argument, class Record>
    static void Send(const tower::Action<Argument, Record>& action,
                     const std::type_identity_t<Argument>& argument = {}) {
        const TowerDBManager& store = TowerDBManager::Instance();
        const tower::Form<Argument>& form = FormFor(action, store);
        const int32_t climb = &form == &action.team ? store.team_archive_index : store.activity_id;
        Server::SendById(form.id, form.pack(argument, climb));
    }

  private:
    template <class Argument, class Record>
    static const tower::Form<Argument>& FormFor(const tower::Action<Argument, Record>& action,
                                                const TowerDBManager& store) {
        if (store.towerInfo.is_team) return action.team.id != 0 ? action.team : action.alone;
        return store.is_activity ? action.activity : action.alone;
    }
};

}  // namespace game
