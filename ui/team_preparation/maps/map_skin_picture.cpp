#include "ui/team_preparation/maps/map_skin_picture.h"

#include <string>

#include "app/films/avpk_sources.h"
#include "config/managers/items/item_config_manager.h"
#include "engine/core/text.h"
#include "video/background_video_player.h"

namespace game {

void ShowMapSkin(const engine::Widget<FieldView>& field, int32_t skin) {
    const MapSkinConfigVO* row = ItemConfigManager::Instance().GetMapSkinShop().Find(skin);
    field.SetActive(row != nullptr);
    if (!row) return;
    // "field/snow"
    const std::string colors = row->shop_icon.substr(row->shop_icon.find('/') + 1);
    field->Show(FieldPlan::Winding(3),
                {.colors = colors, .pitch = 60, .nearness = 1.5f, .radius = 10, .is_still = true});
}

void PlayMapSkin(const engine::Widget<FieldView>& field, int32_t skin) {
    constexpr std::string_view name = "film";
    ShowMapSkin(field, skin);
    engine::SceneObject* film = field->Object().Find(name);
    if (film) film->SetActive(false);
    const std::string path = engine::Concat("map_skin_preview/", skin, ".avpk");
    if (!VideoAvpkSource::TryGetHotfixPath(path)) return;
    if (!film) {
        auto& player = engine::AddWidget<BackgroundVideoPlayer>(field->Object(), std::string(name),
                                                                engine::AreaLayout::Fill());
        player.SuppressAutoPlay = true;
        SetupVideoSource(player);
        film = &player.Object();
    }
    film->SetActive(true);
    film->Get<BackgroundVideoPlayer>()->ChangeVideo(path);
}

}  // namespace game
