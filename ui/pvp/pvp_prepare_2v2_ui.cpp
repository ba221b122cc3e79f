#include "ui/pvp/pvp_prepare_2v2_ui.h"

#include <algorithm>
#include <string>

#include "app/states/state_events.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/question.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/labels.h"
#include "app/text/text_of.h"
#include "app/text/time_texts.h"
#include "config/managers/items/item_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lobby/event_config_managers.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/painted_picture.h"
#include "engine/templates/picture_loader.h"
#include "net/messages/items.h"
#include "net/messages/pvp.h"
#include "ui/base/countdown.h"
#include "ui/base/ui_utils.h"
#include "ui/pvp/pvp_events.h"
#include "ui/rewards/resource_icon.h"
#include "ui/tips/help_tip_ui.h"

namespace game {

FIELDS(Pvp2v2RewardItem, win_num_text, win_bar, last_win_bar, reward_icon, reward_num_text, received_gob,
       receive_button);
FIELDS(Pvp2v2EnterUI, banner_gob, win_num_text, lose_gobs, rewardListAdapter, heroListAdapter, join_button,
       In(ticket_gob, ticket_text, ticket_num_text), free_text, match_button, countdown_button,
       countdown_text, team_room_button);
FIELDS(PvpPrepare2v2UI, enterUI, close_button, help_button, roomUI);

namespace {

constexpr int32_t ticket = 21;  // its number among the things on sale

const ExchangeConfigVo* TicketOffer() {
    return ShopConfigManager::Instance().GetExchangeConfig(ticket);
}
// He may have one already, if he has left the page or lost the connection before it could begin a run.
bool HasTicket() {
    const ExchangeConfigVo* offer = TicketOffer();
    return offer && !offer->reward_item.Empty() && Store<Backpack>().ItemIsEnough(offer->reward_item);
}
// What the next run costs him.
std::string TicketText() {
    const ExchangeConfigVo* offer = TicketOffer();
    const ResourceCountVO* price = offer && !HasTicket() ? RowAt(offer->cost_resource, 0) : nullptr;
    return price ? TextOf("PVP_2V2_TICKET_PRICE",
                          {GameUtils::GetFullValue(price->count), Labels::GetReourcesName(price->type)})
                 : TextOf("PVP_2V2_TICKET");
}

}  // namespace

// ---- what a run brings

void Pvp2v2RewardItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(receive_button,
           [this] { Server::Send(C2S_MESSAGE_TYPE::PVP_2V2_RECEIVE_AWARD, {.int_value = cur_index_}); });
}

void Pvp2v2RewardItem::SetData(int32_t index, int32_t win_num, int32_t last_win_num, bool is_received) {
    const PVP2V2AwardVO* award = EventConfigManager::Instance().GetPVP2v2RewardInfoVo(index);
    cur_index_ = index;
    win_num_text->SetValue(TextOf("SYSTEM_TIPS_1015", {std::to_string(index)}));
    const bool is_reached = win_num >= index, was_reached = last_win_num >= index;
    received_gob.SetActive(is_received);
    receive_button.SetActive(!is_received && (is_reached || was_reached));
    // After an earlier run, its bar stays below that of the new one.
    const bool has_last = last_win_num != 0;
    win_bar.SetActive(has_last);
    win_bar->SetValue(has_last && is_reached ? 1.0f : 0.0f);
    last_win_bar->SetValue((has_last ? was_reached : is_reached) ? 1.0f : 0.0f);
    const ResourceCountVO* resource = award ? RowAt(award->resource, 0) : nullptr;
    const ItemRewardConfigVO* item = award ? RowAt(award->item_reward, 0) : nullptr;
    reward_icon.SetActive(resource || item);
    reward_num_text->SetValue(resource ? GameUtils::GetFullValue(resource->count)
                              : item   ? GameUtils::GetFullValue(item->count)
                                       : "");
    if (resource) {
        ShowResourceIcon(reward_icon, resource->type);
    } else if (item) {
        ShowAsset(reward_icon,
                  FieldOf(ItemConfigManager::Instance().GetItemInfoByID(item->id), &ItemInfo::icon));
    }
}

