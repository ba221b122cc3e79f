#pragma once

#include <optional>

#include "base/singleton_component.h"
#include "battle/commands/refusal.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/constants/game_mode.h"
#include "ui/battle/bench/hero_back_pack_ui.h"
#include "ui/battle/bonds/gve_fetter_ui.h"
#include "ui/battle/chat/quick_chat_message_ui.h"
#include "ui/battle/chat/user_emoji_list_ui.h"
#include "ui/battle/chat/user_quick_chat_emoji_show_ui.h"
#include "ui/battle/chat/voice_buttons.h"
#include "ui/battle/equipment/equip_share_ui.h"
#include "ui/battle/equipment/gve_hero_model_equip_ui.h"
#include "ui/battle/equipment/handbook_ui.h"
#include "ui/battle/equipment/hero_big_back_pack_ui.h"
#include "ui/battle/equipment/pvp_drop_equipment_ui.h"
#include "ui/battle/formations/gve_recommond_battle_arrays_ui.h"
#include "ui/battle/formations/magic_formation_ui.h"
#include "ui/battle/heroes/hero_operation_ui.h"
#include "ui/battle/heroes/hero_replacement_ui.h"
#include "ui/battle/heroes/shop_operation_ui.h"
#include "ui/battle/hud/boss_hp_ui.h"
#include "ui/battle/hud/challenge_button_ui.h"
#include "ui/battle/hud/enemy_icon_ui.h"
#include "ui/battle/hud/equipment_timer.h"
#include "ui/battle/hud/guild_append_ui.h"
#include "ui/battle/hud/hud_blocks.h"
#include "ui/battle/hud/hud_rules.h"
#include "ui/battle/hud/player_info_ui.h"
#include "ui/battle/hud/population_level_button.h"
#include "ui/battle/making/equip_synthesis_main_ui.h"
#include "ui/battle/notices/battle_all_tips_ui.h"
#include "ui/battle/notices/battle_condition_ui.h"
#include "ui/battle/notices/battle_damage_tips_ui.h"
#include "ui/battle/notices/battle_tips_ui.h"
#include "ui/battle/notices/common_ani_tips_ui.h"
#include "ui/battle/notices/final_damage_ui.h"
#include "ui/battle/notices/tips_label_layer.h"
#include "ui/battle/perks/hykes_chosed_ui.h"
#include "ui/battle/perks/hykes_select_ui.h"
#include "ui/battle/perks/option_vote.h"
#include "ui/battle/shops/equip_and_soul_shop_ui.h"
#include "ui/battle/shops/hero_offers.h"
#include "ui/battle/shops/shop_ui.h"
#include "ui/battle/shops/soul_level_button.h"
#include "ui/battle/shops/special_shop_ui.h"
#include "ui/battle/shops/wish_list_ui.h"
#include "ui/battle/skills/hand_skills_ui.h"
#include "ui/battle/skills/hero_tutorial_ui.h"
#include "ui/settings/battle_setting_ui.h"

namespace game::EVENT_DEFINE {

// The player touches the field, and lets go: whether he has held it long, and whether somebody was bought.
EVENT(BATTLE_MOUSE_DOWN)
EVENT(BATTLE_MOUSE_UP, bool, bool)

}  // namespace game::EVENT_DEFINE

namespace game {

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
    // Null without a battle.
    static BattleHud* Current() { return Instance(); }

    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void OnStep() override;

    virtual const HudRules& Rules() const = 0;

    // A part of it as tables name it: by its path, or by its name wherever it is. Null without one.
    SceneObject* BattleSceneFind(std::string_view path) const;

    // Panels at the side take each other's place: each says so when it opens.
    void OpenSidePanel(const BasicUIScreen& panel);
    // The one that is open, as the player turns to something else.
    void CloseOpenUI();
    bool HasSidePanel() const { return side_panel_ && side_panel_->Active(); }
    // The player has said what he wants and now touches the field: where. If he does so soon, that's told
    // here; false means that the touch is one like all others.
    using FieldTouch = Callback<bool(const BoardPoint& point)>;
    void AwaitTouch(const FieldTouch& touched);
    bool AwaitsTouch() const { return static_cast<bool>(awaited_); }
    // Those on the left do so among each other: they stay while he looks at his heroes, until he touches the
    // field where nobody stands.
    void OpenLeftPanel(const BasicUIScreen& panel);
    void CloseLeftPanel();
    bool HasLeftPanel() const { return left_panel_ && left_panel_->Active(); }
    // Of somebody who doesn't fight yet.
    void ShowHeroDetail(int32_t skin, ShopOperationOpenType from, int32_t slot = -1) const {
        shopOperationUI->Open(skin, from, slot);
    }

