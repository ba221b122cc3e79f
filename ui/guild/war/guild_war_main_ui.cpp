#include "ui/guild/war/guild_war_main_ui.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "app/stores/people/guild.h"
#include "app/stores/people/guild_war_events.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/fields.h"
#include "engine/templates/view_template.h"
#include "engine/ui/area.h"
#include "engine/ui/look.h"
#include "net/messages/guild_war.h"
#include "ui/base/countdown.h"
#include "ui/base/number_text.h"
#include "ui/base/player_name.h"
#include "ui/guild/war/field/guild_war_scene_canvas_ui.h"
#include "ui/guild/war/field/guild_zone_color.h"
#include "ui/guild/war/war_state_events.h"

namespace game {

FIELDS(WarGuildRow, row_button, zone_icon, guild_icon, place_text, guild_name, cities_text, score_text);
FIELDS(GuildWarMainUI, close_button, prizes_button, phase_text, time_text, hint_text, guild_template, news,
       In(teams_gob, team_template), no_team_text, chatMainSmallUI, city_card, result_card);

namespace {

void AskForPhase() {
    Server::Send(C2S_MESSAGE_TYPE::GUILD_WAR_GET_INFO);
}

// What the player reads when a team's state changes to `now`. `before` is the state that it had; 0: any.
struct News {
    int32_t before;
    GuildWarTeamStatus now;
    std::string_view text;
};
constexpr News team_news[] = {
    {static_cast<int32_t>(GuildWarTeamStatus::Fighting), GuildWarTeamStatus::Guarding, "GUILD_WAR_NEWS_WON"},
    {static_cast<int32_t>(GuildWarTeamStatus::Travelling), GuildWarTeamStatus::Guarding,
     "GUILD_WAR_NEWS_ENTERED"},
    {0, GuildWarTeamStatus::Reviving, "GUILD_WAR_NEWS_LOST"},
};

// Whether the fight is over and its result is shown.
bool IsOver() {
    const GuildWarDBManager& war = GuildWarDBManager::Instance();
    return war.phase == static_cast<int32_t>(GuildWarPhaseType::rank) ||
           war.state == static_cast<int32_t>(GuildWarfarePhaseStatus::show);
}

// The key of a text that tells the player what he could do now.
std::string_view HintNow() {
    const GuildWarDBManager& war = GuildWarDBManager::Instance();
    if (!war.isInWarMap) return "GUILD_WAR_HINT_WAITS";
    if (war.phase == static_cast<int32_t>(GuildWarPhaseType::rank)) return "GUILD_WAR_HINT_ALL_OVER";
    if (IsOver()) return "GUILD_WAR_HINT_OVER";
    if (war.myTeamList.empty()) return "GUILD_WAR_HINT_WATCHES";
    if (!war.IsGuildCanMove()) return "GUILD_WAR_HINT_PREPARES";
    const auto is = [](GuildWarTeamStatus status) {
        return [status](const ReadySquadInfo& team) { return team.Is(status) && !team.hero_map.Empty(); };
    };
    if (std::ranges::any_of(war.myTeamList, is(GuildWarTeamStatus::Resting))) return "GUILD_WAR_HINT_SEND";
    if (std::ranges::any_of(war.myTeamList, is(GuildWarTeamStatus::Guarding))) return "GUILD_WAR_HINT_GO_ON";
    if (std::ranges::any_of(war.myTeamList, is(GuildWarTeamStatus::Reviving))) return "GUILD_WAR_HINT_REVIVE";
    if (std::ranges::any_of(war.myTeamList, is(GuildWarTeamStatus::Waiting))) return "GUILD_WAR_HINT_WAIT";
    return "GUILD_WAR_HINT_BUSY";
}

}  // namespace

// ---- the guilds

void WarGuildRow::OnShow() {
    BasicUIScreen::OnShow();
    Listen(row_button, [this] {
        const int32_t city = GuildWarDBManager::Instance().GetGuildMainCity(guild_);
        if (const auto* map = GuildWarSceneCanvasUI::Instance(); map && city > 0) map->MoveTo(city);
    });
}

void WarGuildRow::SetData(const GuildWarGuildInfo& guild, int32_t place) {
    guild_ = guild.guild_id;
    const bool is_own = Store<Guild>().guild_info.guild_id == guild.guild_id;
    row_button->SetStyle(is_own ? Button::Style::Chosen : Button::Style::Row);
    zone_icon->SetTint(GetGuildZoneColor(guild.guild_id));
    SetAddressableRawImage(guild_icon, GameUtils::GetGuildIcon(guild.icon));
    place_text->SetValue(std::to_string(place + 1));
    ShowPlayerName(guild_name, guild.guild_name);
    cities_text->SetValue(TextOf("GUILD_WAR_CITIES", {std::to_string(guild.city_num)}));
    ShowNumber(score_text, guild.score);
}

void GuildWarMainUI::ShowGuilds() {
    guilds_.Show(guild_template, GuildWarDBManager::Instance().GetGuildRanking(), &WarGuildRow::SetData);
}

// ---- the panel

void GuildWarMainUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, [] { EVENT_DEFINE::GUILD_WAR_CLOSE.Raise(); });
    Listen(prizes_button, &ShowWarPrizes);
    Listen(EVENT_DEFINE::GUILD_WAR_GUILD_UPDATE, Bind<&GuildWarMainUI::ShowGuilds>(this));
    for (const auto& changed : {EVENT_DEFINE::GUILD_WAR_TEAM_UPDATE, EVENT_DEFINE::GUILD_WAR_CITY_UPDATE,
                                EVENT_DEFINE::GUILD_WAR_PHASE_PARAMS_UPDATE})
        Listen(changed, Bind<&GuildWarMainUI::ShowTeams>(this));
    Listen(S2C_MESSAGE_TYPE::GUILD_WAR_GET_INFO, [this] { ShowPhase(); });
    Listen(S2C_MESSAGE_TYPE::GUILD_WAR_PREPARE_INFO, [this] { ShowPhase(); });
    Listen(EVENT_DEFINE::GUILD_WAR_CHOOSE_TEAM, Bind<&GuildWarMainUI::OnTeam>(this));
    Listen(EVENT_DEFINE::GUILD_WAR_CLICK_CITY, Bind<&GuildWarMainUI::OnCity>(this));
    Countdown::On(time_text)->ended = Bind<&GuildWarMainUI::OnPhaseEnd>(this);
}

