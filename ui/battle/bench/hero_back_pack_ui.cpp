#include "ui/battle/bench/hero_back_pack_ui.h"

#include <string>
#include <vector>

#include "app/services/sound_play_manager.h"
#include "app/text/game_utils.h"
#include "battle/commands/heroes/hero_prices.h"
#include "battle/players/player_in_game_manager.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/base/drag_item.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/field/placing_view.h"
#include "ui/battle/field/range_markers.h"
#include "ui/battle/hud/battle_board.h"
#include "ui/battle/hud/own_player.h"

namespace game {

using engine::Vec2;
using Code = FrameSyncActionType;

FIELDS(HeroBackPackItem, heroBackPackUI, face, level_up_button);
FIELDS(HeroBackPackUI, heroBackPackItems, Hidden(In(rubbish_gob, sell_gold)));

namespace {

constexpr int32_t placed_sound = 310, merged_sound = 305, sold_sound = 307;
constexpr int32_t lifted_sound = 308;  // and the one after it

// Whether it lies on the hero whom this card makes stronger.
bool IsOnPartner(const BoardPoint& point, int32_t skin) {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    const int32_t partner = OwnPlayer::MergesWith(skin);
    return players && point.pad && partner != -1 && players->GetHeroInBattleSMID(point.pad->index) == partner;
}

// Whether the hero may stand there. Asked at a drop it tells the player why not.
bool CanPlace(int32_t slot, const BattleField::Pad& pad, bool is_show_tips) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    return me && players && players->IsCanGotoBattle(me->session_id, slot, pad.index, is_show_tips);
}

}  // namespace

// ---- a card

void HeroBackPackItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(level_up_button, Bind<&HeroBackPackItem::LevelUp>(this));
    face->tapped = Bind<&HeroBackPackItem::Tap>(this);
    if (face && face->hero_item_button) {
        auto& press = face->hero_item_button->Object().GetOrAdd<engine::PointerListener>().On(
            engine::PointerStep::Press);
        press.Remove(Bind<&HeroBackPackItem::Press>(this));
        press.Add(Bind<&HeroBackPackItem::Press>(this));
    }
    const Widget<DragItem> drag = DragItem::On(face);
    drag->OnOver = Bind<&HeroBackPackItem::Over>(this);
    drag->OnDrop = Bind<&HeroBackPackItem::Drop>(this);
    drag->OnEnd = Bind<&HeroBackPackItem::EndDrag>(this);
}

