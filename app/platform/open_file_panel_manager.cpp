#include "app/platform/open_file_panel_manager.h"

#include "app/platform/permitted.h"
#include "engine/io/choose_files.h"

namespace game {

using engine::PictureChoice;

void OpenFilePanelManager::OpenFilePanel(const std::function<void(const std::string& path)>& call_back) {
    IfPermitted(EnumPermissions::ExternalStorageWrite, "SYSTEM_TIPS_845", [call_back] {
        PictureChoice::Ask(PictureChoice::Many::No, [call_back](const std::vector<std::string>& paths) {
            call_back(paths.empty() ? std::string() : paths.front());
        });
    });
}

void OpenFilePanelManager::OpenFileMultiplePanel(
    const std::function<void(const std::vector<std::string>& paths)>& call_back) {
    PictureChoice::Ask(PictureChoice::Many::Yes, call_back);
}

}  // namespace game

INSTANCE(game::OpenFilePanelManager)
