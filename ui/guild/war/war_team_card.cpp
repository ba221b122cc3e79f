#include "ui/guild/war/war_team_card.h"

#include "app/stores/belongings/backpack.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "engine/templates/fields.h"
#include "net/messages/guild_war.h"
#include "ui/base/countdown.h"
#include "ui/base/number_text.h"
#include "ui/base/ui_utils.h"
#include "ui/guild/war/field/guild_war_scene_canvas_ui.h"
#include "ui/guild/war/war_state_events.h"

namespace game {

FIELDS(WarTeamCard, team_button, face, number_text, power_text, deed_text, time_text, hp_bar, stamina_bar,
       cost_item, action_button);

namespace {

using Step = OwnWarTeam::Step;

struct Offer {
    std::string_view text;
    GuildWarTeamOperationType order;
};
constexpr Offer OfferOf(Step step, int32_t price) {
    if (step == Step::SpeedUp) return {"GUILD_WAR_ARRIVE", GuildWarTeamOperationType::speed};
    if (step == Step::Revive)
        return {price > 0 ? "GUILD_WAR_REVIVE" : "GUILD_WAR_REVIVE_FREE", GuildWarTeamOperationType::reborn};
    return {"GUILD_WAR_SEND", {}};
}

}  // namespace

void WarTeamCard::OnShow() {
    BasicUIScreen::OnShow();
    Listen(action_button, Bind<&WarTeamCard::Act>(this));
    Listen(team_button, [this] {
        if (const auto* map = GuildWarSceneCanvasUI::Instance()) map->MoveTo(city_);
    });
    Countdown::On(time_text)->ended = Bind<&WarTeamCard::OnEnd>(this);
}

void WarTeamCard::SetData(const ReadySquadInfo& team, int32_t index) {
    const OwnWarTeam now = OwnWarTeam::Of(team);
    const int32_t full_stamina = GuildConfigManager::Instance().GetPhysicalStrengthMax();
    index_ = index;
    city_ = OwnWarTeam::CityOf(team);
    step_ = now.step;
    face.SetActive(team.skin_id > 0);
    if (team.skin_id > 0) face->ShowSkin(team.skin_id);
    number_text->SetValue(std::to_string(index + 1));
    ShowNumber(power_text, team.fight_power);
    deed_text->SetValue(now.deed);
    now.until > 0 ? Countdown::On(time_text)->Until(now.until) : Countdown::On(time_text)->Stop();
    const auto share = [](int32_t part, int32_t whole) {
        return static_cast<float>(GuildWarDBManager::GetPercentage(part, whole)) / 100;
    };
    hp_bar->SetValue(share(team.current_team_hp, team.team_hp));
    stamina_bar->SetValue(share(team.team_stamina, full_stamina));
    action_button.SetActive(step_ != Step::None);
    action_button->SetInteractable(step_ != Step::Send || GuildWarDBManager::Instance().IsGuildCanMove());
    price_ = -1;
    ShowPrice();
}

void WarTeamCard::Mark(bool is_chosen) {
    team_button->SetStyle(is_chosen ? Button::Style::Chosen : Button::Style::Row);
    action_button->SetCloses(is_chosen);
    if (step_ == Step::Send) action_button->SetLabel(TextOf(is_chosen ? "GUILD_WAR_STAY" : "GUILD_WAR_SEND"));
}

// The price falls as the team gets nearer.
void WarTeamCard::OnStep() {
    if (step_ == Step::SpeedUp) ShowPrice();
}

void WarTeamCard::ShowPrice() {
    const GuildWarDBManager& war = GuildWarDBManager::Instance();
    const GuildConfigManager& table = GuildConfigManager::Instance();
    const int32_t price = step_ == Step::SpeedUp  ? war.GetTeamTravelSpeedUpCost(index_)
                          : step_ == Step::Revive ? OwnWarTeam::RevivalPrice()
                                                  : 0;
    if (std::exchange(price_, price) == price) return;
    action_button->SetLabel(TextOf(OfferOf(step_, price).text));
    // A team that is nearly there can't be sped up any more.
    if (step_ == Step::SpeedUp) action_button.SetActive(price > 0);
    cost_item.SetActive(price > 0);
    if (price <= 0) return;
    if (step_ == Step::SpeedUp)
        cost_item->SetCostDataWithOut(FieldOf(RowAt(table.GetTeamSpeedUpCost(), 0), &ResourceCountVO::type),
                                      price, false);
    else
        cost_item->SetCostItemData(*RowAt(table.GetTeamResurrectionCost(), 0), false);
}

void WarTeamCard::Act() {
    if (step_ == Step::Send) return EVENT_DEFINE::GUILD_WAR_CHOOSE_TEAM.Raise(index_);
    LockUntilAnswer(action_button, {S2C_MESSAGE_TYPE::GUILD_WAR_TEAM_OPERATION});
    GuildWarDBManager::Instance().SendOperateTeam(OfferOf(step_, price_).order, index_, price_);
}

// The server tells the new state by itself. It's only asked if that message was lost.
void WarTeamCard::OnEnd() {
    constexpr float patience = 1;  // seconds
    const auto ask = Bind<&WarTeamCard::AskHowItIs>(this);
    if (step_ == Step::Revive) GuildWarDBManager::Instance().TeamAutoRevive(index_);
    if (!IsCallPending(ask)) CallLater(patience, ask);
}
void WarTeamCard::AskHowItIs() {
    GuildWarDBManager::Instance().SendUpdateTeam({index_});
}

}  // namespace game