void HeroBackPackItem::SetData(int32_t skin, int32_t slot) {
    slot_ = slot;
    if (skin != skin_) {
        // Merged or sold meanwhile: the drop would place another one.
        DragItem::On(face)->Cancel();
        skin_ = skin;
        face.SetActive(skin != PlayerInGameVO::empty_place);
        if (skin != PlayerInGameVO::empty_place) {
            face->ShowCard(skin);
            FlyIn();
        }
    }
    level_up_button.SetActive(OwnPlayer::MergesWith(skin) != -1);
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

void HeroBackPackItem::Press(const engine::PointerEvent&) {
    heroBackPackUI->LightPads(slot_);
}

void HeroBackPackItem::LevelUp() {
    if (!SendMerge(slot_, OwnPlayer::MergesWith(skin_))) return;
    SoundPlayManager::Instance().PlayFunctionSound(merged_sound);
}

void HeroBackPackItem::Tap() {
    if (OwnPlayer::MergesWith(skin_) != -1) return LevelUp();
    UIUtils::ShowTip("BATTLE_DRAG_HERO");
}

void HeroBackPackItem::Over(Vec2 point) {
    level_up_button.SetActive(false);
    heroBackPackUI->ShowDrag(skin_, slot_, BattleBoard::At(point));
}

void HeroBackPackItem::Drop(Vec2 point) {
    const BoardPoint board = BattleBoard::At(point);
    if (heroBackPackUI->IsOverBin(board)) {
        SoundPlayManager::Instance().PlayFunctionSound(sold_sound);
        SendCommand({static_cast<int32_t>(Code::sell_hero_from_backpack), slot_});
    } else if (IsOnPartner(board, skin_)) {
        LevelUp();
    } else if (board.pad && CanPlace(slot_, *board.pad, true)) {
        SoundPlayManager::Instance().PlayFunctionSound(placed_sound);
        SendCommand({static_cast<int32_t>(Code::shangzhen_from_backpack), slot_, board.pad->index});
    }
}

void HeroBackPackItem::EndDrag() {
    heroBackPackUI->EndDrag();
    level_up_button.SetActive(OwnPlayer::MergesWith(skin_) != -1);
}

// ---- all of them

void HeroBackPackUI::Refresh(const PlayerInGameVO& me) {
    const auto bench = me.hero_backpack.GetReadOnlyArray();
    for (int32_t slot = 0; slot < static_cast<int32_t>(heroBackPackItems.size()); ++slot) {
        heroBackPackItems[static_cast<size_t>(slot)]->SetData(
            slot < bench.Count() ? bench[slot] : PlayerInGameVO::empty_place, slot);
    }
}

void HeroBackPackUI::LightPads(int32_t slot) {
    constexpr float after_a_tap = 1.2f;
    std::vector<engine::Vec3> free_pads;
    for (const BattleField::Pad& pad : BattleField::Instance().Pads()) {
        if (CanPlace(slot, pad, false)) free_pads.push_back(pad.place);
    }
    PlacingView::Instance().LightPads(std::move(free_pads));
    lit_seconds_ = after_a_tap;
}

void HeroBackPackUI::OnStep() {
    OwnPlayerView::OnStep();
    if (lit_seconds_ <= 0 || DragItem::IsDragging()) return;
    lit_seconds_ -= static_cast<float>(engine::Runtime::Current().Clock().delta);
    if (lit_seconds_ <= 0) PlacingView::Instance().Clear();
}

void HeroBackPackUI::ShowDrag(int32_t skin, int32_t slot, const BoardPoint& point) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(skin);
    if (!me || !hero) return;
    ShowBin(HeroPrices::Sale(*me, *hero, 1));

    LightPads(slot);

    // On the field he is seen himself in place of his card, and on the bin what he brings.
    const Widget<BattleHeroFace> face = heroBackPackItems[static_cast<size_t>(slot)]->face;
    engine::Area::Of(face->Object())->SetOpacity(point.ground ? 0.0f : IsOverBin(point) ? 0.35f : 1.0f);
    if (!point.ground) {
        PlacingView::Instance().HideHero();
        RangeMarkers::Instance().Hide(RangeMarker::AttackRange);
        return;
    }
    const bool is_free = point.pad && CanPlace(slot, *point.pad, false);
    const bool is_allowed = is_free || IsOnPartner(point, skin);
    const engine::Vec3 place = is_free ? point.pad->place : *point.ground;
    PlacingView::Instance().ShowHero(skin, place);
    if (!std::exchange(is_hero_shown_, true))
        SoundPlayManager::Instance().PlayFunctionSound(lifted_sound + GameUtils::GetRandomValue({0, 1}, 0));
    RangeMarkers::Instance().Show(RangeMarker::AttackRange,
                                  {.place = place,
                                   .range = BattleField::Instance().ToWorld(
                                       hero->attack_range > 0 ? hero->attack_range : hero->skill_range),
                                   .is_allowed = is_allowed});
}

void HeroBackPackUI::EndDrag() {
    HideBin();
    is_hero_shown_ = false;
    lit_seconds_ = 0;
    PlacingView::Instance().Clear();
    RangeMarkers::Instance().Hide(RangeMarker::AttackRange);
    for (const auto& item : heroBackPackItems) {
        if (item && item->face) engine::Area::Of(item->face->Object())->SetOpacity(1);
    }
}

void HeroBackPackUI::ShowBin(int32_t gold) {
    rubbish_gob.SetActive(true);
    sell_gold->SetValue(engine::Concat('+', gold));
}

bool HeroBackPackUI::IsOverBin(const BoardPoint& point) const {
    return point.IsOn(rubbish_gob);
}

}  // namespace game
