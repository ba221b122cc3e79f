#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "app/battles/battle_end.h"
#include "app/stores/belongings/item_any_info.h"
#include "engine/templates/painted_picture.h"
#include "ui/base/light.h"
#include "ui/players/player_icon_item.h"
#include "ui/rewards/reward_icons.h"
#include "ui/settlement/level_up_bar.h"
#include "ui/settlement/settlement_hero_item.h"

namespace game {

struct S2C_UserReward;

// What a battle has brought the player, as far as the panel shows it.
struct BattleGain {
    std::vector<ItemAnyInfo> rewards;  // without the experience
    std::optional<int64_t> exp;        // nothing: his level isn't shown
    std::string why_nothing;           // in their place

    static BattleGain Of(const S2C_UserReward& reward);
};

// The result of a battle. Its course and the player's best hero are known at once, and shown from the banner
// on, while the scenes change. What it has brought and the way on come with the server's answer.
class BattleCleanUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    // The pictures that the result will show, so that they can be loaded before.
    static std::vector<std::string> PicturesOf(const BattleEnd& end);
    // Frames from Open until everything is in its place, as the figures load their portraits.
    static constexpr int frames_to_fill = 4;
    // With `is_main_scene`, numbers count up: in the hall the panel stays open. Before that they aren't shown
    // yet.
    void Open(const BattleEnd& end, bool is_main_scene);
    // Shows the way on once the result is there; until then, a note that it's still to come.
    void SetContinue(bool is_continue);
    void UpdateReward(const BattleGain& gain);
    // Tells this after a defeat, where no rewards stand.
    void Advise(const std::string& hint);
    // The last one of the battle.
    int32_t Wave() const { return wave_; }

    Widget<engine::PaintedPicture> landscape;
    Widget<SceneObject> hero_gob;  // the best one stands there
    Widget<ColumnShade> shade;
    Widget<SceneObject> mvp_gob;
    Widget<Text> mvp_name, mvp_desc;

    std::array<Widget<Picture>, 3> stars;
    Widget<SceneObject> win_gob, lose_gob;
    Widget<Text> headline_text;  // in their place
    Widget<Text> level_name, time_text, wave_title, wave_text;
    Widget<SceneObject> hp_gob, kill_gob;  // where there's no base to lose, kills count
    Widget<Text> hp_text, kill_title, kill_text;

    Widget<SceneObject> heroes_gob, no_data_gob;
    Widget<SettlementHeroItem> hero_item;  // the best one
    Widget<Button> hero_button;            // opens all of them

    Widget<SceneObject> reward_gob;
    Widget<RewardIcons> rewardIcons;
    Widget<SceneObject> level_gob;
    Widget<Text> level_text, add_exp_text, progress_text;
    Widget<ProgressBar> progress_bar;

    Widget<PlayerIconItem> iconItem;  // the player himself
    Widget<SceneObject> clean_gob;    // while the result is still to come
    Widget<SceneObject> hint_gob;
    Widget<Text> hint_text;
    Widget<Button> btn_continue;

  private:
    void UpdateHeroStatis(const BattleEnd& end, bool is_main_scene);
    void ShowFacts(const BattleEnd& end);
    void UpdatePlayerInfo();
    void ShowHint();

    LevelUpBar level_bar_;
    bool is_win_ = false;
    bool had_heroes_ = false;
    bool has_advice_ = false;
    std::string why_nothing_;
    int32_t wave_ = 1;
};

}  // namespace game
