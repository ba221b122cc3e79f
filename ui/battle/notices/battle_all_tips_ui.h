#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "battle/players/player_items.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

class BasicHero;
class PlayerInGameVO;

// Describes a skill, an item or a bond, beside the widget that was touched. The next touch closes it, also
// one on the same widget.
//
//     BattleHud::Current()->battleAllTipsUI->ShowSkillTips(*hero, hero->GetSkillID(), skill_button);
class BattleAllTipsUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;
    void OnHide() override;

    // The widget beside which the card opens. Without one the card stays where it was.
    using Target = engine::Ref<engine::Component>;
    void ShowSkillTips(const BasicHero& hero, const std::string& skill_id, const Target& target);
    void ShowTextTips(std::string_view name, std::string_view desc, const std::string& icon,
                      const Target& target);
    void ShowEquipTips(int32_t equipment_config_id, const Target& target);
    void ShowEquipTips(const Equipment& item, int32_t hero_smid, const Target& target);
    void ShowFetterTips(std::string_view fetter_id, const Target& target, const PlayerInGameVO* owner);
    void Close() { Object().SetActive(false); }

    Widget<SceneObject> card_gob;
    Widget<Button> btn_close;
    Widget<class ShopSkillItem> skillTipsUI;
    Widget<class EquipmentDescUI> equipmentDescUI;
    Widget<class FetterItem> fetterTipsUI;
    Widget<Text> fetter_text;  // what each hero of the bond gets

  private:
    // Shows one part of the card and hides the others.
    void Show(const engine::Component* part, const Target& target);

    Target target_;
    Target put_away_;         // the last press has closed what was told of it
    double put_away_at_ = 0;  // seconds of the runtime
};
using FetterTips = BattleAllTipsUI;
using GveFetterTipsUI = BattleAllTipsUI;
using DiTaiTipsUI = BattleAllTipsUI;
using BattleAnimaTipsUI = BattleAllTipsUI;
using BattleVipTipsUI = BattleAllTipsUI;
using ChallengeTipsUI = BattleAllTipsUI;
using EquipSynthesisTipsUI = BattleAllTipsUI;

}  // namespace game
