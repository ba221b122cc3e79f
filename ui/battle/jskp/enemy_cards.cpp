#include "ui/battle/jskp/enemy_cards.h"

#include <algorithm>
#include <array>
#include <string>
#include <utility>
#include <vector>

#include "app/services/sound_play_manager.h"
#include "app/text/text_of.h"
#include "battle/commands/heroes/hero_place_commands.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/jskp/jskp_waves.h"
#include "config/constants/sound_define.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "engine/render/world/camera.h"
#include "engine/templates/picture_loader.h"
#include "engine/ui/look.h"
#include "ui/base/drag_item.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/field/placing_view.h"
#include "ui/battle/hud/battle_board.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/jskp/door_items.h"

namespace game {

FIELDS(JSKPEnemyBackPackItem, In(parent, color_box, icon, name_text, txt_count, cost));
FIELDS(JSKPEnemyBackPackUI, card_template, txt_lock);

namespace {

constexpr std::array colours = {engine::Hex(0xeef4fb), engine::Hex(0x8ec5ff), engine::Hex(0xffb35c)};

struct Lane {
    int32_t index;
    engine::Vec3 gate;
    bool has_room;  // nobody waits there yet
};

// How far a pixel is from a gate: from the line between its foot and its sign, in lengths of that line.
float AwayFrom(engine::Vec3 gate, engine::Vec2 pixel, const engine::Camera& camera) {
    const engine::Vec2 foot = camera.ToScreen(gate).XY();
    const engine::Vec2 line = camera.ToScreen(SignOfGate(gate)).XY() - foot;
    const float part = std::clamp(Dot(pixel - foot, line) / Dot(line, line), 0.0f, 1.0f);
    return Distance(pixel, foot + line * part) / Length(line);
}

// Whether others are on their way to this lane. It has room for one group, and the next would be lost.
bool IsAwaited(int32_t lane) {
    const auto* leader = dynamic_cast<const JSKPPlayerInGameVO*>(OwnPlayer::Vo());
    return leader &&
           std::ranges::any_of(leader->enemy_backpack.GetReadOnlyArray(), [&](const EnemyCard& card) {
               return OwnPlayer::Current().IsOnItsWay(
                   command::jskp_shangzhen_enemy_from_enemy_backpack(card.smid, lane));
           });
}

// The lane whose gate, or the sign above it, is under this pixel. There is none behind the hand, to which
// cards come back.
std::optional<Lane> CheckDoorUICollision(engine::Vec2 point, const SceneObject& hand) {
    constexpr float around = 0.7f;
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera || engine::Area::Of(hand)->ContainsScreenPoint(point) ||
        !BattleBoard::WidgetsAt(point).empty())
        return std::nullopt;
    const auto waiting = JSKPMakeEnemyManager::Instance().waiting_enemies.Get();
    std::optional<Lane> nearest;
    float least = around;
    for (int32_t lane = 0; lane < static_cast<int32_t>(waiting->size()); ++lane) {
        const std::optional<engine::Vec3> gate = GateOfLane(lane);
        const float away = gate ? AwayFrom(*gate, point, *camera) : around;
        if (away >= least) continue;
        least = away;
        nearest = {lane, *gate, ItemAt(*waiting, lane).empty() && !IsAwaited(lane)};
    }
    return nearest;
}

// The player's level from which monsters of this colour come, counted from 1; 0 when they never do.
int32_t LevelOfColour(size_t colour) {
    const BattleConfigManager& config = BattleConfigManager::Instance();
    for (int32_t level = 0; level <= config.GetPopulationMaxLevel(); ++level) {
        const PopulationShop* shop = config.GetPopulationShopDataByLevel(level);
        if (shop && colour < shop->hero_step.size() && shop->hero_step[colour] > 0) return level + 1;
    }
    return 0;
}

}  // namespace

void ShowMonster(const std::string& enemy_id, const Widget<Picture>& icon, const Widget<Text>& name_text,
                 const Widget<QualityFrame>& color_box) {
    const JSKPEnemyBattleVO* monster = JSKPBattleConfigManager::Instance().GetBattleEnemyVO(enemy_id);
    const EnemyVO* enemy = BattleConfigManager::Instance().FindEnemy(enemy_id);
    if (!monster || !enemy) return;
    const EnemyPrefabVO* look = EnemyConfigManager::Instance().GetEnemyPrefabVO(enemy->prefab);
    ShowAsset(icon, FieldOf(look, &EnemyPrefabVO::enemy_icon));
    name_text->SetValue(TextOf(FieldOf(look, &EnemyPrefabVO::name)));
    const auto colour =
        static_cast<size_t>(std::clamp(monster->color, 0, static_cast<int32_t>(colours.size()) - 1));
    name_text->SetColor(colours[colour]);
    color_box->SetColor(colours[colour]);
}

