#include "ui/battle/heroes/hero_operation_ui.h"

#include "app/services/sound_play_manager.h"
#include "app/text/text_of.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/hand_cast_commands.h"
#include "battle/commands/heroes/bench_heroes_commands.h"
#include "battle/commands/heroes/hero_prices.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/players/smelting.h"
#include "battle/players/wearing.h"
#include "config/constants/sound_define.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"
#include "ui/base/drag_item.h"
#include "ui/base/tab_pages.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/equipment/hero_big_back_pack_ui.h"
#include "ui/battle/field/range_events.h"
#include "ui/battle/field/range_markers.h"
#include "ui/battle/formations/magic_formation_ui.h"
#include "ui/battle/heroes/card_stack.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/frame_countdown.h"
#include "ui/battle/notices/battle_all_tips_ui.h"
#include "ui/battle/notices/told_reach.h"
#include "ui/battle/shops/shop_ui.h"
#include "ui/battle/skills/skill_aim.h"
#include "ui/heroes/hero_traits.h"
#include "ui/players/worn_name.h"

namespace game {

using engine::Shared;

FIELDS(SkillShowItem, icon, skill_button);
FIELDS(HeroOperationUI,
       In(card_gob, face, hero_styles, Hidden(big_star), star_text, attack_text, magic, strength, agility,
          ntelligence, In(smelt_gob, smelt_text), show_skill_item, show_passive_skill_item,
          Hidden(In(skill_cd_text, skill_cd)), use_skill_button, In(owner_gob, player_icon, player_name),
          In(equip_gob, operationEquipItems), In(alchemy_gob, operationAlchemyEquipItems),
          operationMagicFormationItem, bonds,
          In(pages_gob, btn_show_buff, btn_show_task, property_tip_button, btn_show_formation), detail_list,
          In(buttons_gob, level_up_button, changePosHeroItem, take_back_button,
             In(sell_gob, sell_button, sell_hero_text))));

namespace {

enum Page { buff_page, task_page, property_page, formation_page };

// Not every mode merges heroes who both stand on the field.
std::optional<D2D_CommondVO> MergeOnField(const PlayerInGameVO& me, const BasicHero& hero) {
    if (!CommandsOf(me.game_mode).Find(command::hero_in_battle_field_and_battle_levelup)) return {};
    for (const int32_t smid : me.heroInBattleSMID.GetReadOnlyArray()) {
        const Shared<BasicHero> other = BasicHeroManager::Instance().GetHero(smid);
        const bool is_alike =
            other && smid != hero.SMID() && !OwnPlayer::Current().IsLeaving(smid) &&
            FieldOf(other->heroConfigData, &HeroDataVO::index) == hero.heroConfigData->index;
        if (!is_alike) continue;
        // With more stars than a hero can have, the others would be lost.
        if (OwnPlayer::StarsOf(hero) + OwnPlayer::StarsOf(*other) + 1 > BATTLE_DEFINE::HERO_MAX_STAR)
            return {};
        return command::hero_in_battle_field_and_battle_levelup(hero.SMID(), smid);
    }
    return {};
}

// The command that makes the hero stronger with another one of his kind, from the field or the bench. Empty
// without one.
std::optional<D2D_CommondVO> MergeFor(const PlayerInGameVO& me, const BasicHero& hero) {
    if (!hero.heroConfigData || hero.star >= BATTLE_DEFINE::HERO_MAX_STAR) return {};
    if (const std::optional<D2D_CommondVO> merge = MergeOnField(me, hero)) return merge;
    const auto bench = me.hero_backpack.GetReadOnlyArray();
    const int32_t place = me.heroInBattleSMID.IndexOf(hero.SMID());
    for (int32_t slot = 0; slot < bench.Count() && place != -1; ++slot) {
        if (OwnPlayer::Merges(hero.SMID(), bench[slot]) && !OwnPlayer::Current().IsTaken(slot))
            return command::hero_in_battle_field_and_backpack_levelup(slot, place);
    }
    return {};
}

}  // namespace

// ---- a skill

void SkillShowItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(skill_button, Bind<&SkillShowItem::Explain>(this));
}

