#include "ui/battle/hud/battle_hud.h"

#include <algorithm>
#include <utility>

#include "app/chat/voice/room_voice.h"
#include "app/feature.h"
#include "app/services/setting_manager.h"
#include "app/tutorials/battle_lesson.h"
#include "app/tutorials/tutorial_events.h"
#include "app/tutorials/tutorial_gates.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/chatter_commands.h"
#include "battle/commands/command_tables.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/mode_rows.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/wearing.h"
#include "battle/raid/raid_events.h"
#include "battle/statistics/statistics_manager.h"
#include "engine/core/log.h"
#include "engine/render/display.h"
#include "engine/scene/runtime.h"
#include "engine/templates/view_template.h"
#include "engine/ui/area.h"
#include "engine/ui/canvas.h"
#include "ui/battle/bench/hero_back_pack_ui.h"
#include "ui/battle/bench/sell_bin.h"
#include "ui/battle/bonds/gve_fetter_ui.h"
#include "ui/battle/chat/quick_chat_message_ui.h"
#include "ui/battle/chat/user_emoji_list_ui.h"
#include "ui/battle/chat/user_quick_chat_emoji_show_ui.h"
#include "ui/battle/chat/voice_buttons.h"
#include "ui/battle/effects/battle_effects.h"
#include "ui/battle/equipment/equip_share_ui.h"
#include "ui/battle/equipment/equipment_button.h"
#include "ui/battle/equipment/gve_hero_model_equip_ui.h"
#include "ui/battle/equipment/handbook_ui.h"
#include "ui/battle/equipment/hero_big_back_pack_ui.h"
#include "ui/battle/equipment/pvp_drop_equipment_ui.h"
#include "ui/battle/field/camera_events.h"
#include "ui/battle/field/range_events.h"
#include "ui/battle/field/range_markers.h"
#include "ui/battle/formations/gve_recommond_battle_arrays_ui.h"
#include "ui/battle/formations/magic_formation_ui.h"
#include "ui/battle/heroes/hero_operation_ui.h"
#include "ui/battle/heroes/hero_replacement_ui.h"
#include "ui/battle/heroes/shop_operation_ui.h"
#include "ui/battle/hud/battle_board.h"
#include "ui/battle/hud/battle_keys.h"
#include "ui/battle/hud/battle_music.h"
#include "ui/battle/hud/battle_ui.h"
#include "ui/battle/hud/boss_hp_ui.h"
#include "ui/battle/hud/challenge_button_ui.h"
#include "ui/battle/hud/enemy_icon_ui.h"
#include "ui/battle/hud/equipment_timer.h"
#include "ui/battle/hud/guild_append_ui.h"
#include "ui/battle/hud/hud_blocks.h"
#include "ui/battle/hud/plain_battle_ui.h"
#include "ui/battle/hud/player_info_ui.h"
#include "ui/battle/hud/population_level_button.h"
#include "ui/battle/making/equip_synthesis_main_ui.h"
#include "ui/battle/notices/battle_all_tips_ui.h"
#include "ui/battle/notices/battle_condition_ui.h"
#include "ui/battle/notices/battle_damage_tips_ui.h"
#include "ui/battle/notices/battle_tips_ui.h"
#include "ui/battle/notices/common_ani_tips_ui.h"
#include "ui/battle/notices/final_damage_ui.h"
#include "ui/battle/notices/round_tips.h"
#include "ui/battle/notices/tips_label_layer.h"
#include "ui/battle/perks/hykes_chosed_ui.h"
#include "ui/battle/perks/hykes_select_ui.h"
#include "ui/battle/perks/option_vote.h"
#include "ui/battle/shops/battle_buy_vip_ui.h"
#include "ui/battle/shops/equip_and_soul_shop_ui.h"
#include "ui/battle/shops/hero_offers.h"
#include "ui/battle/shops/shop_ui.h"
#include "ui/battle/shops/soul_level_button.h"
#include "ui/battle/shops/special_shop_ui.h"
#include "ui/battle/shops/vip_events.h"
#include "ui/battle/shops/wish_list_ui.h"
#include "ui/battle/skills/hand_skills_ui.h"
#include "ui/battle/skills/hero_tutorial_ui.h"
#include "ui/battle/units/hero_mode_manager.h"
#include "ui/battle/units/pet_souls.h"
#include "ui/canvases/hall_screens.h"
#include "ui/settings/battle_setting_ui.h"

