#include "app/feature.h"
#include "app/startup/catalogue_states.h"
#include "app/startup/clean_files_state.h"
#include "app/startup/download_states.h"
#include "app/startup/game_state_check_download_files.h"
#include "app/startup/game_state_check_unzip.h"
#include "app/startup/game_state_load_files.h"

namespace game {

namespace {

constexpr StateRow states[] = {
    GameState<GameStateInitializeAsync>("GAME_STATE_INITIALIZEASYNC"),
    GameState<GameStateCheckForCatalogUpdates>("GAME_STATE_CHECKFORCATALOGUPDATES"),
    GameState<GameStateUpdateCatalogs>("GAME_STATE_UPDATECATALOGS"),
    GameState<GameStateCheckUnZip>("GAME_STATE_CHECKUNZIP"),
    GameState<GameStateCheckDownloadFiles>("GAME_STATE_CHECKDOWNLOAD"),
    GameState<GameStateLoadFiles>("GAME_STATE_LOADFILES"),
    GameState<GameStateCheckDownloadBundle>("GAME_STATE_CHECK_DOWNLOAD_BUNDLE"),
    GameState<GameStateCleanFiles>("GAME_STATE_CLEANFILES"),
    GameState<GameStateCheckDownloadVideo>("GAME_STATE_CHECK_DOWNLOAD_VIDEO"),
};

}  // namespace

namespace features {
extern const Feature startup{.states = states};
}

}  // namespace game
