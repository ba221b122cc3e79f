#include "ui/team_preparation/maps/map_skin_picture.h"

#include <map>
#include <memory>
#include <string>

#include "app/films/avpk_sources.h"
#include "config/managers/items/item_config_manager.h"
#include "engine/core/text.h"
#include "ui/battle/field/landscape.h"
#include "video/background_video_player.h"

namespace game {

namespace {

// A landscape is slow to build, so all pictures with the same colours share one.
std::shared_ptr<Landscape> LandIn(const std::string& colors) {
    static std::map<std::string, std::weak_ptr<Landscape>> lands;
    std::weak_ptr<Landscape>& known = lands[colors];
    std::shared_ptr<Landscape> land = known.lock();
    if (!land) known = land = std::make_shared<Landscape>(FieldPlan::Winding(3), FieldColors::Of(colors));
    return land;
}

}  // namespace

void ShowMapSkin(const engine::Widget<FieldView>& field, int32_t skin) {
    const MapSkinConfigVO* row = ItemConfigManager::Instance().GetMapSkinShop().Find(skin);
    field.SetActive(row != nullptr);
    if (!row) return;
    // The icon's address without its folder, as in "field/snow".
    const std::string colors = row->shop_icon.substr(row->shop_icon.find('/') + 1);
    field->Show(LandIn(colors), {.pitch = 60, .nearness = 1.5f, .radius = 10, .is_still = true});
    // A picture only. Some pads lie outside of it, over what stands beside.
    for (size_t pad = 0; pad < field->PadCount(); ++pad) field->Pad(pad)->SetBlocksTouches(false);
}

void PlayMapPreviewVideo(const engine::Widget<FieldView>& field, int32_t skin) {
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
