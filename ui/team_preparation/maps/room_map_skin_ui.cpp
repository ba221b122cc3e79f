#include "ui/team_preparation/maps/room_map_skin_ui.h"

#include <algorithm>
#include <vector>

#include "app/services/red_dot_manager.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/items/item_config_manager.h"
#include "engine/templates/fields.h"
#include "net/messages/account_records.h"
#include "net/messages/items.h"
#include "ui/base/page_window.h"
#include "ui/team_preparation/maps/map_skin_picture.h"
#include "ui/team_preparation/presets/prepare_for_war_edit_ui.h"

namespace game {

FIELDS(RoomMapSkinItem, icon, Hidden(choose_gob), name_text, use_num_text, use_gob, lock_gob, choose_button);
FIELDS(RoomMapSkinUI, prepareForWarEditUI, skin_list, preview, title_text, desc_text, gain_way_text,
       close_button, use_button);
FIELDS(MapSkinTipUI, preview, name_text, desc_text, close_button);

namespace {

const MapSkinConfigVO* SkinOf(int32_t id) {
    return ItemConfigManager::Instance().GetMapSkinShop().Find(id);
}

}  // namespace

void RoomMapSkinItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, [this] { EVENT_DEFINE::ROOM_CHOOSE_USE_MAP_SKIN.Raise(map_id_); });
    Listen(EVENT_DEFINE::UPDATE_REDDOT, Bind<&RoomMapSkinItem::UpdateRedDot>(this));
}

void RoomMapSkinItem::SetData(const ShownMapSkin& skin) {
    map_id_ = skin.id;
    const bool is_owned = Store<Backpack>().HasMapSkin(skin.id);
    const int64_t uses = Store<Backpack>().GetMapSkinUseNum(skin.id);
    ShowMapSkin(icon, skin.id);
    name_text->SetValue(TextOf(FieldOf(SkinOf(skin.id), &MapSkinConfigVO::skin_name)));
    use_num_text->SetValue(uses > 0 && !skin.is_used ? std::to_string(uses) : "");
    use_gob.SetActive(is_owned && skin.is_used);
    lock_gob.SetActive(!is_owned);
    choose_gob.SetActive(skin.is_chosen);
    UpdateRedDot();
}

void RoomMapSkinItem::UpdateRedDot() {
    constexpr auto dot = static_cast<int32_t>(RedDotType::SKIN_MAP);
    RedDotManager::ShowRedDot(Object(), RedDotManager::Instance().CheckRedDotBySubId(dot, map_id_), {-4, 4});
}

void RoomMapSkinUI::OnShow() {
    PageWindow::On(this);
    Listen(close_button, Bind<&RoomMapSkinUI::Close>(this));
    Listen(use_button, Bind<&RoomMapSkinUI::Use>(this));
    Listen(EVENT_DEFINE::ROOM_CHOOSE_USE_MAP_SKIN, Bind<&RoomMapSkinUI::SetChooseMap>(this));
    choose_id = -1;
    skin_list->SetNormalizedPosition(1);
    PresetPage::OnShow();
}

void RoomMapSkinUI::UpdateInfo() {
    used_map_id_ = Presets().ValueOr(PRESET_TYPE::MAP_SKIN, 0);
    if (choose_id < 0) choose_id = used_map_id_;
    Show();
}

void RoomMapSkinUI::SetChooseMap(int32_t map_id) {
    choose_id = map_id;
    constexpr auto dot = static_cast<int32_t>(RedDotType::SKIN_MAP);
    if (RedDotManager::Instance().CheckRedDotBySubId(dot, map_id))
        Server::Send(C2S_MESSAGE_TYPE::REM_ITEM_RED_DOT, {.red_dot_id = dot, .rem_item_id = {map_id}});
    Show();
}

// Lists the skin in use first, then others that the player owns, then the rest.
void RoomMapSkinUI::Show() {
    const Backpack& backpack = Store<Backpack>();
    std::vector<ShownMapSkin> skins;
    for (const int32_t id : ItemConfigManager::Instance().GetMapSkinShop().Keys())
        skins.push_back({id, id == choose_id, id == used_map_id_});
    std::stable_partition(skins.begin(), skins.end(),
                          [&](const ShownMapSkin& skin) { return backpack.HasMapSkin(skin.id); });
    std::stable_partition(skins.begin(), skins.end(), [](const ShownMapSkin& skin) { return skin.is_used; });
    FillLater(skin_list, [this, skins] { skin_list->SetItems(skins); });

    const MapSkinConfigVO* skin = SkinOf(choose_id);
    const bool is_owned = backpack.HasMapSkin(choose_id);
    PlayMapPreviewVideo(preview, choose_id);
    title_text->SetValue(skin ? TextOf(skin->skin_name) : "");
    desc_text->SetValue(skin ? TextOf(skin->skin_desc) : "");
    gain_way_text->SetValue(skin && !is_owned ? TextOf(skin->gain_way) : "");
    use_button.SetActive(is_owned && choose_id != used_map_id_);
}

void RoomMapSkinUI::Use() {
    Presets().SetPresetsInfo(PRESET_TYPE::MAP_SKIN, choose_id);
}

void MapSkinTipUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&MapSkinTipUI::Close>(this));
}

void MapSkinTipUI::Open(int32_t mapskin_id) {
    Object().SetActive(true);
    PlayMapPreviewVideo(preview, mapskin_id);
    const MapSkinConfigVO* skin = SkinOf(mapskin_id);
    name_text->SetValue(skin ? TextOf(skin->skin_name) : "");
    desc_text->SetValue(skin ? TextOf(skin->skin_desc) : "");
}

}  // namespace game
