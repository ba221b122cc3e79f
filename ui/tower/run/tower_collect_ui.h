#pragma once

#include <cstdint>
#include <vector>

#include "ui/lists/list_adapter.h"
#include "ui/tower/tower_screen.h"

namespace game {

// A relic in a list, or alone.
class TowerCollectItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    struct Relic {
        int32_t id = 0;
        bool is_chosen = false;
        engine::Callback<void(int32_t)> choose = {};
    };
    void SetData(const Relic& relic);

    Widget<SceneObject> choose_gob;
    Widget<Picture> icon;
    Widget<Text> name_text;
    Widget<Button> choose_button;

  private:
    void Choose();

    Relic relic_;
};
using TowerHomeCollectItem = TowerCollectItem;
struct MPveCollectGridAdapter : GridOf<TowerCollectItem::Relic, TowerCollectItem> {};
using TowerHomeCollectGridAdapter = MPveCollectGridAdapter;

// Relics, and what the chosen one does: all that there are, or those of a climb.
class TowerCollectUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const std::vector<int32_t>& relics);
    void OpenBook();
    void Close() { Object().SetActive(false); }
    void ChooseCollect(int32_t id);
    int32_t GetChooseId() const { return choose_id_; }

    Widget<MPveCollectGridAdapter> collectGridAdapter;
    Widget<SceneObject> empty_gob;
    Widget<TowerCollectItem> collect_item;
    Widget<Text> desc_text, story_desc_text;
    Widget<Button> close_button;

  private:
    void Fill();

    std::vector<int32_t> relics_;
    int32_t choose_id_ = -1;
};
using TowerHomeCollectPageUI = TowerCollectUI;

}  // namespace game