void SkillShowItem::SetData(const BasicHero& hero, const std::string& skill_id) {
    hero_smid_ = hero.SMID();
    skill_id_ = skill_id;
    const SkillDataVO* skill = HeroConfigManager::Instance().GetSkillDataVOByID(skill_id);
    Object().SetActive(skill != nullptr);
    if (skill) engine::ShowAsset(icon, skill->icon);
}

void SkillShowItem::Explain() const {
    constexpr int32_t passive = 1;  // a type of skills
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid_);
    const BattleHud* hud = BattleHud::Current();
    if (!hero || !hud) return;
    hud->battleAllTipsUI->ShowSkillTips(*hero, skill_id_, skill_button);
    const SkillDataVO* skill = HeroConfigManager::Instance().GetSkillDataVOByID(skill_id_);
    if (hud->battleAllTipsUI.Active() && FieldOf(skill, &SkillDataVO::skill_type) == passive)
        ToldReach::ShowOfPassiveSkill(*hero);
}

// ---- the panel

void HeroOperationUI::Open(int32_t hero_smid) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    hero_smid_ = hero_smid;
    if (!me || hero_smid == -1) return Close();
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid);
    const bool is_own = hero && hero->player_session_id == me->session_id;
    BattleHud* hud = BattleHud::Current();
    if (hud) hud->OpenSidePanel(*this);
    if (hud && hero && !is_own) hud->LeaveLeftPanel();  // what lies there is for the own heroes
    if (hud && is_own && !IsMode(me->game_mode, ModeFamily::bsyz | ModeFamily::jskp)) {
        need_open_shop_ui_ = need_open_shop_ui_ || hud->shop_new_ui->IsOpening();
        hud->shop_new_ui->HideShopUI();
    }
    Object().SetActive(true);
    Refresh(*me);
    if (!hero) return;
    if (hud && is_own) hud->equipment_big_bp_ui->HeroOperationOpen();
    EVENT_DEFINE::CLOSE_SKILL_SHOW_RANGE.Raise();
    if (is_own && IsMode(me->game_mode, ModeFamily::gve))
        EVENT_DEFINE::OPEN_HERO_OPERATION_UI.Raise(hero->hero_original_id);
}

void HeroOperationUI::OnShow() {
    OwnPlayerView::OnShow();
    Listen(level_up_button, Bind<&HeroOperationUI::LevelUp>(this));
    Listen(sell_button, Bind<&HeroOperationUI::Sell>(this));
    Listen(take_back_button, Bind<&HeroOperationUI::Sell>(this));
    Listen(use_skill_button, Bind<&HeroOperationUI::BtnSetUseSkillClick>(this));
    FrameCountdown::On(skill_cd_text)->share = skill_cd;
    const Widget<TabPages> tabs = TabPages::On(this);
    tabs->chosen = Bind<&HeroOperationUI::SetPage>(this);
    tabs->SetTabs({{.button = btn_show_buff},
                   {.button = btn_show_task},
                   {.button = property_tip_button},
                   {.button = btn_show_formation}});
    tabs->Select(property_current_page_);
}

