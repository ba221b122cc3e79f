#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/singleton_component.h"
#include "battle/players/player_items.h"
#include "config/constants/game_mode.h"
#include "engine/math/big_int.h"
#include "ui/base/basic_ui_screen.h"

namespace game::EVENT_DEFINE {

// The player presses the field, and releases it. The release tells whether he has held or pulled it, else it
// was a touch. Both also come when he buys a hero, which the second argument tells.
EVENT(BATTLE_MOUSE_DOWN)
EVENT(BATTLE_MOUSE_UP, bool, bool)

}  // namespace game::EVENT_DEFINE

namespace game {

struct BoardPoint;
struct HudRules;
class PlayerInGameVO;
namespace Wearing {
enum class Sort : uint8_t;
}

// From where the details of a hero were opened.
enum class ShopOperationOpenType : uint8_t { none, hero_shop, hero_backpack, pve };

// What the player sees and touches over the field of a battle. Blocks and panels are views of their own, so a
// mode's hud is mostly a list of fields, with rules for what they do. It lies on a canvas, which is a row of
// the mode's family (app/feature.h) whose scene has the name of the mode.
//
//     BattleHud::Enter(GameMode::single_prologue);  // once the battle and its stage are there
//     BattleHud::Leave();
class BattleHud : public tolvi::SingletonOnHierarchy<BattleHud, BasicUIScreen> {
  public:
    static void Enter(GameMode mode);
    static void Leave();
    // The hud of the running battle; null without one.
    static BattleHud* Current() { return Instance(); }

    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void OnStep() override;

    virtual const HudRules& Rules() const = 0;

    // A part of the hud as tables name it: by its path, or by its name wherever it is. Null without one.
    SceneObject* BattleSceneFind(std::string_view path) const;

    // Only one panel at the side is open at a time: each calls this when it opens, which closes the other.
    void OpenSidePanel(const BasicUIScreen& panel);
    // Closes the panel at the side, as the player turns to something else.
    void CloseOpenUI();
    // The one that is open; null without one. The shop, which opens on the left, is none.
    SceneObject* SidePanel() const;
    bool HasSidePanel() const { return SidePanel() != nullptr; }
    // A vote or a riddle stays until the player closes it, or its time is over: other panels make room.
    void OpenVote(const BasicUIScreen& panel);
    SceneObject* LatestVote() const;  // that is open; null without one
    // Only one panel on the left is open at a time, too. It stays while the player looks at his heroes, until
    // he touches the field where nobody stands. GoBack closes it and calls `back`, mostly to open what it has
    // covered.
    void OpenLeftPanel(const BasicUIScreen& panel, const engine::Callback<void()>& back = {});
    void CloseLeftPanel();
    void GoBack();
    const engine::Callback<void()>& WayBack() const { return way_back_; }
    // The player turns to something else. The panel of bonds stays, as it tells which heroes belong together.
    void LeaveLeftPanel();
    // The settings or the chat lie over the battle now. In duels all stays open behind them.
    void GoBehindPage();
    bool HasLeftPanel() const { return left_panel_ && left_panel_->Active(); }
    // The buttons below the field are away while a hero or a skill is pulled there, as the place for it may
    // lie behind them. Only the one that makes room for a hero stays.
    void ShowControls(bool is_shown);
    // Opens the card of a hero who isn't on the field yet.
    void ShowHeroDetail(int32_t skin, ShopOperationOpenType from, int32_t slot = -1) const;
    // Opens the panel of a hero on the field, or closes it when he isn't there.
    void ShowHero(int32_t smid) const;
    // Opens the place of this sort of items; `worn` is an item of a hero, which is described there.
    void OpenEquipment(Wearing::Sort sort, const Equipment& worn = nullptr, int32_t hero_smid = -1) const;
    // Describes something in words, beside the widget that shows it.
    void Explain(std::string_view name, std::string_view text, const std::string& icon,
                 const engine::Ref<engine::Component>& target) const;
    // The same for a bond, with the heroes of this player: the own one, or another.
    void ExplainBond(std::string_view fetter_id, const engine::Ref<engine::Component>& target,
                     const PlayerInGameVO* owner = nullptr) const;

    // Answers for panels that don't know each other.
    int32_t OpenHero() const;  // the one on the field whose panel is open; -1 without one
    int32_t HeroUnder(const BoardPoint& point) const;  // hero whose panel lies there; -1 without one
    bool HasEquipment() const;                         // whether it can be put on in this battle
    bool HasBackpackOpen() const;
    bool HasCards() const;         // heroes on offer are seen
    bool HasCardsCovered() const;  // by a panel on the left

