#include "ui/battle/bench/bench_battle_ui.h"

#include <algorithm>
#include <span>
#include <utility>

#include "app/battles/kept_line_ups.h"
#include "app/game.h"
#include "app/services/sound_play_manager.h"
#include "battle/commands/heroes/hero_place_commands.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/base_defence_data.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "config/constants/battle_notice.h"
#include "config/constants/sound_define.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/ui/look.h"
#include "ui/base/drag_item.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/bench/bench_tips_ui.h"
#include "ui/battle/bench/placing.h"
#include "ui/battle/chat/user_quick_chat_emoji_show_ui.h"
#include "ui/battle/equipment/equipment_button.h"
#include "ui/battle/heroes/battle_hero_face.h"
#include "ui/battle/hud/battle_board.h"
#include "ui/battle/hud/enemy_icon_ui.h"
#include "ui/battle/hud/hud_blocks.h"
#include "ui/battle/hud/hud_rules.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/hud/slide_bar.h"
#include "ui/battle/shops/equip_and_soul_shop_ui.h"
#include "ui/lists/card_row.h"

namespace game {

FIELDS(BenchHeroCard, face);
FIELDS(BenchList, In(bench_gob, cards_gob, btn_open_choose_color), In(more_gob, btn_left, btn_right),
       In(Hidden(obj_color), color_buttons));

void BenchBattleUI::ListFields(engine::FieldList& list) {
    BattleHud::ListFields(list);
    list.Add(NAMED_FIELDS(bench, benchTipsUI, In(hp_gob, blue_enemy_limit_bar, blue_enemy_limit_text),
                          Hidden(btn_speed_2), Hidden(btn_speed_1), btn_saved_heros_go_battle));
}

namespace {

bool CanPlace(int32_t skin, const BattleField::Pad& pad, bool is_show_tips) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    return me && players && players->IsCanGotoBattle(me->session_id, skin, pad.index, is_show_tips);
}

void Place(int32_t skin, const BattleField::Pad& pad) {
    SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_wujiangshangzhen);
    SendCommand(command::shangzhen_by_skin, skin, pad.index);
}

const BaseDefenceData* Defence() {
    return dynamic_cast<const BaseDefenceData*>(
        BaseGameDataInBattleManager::Of(BattleUserDBManager::Instance().userDB.current_game_mode));
}

}  // namespace

// ---- a card

void BenchHeroCard::OnShow() {
    BasicUIScreen::OnShow();
    face->held = Bind<&BenchHeroCard::OpenCardOperation>(this);
    const Widget<DragItem> drag = DragItem::On(face);
    drag->list_angle = 20;
    drag->OnOver = Bind<&BenchHeroCard::Over>(this);
    drag->OnDrop = Bind<&BenchHeroCard::Drop>(this);
    drag->OnEnd = Bind<&BenchHeroCard::EndDrag>(this);
}

void BenchHeroCard::SetData(int32_t skin) {
    if (std::exchange(skin_, skin) != skin) {
        DragItem::On(face)->Cancel();  // the drop would place another one
        face->ShowCard(skin);
    }
    face->marks->Show(skin, false);
}

void BenchHeroCard::OpenCardOperation() {
    if (const BattleHud* hud = BattleHud::Current()) hud->ShowHeroDetail(skin_, ShopOperationOpenType::pve);
}

void BenchHeroCard::Over(engine::Vec2 point) {
    PlacedHero::ClearWay();
    const BoardPoint board = BattleBoard::At(point);
    const PlacedHero placed(skin_, [&](const BattleField::Pad& pad) { return CanPlace(skin_, pad, false); });
    engine::Area::Of(face->Object())->SetOpacity(placed.Show(board) ? 0.0f : 1.0f);
}

void BenchHeroCard::Drop(engine::Vec2 point) {
    const BoardPoint board = BattleBoard::At(point);
    if (board.pad && CanPlace(skin_, *board.pad, true)) Place(skin_, *board.pad);
}

void BenchHeroCard::EndDrag() {
    PlacedHero::Hide();
    engine::Area::Of(face->Object())->SetOpacity(1);
}

// ---- all of them