void HeroOperationUI::Refresh(const PlayerInGameVO& me) {
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid_);
    if (!hero) return Close();
    face->ShowHero(*hero);
    ShowHeroStyles(hero_styles, hero->skin_id);
    star_text->SetValue(engine::Concat(hero->star + 1, "/", BATTLE_DEFINE::HERO_MAX_STAR + 1));
    ShowValues(*hero);
    const bool is_own = hero->player_session_id == me.session_id;
    const PlayerInGameVO* owner = PlayerInGameManager::GetPlayer(hero->player_session_id);
    owner_gob.SetActive(!is_own && owner);
    if (owner_gob.Active()) ShowOwner(*owner);
    buttons_gob.SetActive(is_own);
    pages_gob.SetActive(is_own);
    btn_show_formation.SetActive(MagicFormationUI::AreThere(me));
    big_star.SetActive(hero->is_supper_hero);
    changePosHeroItem->SetData(hero_smid_, hero->skin_id);
    // Where players bring heroes of their own, a removed hero comes back to the bench, and selling brings
    // nothing.
    const bool comes_back =
        IsMode(me.game_mode, ModeFamily::tower | ModeFamily::stone | ModeFamily::story | ModeFamily::pve);
    const bool merges = is_own && MergeFor(me, *hero);
    level_up_button.SetActive(merges || (is_own && !comes_back && hero->star < BATTLE_DEFINE::HERO_MAX_STAR));
    level_up_button->SetInteractable(merges);
    const BaseGameDataInBattleManager* battle = BaseGameDataInBattleManager::Of(me.game_mode);
    const bool is_bound = me.game_mode == GameMode::story && battle && battle->IsFirstWaveKnown();
    take_back_button.SetActive(comes_back && !is_bound);
    sell_gob.SetActive(!comes_back && CommandsOf(me.game_mode).Find(command::sell_hero_from_battle));
    sell_hero_text->SetValue(engine::Concat('+', HeroPrices::FieldSale(me, *hero)));
    int32_t place = 0;
    for (const auto& item : operationEquipItems) item->SetData(*hero, place++);
    const bool has_two_rows = operationEquipItems[4].Active();
    for (const auto& item : operationEquipItems) item->face->equip_name.SetActive(!has_two_rows);
    const BattleHud* hud = BattleHud::Current();
    const auto wears = [&](Wearing::Sort sort) { return Wearing::WornBy(*hero, sort).Count() > 0; };
    equip_gob.SetActive((is_own && hud && hud->HasEquipment()) || wears(Wearing::Sort::usual));
    if (equip_gob) {
        constexpr float width = 268, with_names = 70, two_rows = 106;
        engine::Area::Of(*equip_gob)->SetSize({width, has_two_rows ? two_rows : with_names});
    }
    const bool has_alchemy =
        is_own && owner && owner->alchemy && Wearing::PlacesOf(*hero, Wearing::Sort::alchemy).open > 0;
    alchemy_gob.SetActive(has_alchemy || wears(Wearing::Sort::alchemy));
    place = 0;
    for (const auto& item : operationAlchemyEquipItems) item->SetData(*hero, place++, Wearing::Sort::alchemy);
    operationMagicFormationItem->SetData(*hero->magic_formation.Get());
    const SkinDataVO* skin = HeroConfigManager::Instance().GetSkinData(hero->skin_id);
    show_skill_item->SetData(*hero, FieldOf(skin, &SkinDataVO::skill_id));
    show_passive_skill_item->SetData(*hero, FieldOf(skin, &SkinDataVO::passive_skill_id));
    bonds->Show(hero->skin_id, owner ? *owner : me);
    UpdateSkillButtonState(*hero);
    UpdateEquip(me, *hero);
    UpdateHeroBuff(*hero);
}

void HeroOperationUI::ShowOwner(const PlayerInGameVO& owner) const {
    player_icon->SetIcon(owner.image);
    player_icon->SetIconFrame(owner.ornament_map);
    ShowPlayerName(player_name, owner.name, owner.ornament_map);
}

void HeroOperationUI::UpdateEquip(const PlayerInGameVO& me, const BasicHero& hero) const {
    const bool is_own = hero.player_session_id == me.session_id;
    smelt_gob.SetActive(is_own && Smelting::OpensAt(BattleUserDBManager::Instance().userDB));
    const int32_t all = Smelting::PointsOfHeroes(me);
    smelt_text->SetValue(engine::Concat(all - Wearing::FreePoints(me, hero), '/', all));
}

void HeroOperationUI::SetPage(int page) {
    property_current_page_ = page;
    if (const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid_))
        UpdateHeroBuff(*hero);
}

void HeroOperationUI::UpdateHeroBuff(const BasicHero& hero) {
    static constexpr std::vector<HeroDetail> (*pages[])(const BasicHero& hero) = {
        HeroDetails::Buffs, HeroDetails::Tasks, HeroDetails::Properties, HeroDetails::Formations};
    // A longer panel would hide the buttons that draw cards and call enemies.
    constexpr float width = 268, usual = 100, beside_more_places = 50, one_line = 24;
    const bool has_alchemy = alchemy_gob.Active(), has_two_rows = operationEquipItems[4].Active();
    const bool is_full = has_alchemy && (has_two_rows || bonds.Active());
    const float height = is_full ? one_line : has_alchemy || has_two_rows ? beside_more_places : usual;
    engine::Area::Of(detail_list->Object())->SetSize({width, height});
    const int32_t page = pages_gob.Active() ? property_current_page_ : buff_page;
    FillLater(detail_list, [this, lines = pages[page](hero)] { detail_list->SetData(lines); });
    constexpr float below_face = 146;
    StackInCard(card_gob, below_face,
                {owner_gob, equip_gob, alchemy_gob, operationMagicFormationItem, bonds, pages_gob,
                 detail_list, buttons_gob});
}

