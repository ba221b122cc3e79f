#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "ui/lists/list_adapter.h"
#include "ui/tips/item_page.h"

namespace game {

class BackpackItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    struct Shown {
        ItemAnyInfo thing;
        bool is_chosen = false;
        std::function<void(int32_t id)> choose;
    };
    void SetData(const Shown& shown);

    Widget<SceneObject> chosen_gob;
    Widget<RewardItem> item;
    Widget<Button> choose_button;

  private:
    void Choose() { shown_.choose(shown_.thing.item_id); }

    Shown shown_;
};
struct BackpackGridAdapter : GridOf<BackpackItem::Shown, BackpackItem> {};

// All things that the player has, the best first, and what the chosen one is.
class BackpackUI : public ItemPage {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // The best thing is chosen, or the one that was when the player left.
    void Open(bool keeps_chosen = false);
    // A red dot leads here, as long as there is a bag that has come since the player's last look.
    static void MarkNewBags();

    Widget<Button> close_button;  // its state leads back
    Widget<BackpackGridAdapter> item_list;
    Widget<SceneObject> page_gob;
    Widget<Button> open_button;  // of a bag

  private:
    void Refresh();
    void OpenBag();
    void Fill();
    void Choose(int32_t id);

    int32_t chosen_ = 0;  // an id; 0: the first one
    int32_t shown_ = 0;
};

}  // namespace game
