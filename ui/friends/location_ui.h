#pragma once

#include <string>

#include "net/messages/friends_records.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/lists/list_adapter.h"
#include "ui/lists/paged_items.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(CHOOSE_ADDRESS, std::string)  // a place in the list was touched
}

struct PlaceRow {
    S2C_AroundAddress place;
    bool is_chosen = false;
};

class LocationItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const PlaceRow& row);

    Widget<Button> choose_button;
    Widget<Text> name_text, location_text;
    Widget<SceneObject> choose_gob;

  private:
    std::string address_;
};
struct LocationListAdapter : ListOf<PlaceRow, LocationItem> {};

// The player chooses a place near him to show on his page, or none.
//
//     HallScreens::Open<LocationUI>([&](LocationUI& screen) {
//         screen.Open(panel.address, Bind<&HomePage::UpdateLocation>(this));  // void UpdateLocation(const
//     });                                                                     // std::string& address)
class LocationUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;

    using Chosen = Callback<void(const std::string& address)>;
    void Open(const std::string& address, const Chosen& chosen);
    void Close() { Object().SetActive(false); }

    Widget<Button> btn_bg_close, btn_close;
    Widget<LocationListAdapter> locationListAdapter;

  private:
    void GetLocation() { address_list_.Start(); }
    void Ask(int64_t page);
    void GetedLoaction(const S2C_AroundAddresses& found);
    void ShowList();
    void ChooseAddress(const std::string& address);
    void SetAddress();

    PagedItems<S2C_AroundAddress> address_list_;
    std::string current_, choose_address_;
    Chosen chosen_;
};

}  // namespace game
