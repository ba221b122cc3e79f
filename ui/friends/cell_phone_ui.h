#pragma once

#include "net/messages/friends_records.h"
#include "ui/players/player_icon_item.h"
#include "ui/ranks/pvp_rank_icon_item.h"

namespace game {

// Finds a player nearby who shakes his telephone at the same time. On devices that can't be shaken, a touch
// does the same.
class CellPhoneUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<Button> close_button, shake_button;
    // One of these is shown at a time.
    Widget<SceneObject> dafult_gob, cell_phone_gob, no_hava_gob, friend_gob;
    Widget<PlayerIconItem> iconItem;
    Widget<Text> name_text, distance_text;
    Widget<PvpRankIconItem> rank_icon_item;
    Widget<Button> follow_button;

  private:
    void Shake();
    void FindFriend();
    void UpdateInfo(const S2C_ShakeFriend& player);
    void OpenError();  // nobody was found
    void EndSearch(const Widget<SceneObject>& panel);
    void Show(const Widget<SceneObject>& panel);

    float old_y_ = 0;  // acceleration in the last frame
};

}  // namespace game
