#include "ui/battle/bench/hero_back_pack_ui.h"

#include <algorithm>
#include <string>
#include <vector>

#include "app/services/setting_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "app/tutorials/tutorial_gates.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/heroes/bench_heroes_commands.h"
#include "battle/commands/heroes/hero_prices.h"
#include "battle/commands/heroes/hero_shop_commands.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/base/drag_item.h"
#include "ui/battle/bench/bench_pads.h"
#include "ui/battle/bench/placing.h"
#include "ui/battle/bench/sell_bin.h"
#include "ui/battle/equipment/equip_share_ui.h"
#include "ui/battle/equipment/mates.h"
#include "ui/battle/field/placing_view.h"
#include "ui/battle/hud/battle_board.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/notices/notice_events.h"
#include "ui/battle/skills/hand_skills_ui.h"
#include "ui/battle/training/replay_ui.h"

namespace game {

using engine::Vec2;

FIELDS(HeroBackPackItem, heroBackPackUI, empty_gob, face, level_up_button);
FIELDS(HeroBackPackUI, heroBackPackItems);

namespace {

// Whether the card lies on what the mates can have.
bool IsOnShares(const BoardPoint& point) {
    const BattleHud* hud = BattleHud::Current();
    return hud && hud->equipShareUI.Active() && point.IsOn(hud->equipShareUI->window_gob);
}

PlacedHero Placed(int32_t skin, int32_t slot) {
    return {skin, [&](const BattleField::Pad& pad) { return BenchPads::IsFor(slot, pad.index, false); }};
}

// Whether the card lies on the player's own skill, and that works on cards.
bool IsOnSkill(const BoardPoint& point) {
    const BattleHud* hud = BattleHud::Current();
    return hud && hud->heroSkillUseUI->player_skill_item->Takes(
                      point, PlayerSkillVO::SKILL_TYPE::YING_XIONG_ZHI_HUAN);
}

void ShowSkillTaking(bool is_taking) {
    if (const BattleHud* hud = BattleHud::Current())
        hud->heroSkillUseUI->player_skill_item->ShowTaking(is_taking);
}

}  // namespace

void EmptyPlace::Paint(const engine::Sheet& sheet) {
    const engine::Color nothing = engine::look::field.WithAlpha(0);
    sheet.list.Box(sheet.area, {.top = nothing,
                                .bottom = nothing,
                                .radius = sheet.Size(8),
                                .border = engine::look::line.WithAlpha(0.7f),
                                .border_width = sheet.Line(1)});
}

// ---- a card

void HeroBackPackItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(level_up_button, Bind<&HeroBackPackItem::LevelUp>(this));
    face->tapped = Bind<&HeroBackPackItem::Tap>(this);
    face->pressed = Bind<&HeroBackPackItem::Press>(this);
    face->held = Bind<&HeroBackPackItem::ShowDetails>(this);
    const Widget<DragItem> drag = DragItem::On(face);
    drag->OnOver = Bind<&HeroBackPackItem::Over>(this);
    drag->OnDrop = Bind<&HeroBackPackItem::Drop>(this);
    drag->OnEnd = Bind<&HeroBackPackItem::EndDrag>(this);
}

void HeroBackPackItem::SetData(int32_t skin, int32_t slot) {
    slot_ = slot;
    if (skin != skin_) {
        // The hero was merged or sold meanwhile: the drop would place another one.
        DragItem::On(face)->Cancel();
        skin_ = skin;
        heroBackPackUI->HasLeft(slot_);
        face.SetActive(skin != PlayerInGameVO::empty_place);
        if (skin != PlayerInGameVO::empty_place) {
            face->ShowCard(skin);
            FlyIn();
        }
    }
    if (skin != PlayerInGameVO::empty_place) face->marks->Show(skin, false);
    ShowMerge();
}

void HeroBackPackItem::ShowMerge() const {
    const bool is_leaving = heroBackPackUI->IsLeaving(slot_) || OwnPlayer::Current().IsTaken(slot_);
    level_up_button.SetActive(OwnPlayer::MergesWith(skin_) != -1 && !is_leaving);
}