namespace game {

// Later fields lie in front of earlier ones.
FIELDS(BattleHud, economy, population, enemies, base_hp, base_beside_waves, enemyIconUI, gveFinalBossHpUI,
       limitetTimeBossHpUI, shopButton, goldTowerButton, soulLevelButton, populationLevelButton,
       specialShopButton, shareButton, challengesUI, shopRefreshButton, equipment_button, equipmentTimer,
       hykes_ui, guildAppendUI, equip_drop_button, hero_bp_ui, rubbish_gob, shop_new_ui, fetter_ui,
       userEmojiShowUI, quickChatMessageUI, voiceButtons, heroOffersUI, equipment_big_bp_ui,
       equipSynthesisMainUI, magicFormationUI, handbookUI, gveRecommondBattleArraysMainUI, equipShareUI,
       pvpDropEquipment, heroSkillUseUI, hykes_select_button, hykesSelectUI, hykesChosedUI, optionVote,
       heroReplacementUI, operationUI, shopOperationUI, equipAndSoulShopUI, specialShopUI, damageTipsUI,
       wishListUI, battleConditionUI, player_info_ui, gveHeroModelEquipUI, btn_emoji, player_info_button,
       conditionButton, userEmojiListUI, setting_button, damageButton, wishListButton, battle_tips_ui,
       battleAllTipsUI, commonAniTipsUI, final_damage_ui, heroTutorialUI, tipUI, settingUI, quickChatUI);

namespace {

constexpr double longest_tap = 0.5;  // seconds; who holds the field longer means nobody there

// How far panels at the right edge have to go, in points; 0 without a choice.
float WidthOfChoice(const BattleHud& hud) {
    constexpr float usual = 424, gap = 16;
    SceneObject* vote = hud.LatestVote();
    const SceneObject* window = vote ? vote->FindBelow("window_gob") : nullptr;
    const bool has_usual = (vote && !window) || hud.hykesSelectUI.Active() ||
                           (hud.optionVote && hud.optionVote->window_gob.Active());
    return std::max(has_usual ? usual : 0, window ? engine::Area::Of(*window)->Size().x + gap : 0);
}

// Moves the panel at the side away from the right edge while the player has to choose something there.
class CardPlacer final : public engine::Component {
  public:
    void OnStep() override {
        const BattleHud* hud = BattleHud::Current();
        if (!hud) return;
        SceneObject* panel = hud->SidePanel();
        const float width = panel ? WidthOfChoice(*hud) : 0;
        if (panel_ == panel && width_ == width) return;
        Move(width_);  // back
        panel_ = panel;
        width_ = width;
        Move(-width_);
    }

  private:
    void Move(float way) const {
        if (!panel_) return;
        engine::Area& area = *engine::Area::Of(*panel_);
        area.SetPosition(area.Position() + engine::Vec2{way, 0});
    }

    engine::Ref<SceneObject> panel_;
    float width_ = 0;  // of the choice that it makes room for
};

// In sieges, in towers and in the prologue others' heroes only show how far they reach.
bool HasHeroPanel(int32_t hero_smid) {
    const BattleUserDBManager& battle = BattleUserDBManager::Instance();
    constexpr uint32_t without = ModeFamily::bsyz | ModeFamily::tower | ModeFamily::prologue;
    if (!IsMode(battle.userDB.current_game_mode, without)) return true;
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid);
    return hero && hero->player_session_id == battle.current_session_id;
}

void JoinGroup(SceneObject* group, const engine::WidgetClass& view) {
    const engine::Area* area = group ? engine::Area::Of(*group) : nullptr;
    if (!area) return engine::LogError("The hud of this battle has no such group for a ", view.name);
    SceneObject& part = SceneObject::Make(view.name, *group);
    // In a group at the right edge a mode's part comes first, so that those of all battles keep their places
    // at the edge.
    if (area->Pivot().x == 1) part.MoveToBack();
    engine::MakeBlock(part, view);
}

}  // namespace