GuildWarMainUI& GuildWarMainUI::MakeOn(SceneObject& canvas) {
    SceneObject& object = SceneObject::Make("GuildWarMainUI", canvas);
    object.Add<engine::Area>(engine::AreaLayout::Fill());
    engine::MakeView<GuildWarMainUI>(object);
    engine::PutInFront(object);
    return *object.Get<GuildWarMainUI>();
}

void GuildWarMainUI::Open() {
    Object().SetActive(true);
    city_card->Close();
    result_card->Close();
    phase_ = 0;
    is_over_ = false;
    chosen_team_ = -1;
    deeds_.clear();
    chatMainSmallUI->chatFromUI = ChatFromUI::GUILD_WAR;
    chatMainSmallUI->SetChatPage(ChatChannelType::Chat_Channel_GuildWar);
    ShowPhase();
}

void GuildWarMainUI::ShowPhase() {
    const GuildWarDBManager& war = GuildWarDBManager::Instance();
    const int64_t end = war.isInWarMap ? war.warMapData.end_time : war.phaseData.end_time;
    phase_text->SetValue(GuildWarSceneCanvasUI::RefreshGuildWarState(war.phase, war.state));
    CancelCall(Bind<&AskForPhase>());
    end > 0 ? Countdown::On(time_text)->Until(end) : Countdown::On(time_text)->Stop();
    ShowGuilds();
    ShowTeams();
    if (war.isInWarMap) ShowResult();
}

