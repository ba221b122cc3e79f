#pragma once

#include "ui/profile/game_user_honor_page_ui.h"
#include "ui/profile/game_user_info_page_ui.h"
#include "ui/profile/game_user_record_page_ui.h"

namespace game {

enum class GameUserType : int32_t { Tag_Info, Tag_Honor, Tag_Record };

// The second page of a player: his battles.
class GameUserUI : public ProfilePage {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void SetPage(GameUserType type);

    Widget<Button> info_button, honor_button, record_button;  // the tabs
    Widget<GameUserInfoPageUI> infoPageUI;
    Widget<GameUserHonorPageUI> honorPageUI;
    Widget<GameUserRecordPageUI> recordPageUI;
    Widget<GameUserHonorPopUI> selfHonorPopUI;

  protected:
    void Ask() override;
};

}  // namespace game