void BattleHud::Enter(GameMode mode) {
    const BattleHud* before = Current();  // stays until the end of this frame
    Leave();
    const auto make = [](const engine::WidgetClass& view, int order) {
        SceneObject& canvas = SceneObject::Make(view.name);
        canvas.Add<engine::Canvas>(order);
        engine::MakeView(canvas, view);
    };
    const ModeRow* known = FindModeRow(mode);
    for (const Feature* feature : Features()) {
        for (const CanvasRow& row : feature->canvases) {
            if (known && row.scene == known->name) make(row.view(), row.order);
        }
    }
    if (Current() != before) return;
    make(IsMode(mode, ModeFamily::with_cards) ? engine::WidgetClass::Of<BattleSceneCanvasUI>()
                                              : engine::WidgetClass::Of<PlainBattleCanvasUI>(),
         -1);
}

void BattleHud::Leave() {
    BattleHud* hud = Current();
    if (!hud) return;
    if (hud->tipUI) hud->tipUI->Object().Destroy();  // which may lie on another canvas by now
    hud->Object().Root().Destroy();
}

void BattleHud::OnCreate() {
    SingletonOnHierarchy::OnCreate();
    Object().Add<BattleMusic>();
    Object().Add<BattleKeys>();
    base_beside_waves->is_beside_waves = true;
    const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    if (IsMode(mode, ModeFamily::angels)) Object().Add<RoundTips>();
    if (IsMode(mode, ModeFamily::with_cards)) Object().Add<CardPlacer>();
    // In raids a compass may lie where it stands otherwise, and the row above has room.
    if (conditionButton && IsMode(mode, ModeFamily::raid)) {
        conditionButton->Object().SetParent(Object().Find("buttons"));
        conditionButton->Object().MoveToBack();
    }
    AddPartsOf(mode);
    // News of the shop never cover what somebody has opened, such as a vote.
    if (battle_tips_ui) battle_tips_ui->Object().MoveToBack();
}

void BattleHud::AddPartsOf(GameMode mode) {
    for (const Feature* feature : Features()) {
        for (const HudPartRow& row : feature->hud_parts) {
            if (!IsMode(mode, row.modes)) continue;
            const engine::WidgetClass& view = row.view();
            if (!row.group.empty()) {
                JoinGroup(Object().Find(row.group), view);
                continue;
            }
            SceneObject& part = SceneObject::Make(view.name, Object());
            part.SetActive(false);
            if (!view.starts_hidden) part.MoveToBack();
            engine::MakeView(part, view);
            part.SetActive(!view.starts_hidden);
        }
    }
}

