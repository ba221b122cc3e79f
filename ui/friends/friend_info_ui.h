#pragma once

#include "ui/players/player_info.h"

namespace game {

// The player who was touched in the friends' window, with the hero that he shows.
class FriendInfoUI : public PlayerInfo {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    // Asks the server about a player, and shows the answer.
    void Open(int32_t session_id);
    // Shows a player of whom all data is there.
    void Look(const S2C_SimplePannel& panel);
    void OpenButtonList() { button_list_gob.SetActive(true); }

    Widget<SceneObject> portrait_gob;
    Widget<Text> about_text;
    Widget<Button> page_button, more_button;
    Widget<SceneObject> button_list_gob;  // buttons that are seldom needed
    Widget<Button> list_close_button;     // all around it

  protected:
    void Fill(const S2C_SimplePannel& panel) override;
    void ShowButtons() override;
    void Close() override { button_list_gob.SetActive(false); }

  private:
    void TurnTo(int32_t session_id);
};

}  // namespace game