void JSKPEnemyBackPackItem::OnShow() {
    BasicUIScreen::OnShow();
    const Widget<DragItem> drag = DragItem::On(parent);
    drag->MayLift = Bind<&JSKPEnemyBackPackItem::IsInPlace>(this);
    drag->OnOver = Bind<&JSKPEnemyBackPackItem::Over>(this);
    drag->OnDrop = Bind<&JSKPEnemyBackPackItem::Drop>(this);
    drag->OnEnd = Bind<&JSKPEnemyBackPackItem::EndDrag>(this);
    auto& touches = parent->GetOrAdd<engine::PointerListener>();
    const auto show_gates = Bind<&JSKPEnemyBackPackItem::ShowGates>(this);
    for (const engine::PointerStep step : {engine::PointerStep::Press, engine::PointerStep::Release}) {
        touches.On(step).Add(show_gates);
        WhenItEnds([&touches, step, show_gates] { touches.On(step).Remove(show_gates); });
    }
    WhenItEnds([this] {  // no release comes any more
        if (std::exchange(shows_gates_, false)) EVENT_DEFINE::JSKP_SHOW_DOOR_EFFECT.Raise(false);
    });
}

void JSKPEnemyBackPackItem::SetData(const EnemyCard& card) {
    const JSKPEnemyBattleVO* monster = JSKPBattleConfigManager::Instance().GetBattleEnemyVO(card.enemy_id);
    if (!monster) return;
    cost->Set({BattleCurrencyType::gold, monster->cost});  // whether it can be paid changes all the time
    if (card == card_) return;
    DragItem::On(parent)->Cancel();  // the drop would send others
    if (std::exchange(shows_gates_, false)) EVENT_DEFINE::JSKP_SHOW_DOOR_EFFECT.Raise(false);
    card_ = card;
    ShowMonster(card.enemy_id, icon, name_text, color_box);
    txt_count->SetValue(std::to_string(monster->count));
}

float JSKPEnemyBackPackItem::Way() const {
    return Attached() ? engine::Area::Of(Object())->Shift().x : 0;
}

void JSKPEnemyBackPackItem::PlayEnterAnimation(float way) {
    constexpr float speed = 400;  // points a second
    if (way == Way()) return;     // on it already, or there
    engine::Area& area = *engine::Area::Of(Object());
    engine::StopTweensOf(area);
    area.SetShift({way, 0});
    engine::PlayTween(
        engine::ChangeTo<&engine::Area::Shift, &engine::Area::SetShift>(area, engine::Vec2(), way / speed));
}

// While the card is held.
void JSKPEnemyBackPackItem::ShowGates(const engine::PointerEvent& event) {
    shows_gates_ = event.step == engine::PointerStep::Press && IsInPlace();
    EVENT_DEFINE::JSKP_SHOW_DOOR_EFFECT.Raise(shows_gates_);
}

void JSKPEnemyBackPackItem::Over(engine::Vec2 point) {
    const std::optional<Lane> lane = CheckDoorUICollision(point, *Object().Parent());
    PlacingView::Instance().LightPads(lane ? std::vector{lane->gate} : std::vector<engine::Vec3>());
}

void JSKPEnemyBackPackItem::Drop(engine::Vec2 point) {
    const std::optional<Lane> lane = CheckDoorUICollision(point, *Object().Parent());
    if (!lane) return;  // back to the others
    const JSKPEnemyBattleVO* monster = JSKPBattleConfigManager::Instance().GetBattleEnemyVO(card_.enemy_id);
    if (!monster || !OwnPlayer::CanPay({BattleCurrencyType::gold, monster->cost})) return;
    if (!lane->has_room) return UIUtils::ShowTip("SYSTEM_TIPS_1652");
    if (SendCommand(command::jskp_shangzhen_enemy_from_enemy_backpack, card_.smid, lane->index))
        SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_wujiangshangzhen);
}

void JSKPEnemyBackPackItem::EndDrag() {
    EVENT_DEFINE::JSKP_SHOW_DOOR_EFFECT.Raise(false);
    PlacingView::Instance().Clear();
}

std::vector<float> JSKPEnemyBackPackUI::WaysTo(const tolvi::FixedArray<EnemyCard>& hand) const {
    constexpr float width = 102;  // with the gap
    std::vector<float> ways;
    for (int32_t place = 0; place < hand.Count(); ++place) {
        const auto before = std::ranges::find(shown_, hand[place]);
        const auto from = static_cast<int32_t>(before - shown_.begin());
        const bool is_new = before == shown_.end();
        const int32_t places = (is_new ? JSKPPlayerInGameVO::most_enemy_cards - 1 : from) - place;
        ways.push_back((is_new ? 0 : cards_[from]->Way()) + width * static_cast<float>(places));
    }
    return ways;
}

void JSKPEnemyBackPackUI::Refresh(const PlayerInGameVO& me) {
    const auto* leader = dynamic_cast<const JSKPPlayerInGameVO*>(&me);
    if (!leader) return;
    const auto hand = leader->enemy_backpack.GetReadOnlyArray();
    const std::vector<float> ways = WaysTo(hand);
    cards_.Show(card_template, hand, [&](JSKPEnemyBackPackItem& item, const EnemyCard& card, int place) {
        item.SetData(card);
        item.PlayEnterAnimation(ways[static_cast<size_t>(place)]);
    });
    shown_.assign(hand.begin(), hand.end());
    constexpr const char* keys[] = {"SYSTEM_TIPS_1653", "SYSTEM_TIPS_1654"};
    const int32_t level = me.population_level() + 1;
    for (size_t colour = 1; colour < colours.size(); ++colour) {
        const int32_t begins = LevelOfColour(colour);
        if (level < begins) return txt_lock->SetValue(TextOf(keys[colour - 1], {std::to_string(begins)}));
    }
    txt_lock->SetValue(TextOf("SYSTEM_TIPS_1674"));
}

}  // namespace game
