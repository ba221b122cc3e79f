#include "ui/battle/equipment/hero_big_back_pack_ui.h"

#include <algorithm>
#include <optional>
#include <string>
#include <utility>

#include "app/services/red_dot_manager.h"
#include "app/services/sound_play_manager.h"
#include "app/text/text_of.h"
#include "app/tutorials/tutorial_gates.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/command_report.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/equipment/equipment_merge_commands.h"
#include "battle/commands/equipment/equipment_prices.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/wave_core.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/tutorials/battle_tutorial_manager.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/constants/sound_define.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lobby/player_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/pointer.h"
#include "ui/base/drag_item.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/bonds/gve_fetter_ui.h"
#include "ui/battle/equipment/equipment_button.h"
#include "ui/battle/equipment/equipment_desc_ui.h"
#include "ui/battle/equipment/equipment_drop.h"
#include "ui/battle/equipment/equipment_load_list_ui.h"
#include "ui/battle/equipment/hero_equipment_recommend_ui.h"
#include "ui/battle/equipment/level_filter.h"
#include "ui/battle/equipment/mates.h"
#include "ui/battle/field/range_events.h"
#include "ui/battle/formations/magic_formation_ui.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/challenge_button_ui.h"
#include "ui/battle/making/equip_synthesis_main_ui.h"
#include "ui/battle/making/materials_ui.h"
#include "ui/battle/making/smelt_equipment_pop_ui.h"
#include "ui/battle/making/synthesis_result_show_ui.h"
#include "ui/battle/shops/equip_and_soul_shop_ui.h"

namespace game {

using engine::Concat;
using engine::Shared;

FIELDS(HeroBigBackPackUI,
       In(window_gob, equipment_count, no_equipment_text, close_button, level_filter,
          gveBigEquipmentGridAdapter, equipmentDescUI,
          In(chosen_gob, load_button, equipment_lock_button, share_button, btn_smelt), batch_sell_button,
          btn_open_synthesis, Hidden(btn_close_synthesis), Hidden(synthesis_button), Hidden(btn_open_tips),
          big_packpack_button, btn_open_formation, btn_recommend, btn_equip_list, equipmentLoadListUI,
          equipmentRecommendUI, smeltTipsUI, synthesisResultShowUI),
       sellEquipmentUI, autoSynthesisEquipmentUI);

namespace {

// In this battle.
std::string SourcesOfEquipment() {
    std::string sources = TextOf("EQUIPMENT_FROM_BOSSES");
    if (ChallengesUI::BringEquipment()) sources += "、" + TextOf("CHALLENGE_FOR_EQUIPMENT");
    if (EquipAndSoulShopUI::SellsBoxes()) sources += "、" + TextOf("EQUIPMENT_FROM_BOXES");
    return sources;
}

constexpr int32_t opened_sound = SOUND_DEFINE::function_dakaibeibao,
                  closed_sound = SOUND_DEFINE::function_guanbibeibao;
constexpr int32_t precious_level = 5;  // sold only after a question

int32_t PriceOf(const PlayerInGameVO& me, const std::vector<Equipment>& items) {
    int32_t gold = 0;
    for (const Equipment& item : items) gold += EquipmentPrices::Sale(me, *item);
    return gold;
}

// What players of this level recommend for a hero. Null without a hero or a recommendation, and for levels
// that too few have played.
const LineupEquipsVO* RecommendedFor(int32_t hero_smid) {
    const int32_t level = BattleUserDBManager::Instance().userDB.battle_level;
    if (PlayerConfigManager::Instance().TryGetRecommondHeroByLevel(level).empty()) return nullptr;
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid);
    const LineupEquipsVO* row =
        hero ? PlayerConfigManager::Instance().GetLineupEquips(hero->hero_original_id) : nullptr;
    return row && row->recommend_name != "empty" ? row : nullptr;
}

void SellAll(const std::vector<Equipment>& items) {
    const std::optional<D2D_CommondVO> sale = EquipmentDrop::SaleOf(items);
    if (sale) SendCommand(*sale);
}

// Some fights are prepared, and then nobody changes anything.
bool HasFightBegun(GameMode mode) {
    return (IsMode(mode, ModeFamily::tower) && TowerMakeEnemyManager::Instance().IsStartBattle()) ||
           (IsMode(mode, ModeFamily::story) && StoryMakeEnemyManager::Instance().IsStartBattle());
}

}  // namespace

// ---- an item

void BigEquipBackPackItem::ListFields(engine::FieldList& list) {
    EquipmentCell::ListFields(list);
    list.Add(NAMED_FIELDS(heroBigBackPackUI));
}

