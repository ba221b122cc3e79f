#pragma once

#include <string>

#include "ui/players/player_info.h"

namespace game {

// The owner of a home. Visitors can follow him, like him and talk to him.
class HomePlayerInfoUI : public PlayerInfo {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Empty until the server's answer is there.
    const std::string& GetPlayerName() const { return simple_pannel_.name; }

    Widget<Button> btn_open_main_page;  // all about him
    Widget<SceneObject> other_gob;      // seen in other players' homes

  protected:
    void Fill(const S2C_SimplePannel& panel) override;
    void ShowButtons() override;
};

}  // namespace game
