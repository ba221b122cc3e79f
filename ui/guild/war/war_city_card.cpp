#include "ui/guild/war/war_city_card.h"

#include <utility>
#include <vector>

#include "app/stores/people/guild_war_events.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "net/messages/guild_war.h"
#include "ui/base/countdown.h"
#include "ui/guild/war/field/guild_zone_color.h"
#include "ui/guild/war/guild_war_main_ui.h"

namespace game {

FIELDS(WarReachRow, face, number_text, reach_text, send_button);
FIELDS(WarCityCard, zone_icon, city_name, owner_text, worth_text, defence_text, state_text, time_text,
       teams_text, reach_template, send_all_button, close_button);

namespace {

std::string_view WhyNobodyGoesTo(int32_t city) {
    const GuildWarDBManager& war = GuildWarDBManager::Instance();
    if (war.myTeamList.empty()) return "GUILD_WAR_ONLY_WATCHES";
    if (!war.IsGuildCanMove()) return "GUILD_WAR_NOT_YET";
    return war.GetTeamHeroInCity(city).Empty() ? "GUILD_WAR_NOBODY_CAN_GO" : "GUILD_WAR_ALL_HERE";
}

}  // namespace

void WarReachRow::OnShow() {
    BasicUIScreen::OnShow();
    Listen(send_button, [this] {
        if (OwnWarTeam::Send(city_, index_))
            LockUntilAnswer(send_button, {S2C_MESSAGE_TYPE::GUILD_WAR_TEAM_OPERATION_MULTI});
    });
}

void WarReachRow::SetData(int32_t city, int32_t index, int32_t seconds) {
    city_ = city;
    index_ = index;
    const ReadySquadInfo* team = GuildWarDBManager::Instance().GetTeamInfo(index);
    if (team) face->ShowSkin(team->skin_id);
    number_text->SetValue(std::to_string(index + 1));
    reach_text->SetValue(TextOf("GUILD_WAR_REACH", {GameUtils::GetSecondDesc(seconds)}));
}

void WarCityCard::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&WarCityCard::Close>(this));
    Listen(send_all_button, Bind<&WarCityCard::SendAll>(this));
    for (const auto& changed : {EVENT_DEFINE::GUILD_WAR_CITY_UPDATE, EVENT_DEFINE::GUILD_WAR_TEAM_UPDATE})
        Listen(changed, Bind<&WarCityCard::Fill>(this));
    Countdown::On(time_text)->ended = Bind<&WarCityCard::Fill>(this);
    if (const auto* panel = Object().GetAbove<GuildWarMainUI>()) panel->close_button->SetCloses(false);
}

// While the card was open, escape closed it first; now it closes the main screen again.
void WarCityCard::OnHide() {
    BasicUIScreen::OnHide();
    if (const auto* panel = Object().GetAbove<GuildWarMainUI>()) panel->close_button->SetCloses(true);
}

void WarCityCard::Open(int32_t city) {
    city_ = city;
    rows_.Clear();
    defence_text->SetValue("");
    teams_text->SetValue("");
    send_all_button.SetActive(false);
    Object().SetActive(true);
    Fill();
}

void WarCityCard::Fill() {
    const GuildWarDBManager& war = GuildWarDBManager::Instance();
    const GuildWarfareGroupCityInfo* city = war.cityInfoDict.Find(city_);
    if (!city) return Close();  // another phase has begun
    const GuildWarGuildInfo* owner = war.guildInfoDict.Find(city->guild_id);
    const GuildWarCityVO* row = GuildConfigManager::Instance().GetCityVO(city_);
    zone_icon->SetTint(GetGuildZoneColor(city->guild_id));
    city_name->SetValue(WarCityName(city_));
    owner_text->SetValue(owner ? owner->guild_name : TextOf("GUILD_WAR_NOBODYS"));
    const bool brings_points = FieldOf(row, &GuildWarCityVO::produce_integral) > 0;
    worth_text->SetValue(brings_points ? TextOf("GUILD_WAR_WORTH",
                                                {std::to_string(row->get_integral), std::to_string(row->time),
                                                 std::to_string(row->produce_integral)})
                                       : TextOf("GUILD_WAR_HOME"));
    const bool is_safe = city->protection_time > Server::Now();
    state_text->SetValue(city->battle_flag ? TextOf("GUILD_WAR_IS_FOUGHT_FOR")
                         : is_safe         ? TextOf("GUILD_WAR_IS_SAFE")
                                           : "");
    state_text->SetColor(city->battle_flag ? engine::look::bad : engine::look::good);
    is_safe && !city->battle_flag ? Countdown::On(time_text)->Until(city->protection_time)
                                  : Countdown::On(time_text)->Stop();
    Ask();
}

void WarCityCard::Ask() {
    const bool is_on_its_way = Question::OnTheirWay(C2S_MESSAGE_TYPE::GUILD_WAR_CITY_INFO) > 0;
    if (std::exchange(asked_city_, city_) == city_ && is_on_its_way) return;
    details_.Ask(*this, C2S_MESSAGE_TYPE::GUILD_WAR_CITY_INFO, {.int_value = city_},
                 S2C_MESSAGE_TYPE::GUILD_WAR_CITY_INFO, Bind<&WarCityCard::Take>(this));
}

void WarCityCard::Take(const S2C_GetGuildWarfareCityDetailsInfo& details) {
    const GuildWarDBManager& war = GuildWarDBManager::Instance();
    const S2C_GetGuildWarfareCityInfo& city = details.guild_warfare_city_info;
    defence_text->SetValue(TextOf(
        "GUILD_WAR_DEFENCE", {std::to_string(city.defend_team_num), std::to_string(city.attack_team_num)}));
    std::vector<std::pair<int32_t, int32_t>> teams;
    for (const auto& [index, seconds] : details.team_reach_seconds) teams.emplace_back(index, seconds);
    const bool can_go = war.IsGuildCanMove() && !teams.empty();
    rows_.Show(reach_template, can_go ? teams : decltype(teams)(),
               [this](WarReachRow& row, const std::pair<int32_t, int32_t>& team) {
                   row.SetData(city_, team.first, team.second);
               });
    send_all_button.SetActive(can_go);
    teams_text->SetValue(can_go ? "" : TextOf(WhyNobodyGoesTo(city_)));
}

// The card closes, as the player wants to see the map now.
void WarCityCard::SendAll() {
    if (OwnWarTeam::Send(city_)) Close();
}

}  // namespace game