    // These classes are only declared here: include the header of the part that you use.
    Widget<class EconomyBlock> economy;
    Widget<class PopulationBlock> population;
    Widget<class EnemyLimitBlock> enemies;
    Widget<class BaseHpBlock> base_hp, base_beside_waves;
    Widget<class EnemyIconUI> enemyIconUI;
    Widget<class BossHpUI> gveFinalBossHpUI, limitetTimeBossHpUI;
    Widget<class CommonAniTipsUI> commonAniTipsUI;
    Widget<class FinalDamageUI> final_damage_ui;
    Widget<class ShopUI> shop_new_ui;
    Widget<class ShopRefreshButton> shopRefreshButton;
    Widget<class HeroBackPackUI> hero_bp_ui;
    Widget<class SellBin> rubbish_gob;
    Widget<class ChallengesUI> challengesUI;
    Widget<class GoldTowerButton> goldTowerButton;
    Widget<class SoulLevelButton> soulLevelButton;
    Widget<class PopulationLevelButton> populationLevelButton;
    Widget<class HeroOperationUI> operationUI;
    Widget<class ShopOperationUI> shopOperationUI;
    Widget<class MagicFormationUI> magicFormationUI;
    Widget<class HandbookUI> handbookUI;
    Widget<class GveRecommondBattleArraysMainUI> gveRecommondBattleArraysMainUI;
    Widget<class ShareButton> shareButton;
    Widget<class EquipShareUI> equipShareUI;
    Widget<class ShopButton> shopButton;
    Widget<class EquipAndSoulShopUI> equipAndSoulShopUI;
    Widget<class SpecialShopButton> specialShopButton;
    Widget<class SpecialShopUI> specialShopUI;
    Widget<Button> setting_button;
    Widget<class BattleSettingUI> settingUI;
    Widget<class BattleTipsUI> battle_tips_ui;
    Widget<class BattleAllTipsUI> battleAllTipsUI;
    Widget<class HandSkillsUI> heroSkillUseUI;
    Widget<class HeroTutorialUI> heroTutorialUI;
    Widget<class HeroReplacementUI> heroReplacementUI;
    Widget<class HeroOffersUI> heroOffersUI;
    Widget<class WishListButton> wishListButton;
    Widget<class WishListUI> wishListUI;
    Widget<class DamageButton> damageButton;
    Widget<class BattleDamageTipsUI> damageTipsUI;
    Widget<class BattleConditionButton> conditionButton;
    Widget<class BattleConditionUI> battleConditionUI;
    Widget<class EquipmentButton> equipment_button;
    Widget<class EquipmentTimer> equipmentTimer;
    Widget<class PvpDropItemButton> equip_drop_button;
    Widget<class HeroBigBackPackUI> equipment_big_bp_ui;
    Widget<class EquipSynthesisMainUI> equipSynthesisMainUI;
    Widget<class PvpDropEquipmentUI> pvpDropEquipment;
    Widget<class GveHeroModelEquipUI> gveHeroModelEquipUI;
    Widget<class HykesUI> hykes_ui;
    Widget<class GveFetterUI> fetter_ui;
    Widget<class HykesSelectButton> hykes_select_button;
    Widget<class HykesSelectUI> hykesSelectUI;
    Widget<class HykesChosedUI> hykesChosedUI;
    Widget<class OptionVote> optionVote;
    Widget<class TipsLabelLayer> tipUI;
    // Only in battles with several players.
    Widget<class UserQuickChatEmojiShowUI> userEmojiShowUI;
    Widget<class QuickChatMessageUI> quickChatMessageUI;
    Widget<class VoiceButtons> voiceButtons;
    Widget<class GuildAppendUI> guildAppendUI;
    Widget<Button> btn_emoji;
    Widget<class UserEmojiListUI> userEmojiListUI;
    Widget<class QuickChatUI> quickChatUI;
    Widget<Button> player_info_button;
    Widget<class PlayerInfoUI> player_info_ui;

  private:
    void ShowFinalBossHp(engine::BigInt total_hp, int32_t count);
    void ShowLimitetTimeBossHp(engine::BigInt hp, int32_t count, int32_t frames);

    void AddPartsOf(GameMode mode);
    // Shows or hides buttons that the level names.
    void SetButtonFunction() const;
    void OpenSetting();
    void OpenHeroReplaceUI(int32_t slot, const std::vector<int32_t>& skins);
    void OpenEquipReplaceUI(int32_t smid);

    void Choose(int32_t hero_smid);

    struct Press {
        engine::Vec2 place;
        double time = 0;  // seconds of the runtime
    };
    std::optional<Press> pressed_;  // on the field
    engine::Ref<SceneObject> side_panel_, left_panel_;
    engine::Callback<void()> way_back_;  // from the left one
    std::vector<engine::Ref<SceneObject>> votes_;
    std::vector<engine::Ref<SceneObject>> away_;  // while something is pulled
};

}  // namespace game