void BattleHud::OnShow() {
    SingletonOnHierarchy::OnShow();
    Listen(setting_button, Bind<&BattleHud::OpenSetting>(this));
    Listen(EVENT_DEFINE::FINAL_BOSS_CREAT, Bind<&BattleHud::ShowFinalBossHp>(this));
    Listen(EVENT_DEFINE::LIMITET_TIME_BOSS_CREAT, Bind<&BattleHud::ShowLimitetTimeBossHp>(this));
    if (FinalDamageUI* warning = final_damage_ui.Get())
        Listen(EVENT_DEFINE::BATTLE_TIP_FINAL_DAMAGE_ENEMY, Bind<&FinalDamageUI::Open>(warning));
    Listen(EVENT_DEFINE::OPEN_BATTLE_BUY_VIP, engine::Callback<void()>([] {
               HallScreens::OpenAnywhere<BattleBuyVipUI>([](BattleBuyVipUI& screen) { screen.Open(); });
           }));
    const int32_t own = BattleUserDBManager::Instance().current_session_id;
    if (HykesChosedUI* chosen = hykesChosedUI.Get()) {
        Listen(EVENT_DEFINE::HYKES_CHOSED_POP(own), Bind<&HykesChosedUI::Open>(chosen));
        Listen(EVENT_DEFINE::FINAL_REWARD_HYKES_SELECT(own), Bind<&HykesChosedUI::Open>(chosen));
    }
    Listen(EVENT_DEFINE::YING_XIONG_ZHI_HUAN_POP(own), Bind<&BattleHud::OpenHeroReplaceUI>(this));
    Listen(EVENT_DEFINE::ZHUANG_BEI_CHONG_ZHU_POP(own), Bind<&BattleHud::OpenEquipReplaceUI>(this));
    const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    btn_emoji.SetActive(CommandsOf(mode).Find(command::pet_emoji));
    voiceButtons.SetActive(VoiceButtons::AreThere());
    if (!VoiceButtons::AreThere()) RoomVoice::Current().Arrive(true);  // the server is told in each battle
    Listen(player_info_button, [this] { player_info_ui->Open(); });
    Listen(btn_emoji, [this] { userEmojiListUI.SetActive(!userEmojiListUI.Active()); });
    CallLater(0, Bind<&BattleHud::SetButtonFunction>(this));  // once the blocks have said what they show
}

SceneObject* BattleHud::BattleSceneFind(std::string_view path) const {
    return path.find('/') == std::string_view::npos ? Object().FindBelow(path, true) : Object().Find(path);
}

void BattleHud::SetButtonFunction() const {
    for (const BattleFounctionVO* function : BattleUserDBManager::Instance().GetBattleFunctions()) {
        const auto state = static_cast<ButtonFunctionValue>(function->state);
        if (state != ButtonFunctionValue::HIDE && state != ButtonFunctionValue::LOCK) continue;
        for (const std::string& path : function->path) {
            SceneObject* part = path.empty() ? nullptr : BattleSceneFind(path);
            if (part) part->SetActive(state == ButtonFunctionValue::LOCK);
        }
    }
}

// A touch on the field opens the hero who stands there.
void BattleHud::OnStep() {
    if (!engine::Display::Exists()) return;
    const double now = engine::Runtime::Current().Clock().total;
    const engine::Input& input = engine::Display::Current().CurrentInput();
    const bool is_on_field =
        (input.pressed || input.released) && BattleBoard::WidgetsAt(input.pointer).empty();
    if (input.pressed) {
        const bool is_meant = is_on_field && !engine::Pointer::Current().IgnoresPress();
        pressed_ = is_meant ? std::optional<Press>({input.pointer, now}) : std::nullopt;
        if (pressed_) EVENT_DEFINE::BATTLE_MOUSE_DOWN.Queue();
    }
    if (!input.released || !pressed_) return;
    const Press press = *std::exchange(pressed_, std::nullopt);
    const bool is_long = now - press.time > longest_tap;
    const bool has_strayed = engine::Pointer::HasStrayed(press.place, input.pointer);
    EVENT_DEFINE::BATTLE_MOUSE_UP.Queue(is_long || has_strayed, false);
    if (!is_on_field || has_strayed) return;
    const BoardPoint point = BattleBoard::At(input.pointer);
    if (point.ground)
        BattleEffects::Instance().Play(
            {.address = "FX/Ditu/dianji", .place = *point.ground, .seconds = 0.7f, .tells = true});
    CloseOpenUI();
    if (is_long) return;
    const int32_t hero = BattleBoard::AnyHeroAt(input.pointer);
    if (hero == -1) LeaveLeftPanel();
    if (hero == -1 && point.pad && BattleEffects::Instance().IsOnPad(point.pad->index) &&
        BattleUserDBManager::Instance().userDB.is_pvp())
        OpenLeftPanel(*fetter_ui);  // it tells which heroes should stand there
    if (hero == -1 && !point.pad && point.ground) PetSouls::Touch(*point.ground);
    Choose(hero);
}