void HeroBackPackItem::FlyIn() {
    constexpr float seconds = 0.15f;
    const std::optional<Vec2> from = heroBackPackUI ? heroBackPackUI->TakeOrigin() : std::nullopt;
    if (!from || !face) return;
    Object().MoveToFront();  // of the other places
    engine::Area& area = *engine::Area::Of(face->Object());
    const float scale = area.ScreenRect().width / area.Size().x;
    area.SetShift((*from - area.ScreenRect().Center()) / scale);
    engine::PlayTween(engine::ChangeTo<&engine::Area::Shift, &engine::Area::SetShift>(area, Vec2(), seconds)
                          .Ease(engine::easing::InOutQuad));
}

void HeroBackPackItem::Press() {
    heroBackPackUI->LightPads(slot_);
}

void HeroBackPackItem::LevelUp() {
    SendMerge(slot_, OwnPlayer::MergesWith(skin_));
}

void HeroBackPackItem::Tap() {
    const BattleHud* hud = BattleHud::Current();
    if (hud && hud->equipShareUI.Active()) {
        Mates::ShareHero(slot_);
        return;
    }
    ShowDetails();
}

void HeroBackPackItem::ShowDetails() {
    const BattleHud* hud = BattleHud::Current();
    if (hud && TutorialGates::Instance().isCanBackPack_ClickInfo)
        hud->ShowHeroDetail(skin_, ShopOperationOpenType::hero_backpack, slot_);
}

void HeroBackPackItem::Over(Vec2 point) {
    PlacedHero::ClearWay();
    heroBackPackUI->ShowDrag(skin_, slot_, BattleBoard::At(point));
}

void HeroBackPackItem::Drop(Vec2 point) {
    const BoardPoint board = BattleBoard::At(point);
    if (SellBin::IsCanSell(board)) {
        if (SendCommand(command::sell_hero_from_backpack, slot_)) heroBackPackUI->LetGo(slot_);
    } else if (IsOnShares(board)) {
        Mates::ShareHero(slot_);
    } else if (IsOnSkill(board)) {
        PlayerSkillSlot::UseOn(slot_);
    } else if (board.pad) {
        BenchPads::Place(slot_, board.pad->index);
        if (PlacingView::Instance().IsAwaiting()) heroBackPackUI->LetGo(slot_);
    }
}

void HeroBackPackItem::EndDrag() {
    heroBackPackUI->EndDrag();
    ShowMerge();
}

// ---- all of them

void HeroBackPackUI::Refresh(const PlayerInGameVO& me) {
    const auto bench = me.hero_backpack.GetReadOnlyArray();
    for (int32_t slot = 0; slot < static_cast<int32_t>(heroBackPackItems.size()); ++slot) {
        heroBackPackItems[static_cast<size_t>(slot)]->SetData(
            slot < bench.Count() ? bench[slot] : PlayerInGameVO::empty_place, slot);
    }
    const bool merges = SettingManager::Instance().Is(Option::is_card_auto_level_up);
    if (merges && TutorialGates::Instance().auto_merge) CheckIsAutoCardLevelUp(me);
}

void HeroBackPackUI::CheckIsAutoCardLevelUp(const PlayerInGameVO& me) {
    constexpr int32_t patience = 30;  // frames, for an answer that doesn't come
    const auto bench = me.hero_backpack.GetReadOnlyArray();
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    if (BattleSyncFrameManager::Instance().IsChaseFrame() || ReplayUI::IsWatching()) return;
    if (now < merge_again_at_ &&
        std::equal(bench.begin(), bench.end(), merged_from_.begin(), merged_from_.end()))
        return;
    for (int32_t slot = 0; slot < bench.Count(); ++slot) {
        for (const int32_t hero : me.heroInBattleSMID.GetReadOnlyArray()) {
            if (!OwnPlayer::Merges(hero, bench[slot]) || !SendMerge(slot, hero)) continue;
            merged_from_.assign(bench.begin(), bench.end());
            merge_again_at_ = now + patience;
            return;
        }
    }
}

void HeroBackPackUI::LightPads(int32_t slot) {
    constexpr float after_a_tap = 1.2f;
    Placed(-1, slot).LightPads();
    ShowLimit(heroBackPackItems[static_cast<size_t>(slot)]->face->Skin());
    LeadToPlan(*heroBackPackItems[static_cast<size_t>(slot)]->face);
    lit_seconds_ = after_a_tap;
}