void BigEquipBackPackItem::SetData(const Equipment& item) {
    SetItem(item, -1);
    if (!item) return;
    face->Mark(heroBigBackPackUI->MarksOf(*item));
    Object().SetName(Concat("bigpackequip", item->equipment_config_id));  // by which tutorials find it
}

bool BigEquipBackPackItem::CanBePulled() const {
    return !heroBigBackPackUI->IsSynthesisActive();
}

void BigEquipBackPackItem::Tap() {
    if (heroBigBackPackUI->IsSynthesisActive()) return heroBigBackPackUI->SynthesisChooseEquip(Item());
    if (TutorialGates::Instance().isCanOnClickEquip) heroBigBackPackUI->Choose(Item());
}

// ---- all of them

void HeroBigBackPackUI::OnShow() {
    equipmentLoadListUI->Close();
    equipmentRecommendUI->Close();
    sellEquipmentUI->Close();
    autoSynthesisEquipmentUI->Close();
    synthesisResultShowUI->Close();
    merge_.Forget();
    level_filter->SetLevel(0);
    SetSynthesis(false);
    OwnPlayerView::OnShow();
    Listen(close_button, Bind<&HeroBigBackPackUI::Close>(this));
    Listen(level_filter, engine::Callback<void()>([this] {
               gveBigEquipmentGridAdapter->SetNormalizedPosition(1);
               RefreshAll();
           }));
    Listen(load_button, Bind<&HeroBigBackPackUI::TakeOffChosen>(this));
    Listen(equipment_lock_button, Bind<&HeroBigBackPackUI::ChangeLock>(this));
    Listen(batch_sell_button, Bind<&HeroBigBackPackUI::BatchSell>(this));
    Listen(btn_open_synthesis, [this] { SetSynthesis(true); });
    Listen(btn_close_synthesis, [this] { SetSynthesis(false); });
    Listen(synthesis_button, [this] {
        merge_.Ask(autoSynthesisEquipmentUI, synthesis_equip_list_,
                   Bind<&HeroBigBackPackUI::ForgetMerged>(this));
    });
    Listen(btn_open_tips, [this] {
        if (const BattleHud* hud = BattleHud::Current())
            hud->Explain(TextOf("SYNTHESIS"), TextOf("SYNTHESIS_HELP"), "help", btn_open_tips);
    });
    Listen(big_packpack_button, Bind<&HeroBigBackPackUI::OpenBigSynthesis>(this));
    Listen(btn_open_formation, Bind<&HeroBigBackPackUI::OpenFormations>(this));
    Listen(btn_recommend, Bind<&HeroBigBackPackUI::OpenClick>(this));
    Listen(EVENT_DEFINE::EQUIP_RECOMMEND_TIP,
           Callback<void(int32_t)>([this](int32_t) { gveBigEquipmentGridAdapter->ListChanged(); }));
    Listen(share_button, [this] { Mates::Share({chosen_}); });
    Listen(btn_equip_list, Bind<&HeroBigBackPackUI::EquipListOnClick>(this));
    Listen(btn_smelt, Bind<&HeroBigBackPackUI::OpenFormulas>(this));
    Listen(EVENT_DEFINE::SHOW_SMELT_RESULT(BattleUserDBManager::Instance().current_session_id),
           Bind<&HeroBigBackPackUI::SmeltResult>());
    if (SynthesisResultShowUI* result = synthesisResultShowUI.Get())
        Listen(EQUIPMENT_MADE, Bind<&SynthesisResultShowUI::Open>(result));
    Listen(EVENT_DEFINE::COMMAND_REFUSED, engine::Callback<void(FrameSyncActionType, Refusal)>(
                                              [this](FrameSyncActionType, Refusal) { merge_.Forget(); }));
    Listen(EVENT_DEFINE::BATTLE_MOUSE_DOWN, engine::Callback<void()>([this] {
               if (!is_of_hero_) Close();
           }));
}

void HeroBigBackPackUI::Open() {
    if (Object().Active()) return;
    gveBigEquipmentGridAdapter->SetNormalizedPosition(1);
    owned_ = {};
    if (BattleHud* hud = BattleHud::Current()) {
        const bool covers_bonds = hud->fetter_ui.Active();
        hud->OpenLeftPanel(*this, covers_bonds ? Bind<&HykesUI::OpenFetter>() : Callback<void()>());
    }
    if (!is_of_hero_) SoundPlayManager::Instance().PlayFunctionSound(opened_sound);
}

