#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "engine/render/texture.h"
#include "engine/ui/input_field.h"
#include "ui/friends/cell_phone_ui.h"
#include "ui/friends/friend_add_ui.h"
#include "ui/friends/interest_friend_ui.h"
#include "ui/friends/near_friend_ui.h"
#include "ui/friends/radar_ui.h"
#include "ui/friends/scanning_ui.h"

namespace game {

// The player's own code, and other ways to find somebody who is near.
class SearchFriendUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void GeneUserQRCode();
    void ScanningResult(const std::string& text);

    Widget<Picture> qrimage;
    Widget<PlayerIconItem> iconItem;
    Widget<Text> name_text, id_text;
    Widget<Button> scanning_button, radar_button, cell_phone_button;
    Widget<SceneObject> scanning_fail_gob;
    Widget<Button> close_scanning_fail_button;
    Widget<RadarUI> radarUI;
    Widget<CellPhoneUI> phoneUI;
    Widget<ScanningUI> scanningUI;

  private:
    void Scanning();
    void GetedUserInfo(const S2C_SimplePannel& panel);

    std::shared_ptr<engine::Texture> code_;
    Question scanned_;
};

// Looks for players whom this one doesn't know yet.
class FindFriendUI : public BasicUIScreen {
  public:
    enum Page : int32_t { search, near, interest };

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t page);
    void Close() { Object().SetActive(false); }
    int32_t LastPage() const { return last_page_; }

    Widget<engine::InputField> inputField;
    Widget<Button> find_button;
    Widget<Button> search_button, near_button, interest_button;  // the tabs
    Widget<SearchFriendUI> searchFriendUI;
    Widget<NearFriendUI> nearFriendUI;
    Widget<InterestFriendUI> interestFriendUI;
    Widget<FindResultUI> findResultUI;

  private:
    void OpenPage(int page);
    void SendFind();

    int32_t last_page_ = search;
};

}  // namespace game
