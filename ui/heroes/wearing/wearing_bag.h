#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "ui/base/basic_ui_screen.h"
#include "ui/base/quality_frame.h"
#include "ui/heroes/hero_card.h"
#include "ui/lists/list_adapter.h"

namespace game {

// Something that heroes can wear.
struct WearableThing {
    int32_t id = 0;  // not 0
    std::string icon, name, desc;
    engine::Color color;
    int32_t wearer = 0;  // the hero who wears it; 0: nobody
};

class WearableRow : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    struct Shown {
        WearableThing thing;
        bool is_chosen = false;
        Callback<void(int32_t id)> choose;
    };
    void SetData(const Shown& shown);

    Widget<ChosenRing> choose_gob;
    Widget<QualityFrame> colour;
    Widget<Picture> icon;
    Widget<Text> name_text, desc_text;
    Widget<Picture> wearer_icon;
    Widget<Button> row_button;

  private:
    Shown shown_;
};

// The things that the player can put on in one place, and the buttons for that. Scripts may have screens with
// more.
class WearingBag : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    struct Place {
        int32_t hero = 0, site = 0;  // whose place it is
        int32_t worn = 0;            // 0: nothing
        bool is_open = false;        // for a hero whom the player has
        bool can_be_raised = false;  // the worn thing can get a higher level
    };
    void Show(const std::vector<WearableThing>& things, const Place& place);

    Callback<void(int32_t id)> wear;  // 0: takes it off
    Callback<void(int32_t id)> raise;

    struct ThingListAdapter : ListOf<WearableRow::Shown, WearableRow> {};
    Widget<ThingListAdapter> thingListAdapter;
    Widget<Button> btnChoose, take_off_button, raise_button;

  private:
    void Choose(int32_t id);
    void Draw();
    void Wear();
    void TakeOff();
    void Raise() { raise(place_.worn); }

    std::vector<WearableThing> things_;
    Place place_;
    int32_t chosen_ = 0;
    int32_t asked_ = 0;  // what was to be put on last
};

}  // namespace game
