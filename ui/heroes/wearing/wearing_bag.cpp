#include "ui/heroes/wearing/wearing_bag.h"

#include <algorithm>

#include "config/managers/heroes/hero_config_manager.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"

namespace game {

FIELDS(WearableRow, row_button, Hidden(choose_gob), colour, icon, name_text, desc_text, wearer_icon);
FIELDS(WearingBag, thingListAdapter, btnChoose, take_off_button, raise_button);

void WearableRow::OnShow() {
    BasicUIScreen::OnShow();
    Listen(row_button, [this] {
        if (const auto then = shown_.choose) then(int32_t{shown_.thing.id});
    });
}

void WearableRow::SetData(const Shown& shown) {
    shown_ = shown;
    const WearableThing& thing = shown.thing;
    choose_gob.SetActive(shown.is_chosen);
    colour->SetColor(thing.color);
    SetAddressableRawImage(icon, thing.icon);
    name_text->SetValue(thing.name);
    name_text->SetColor(thing.color);
    desc_text->SetValue(thing.desc);
    const SkinDataVO* wearer =
        thing.wearer == 0 ? nullptr : HeroConfigManager::Instance().GetSkinData(thing.wearer);
    wearer_icon.SetActive(wearer != nullptr);
    if (wearer) SetAddressableRawImage(wearer_icon, wearer->icon, {"visored-helm", engine::look::note});
}

void WearingBag::OnShow() {
    BasicUIScreen::OnShow();
    thingListAdapter->SetNormalizedPosition(1);
    Listen(btnChoose, Bind<&WearingBag::Wear>(this));
    Listen(take_off_button, Bind<&WearingBag::TakeOff>(this));
    Listen(raise_button, Bind<&WearingBag::Raise>(this));
}

void WearingBag::Show(const std::vector<WearableThing>& things, const Place& place) {
    const bool is_there = std::ranges::find(things, chosen_, &WearableThing::id) != things.end();
    // What is chosen for a place stays so, whatever the answers change. In the next place, something is
    // offered that nobody wears, nor will when the answer is there.
    const bool is_same_place = place.hero == place_.hero && place.site == place_.site;
    const bool is_next = !is_same_place && place.worn != place_.worn && chosen_ != place.worn;
    if (!is_there || is_next || (!is_same_place && chosen_ == asked_)) {
        const auto free = std::ranges::find_if(
            things, [this](const WearableThing& thing) { return thing.wearer == 0 && thing.id != asked_; });
        chosen_ = free == things.end() ? place.worn : free->id;
    }
    things_ = things;
    place_ = place;
    Draw();
}

void WearingBag::Wear() {
    asked_ = chosen_;
    wear(chosen_);
}

void WearingBag::TakeOff() {
    asked_ = 0;
    wear(0);
}

void WearingBag::Choose(int32_t id) {
    chosen_ = id;
    Draw();
}

void WearingBag::Draw() {
    btnChoose->SetInteractable(place_.is_open && chosen_ != 0 && chosen_ != place_.worn);
    take_off_button.SetActive(place_.is_open && place_.worn != 0);
    raise_button.SetActive(place_.is_open && place_.can_be_raised);
    std::vector<WearableRow::Shown> rows;
    for (const WearableThing& thing : things_)
        rows.push_back({thing, thing.id == chosen_, Bind<&WearingBag::Choose>(this)});
    FillLater(thingListAdapter, [this, rows] { thingListAdapter->SetItems(rows); });
}

}  // namespace game
