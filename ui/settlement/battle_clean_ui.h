#pragma once

#include <array>
#include <string>
#include <vector>

#include "app/battles/battle_end.h"
#include "app/stores/belongings/item_any_info.h"
#include "engine/templates/painted_picture.h"
#include "ui/base/button_pair.h"
#include "ui/base/light.h"
#include "ui/rewards/reward_icons.h"
#include "ui/settlement/level_up_bar.h"
#include "ui/settlement/settlement_hero_item.h"

namespace game {

// The player's rewards for a battle.
struct BattleGain {
    std::vector<ItemAnyInfo> rewards;  // without the experience
    int64_t exp = 0;
    std::string facts;        // more about them, in a line
    std::string why_nothing;  // in their place

    static BattleGain Of(const std::vector<ItemAnyInfo>& rewards);
};

// The result of a battle. The course of the battle and the best player are known at once, and shown from the
// banner on, while the scenes change. The rewards and the buttons come with the server's answer.
class BattleCleanUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void OnStep() override;

    // The pictures that the result will show, so that they can be loaded before.
    static std::vector<std::string> PicturesOf(const BattleEnd& end);
    // Frames from Open until everything is in its place, as the figures load their portraits.
    static constexpr int frames_to_fill = 4;
    // With `is_main_scene`, numbers count up: in the hall the panel stays open. Before that they aren't shown
    // yet.
    void Open(const BattleEnd& end, bool is_main_scene);
    // Shows the buttons once the result is there; until then, a note that it's still to come. They rest for a
    // moment: whoever still presses what lay there in the battle would never see what he has won.
    void SetContinue(bool is_continue);
    void UpdateReward(const BattleGain& gain);
    // Tells this after a defeat, where no rewards stand.
    void Advise(const std::string& hint);
    // Adds a button to fight the same battle again; after a defeat it's the main one. `hint` is advice for
    // that.
    void OfferAgain(const std::string& hint);
    // The last one of the battle.
    int32_t Wave() const { return wave_; }

    Widget<engine::PaintedPicture> landscape;
    Widget<SceneObject> hero_gob;      // the best one stands there
    Widget<SceneObject> monsters_gob;  // in his place, where monsters fought for the player
    Widget<ColumnShade> shade;
    Widget<SceneObject> mvp_gob;
    Widget<Text> mvp_name, mvp_desc;

    std::array<Widget<Picture>, 3> stars;
    Widget<SceneObject> win_gob, lose_gob;
    Widget<Text> headline_text;  // in their place
    Widget<Text> level_name, time_text, wave_title, wave_text;
    Widget<SceneObject> hp_gob, kill_gob;  // where there's no base to lose, kills count
    Widget<Text> hp_title, hp_text, kill_text;

    Widget<SceneObject> heroes_gob, no_data_gob;
    Widget<Text> heroes_title, total_damage_text;
    std::array<Widget<SettlementBestHeroItem>, 4> hero_item;
    Widget<Button> hero_button, data_button;  // more about heroes, about players

    Widget<SceneObject> reward_gob;
    Widget<RewardIcons> rewardIcons;
    Widget<Text> facts_text;
    Widget<Button> more_button;  // opens the heroes for whom there's no room
    Widget<SceneObject> level_gob;
    Widget<Text> level_text, add_exp_text, progress_text;
    Widget<ProgressBar> progress_bar;

    Widget<SceneObject> clean_gob;  // while the result is still to come
    Widget<SceneObject> hint_gob;
    Widget<Text> hint_text;
    Widget<Button> btn_again, btn_continue;

  private:
    void UpdateHeroStatis(const BattleEnd& end);
    void ShowFacts(const BattleEnd& end);
    void ShowHeroes(const BattleEnd& end, bool is_main_scene);
    void UpdatePlayerInfo();
    void ShowHint();
    void PlaceButtons(bool is_again_first);
    void ShowAllRewards() const;

    void LetPress(bool may_press);

    std::vector<ItemAnyInfo> rewards_;
    LevelUpBar level_bar_;
    ButtonPair buttons_;
    bool is_win_ = false;
    bool has_advice_ = false;
    std::string why_nothing_;
    int32_t wave_ = 1;
    float rests_ = 0;  // seconds until the buttons can be pressed
};

}  // namespace game