void HeroOperationUI::UpdateSkillButtonState(const BasicHero& hero) const {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const bool casts = me && me->session_id == hero.player_session_id &&
                       CommandsOf(me->game_mode).Find(command::set_use_skill_type) &&
                       FieldOf(hero.heroConfigData, &HeroDataVO::is_spell) > 0 &&
                       hero.GetSkillID() != "empty";
    use_skill_button.SetActive(casts);
    // Who can't be aimed never casts by himself.
    use_skill_button->SetInteractable(SkillAim::TargetOf(hero) != SkillAim::Target::None);
    use_skill_button->SetLabel(TextOf(hero.is_auto_use_skill ? "SKILL_BY_ITSELF" : "SKILL_BY_HAND"));
}

void HeroOperationUI::BtnSetUseSkillClick() {
    constexpr int32_t most_by_hand = 3;
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid_);
    if (!me || !hero) return;
    const bool by_hand = hero->is_auto_use_skill;
    const bool counts = SkillAim::TargetOf(*hero) != SkillAim::Target::Hero;
    if (by_hand && counts && me->hand_use_skill_hero_list.Count() >= most_by_hand)
        return UIUtils::ShowTip("SYSTEM_TIPS_243");
    SendCommand(command::set_use_skill_type, hero_smid_, by_hand ? 0 : 1);
}

void HeroOperationUI::OnStep() {
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid_);
    if (!hero) return Close();
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const bool is_stunned = hero->IsStunned();
    sell_button->SetInteractable(!is_stunned);
    take_back_button->SetInteractable(!is_stunned);
    // The wait for the next move ends without an event of the player's data, so it's asked for in each step.
    changePosHeroItem->btn_change_pos->SetInteractable(me && me->CanUseChangePos() && !is_stunned);
    const bool is_spell = FieldOf(hero->heroConfigData, &HeroDataVO::is_spell) > 0;
    FrameCountdown::On(skill_cd_text)
        ->Until(is_spell ? hero->last_skill_index_time + hero->skill_speed : 0, hero->skill_speed);
    ShowValues(*hero);
    constexpr double second = 1;  // buffs come and go without a word
    const double now = engine::Runtime::Current().Clock().total;
    if (now >= updated_at_ + second) {
        updated_at_ = now;
        UpdateHeroBuff(*hero);
    }
    // There is only one marker for ranges: the hero who is being dragged needs it.
    if (!DragItem::IsDragging()) RangeMarkers::Instance().ShowReach(*hero);
}

// Called in each step: merging a hero or giving him an item makes him stronger only some frames later.
void HeroOperationUI::ShowValues(const BasicHero& hero) const {
    attack_text->SetValue(hero.basic_attack().ToText());
    magic->SetValue(engine::Concat(hero.current_mp().ToInt(), '/', hero.mp_limit().ToInt()));
    strength->SetValue(engine::Concat(hero.strength.Get().ToInt()));
    agility->SetValue(engine::Concat(hero.agility.Get().ToInt()));
    ntelligence->SetValue(engine::Concat(hero.intelligence.Get().ToInt()));
}

void HeroOperationUI::OnHide() {
    const BattleHud* hud = BattleHud::Current();
    if (hud && hud->HasBackpackOpen()) hud->equipment_big_bp_ui->HeroOperationClose();
    if (std::exchange(need_open_shop_ui_, false) && hud) hud->shop_new_ui->BackBigShop();
    RangeMarkers::Instance().Hide(RangeMarker::AttackRange);
    EVENT_DEFINE::CLOSE_SKILL_SHOW_RANGE.Raise();
    EVENT_DEFINE::CLOSE_HERO_OPERATION_UI.Raise();
    OwnPlayerView::OnHide();
}

void HeroOperationUI::LevelUp() {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(hero_smid_);
    const std::optional<D2D_CommondVO> command = me && hero ? MergeFor(*me, *hero) : std::nullopt;
    Close();
    if (command) SendCommand(*command);
}

void HeroOperationUI::Sell() {
    SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_maichuwujiang);
    SendCommand(command::sell_hero_from_battle, hero_smid_);
    Close();
}

}  // namespace game