void HeroBigBackPackUI::HeroOperationOpen() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const BattleHud* hud = BattleHud::Current();
    if (!me || !hud || !hud->HasEquipment()) return;
    if (!EquipmentDrop::MayTake(-1) || HasFightBegun(me->game_mode)) return;
    if (hud->HasLeftPanel() && !hud->fetter_ui.Active()) return;
    // During a tutorial only that opens panels.
    if (BattleTutorialManager::Instance().isRuning) return;
    is_of_hero_ = true;
    Open();
}

void HeroBigBackPackUI::Close() {
    if (BattleHud* hud = BattleHud::Current()) hud->GoBack();
}

void HeroBigBackPackUI::OnStep() {
    const bool is_dragging = DragItem::IsDragging();
    window_gob.SetActive(!is_dragging || equipmentLoadListUI.Active());
    if (!is_dragging && (is_stale_ || HeroSmid() != shown_for_)) RefreshAll();
}

void HeroBigBackPackUI::Refresh(const PlayerInGameVO& me) {
    if (DragItem::IsDragging()) {
        is_stale_ = true;
        return;
    }
    is_stale_ = false;
    const int32_t hero = HeroSmid();
    const bool is_for_another = std::exchange(shown_for_, hero) != hero;
    if (is_for_another) equipmentRecommendUI->Close();
    const auto owned = me.equipment_backpack.GetReadOnlyArray();
    // With an open hero's panel all is drawn anew: what an item is worth to a hero also changes with him.
    if (!owned.IsSame(owned_) || is_for_another || shown_for_ != -1) {
        owned_ = owned;
        Fill(me);
    }
    ShowChosen(me);
    merge_.ShowMade(me);
}

void HeroBigBackPackUI::RefreshAll() {
    owned_ = {};
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
}

void HeroBigBackPackUI::Fill(const PlayerInGameVO& me) {
    shown_ = owned_.FindAll([&](const Equipment& item) { return level_filter->Shows(item->level); });
    std::sort(shown_.begin(), shown_.end(), SortedEquip);
    equipment_count->SetValue(Concat(owned_.Count(), '/', PlayerInGameVO::most_equipment));
    no_equipment_text.SetActive(shown_.empty());
    // The button of the backpack also counts alchemy and full formations, which have panels of their own.
    const char* none = IsMode(me.game_mode, ModeFamily::bsyz)    ? "NO_EQUIPMENT_FROM_ENEMIES"
                       : IsMode(me.game_mode, ModeFamily::story) ? "NO_EQUIPMENT_IN_STORY"
                       : me.alchemy                              ? "NO_EQUIPMENT_BUT_ALCHEMY"
                       : MagicFormationUI::AreThere(me)          ? "NO_EQUIPMENT_BUT_FORMATIONS"
                                                                 : "NO_EQUIPMENT";
    no_equipment_text->SetValue(owned_.Count() > 0 ? TextOf("NO_EQUIPMENT_OF_LEVEL")
                                                   : TextOf(none, {SourcesOfEquipment()}));
    FillLater(gveBigEquipmentGridAdapter, [this] { gveBigEquipmentGridAdapter->SetItems(shown_); });
    btn_recommend.SetActive(RecommendedFor(shown_for_) != nullptr);
    btn_equip_list.SetActive(shown_for_ == -1);
    if (shown_for_ != -1) equipmentLoadListUI->Close();
    btn_open_formation.SetActive(MagicFormationUI::AreThere(me));
    const BattleHud* hud = BattleHud::Current();
    if (hud && btn_open_formation)
        RedDotManager::ShowRedDot(btn_open_formation->Object(), hud->equipment_button->HasNewAnima());
    std::vector<Equipment> for_sale = shown_;
    std::erase_if(for_sale, [&](const Equipment& item) { return IsLocked(*item); });
    if (std::exchange(for_sale_, for_sale) != for_sale && batch_sell_button)
        engine::Pointer::Current().Forget(batch_sell_button->Object());  // a press was meant for the others
    const int32_t gold = PriceOf(me, for_sale_);
    batch_sell_button->SetLabel(gold > 0 ? TextOf("EQUIPMENT_SELL_ALL", {Concat(gold)})
                                         : TextOf("EQUIPMENT_SELL_TITLE"));
    batch_sell_button->SetInteractable(!for_sale_.empty());
    const CommandTable& commands = CommandsOf(me.game_mode);
    const bool can_merge = commands.Find(command::auto_synthesis_equipment) != nullptr;
    batch_sell_button.SetActive(!IsSynthesisActive() && commands.Find(command::batch_sell_equipment));
    btn_open_synthesis.SetActive(!IsSynthesisActive() && can_merge);
    big_packpack_button.SetActive(!IsSynthesisActive() && can_merge);
    if (big_packpack_button)
        RedDotManager::ShowRedDot(big_packpack_button->Object(), EquipSynthesisMainUI::IsCanSmelt(me));
    std::erase_if(synthesis_equip_list_, [&](const Equipment& item) { return !owned_.Contains(item); });
    synthesis_button->SetInteractable(SynthesisOutcome::Of(me, synthesis_equip_list_).merged > 0);
}

