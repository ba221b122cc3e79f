#include "ui/battle/perks/perk_icon.h"

#include <string>

#include "config/managers/battles/hykes_config_manager.h"
#include "engine/ui/look.h"

namespace game {

void ShowPerkIcon(const Widget<Picture>& picture, int32_t hykes_id) {
    const HykesDataVO* perk = HykesConfigManager::Instance().GetHykesDataVODyId(hykes_id);
    picture.SetActive(perk != nullptr);
    if (!perk) return;
    // Without art, the last word of the address names an icon.
    const std::string name = perk->icon.substr(perk->icon.rfind('/') + 1);
    DownloadSyncKeeper::SetAddressableRawImage(picture, perk->icon, {name, engine::look::gold});
}

}  // namespace game