// Points to the pad that the line-up has for this hero, unless he stands there already.
void HeroBackPackUI::LeadToPlan(const BattleHeroFace& face) const {
    const BattleField::Pad* planned = BenchPads::Planned(face.Skin());
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    if (!planned || !players) return;
    const engine::Shared<BasicHero> there =
        BasicHeroManager::Instance().GetHero(players->GetHeroInBattleSMID(planned->index));
    if (there && HeroUtils::HasSameHeroInBattle(there->hero_original_id, face.Skin())) return;
    const Vec2 card = engine::Area::Of(face.Object())->ScreenRect().Center();
    if (const std::optional<engine::Vec3> below = BattleField::Instance().Ground(card))
        EVENT_DEFINE::ARROWGUIDE_START_POS.Raise(*below, planned->place);
}

void HeroBackPackUI::OnStep() {
    OwnPlayerView::OnStep();
    if (!OwnPlayer::Current().AwaitsBattle())
        leaving_seconds_ -= static_cast<float>(engine::Runtime::Current().Clock().delta);
    if (leaving_ != -1 && leaving_seconds_ <= 0) {  // the battle has refused it
        HasLeft(leaving_);
        if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
    }
    if (lit_seconds_ <= 0 || DragItem::IsDragging()) return;
    lit_seconds_ -= static_cast<float>(engine::Runtime::Current().Clock().delta);
    if (lit_seconds_ > 0) return;
    ShowLimit(-1);
    PlacingView::Instance().Clear();
    EVENT_DEFINE::ARROWGUIDE_STOP.Raise();
}

void HeroBackPackUI::ShowDrag(int32_t skin, int32_t slot, const BoardPoint& point) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(skin);
    if (!me || !hero) return;
    if (const BattleHud* hud = BattleHud::Current()) hud->rubbish_gob->Open(HeroPrices::Sale(*me, *hero, 1));
    ShowLimit(skin);
    EVENT_DEFINE::GUIDE_SHOW_STATE.Raise(false);
    EVENT_DEFINE::TUTORIAL_SET_ARROW_MOVEPOS.Raise({}, false);
    const bool is_on_field = Placed(skin, slot).Show(point);
    if (is_on_field) EVENT_DEFINE::ARROWGUIDE_SET_START_POS.Raise(*point.ground);
    const bool is_on_skill = IsOnSkill(point);
    ShowSkillTaking(is_on_skill);
    const bool is_given_away = SellBin::IsCanSell(point) || IsOnShares(point) || is_on_skill;
    const Widget<BattleHeroFace> face = heroBackPackItems[static_cast<size_t>(slot)]->face;
    engine::Area::Of(face->Object())->SetOpacity(is_on_field ? 0.0f : is_given_away ? 0.35f : 1.0f);
}

void HeroBackPackUI::EndDrag() {
    if (const BattleHud* hud = BattleHud::Current()) hud->rubbish_gob->Close();
    ShowSkillTaking(false);
    ShowLimit(-1);
    lit_seconds_ = 0;
    PlacedHero::Hide();
    EVENT_DEFINE::GUIDE_SHOW_STATE.Raise(true);
    EVENT_DEFINE::TUTORIAL_SET_ARROW_MOVEPOS.Raise({}, true);
    EVENT_DEFINE::ARROWGUIDE_STOP.Raise();
    ShowFaces();
}

void HeroBackPackUI::LetGo(int32_t slot) {
    constexpr float patience = 0.4f;
    leaving_ = slot;
    leaving_seconds_ = patience;
}

void HeroBackPackUI::HasLeft(int32_t slot) {
    if (slot != leaving_) return;
    leaving_ = -1;
    ShowFaces();
}

void HeroBackPackUI::ShowFaces() {
    for (int32_t slot = 0; slot < static_cast<int32_t>(heroBackPackItems.size()); ++slot) {
        const auto& item = heroBackPackItems[static_cast<size_t>(slot)];
        if (item && item->face) engine::Area::Of(item->face->Object())->SetOpacity(slot == leaving_ ? 0 : 1);
    }
}

void HeroBackPackUI::ShowLimit(int32_t skin) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const HeroDataVO* hero =
        skin == PlayerInGameVO::empty_place ? nullptr : HeroConfigManager::Instance().GetHeroData(skin);
    const bool is_shown = me && hero && me->population < hero->population;
    if (std::exchange(is_limit_shown_, is_shown) != is_shown)
        EVENT_DEFINE::POPULATION_SHOW_LIMIT.Raise(is_shown);
}

}  // namespace game
