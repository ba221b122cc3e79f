#include "ui/battle/perks/hykes_select_ui.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/services/sound_play_manager.h"
#include "app/text/text_of.h"
#include "battle/commands/perks_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/players/pvp_players.h"
#include "config/constants/sound_define.h"
#include "config/managers/battles/hykes_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/base/drag_item.h"
#include "ui/battle/heroes/card_stack.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/frame_countdown.h"
#include "ui/battle/hud/own_player.h"

namespace game {

using engine::Concat;
using Offer = tolvi::FixedArray<int32_t>;

FIELDS(HykesSelectItem, selectUI, choose_button, icon, name_text, desc_text);
FIELDS(HykesSelectUI, In(bg_gob, title_text, time_text, close_button, In(scroll, In(items_gob, hykes_items)),
                         choose_button));
FIELDS(HykesSelectButton, In(open_button, time_text));

struct OfferKind {
    std::string_view title, button;  // keys of texts
    CommandCode<void(int32_t)> command;
    bool is_perk;  // told to the battle by its id, else by its place; only perks are celebrated
    Offer (*offer)();
    int32_t (*until)();  // frame
    struct About {
        std::string icon, name, desc;
    };
    About (*about)(int32_t id);
};

namespace {

constexpr int32_t offered_sound = SOUND_DEFINE::function_tanchutianshencifu,
                  chosen_sound = SOUND_DEFINE::function_xuanzecifu;

const PvpPlayerInGameVO* Duellist() {
    return dynamic_cast<const PvpPlayerInGameVO*>(OwnPlayer::Vo());
}

OfferKind::About AboutPerk(int32_t id) {
    const HykesDataVO* perk = HykesConfigManager::Instance().GetHykesDataVODyId(id);
    return perk ? OfferKind::About{perk->icon, TextOf(perk->name), TextOf(perk->desc)} : OfferKind::About();
}

// How much the reward brings of each currency.
std::string AmountsOf(const FinalShopVO& reward) {
    std::string text;
    for (size_t i = 0; i < reward.number.size(); ++i) {
        const std::string amount = Concat(ItemAt(reward.args, static_cast<int32_t>(i)));
        text +=
            (text.empty() ? "" : "  ") + TextOf(Concat("FINAL_REWARD_MONEY_", reward.number[i]), {amount});
    }
    return text;
}

OfferKind::About AboutReward(int32_t id) {
    static constexpr struct {
        std::string_view icon, name, desc;  // without one: money
    } types[] = {{"reward/cash", "FINAL_REWARD_MONEY", ""},
                 {"reward/locked-chest", "FINAL_REWARD_EQUIPMENT", "FINAL_REWARD_EQUIPMENT_DESC"},
                 {"reward/sparkles", "FINAL_REWARD_PERK", "FINAL_REWARD_PERK_DESC"}};
    const FinalShopVO* reward = id > 0 ? ShopConfigManager::Instance().GetFinalShopVO(id) : nullptr;
    const auto type = static_cast<size_t>(FieldOf(reward, &FinalShopVO::type));
    if (!reward || type >= std::size(types)) return {};
    const auto& [icon, name, desc] = types[type];
    return {std::string(icon), TextOf(name),
            desc.empty() ? AmountsOf(*reward) : TextOf(desc, {Concat(ItemAt(reward->args, 0))})};
}

const OfferKind offer_kinds[] = {
    {"PERK_CHOOSE", "PERK_OFFER", command::hykes_select, true,
     [] {
         return HykesInGameManager::Instance().GetCurrentSelectingHykes(
             BattleUserDBManager::Instance().current_session_id);
     },
     [] { return HykesInGameManager::Instance().ChooseUntil(); }, AboutPerk},
    {"FINAL_REWARD_CHOOSE", "FINAL_REWARD_OFFER", command::final_reward_select, false,
     [] {
         const PvpPlayerInGameVO* me = Duellist();
         return me ? me->final_reward_id_list.GetReadOnlyArray() : Offer();
     },
     [] {
         const PvpPlayerInGameVO* me = Duellist();
         return me ? me->final_reward_until.Get() : 0;
     },
     AboutReward},
};

}  // namespace

// ---- one of them

void HykesSelectItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, Bind<&HykesSelectItem::Choose>(this));
}

void HykesSelectItem::SetData(const OfferKind& kind, int32_t id, int32_t place) {
    place_ = place;
    const OfferKind::About about = kind.about(id);
    Object().SetActive(!about.name.empty());
    // Without art, the last word of the address names an icon.
    SetAddressableRawImage(icon, about.icon,
                           {about.icon.substr(about.icon.rfind('/') + 1), engine::look::gold});
    name_text->SetValue(about.name);
    desc_text->SetValue(about.desc);
}

void HykesSelectItem::Choose() {
    selectUI->OnSelectHykes(place_);
}

// ---- all of them

void HykesSelectUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&HykesSelectUI::Close>(this));
    Listen(choose_button, Bind<&HykesSelectUI::OnChooseBtnClick>(this));
}

void HykesSelectUI::OnHide() {
    BasicUIScreen::OnHide();
    ForgetTaking();
}

// A choice counts when its animation ends; one that is cut short is forgotten.
void HykesSelectUI::ForgetTaking() {
    engine::StopTween(std::exchange(taking_, 0));
    for (const auto& item : hykes_items) item->Object().SetLocalScale({1, 1, 1});
}

void HykesSelectUI::Open(const Offer& hykes_list) {
    Open(offer_kinds[0], hykes_list);
}

void HykesSelectUI::Open(const OfferKind& kind, const Offer& offer) {
    Object().SetActive(true);
    ForgetTaking();
    kind_ = &kind;
    offer_ = offer;
    chosen_ = -1;
    scroll->SetOffset({});
    title_text->SetValue(TextOf(kind.title));
    FrameCountdown::On(time_text)->Until(kind.until());
    Draw();
    if (kind.is_perk) SoundPlayManager::Instance().PlayFunctionSound(offered_sound);
}

void HykesSelectUI::OnSelectHykes(int32_t place) {
    if (IsTaking()) return;
    chosen_ = place;
    Draw();
}

void HykesSelectUI::Draw() {
    int32_t place = 0;
    for (const auto& item : hykes_items) {
        const bool is_there = place < offer_.Count();
        item.SetActive(is_there);
        if (is_there) item->SetData(*kind_, offer_[place], place);
        item->choose_button->SetStyle(place == chosen_ ? Button::Style::Chosen : Button::Style::Quiet);
        engine::Area::Of(item->Object())->SetOpacity(IsTaking() && place != chosen_ ? 0.35f : 1);
        ++place;
    }
    choose_button->SetInteractable(chosen_ != -1 && !IsTaking());
    close_button->SetInteractable(!IsTaking());
    constexpr float below_title = 62, width = 352, item = 72, gap = 8;
    constexpr float beside = 8;  // for the line that tells of more
    const float all = item * static_cast<float>(offer_.Count()) - gap;
    if (items_gob) engine::Area::Of(*items_gob)->SetLayout(engine::AreaLayout::At(0, 0, width, all));
    if (scroll) engine::Area::Of(scroll->Object())->SetSize({width + beside, std::min(all, item * 5 - gap)});
    StackInCard(bg_gob, below_title, {scroll, choose_button});
}

void HykesSelectUI::OnChooseBtnClick() {
    if (!kind_ || chosen_ < 0 || chosen_ >= offer_.Count() || IsTaking()) return;
    if (!kind_->is_perk) return Take();
    constexpr float swells = 0.12f, settles = 0.2f;
    SceneObject& card = hykes_items[static_cast<size_t>(chosen_)]->Object();
    taking_ = engine::PlayTween(
        engine::InTurn({engine::ScaleTo(card, {1.06f, 1.06f, 1}, swells).Ease(engine::easing::OutQuad),
                        engine::ScaleTo(card, {1, 1, 1}, settles).Ease(engine::easing::InOutQuad)})
            .WhenDone(Bind<&HykesSelectUI::Take>(this)));
    SoundPlayManager::Instance().PlayFunctionSound(chosen_sound);
    Draw();
}

void HykesSelectUI::Take() {
    const int32_t named = kind_->is_perk ? offer_[chosen_] : chosen_;
    taking_ = 0;
    if (SendCommand(kind_->command, named)) return Close();
    Draw();
}

// ---- the button

void HykesSelectButton::OnShow() {
    BasicUIScreen::OnShow();
    Listen(open_button, Bind<&HykesSelectButton::HykesSelectBtnClick>(this));
}

void HykesSelectButton::OnStep() {
    BattleHud* hud = BattleHud::Current();
    // Somebody who is being put onto the field comes first.
    if (!hud || DragItem::IsDragging()) return;
    const OfferKind* open = nullptr;
    Offer offer;
    for (const OfferKind& kind : offer_kinds) {
        if (offer = kind.offer(); offer.Count() == 0) continue;
        open = &kind;
        break;
    }
    if (open != kind_ || !offer.IsSame(offer_)) {
        kind_ = open;
        offer_ = offer;
        if (open) {
            open_button->SetLabel(TextOf(open->button));
            FrameCountdown::On(time_text)->Until(open->until());
            HykesSelectBtnClick();
        } else {
            hud->hykesSelectUI->Close();
        }
    }
    open_button.SetActive(open && !hud->hykesSelectUI.Active());
}

void HykesSelectButton::HykesSelectBtnClick() {
    BattleHud* hud = BattleHud::Current();
    if (hud && kind_) hud->hykesSelectUI->Open(*kind_, offer_);
}

}  // namespace game