void HeroBigBackPackUI::ShowChosen(const PlayerInGameVO& me) {
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(wearer_);
    const bool is_there = chosen_ && (wearer_ == -1 ? owned_.Contains(chosen_)
                                                    : hero && hero->equipment_backpack.Contains(chosen_));
    if (!is_there) chosen_ = nullptr;
    chosen_gob.SetActive(static_cast<bool>(chosen_));
    if (!is_there) {
        wearer_ = -1;
        smeltTipsUI->Close();
    }
    if (!chosen_) return equipmentDescUI->Close();

    equipmentDescUI->SetData(chosen_, wearer_ == -1 ? shown_for_ : wearer_);
    load_button.SetActive(wearer_ != -1);
    equipmentDescUI->desc.SetActive(wearer_ == -1);  // lies in its place
    load_button->SetStyle(EquipmentDrop::MayTake(wearer_) ? Button::Style::Main : Button::Style::Quiet);
    share_button.SetActive(wearer_ == -1 && Mates::CanShare());
    equipment_lock_button->SetIcon(IsLocked(*chosen_) ? "padlock" : "padlock-open");
    ShowFormulas(me);
}

void HeroBigBackPackUI::ShowFormulas(const PlayerInGameVO& me) {
    std::vector<SmeltSynthesisInfo> formulas;
    if (EquipSynthesisMainUI::IsSmeltingOpen()) formulas = Smelting::With(me, {chosen_, wearer_});
    btn_smelt.SetActive(!formulas.empty());
    if (btn_smelt) {
        RedDotManager::ShowRedDot(btn_smelt->Object(),
                                  std::any_of(formulas.begin(), formulas.end(),
                                              [](const auto& info) { return info.is_can_synthesis; }));
    }
    if (smeltTipsUI.Active()) smeltTipsUI->SetData(formulas);
}

EquipmentAdvice HeroBigBackPackUI::AdviceFor(const PlayerInGameVO& me,
                                             const PlayerInBattleEquipmentVO& item) {
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(HeroSmid());
    return hero ? EquipmentAdvice::For(me, *hero, item) : EquipmentAdvice::Best(me, item);
}

int32_t HeroBigBackPackUI::HeroSmid() {
    const BattleHud* hud = BattleHud::Current();
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hud ? hud->OpenHero() : -1);
    const bool is_own = hero && hero->player_session_id == BattleUserDBManager::Instance().current_session_id;
    return is_own ? hero->SMID() : -1;
}

void HeroBigBackPackUI::OnHide() {
    EVENT_DEFINE::CLOSE_SKILL_SHOW_RANGE.Raise();
    if (!std::exchange(is_of_hero_, false)) SoundPlayManager::Instance().PlayFunctionSound(closed_sound);
    OwnPlayerView::OnHide();
}

void HeroBigBackPackUI::Choose(const Equipment& item) {
    EVENT_DEFINE::CLOSE_SKILL_SHOW_RANGE.Raise();
    chosen_ = item;
    wearer_ = -1;
    RefreshAll();
}

void HeroBigBackPackUI::ShowWorn(const Equipment& item, int32_t hero_smid) {
    Open();
    chosen_ = item;
    wearer_ = hero_smid;
    RefreshAll();
    EVENT_DEFINE::CLOSE_SKILL_SHOW_RANGE.Raise();
}

EquipmentMarks HeroBigBackPackUI::MarksOf(const PlayerInBattleEquipmentVO& item) const {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const auto is_it = [&](const Equipment& other) { return other && other->smid == item.smid; };
    EquipmentMarks marks{
        .chosen = IsSynthesisActive() ? std::ranges::any_of(synthesis_equip_list_, is_it) : is_it(chosen_),
        .locked = IsLocked(item) || (IsSynthesisActive() && !CanMerge(item))};
    if (!me || HeroSmid() == -1) return marks;
    const EquipmentAdvice advice = AdviceFor(*me, item);
    marks.raises = advice.IsGood();
    marks.faded = !advice.IsPossible();
    const LineupEquipsVO* recommended = equipmentRecommendUI.Active() ? RecommendedFor(HeroSmid()) : nullptr;
    if (recommended) {
        marks.recommended =
            std::any_of(recommended->equip_id.begin(), recommended->equip_id.end(), [&](int32_t id) {
                const EquipmentConfigVO* row = ShopConfigManager::Instance().TryGetEquipmentVOByID(id);
                return row && row->index == item.equip_index;
            });
    }
    return marks;
}