    Widget<EconomyBlock> economy;
    Widget<PopulationBlock> population;
    Widget<EnemyLimitBlock> enemies;
    Widget<BaseHpBlock> base_hp, base_beside_waves;
    Widget<EnemyIconUI> enemyIconUI;
    Widget<BossHpUI> gveFinalBossHpUI, limitetTimeBossHpUI;
    Widget<CommonAniTipsUI> commonAniTipsUI;
    Widget<FinalDamageUI> final_damage_ui;
    Widget<ShopUI> shop_new_ui;
    Widget<ShopRefreshButton> shopRefreshButton;
    Widget<HeroBackPackUI> hero_bp_ui;
    Widget<ChallengesUI> challengesUI;
    Widget<GoldTowerButton> goldTowerButton;
    Widget<SoulLevelButton> soulLevelButton;
    Widget<PopulationLevelButton> populationLevelButton;
    Widget<HeroOperationUI> operationUI;
    Widget<ShopOperationUI> shopOperationUI;
    Widget<MagicFormationUI> magicFormationUI;
    Widget<HandbookUI> handbookUI;
    Widget<GveRecommondBattleArraysMainUI> gveRecommondBattleArraysMainUI;
    Widget<ShareButton> shareButton;
    Widget<EquipShareUI> equipShareUI;
    Widget<ShopButton> shopButton;
    Widget<EquipAndSoulShopUI> equipAndSoulShopUI;
    Widget<SpecialShopButton> specialShopButton;
    Widget<SpecialShopUI> specialShopUI;
    Widget<Button> setting_button;
    Widget<BattleSettingUI> settingUI;
    Widget<BattleTipsUI> battle_tips_ui;
    Widget<BattleAllTipsUI> battleAllTipsUI;
    Widget<HandSkillsUI> heroSkillUseUI;
    Widget<HeroTutorialUI> heroTutorialUI;
    Widget<HeroReplacementUI> heroReplacementUI;
    Widget<HeroOffersUI> heroOffersUI;
    Widget<WishListButton> wishListButton;
    Widget<WishListUI> wishListUI;
    Widget<DamageButton> damageButton;
    Widget<BattleDamageTipsUI> damageTipsUI;
    Widget<BattleConditionButton> conditionButton;
    Widget<BattleConditionUI> battleConditionUI;
    Widget<EquipmentButton> equipment_button;
    Widget<EquipmentTimer> equipmentTimer;
    Widget<PvpDropItemButton> equip_drop_button;
    Widget<HeroBigBackPackUI> equipment_big_bp_ui;
    Widget<EquipSynthesisMainUI> equipSynthesisMainUI;
    Widget<PvpDropEquipmentUI> pvpDropEquipment;
    Widget<GveHeroModelEquipUI> gveHeroModelEquipUI;
    Widget<HykesUI> hykes_ui;
    Widget<GveFetterUI> fetter_ui;
    Widget<HykesSelectButton> select_hykes_button;
    Widget<HykesSelectUI> select_hykes_ui;
    Widget<HykesChosedUI> chosed_hykes_ui;
    Widget<OptionVote> optionVote;
    Widget<TipsLabelLayer> tipUI;
    // Where there are others to talk to.
    Widget<UserQuickChatEmojiShowUI> userQuickChatEmojiShowUI;
    Widget<QuickChatMessageUI> quickChatMessageUI;
    Widget<VoiceButtons> voiceButtons;
    Widget<GuildAppendUI> guildAppendUI;
    Widget<Button> emoji_button;
    Widget<UserEmojiListUI> userEmojiListUI;
    Widget<QuickChatUI> quickChatUI;
    Widget<Button> players_button;
    Widget<PlayerInfoUI> playerInfoUI;

  private:
    void ShowFinalBossHp(engine::BigInt total_hp, int32_t count);
    void ShowLimitetTimeBossHp(engine::BigInt hp, int32_t count, int32_t frames);
    // What the battle has refused, the player is told here.
    static void TellRefusal(FrameSyncActionType command, Refusal refusal);

    // What the level shows or hides by name.
    void SetButtonFunction() const;
    void OpenSetting();
    void OfferHeroes(int32_t slot, const std::vector<int32_t>& skins) {
        heroReplacementUI->SetHeroData(slot, skins);
    }
    void OfferEquipment(int32_t smid) { heroReplacementUI->SetEquipData(smid); }

    FieldTouch TakeAwaited();
    void Choose(int32_t hero_smid);

    struct Press {
        engine::Vec2 place;
        double time = 0;  // seconds of the runtime
    };
    std::optional<Press> pressed_;  // on the field
    FieldTouch awaited_;
    double awaits_until_ = 0;  // seconds of the runtime
    engine::Ref<SceneObject> side_panel_, left_panel_;
};

}  // namespace game