void BenchList::OnShow() {
    constexpr int32_t page = 5;
    constexpr float card = 98;  // points
    if (!cards_ && cards_gob) {
        cards_ = MakeCardRow<PveHerosBasicListAdapter>(*cards_gob, card);
        // Beside the cards one sees the field.
        cards_->Object().Get<engine::ListView>()->SetBlocksTouches(false);
    }
    OwnPlayerView::OnShow();
    Listen(btn_left, [this] { ScrollBy(-page); });
    Listen(btn_right, [this] { ScrollBy(page); });
    Listen(btn_open_choose_color, [this] { obj_color.SetActive(!obj_color.Active()); });
    for (size_t i = 0; i < color_buttons.size(); ++i) {
        Listen(color_buttons[i], [this, color = static_cast<int32_t>(i) - 1] {
            if (color != color_) ChooseColor(color);
        });
    }
    ChooseColor(all);
}

void BenchList::OnStep() {
    OwnPlayerView::OnStep();
    more_gob.SetActive(bench_gob.Active() && cards_ && !cards_->Object().Get<engine::ListView>()->Fits());
}

void BenchList::ScrollBy(int32_t cards) {
    index_ = std::clamp(index_ + cards, 0, std::max(0, cards_->GetItemsCount() - 1));
    cards_->SmoothScrollTo(index_, 0.5f);
}

void BenchList::ChooseColor(int32_t color) {
    color_ = color;
    for (size_t i = 0; i < color_buttons.size(); ++i) {
        const bool is_chosen = static_cast<int32_t>(i) - 1 == color;
        color_buttons[i]->SetStyle(is_chosen ? Button::Style::Chosen : Button::Style::Row);
    }
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Fill(*me, Then::ToStart);
}

void BenchList::Refresh(const PlayerInGameVO& me) {
    Fill(me, Then::Stay);
}

// The rarer first, among those the later ones of the game.
void BenchList::Fill(const PlayerInGameVO& me, Then then) {
    const auto worth = [](int32_t skin) {
        const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(skin);
        return int64_t{FieldOf(hero, &HeroDataVO::colour)} * 1'000'000 +
               FieldOf(hero, &HeroDataVO::hero_config_id);
    };
    bool waits_anybody = false;
    std::vector<int32_t> skins;
    for (const int32_t skin : me.hero_backpack.GetReadOnlyArray()) {
        if (skin == PlayerInGameVO::empty_place) continue;
        waits_anybody = true;
        const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(skin);
        if (color_ == all || FieldOf(hero, &HeroDataVO::colour) == color_) skins.push_back(skin);
    }
    std::stable_sort(skins.begin(), skins.end(), [&](int32_t a, int32_t b) { return worth(a) > worth(b); });
    bench_gob.SetActive(waits_anybody);
    FillLater(
        cards_, [this, skins] { cards_->SetItems(skins); }, then);
}

// ---- the hud

const HudRules& BenchBattleUI::Rules() const {
    static constexpr HudRules rules{.population_command = {}, .has_population_of_waves = true};
    return rules;
}

void BenchBattleUI::OnShow() {
    BattleHud::OnShow();
    // In these modes heroes only wear what the player has given them before the battle.
    const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    if (IsMode(mode, ModeFamily::tower | ModeFamily::stone)) equipment_button.SetActive(false);
    // A world boss is a single wave that nobody has to hold out against: the damage done to him stands in the
    // place of the waves.
    is_boss_ = mode == GameMode::pve;
    is_announced_ = false;
    enemyIconUI.SetActive(!is_boss_);
    btn_saved_heros_go_battle.SetActive(is_boss_);
    if (is_boss_) {
        constexpr float until_ready = 1;  // seconds
        RestLineUp(until_ready);
    }
    const bool climbs_alone =
        IsMode(mode, ModeFamily::tower) && BattleUserDBManager::Instance().userDB.sites.size() < 2;
    if (is_boss_ || climbs_alone) {  // nobody would see what the player says
        userEmojiShowUI.SetActive(false);
        btn_emoji.SetActive(false);
    }
    economy.SetActive(IsMode(mode, ModeFamily::tower | ModeFamily::stone | ModeFamily::pve));
    has_tips_ = IsMode(mode, ModeFamily::tower | ModeFamily::stone | ModeFamily::story | ModeFamily::pve);
    benchTipsUI.SetActive(has_tips_);
    if (has_tips_) benchTipsUI->OpenFetter();  // which heroes belong together
    has_begun_ = false;
    Listen(btn_speed_2, engine::Callback<void()>([this] { SetSpeed(2); }));
    Listen(btn_speed_1, engine::Callback<void()>([this] { SetSpeed(1); }));
    Listen(btn_saved_heros_go_battle, Bind<&BenchBattleUI::SavedHerosGoBattleFromBackpack>(this));
}