void Pvp2v2RewardListAdapter::SetData(const S2C_PVP2V2Info& info) {
    std::vector<int32_t> places;
    for (size_t place = 1; place < EventConfigManager::Instance().GetPVP2v2Reward().size(); ++place)
        places.push_back(static_cast<int32_t>(place));
    Fill(places, [&](int32_t place) {
        return Pvp2v2Reward{place, info.win_times, info.twice_win_times, Has(info.received_award_ids, place)};
    });
}

// ---- the run

void Pvp2v2EnterUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(join_button, Bind<&Pvp2v2EnterUI::Join>(this));
    // A second touch would open another room, and close the first.
    const auto await_room = [this] {
        for (const Widget<Button>& button : {match_button, team_room_button})
            LockUntilAnswer(button, {S2C_MESSAGE_TYPE::PVP_UPDATE_ROOM_INFO,
                                     S2C_MESSAGE_TYPE::PVP_CREATOR_ROOM_FINISH_ERROR});
    };
    Listen(match_button, [await_room] {
        await_room();
        EVENT_DEFINE::PVP_2V2_START_MATCHING.Raise();
    });
    Listen(countdown_button, [this] {
        EVENT_DEFINE::PVP_2V2_CANCEL_ROOM_UI.Raise();
        ShowMatching(false);
    });
    Listen(team_room_button, [this, await_room] {
        EVENT_DEFINE::PVP_2V2_OPEN_ROOM_UI.Raise();
        if (Visible()) await_room();  // else he has one already, and stands in it
    });
    Listen(EVENT_DEFINE::PVP_2V2_START_MATCHING_SUCCESS, Callback<void()>([this] { ShowMatching(true); }));
    for (const auto reply : {S2C_MESSAGE_TYPE::PVP_2V2_INFO, S2C_MESSAGE_TYPE::PVP_2V2_RECEIVE_AWARD,
                             S2C_MESSAGE_TYPE::PVP_2V2_REFRESH, S2C_MESSAGE_TYPE::PVP_2V2_JOIN})
        Listen(reply, Bind<&Pvp2v2EnterUI::Take>(this));
    // What was on its way is lost.
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS,
           Callback<void()>([] { Server::Send(C2S_MESSAGE_TYPE::PVP_2V2_INFO); }));
    for (const auto refusal :
         {S2C_MESSAGE_TYPE::PVP_2V2_RECEIVE_AWARD_ERROR, S2C_MESSAGE_TYPE::PVP_2V2_REFRESH_ERROR,
          S2C_MESSAGE_TYPE::PVP_2V2_JOIN_ERROR, S2C_MESSAGE_TYPE::BUY_ITEM_ERROR})
        Listen(refusal, &UIUtils::ShowRefusal);
}

void Pvp2v2EnterUI::Open() {
    Object().SetActive(true);
    for (const Widget<Button>& button : {join_button, match_button, team_room_button, countdown_button})
        button.SetActive(false);
    ShowMatching(false);
    Server::Send(C2S_MESSAGE_TYPE::PVP_2V2_INFO);
}

void Pvp2v2EnterUI::Take(const S2C_PVP2V2Info& info) {
    const EventConfigManager& events = EventConfigManager::Instance();
    const auto last = static_cast<int32_t>(events.GetPVP2v2Reward().size()) - 1;
    for (size_t place = 0; place < lose_gobs.size(); ++place)
        lose_gobs[place].SetActive(static_cast<int32_t>(place) < info.lose_times);
    const PVP2V2AwardVO* award =
        events.GetPVP2v2RewardInfoVo(std::clamp(info.win_times, 0, std::max(last, 0)));
    if (banner_gob) {
        engine::PaintedPicture::On(*banner_gob, engine::PaintedPicture::Style::Card)
            .SetAddress(FieldOf(award, &PVP2V2AwardVO::path));
    }
    win_num_text->SetValue(std::to_string(info.win_times));
    // Scrolls to the first reward that the player hasn't taken yet.
    const int32_t taken = info.received_award_ids.empty() ? 0 : info.received_award_ids.back();
    FillLater(rewardListAdapter, [this, info, taken, last] {
        rewardListAdapter->SetData(info);
        rewardListAdapter->ScrollTo(std::clamp(taken, 0, std::max(last - 1, 0)));
    });
    FillLater(heroListAdapter, [this, info] { heroListAdapter->SetData(info.selected_heroes); });
    constexpr size_t defeats = 3;
    need_buy_ = info.lose_times >= static_cast<int32_t>(defeats) || info.win_times >= last;
    ticket_gob.SetActive(need_buy_);
    ticket_text->SetValue(TicketText());
    ticket_num_text->SetValue("1");
    free_text.SetActive(!need_buy_);
    join_button.SetActive(!info.joined || need_buy_);
    const bool goes_on = info.joined && !need_buy_;
    match_button.SetActive(goes_on && !countdown_button.Active());
    team_room_button.SetActive(goes_on);
}

