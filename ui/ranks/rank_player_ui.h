#pragma once

#include "ui/friends/friend_info_ui.h"

namespace game {

// The chosen player of a leaderboard, with the hero that he shows.
class RankPlayerUI : public FriendInfoUI {
  public:
    void ListFields(engine::FieldList& list) override;

    // Whether one can look at how he has won; else his chat has the room of that button.
    void OfferWay(bool is_offered);

    Widget<Picture> battleflag_img;
    Widget<SceneObject> preview_gob;                       // a flag that moves
    Widget<SceneObject> battleflag_normal_obj;             // of who wears none
    ScriptButton btn_to_recommend{"OpenRecommendBattle"};  // how he has won the level

  protected:
    void Fill(const S2C_SimplePannel& panel) override;
    void ShowButtons() override;
};

}  // namespace game