// ---- what is done with them

void HeroBigBackPackUI::TakeOffChosen() {
    if (!chosen_) return;
    if (!EquipmentDrop::MayTake(wearer_)) return UIUtils::ShowTip("EQUIPMENT_KEPT");
    TakeOff(chosen_, wearer_).Do();
}

bool HeroBigBackPackUI::CanMerge(const PlayerInBattleEquipmentVO& item) {
    return !ShopConfigManager::Instance().IsSmeltEquip(item.equipment_config_id);
}

bool HeroBigBackPackUI::IsLocked(const PlayerInBattleEquipmentVO& item) const {
    return lock_equipment_map_.contains(item.equip_index);
}

void HeroBigBackPackUI::ChangeLock() {
    if (!chosen_) return;
    if (lock_equipment_map_.erase(chosen_->equip_index) == 0)
        lock_equipment_map_.insert(chosen_->equip_index);
    EVENT_DEFINE::BIG_EQUIP_UI_REFRESH_LOCK.Raise();
    RefreshAll();
}

void HeroBigBackPackUI::BatchSell() {
    if (for_sale_.empty()) return;
    const bool is_precious =
        std::ranges::any_of(for_sale_, [](const Equipment& item) { return item->level >= precious_level; });
    if (!is_precious) return SellAll(for_sale_);
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me) return;
    sellEquipmentUI->ShowConfirm(
        TextOf("EQUIPMENT_SELL_PRECIOUS", {Concat(PriceOf(*me, for_sale_))}),
        [items = for_sale_] { SellAll(items); }, TextOf("EQUIPMENT_SELL_TITLE"));
}

void HeroBigBackPackUI::ComeBack() {
    is_of_hero_ = HeroSmid() != -1;
    Open();
}

void HeroBigBackPackUI::SetSynthesis(bool is_on) {
    for (const auto& button : {btn_close_synthesis, synthesis_button, btn_open_tips}) button.SetActive(is_on);
    synthesis_equip_list_.clear();
    EVENT_DEFINE::EQUIP_SYNTHESIS_ACTIVE.Raise();
    Choose(nullptr);
}

void HeroBigBackPackUI::SynthesisChooseEquip(const Equipment& item) {
    if (!CanMerge(*item)) return UIUtils::ShowTip("EQUIPMENT_IS_SMELTED");
    if (std::erase(synthesis_equip_list_, item) == 0) synthesis_equip_list_.push_back(item);
    EVENT_DEFINE::EQUIP_SYNTHESIS_CHOOSE_ITEM.Raise();
    RefreshAll();
}

void HeroBigBackPackUI::ForgetMerged() {
    synthesis_equip_list_.clear();
    EVENT_DEFINE::EQUIP_SYNTHESIS_CHOOSE_ITEM.Raise();
    RefreshAll();
}

void HeroBigBackPackUI::OpenBigSynthesis() {
    if (BattleHud* hud = BattleHud::Current())
        hud->equipSynthesisMainUI->Open(Bind<&HeroBigBackPackUI::ComeBack>(this));
}

void HeroBigBackPackUI::OpenFormations() {
    if (BattleHud* hud = BattleHud::Current())
        hud->magicFormationUI->Open(Bind<&HeroBigBackPackUI::ComeBack>(this));
}

void HeroBigBackPackUI::OpenClick() {
    smeltTipsUI->Close();
    const LineupEquipsVO* recommended = RecommendedFor(HeroSmid());
    if (equipmentRecommendUI.Active() || !recommended) return equipmentRecommendUI->Close();
    equipmentRecommendUI->Open(*recommended);
}

void HeroBigBackPackUI::EquipListOnClick() {
    smeltTipsUI->Close();
    equipmentLoadListUI.SetActive(!equipmentLoadListUI.Active());
}

void HeroBigBackPackUI::OpenFormulas() {
    equipmentLoadListUI->Close();
    equipmentRecommendUI->Close();
    smeltTipsUI.SetActive(!smeltTipsUI.Active());
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) ShowFormulas(*me);
}

void HeroBigBackPackUI::SmeltResult(int32_t equip_config_id) {
    EQUIPMENT_MADE.Raise(EquipmentLook::OfConfig(equip_config_id), Making::ByRecipe);
}

}  // namespace game
