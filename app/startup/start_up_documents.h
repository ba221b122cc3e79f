#pragma once

#include <functional>
#include <string>

#include "config/records/downloads.h"
#include "engine/core/ref.h"
#include "net/messages/account_records.h"

namespace game {

class Game;

// The documents that the client asks for before everything else: where the servers are, whether players may
// come in, and which files there are. What does not arrive is told to the player, and asked for again.
class StartUpDocuments : public engine::Referable {
  public:
    explicit StartUpDocuments(Game& game) : game_(game) {}

    void DownloadServerConfig();
    // All files are there and read: cleans up after an update, or goes to the login.
    void CheckClientVersion();
    void GotoGameStateLogo();

    // The server has told which resources are current. A player whose own are older is asked to start again,
    // once the hall is shown.
    void ABVersionPush(const S2C_ABVersionInfos& infos);
    void CheckAbVersion();

  private:
    // What was asked for when the player confirmed the error dialog.
    void Fetch(const std::string& url, std::function<bool(const std::string& text)> read);
    void Retry();

    void TakeServerConfig(const ServerCustomConfigVO& config);
    void DownloadMaintenanceConfig();
    void DownLoadDeclare();
    void DownLoadMainfest();
    void TakeMainfest(MainfestVO manifest);

    Game& game_;
    bool game_maintenance_again_ = false;  // the configuration was asked for again, after a declaration
    bool need_check_ab_version_ = false;
    S2C_ABVersionInfos ab_version_infos_;
    std::function<void()> failed_;
};

}  // namespace game