// The result opens once, and only for a player who was there before the fight ended. It closes when the next
// phase begins.
void GuildWarMainUI::ShowResult() {
    const int32_t phase = GuildWarDBManager::Instance().phase, before = std::exchange(phase_, phase);
    if (phase != before) city_card->Close();
    const bool is_over = IsOver();
    if (std::exchange(is_over_, is_over) == is_over || before == 0) return;
    is_over ? result_card->Open() : result_card->Close();
}

// The server tells the next phase by itself. It's only asked if that message was lost.
void GuildWarMainUI::OnPhaseEnd() {
    constexpr float patience = 2;  // seconds
    const auto ask = Bind<&AskForPhase>();
    if (!IsCallPending(ask)) CallLater(patience, ask);
}

// ---- teams

void GuildWarMainUI::ShowTeams() {
    const std::vector<ReadySquadInfo>& teams = GuildWarDBManager::Instance().myTeamList;
    teams_.Show(team_template, teams, &WarTeamCard::SetData);
    teams_gob.SetActive(!teams.empty());
    no_team_text.SetActive(teams.empty());
    no_team_text->SetValue(TextOf("GUILD_WAR_WITHOUT_TEAMS"));
    TellNews();
    const ReadySquadInfo* chosen = GuildWarDBManager::Instance().GetTeamInfo(chosen_team_);
    const bool can_go = chosen && OwnWarTeam::Of(*chosen).step == OwnWarTeam::Step::Send &&
                        GuildWarDBManager::Instance().IsGuildCanMove();
    ChooseTeam(can_go ? chosen_team_ : -1);
}

void GuildWarMainUI::TellNews() {
    const std::vector<ReadySquadInfo>& teams = GuildWarDBManager::Instance().myTeamList;
    const GuildWarSceneCanvasUI* map = GuildWarSceneCanvasUI::Instance();
    deeds_.resize(teams.size());
    for (size_t index = 0; index < teams.size(); ++index) {
        const int32_t before = std::exchange(deeds_[index], teams[index].team_status);
        if (before == 0 || before == teams[index].team_status || !map) continue;
        constexpr float seconds = 2;
        for (const News& one : team_news) {
            if (teams[index].Is(one.now) && (one.before == 0 || one.before == before))
                map->ShowTipLabel(
                    TextOf(one.text, {std::to_string(index + 1), WarCityName(teams[index].location_city_id)}),
                    seconds);
        }
    }
}

void GuildWarMainUI::OnTeam(int32_t index) {
    if (city_card.Active()) return Send(city_card->City(), index);
    ChooseTeam(index == chosen_team_ ? -1 : index);
}

// With a chosen team, escape only drops the choice and doesn't close the screen.
void GuildWarMainUI::ChooseTeam(int32_t index) {
    chosen_team_ = index;
    close_button->SetCloses(index < 0 && !city_card.Active());
    for (int place = 0; place < teams_.Count(); ++place) teams_[place]->Mark(place == index);
    ShowHint();
}

void GuildWarMainUI::ShowHint() {
    const WarGuildRow* first = guilds_[0].Get();
    hint_text->SetColor(chosen_team_ < 0 ? engine::look::text : engine::look::gold);
    hint_text->SetValue(chosen_team_ < 0
                            ? TextOf(HintNow(), {first ? first->guild_name->Value() : ""})
                            : TextOf("GUILD_WAR_HINT_WHERE", {std::to_string(chosen_team_ + 1)}));
}

void GuildWarMainUI::OnCity(int32_t city) {
    const int32_t team = chosen_team_;
    if (team < 0) {
        if (const auto* map = GuildWarSceneCanvasUI::Instance())
            map->MoveTo(city);  // out from below the card
        return city_card->Open(city);
    }
    ChooseTeam(-1);
    Send(city, team);
}

void GuildWarMainUI::Send(int32_t city, int32_t team) {
    const Widget<WarTeamCard> card = teams_[team];
    if (OwnWarTeam::Send(city, team) && card)
        LockUntilAnswer(card->action_button, {S2C_MESSAGE_TYPE::GUILD_WAR_TEAM_OPERATION_MULTI});
}

}  // namespace game
