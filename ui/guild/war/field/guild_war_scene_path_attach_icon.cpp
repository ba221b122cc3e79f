#include "ui/guild/war/field/guild_war_scene_path_attach_icon.h"

#include <algorithm>

#include "config/managers/heroes/hero_config_manager.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"

namespace game {

FIELDS(GuildWarScenePathAttachIcon, color_box, team_icon, order_text);

void GuildWarScenePathAttachIcon::SetData(int32_t skin_id, int32_t team_index) {
    const HeroConfigManager& heroes = HeroConfigManager::Instance();
    const SkinDataVO* skin = skin_id > 0 ? heroes.GetSkinData(skin_id) : nullptr;
    team_icon.SetActive(skin != nullptr);
    if (skin) SetAddressableRawImage(team_icon, skin->icon);
    const int32_t colour = skin ? FieldOf(heroes.GetHeroData(skin_id), &HeroDataVO::colour) : 0;
    color_box->SetLight(QualityFrame::Light::Above);
    color_box->SetColor(engine::look::quality[static_cast<size_t>(std::clamp(colour, 0, 3))]);
    order_text->SetValue(std::to_string(team_index + 1));
}

}  // namespace game