void BattleHud::Choose(int32_t hero_smid) {
    const bool is_taught =
        BattleLesson::Running() && BattleUserDBManager::Instance().userDB.is_single_prologue();
    if (hero_smid != -1 && !TutorialGates::Instance().MayTouch(hero_smid)) return;
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid);
    const bool has_panel = HasHeroPanel(hero_smid);
    if (is_taught && has_panel && hero) EVENT_DEFINE::TUTORIAL_BATTLEHERO_TOUCH.Raise(hero->skin_id);
    ShowHero(has_panel ? hero_smid : -1);
    if (!has_panel) {
        RangeMarkers& markers = RangeMarkers::Instance();
        hero ? markers.ShowReach(*hero) : markers.Hide(RangeMarker::AttackRange);
    }
    const HeroModel* model = HeroModeManager::Instance().GetModel(hero_smid);
    if (!model) return;
    EVENT_DEFINE::SKILL_SHOW_RANGE_POS.Raise(model->Place());
    if (SettingManager::Instance().Is(Option::is_hero_camera_lock))
        EVENT_DEFINE::CLICK_HERO_MOVE_CAMERA.Raise(model->Place());
}

void BattleHud::OpenVote(const BasicUIScreen& panel) {
    std::erase(votes_, &panel.Object());
    votes_.push_back(panel.Object());
    panel.Object().MoveToFront();
}

SceneObject* BattleHud::LatestVote() const {
    const auto open = std::find_if(votes_.rbegin(), votes_.rend(),
                                   [](const auto& vote) { return vote && vote->Visible(); });
    return open == votes_.rend() ? nullptr : open->Get();
}

void BattleHud::OpenSidePanel(const BasicUIScreen& panel) {
    if (side_panel_ != &panel.Object()) CloseOpenUI();
    side_panel_ = panel.Object();
}

SceneObject* BattleHud::SidePanel() const {
    return side_panel_ && side_panel_ != left_panel_ && side_panel_->Active() ? side_panel_.Get() : nullptr;
}

void BattleHud::CloseOpenUI() {
    if (BattleUserDBManager::Instance().userDB.is_raid()) EVENT_DEFINE::RAID_L4_P3_TASK_UI_CLOSE.Raise();
    if (const engine::Ref<SceneObject> panel = std::exchange(side_panel_, nullptr)) panel->SetActive(false);
}

void BattleHud::OpenLeftPanel(const BasicUIScreen& panel, const engine::Callback<void()>& back) {
    if (left_panel_ && left_panel_ != &panel.Object()) left_panel_->SetActive(false);
    left_panel_ = panel.Object();
    way_back_ = back;
    left_panel_->SetActive(true);
}

void BattleHud::CloseLeftPanel() {
    way_back_ = {};
    if (const engine::Ref<SceneObject> panel = std::exchange(left_panel_, nullptr)) panel->SetActive(false);
}

void BattleHud::GoBack() {
    const engine::Callback<void()> back = way_back_;
    CloseLeftPanel();
    if (back) back();
}

void BattleHud::LeaveLeftPanel() {
    if (HasBackpackOpen()) GoBack();  // bonds that it covers stay
    if (!fetter_ui.Active()) CloseLeftPanel();
}

void BattleHud::GoBehindPage() {
    if (!IsMode(BattleUserDBManager::Instance().userDB.current_game_mode, ModeFamily::versus))
        LeaveLeftPanel();
}

void BattleHud::ShowControls(bool is_shown) {
    if (is_shown) {
        for (const auto& part : std::exchange(away_, {})) {
            if (part) engine::Area::Of(*part)->SetOpacity(1);
        }
        return;
    }
    const auto hide = [this](SceneObject* part) {
        if (!part || std::ranges::count(away_, part)) return;
        engine::Area::Of(*part)->SetOpacity(0);
        away_.push_back(part);
    };
    if (away_.empty()) {
        for (const std::string_view name :
             {"hero_bp_ui", "shopButton", "goldTowerButton", "soulLevelButton", "voiceButtons", "bench",
              "storyHerosBasicListAdapter", "shopRefreshButton", "auto_toggle", "filter_full_star",
              "challengesUI"})
            hide(Object().FindBelow(name));
    }
    // The player's own skill can be used on the pulled hero. In the place of a pulled one it is cancelled.
    // New ones may come meanwhile.
    for (const auto& slot : heroSkillUseUI->heroSkillUseItems) {
        if (slot.Active() && !slot->cancel_button.Active()) hide(&slot->Object());
    }
}