void BenchBattleUI::OnBegin() {
    if (Defence()) OfferSpeed();
    if (is_boss_) {  // nobody joins any more
        bench.SetActive(false);
        btn_saved_heros_go_battle.SetActive(false);
    }
    if (has_tips_) benchTipsUI->OpenDamageTips();
}

void BenchBattleUI::SavedHerosGoBattleFromBackpack() {
    constexpr float on_their_way = 3;  // seconds
    RestLineUp(on_their_way);
    for (const D2D_CommondVO& command : BossLineUp()) SendCommand(command);
}

void BenchBattleUI::RestLineUp(float seconds) {
    btn_saved_heros_go_battle->SetInteractable(false);
    CallLater(seconds, [this] { btn_saved_heros_go_battle->SetInteractable(HasBossLineUp()); });
}

void BenchBattleUI::AnnounceBoss(int32_t frames) {
    constexpr int32_t ahead = 90;
    if (frames < 1 || frames > ahead || std::exchange(is_announced_, true)) return;
    ShowLive(EVENT_DEFINE::COMMON_ANI_TIPS(BattleUserDBManager::Instance().current_session_id.Get()),
             BattleNotice::first_enemies);
}

void BenchBattleUI::SetSpeed(int32_t speed) {
    BattleUserDBManager::Instance().game_speed = speed;
    LocalServerManager::Instance().SetFrameDelay(speed);
    OfferSpeed();
}

// Only a player who fights alone can speed a battle up: others would have to hurry, too.
void BenchBattleUI::OfferSpeed() const {
    if (const Game* game = Game::Instance(); game && !game->battle_server_ip_address.empty()) return;
    const bool is_fast = BattleUserDBManager::Instance().game_speed > 1;
    btn_speed_2.SetActive(!is_fast);
    btn_speed_1.SetActive(is_fast);
}

void BenchBattleUI::OnStep() {
    BattleHud::OnStep();
    const BaseGameDataInBattleManager* battle =
        BaseGameDataInBattleManager::Of(BattleUserDBManager::Instance().userDB.current_game_mode);
    if (!has_begun_ && battle && battle->IsFirstWaveKnown()) {
        has_begun_ = true;
        OnBegin();
    }
    if (is_boss_ && has_begun_ && battle)
        AnnounceBoss(battle->FirstWaveAt() - TimeUtils::GetCurrentTimeIndex());
    // Panels on the left open in the same place as these tips.
    benchTipsUI.SetActive(has_tips_ && !HasLeftPanel() && !HasBackpackOpen());
    const BaseDefenceData* defence = Defence();
    hp_gob.SetActive(defence);
    if (!defence) return;
    const int32_t hp = std::max(defence->current_blue_hp(), 0);
    const int32_t total = std::max(defence->blue_hp_total(), 1);
    const float share = static_cast<float>(hp) / static_cast<float>(total);
    hp_ == -1 ? blue_enemy_limit_bar->SetValue(share) : Follow(blue_enemy_limit_bar, share);
    if (std::exchange(hp_, hp) == hp) return;
    blue_enemy_limit_text->SetValue(engine::Concat(hp, '/', total));
    constexpr int32_t few = 4;  // a quarter
    const bool is_low = few * hp <= total;
    blue_enemy_limit_text->SetColor(is_low ? engine::look::bad : engine::look::text);
    if (is_low) {
        blue_enemy_limit_bar->SetColors(engine::Hex(0xff8a80), engine::look::bad);
    } else {
        blue_enemy_limit_bar->SetColors(engine::Hex(0x6bd694), engine::Hex(0x3f9f65));
    }
}

}  // namespace game