void Pvp2v2EnterUI::Join() {
    if (!need_buy_) {
        Server::Send(C2S_MESSAGE_TYPE::PVP_2V2_JOIN);
    } else if (HasTicket()) {
        Server::Send(C2S_MESSAGE_TYPE::PVP_2V2_REFRESH);
    } else {
        // Other things are bought in the same way.
        Question::AskOnce(*this, C2S_MESSAGE_TYPE::BUY_ITEM, {.conf_id = ticket, .buy_count = 1},
                          S2C_MESSAGE_TYPE::BUY_ITEM,
                          [] { Server::Send(C2S_MESSAGE_TYPE::PVP_2V2_REFRESH); });
    }
    LockUntilAnswer(join_button, {S2C_MESSAGE_TYPE::PVP_2V2_JOIN, S2C_MESSAGE_TYPE::PVP_2V2_REFRESH,
                                  S2C_MESSAGE_TYPE::BUY_ITEM_ERROR});
}

void Pvp2v2EnterUI::ShowMatching(bool is_matching) {
    if (is_matching == countdown_button.Active()) return;
    countdown_button.SetActive(is_matching);
    match_button.SetActive(!is_matching);
    const auto clock = Countdown::On(countdown_text);
    clock->text = [](int64_t seconds) {
        return engine::Concat(TextOf("PVP_STOP_MATCHING"), ' ', TimeTexts::GetTimeDownSec(seconds));
    };
    is_matching ? clock->Since(Server::Now()) : clock->Stop();
}

// ---- all of it

void PvpPrepare2v2UI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, [] { EVENT_DEFINE::PVP_2V2_BACK_MAIN_UI.Raise(); });
    Listen(help_button, [] { HelpTipUI::ShowHelpTip("SYSTEM_TIPS_422"); });
    Listen(EVENT_DEFINE::PVP_2V2_OPEN_UI, Bind<&Pvp2v2EnterUI::Open>(&*enterUI));
    Listen(EVENT_DEFINE::PVP_2V2_CLOSE_UI, Bind<&Pvp2v2EnterUI::Close>(&*enterUI));
    Listen(S2C_MESSAGE_TYPE::PVP_START_BATTLE_INFO_ERROR,
           [](const S2C_Lobby_Error&) { EVENT_DEFINE::PVP_2V2_MATCHING_ERROR.Raise(); });
}

void PvpPrepare2v2UI::Open(const RoomRules& rules) {
    rules_ = &rules;
    room_ = {};
    Object().SetActive(true);
    roomUI->Close();
    EVENT_DEFINE::PVP_2V2_OPEN_UI.Raise();
}

// While a player without a partner looks for opponents, he stays on the page of his run.
void PvpPrepare2v2UI::UpdatePlayerUI(const RoomView& room, bool delay) {
    room_ = room;
    if (room.members.size() > 1 && !roomUI.Active()) OpenRoom();
    if (roomUI.Active()) return roomUI->UpdatePlayerUI(room, delay);
    room.is_match ? EVENT_DEFINE::PVP_2V2_START_MATCHING_SUCCESS.Raise() : enterUI->ShowMatching(false);
}

void PvpPrepare2v2UI::OpenRoom() {
    enterUI->Close();
    roomUI->Open(*rules_);
    roomUI->UpdatePlayerUI(room_, true);
}

}  // namespace game