void BattleHud::ShowHeroDetail(int32_t skin, ShopOperationOpenType from, int32_t slot) const {
    shopOperationUI->Open(skin, from, slot);
}

void BattleHud::ShowHero(int32_t smid) const {
    operationUI->Open(smid);
}

void BattleHud::OpenEquipment(Wearing::Sort sort, const Equipment& worn, int32_t hero_smid) const {
    if (sort == Wearing::Sort::alchemy) return equipSynthesisMainUI->OpenAlchemy(worn);
    worn ? equipment_big_bp_ui->ShowWorn(worn, hero_smid) : equipment_big_bp_ui->Open();
}

void BattleHud::Explain(std::string_view name, std::string_view text, const std::string& icon,
                        const engine::Ref<engine::Component>& target) const {
    battleAllTipsUI->ShowTextTips(name, text, icon, target);
}

void BattleHud::ExplainBond(std::string_view fetter_id, const engine::Ref<engine::Component>& target,
                            const PlayerInGameVO* owner) const {
    battleAllTipsUI->ShowFetterTips(fetter_id, target, owner ? owner : OwnPlayer::Vo());
}

int32_t BattleHud::OpenHero() const {
    return operationUI.Active() ? operationUI->HeroSmid() : -1;
}

int32_t BattleHud::HeroUnder(const BoardPoint& point) const {
    if (operationUI && point.IsOn(operationUI->Object())) return operationUI->HeroSmid();
    if (gveHeroModelEquipUI && point.IsOn(gveHeroModelEquipUI->Object()))
        return gveHeroModelEquipUI->HeroSmid();
    return -1;
}

bool BattleHud::HasEquipment() const {
    return equipment_button.Active() && BattleUserDBManager::Instance().HasFunction(ButtonFunctionType::PACK);
}

bool BattleHud::HasBackpackOpen() const {
    return equipment_big_bp_ui.Active();
}

bool BattleHud::HasCards() const {
    return shop_new_ui->cards_gob.Active();
}

// The panel with the loot of bosses leaves the cards free, all others on the left cover them.
bool BattleHud::HasCardsCovered() const {
    return HasLeftPanel() && !pvpDropEquipment.Active();
}

void BattleHud::OpenHeroReplaceUI(int32_t slot, const std::vector<int32_t>& skins) {
    heroReplacementUI->SetHeroData(slot, skins);
}

void BattleHud::OpenEquipReplaceUI(int32_t smid) {
    heroReplacementUI->SetEquipData(smid);
}

void BattleHud::OpenSetting() {
    settingUI->Open(StatisticsManager::Instance().GetCurrentWave());
    GoBehindPage();
}

void BattleHud::ShowFinalBossHp(engine::BigInt total_hp, int32_t count) {
    limitetTimeBossHpUI->CloseInTime();  // in front of the other one
    gveFinalBossHpUI->Open(total_hp, count);
}

// The event tells the health and the number of bosses for one player. In a siege they come for all together.
void BattleHud::ShowLimitetTimeBossHp(engine::BigInt hp, int32_t count, int32_t frames) {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    int32_t times = 1;
    if (players && !IsMode(battle.current_game_mode, ModeFamily::bsyz)) {
        const auto sides = players->player_session_ids.GetReadOnlyArray();
        times = static_cast<int32_t>(std::ranges::count_if(
            sides, [&](int32_t player) { return players->IsBuleTeam(player) == battle.is_blue_team; }));
    }
    limitetTimeBossHpUI->Open(hp * times, count * times, frames);
}

}  // namespace game
