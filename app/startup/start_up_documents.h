#pragma once

#include <functional>
#include <string>

#include "config/records/downloads.h"
#include "engine/core/callback.h"
#include "engine/core/ref.h"
#include "net/messages/account_records.h"

namespace game {

class Game;

// The documents that the client asks for before everything else: where the servers are, whether players may
// come in, and which files there are. What doesn't arrive is told to the player, and his "again" begins with
// the first one: meanwhile the host may have another address, or be in maintenance.
class StartUpDocuments : public engine::Referable {
  public:
    explicit StartUpDocuments(Game& game) : game_(game) {}

    void DownloadServerConfig();
    // The player has read what went wrong, here or elsewhere.
    void Retry();
    // What the host says when the servers are silent, in words for the player; empty if it knows nothing.
    static void ExplainSilence(const engine::Callback<void(const std::string& reason)>& tell);
    // All files are there and read: cleans up after an update, or goes to the login.
    void CheckClientVersion();
    void GotoGameStateLogo();

    // The server has told which resources are current. A player whose own are older is asked to start again,
    // once the hall is shown.
    void ABVersionPush(const S2C_ABVersionInfos& infos);
    void CheckAbVersion();

  private:
    void Fetch(const std::string& url, std::function<bool(const std::string& text)> read);

    void ServerConfigDownloadCallBack(const ServerCustomConfigVO& config);
    void DownloadMaintenanceConfig();
    void DownLoadDeclare();
    void DownLoadMainfest();
    void MainfestDownLoadCallBack(MainfestVO manifest);
    void GoToLogin();

    Game& game_;
    bool has_failed_ = false;     // else he answers to somebody else
    bool has_all_files_ = false;  // and has read them: only a declaration may lie before the login
    bool need_check_ab_version_ = false;
    S2C_ABVersionInfos ab_version_infos_;
};

}  // namespace game
