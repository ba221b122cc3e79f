#include "ui/tower/run/tower_collect_ui.h"

#include "app/text/text_of.h"
#include "config/managers/levels/tower_config_manager.h"
#include "engine/templates/fields.h"
#include "ui/tower/tower_ui_events.h"

namespace game {

FIELDS(TowerCollectItem, Hidden(choose_gob), icon, name_text, choose_button);
FIELDS(TowerCollectUI, collectGridAdapter, empty_gob, collect_item, desc_text, story_desc_text, close_button);

void TowerCollectItem::OnShow() {
    TowerScreen::OnShow();
    Listen(choose_button, Bind<&TowerCollectItem::Choose>(this));
}

void TowerCollectItem::SetData(const Relic& relic) {
    relic_ = relic;
    const TowerCollectionsVO* row = TowerConfigManager::Instance().GetCollectConfig(relic.id);
    icon.SetActive(row != nullptr);
    if (row) ShowSign(icon, row->collection_icon);
    name_text->SetValue(row ? TextOf(row->collection_name) : "");
    choose_gob.SetActive(relic.is_chosen);
}

void TowerCollectItem::Choose() {
    if (relic_.choose) relic_.choose(relic_.id);
}

void TowerCollectUI::OnShow() {
    TowerScreen::OnShow();
    Listen(close_button, Bind<&TowerCollectUI::Close>(this));
}

void TowerCollectUI::Open(const std::vector<int32_t>& relics) {
    relics_ = relics;
    Object().SetActive(true);
    ChooseCollect(relics.empty() ? -1 : relics.front());
    FillLater(collectGridAdapter, Bind<&TowerCollectUI::Fill>(this), Then::ToStart);
}

void TowerCollectUI::OpenBook() {
    std::vector<int32_t> all;
    for (const TowerCollectionsVO& relic : TowerConfigManager::Instance().GetCollectConfigs())
        all.push_back(relic.id);
    Open(all);
}

void TowerCollectUI::Fill() {
    std::vector<TowerCollectItem::Relic> rows;
    for (const int32_t id : relics_)
        rows.push_back({id, id == choose_id_, Bind<&TowerCollectUI::ChooseCollect>(this)});
    collectGridAdapter->SetData(rows);
}

void TowerCollectUI::ChooseCollect(int32_t id) {
    choose_id_ = id;
    const TowerCollectionsVO* row = TowerConfigManager::Instance().GetCollectConfig(id);
    empty_gob.SetActive(!row);
    collect_item.SetActive(row != nullptr);
    collect_item->SetData({id});
    desc_text->SetValue(row ? TextOf(row->collection_desc) : "");
    story_desc_text->SetValue(row ? TextOf(row->collection_story_desc) : "");
    if (collectGridAdapter->IsInitialized()) Fill();
    EVENT_DEFINE::TOWER_CHOOSE_COLLECT_ITEM.Raise();
}

}  // namespace game
