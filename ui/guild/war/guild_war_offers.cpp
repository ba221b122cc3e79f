#include "ui/guild/war/guild_war_offers.h"

#include <optional>

#include "app/scripts/script_records.h"
#include "app/stores/people/guild_war_db_manager.h"
#include "ui/guild/war/field/guild_war_scene_canvas_ui.h"

namespace game {

namespace {

GuildWarDBManager& War() {
    return GuildWarDBManager::Instance();
}
GuildWarSceneCanvasUI& Map() {
    GuildWarSceneCanvasUI* map = GuildWarSceneCanvasUI::Instance();
    if (!map) engine::Throw(engine::ErrorKind::NullReference, "nobody is in the guild war");
    return *map;
}

// Calls a method of the manager, or of the canvas if there is one.
template <auto method, class Type = decltype(method)>
struct Ours;
template <auto method, class R, class... Arguments>
struct Ours<method, R (GuildWarDBManager::*)(Arguments...) const> {
    static R Call(Arguments... arguments) { return (War().*method)(arguments...); }
};
template <auto method, class R, class... Arguments>
struct Ours<method, R (GuildWarSceneCanvasUI::*)(Arguments...) const> {
    static R Call(Arguments... arguments) { return (Map().*method)(arguments...); }
};

std::optional<ReadySquadInfo> TeamOf(int32_t skin_id, std::optional<int32_t> without_index) {
    const ReadySquadInfo* team = War().GetHeroTeamInfo(skin_id, without_index.value_or(-1));
    return team ? std::optional(*team) : std::nullopt;
}

using engine::Bound;
constexpr engine::ScriptOffer offers[] = {
    {"GuildWar", "GetPhaseData", Bound<+[] { return War().phaseData; }>},
    {"GuildWar", "GetWarMapData", Bound<+[] { return War().warMapData; }>},
    {"GuildWar", "GetCityDict", Bound<+[] { return War().cityInfoDict; }>},
    {"GuildWar", "GetGuildDict", Bound<+[] { return War().guildInfoDict; }>},
    {"GuildWar", "GetTeamList", Bound<+[] { return War().myTeamList; }>},
    {"GuildWar", "GetHeroTeamInfo", Bound<&TeamOf>},
    {"GuildWar", "GetGuildZoneIndex", Bound<&Ours<&GuildWarDBManager::GetGuildZoneIndex>::Call>},
    {"GuildWar", "GetGuildMainCity", Bound<&Ours<&GuildWarDBManager::GetGuildMainCity>::Call>},
    {"GuildWar", "GetPhaseTitle", Bound<&GuildWarDBManager::GetPhaseTitle>},
    {"GuildWar", "IsGuildCanMove", Bound<&Ours<&GuildWarDBManager::IsGuildCanMove>::Call>},
    {"GuildWar", "IsWatcher", Bound<&Ours<&GuildWarDBManager::IsWatcher>::Call>},
    {"GuildWar", "IsCanWatch", Bound<&Ours<&GuildWarDBManager::IsCanWatch>::Call>},
    {"GuildWar", "IsHeroInTeam", Bound<&Ours<&GuildWarDBManager::IsHeroInTeam>::Call>},
    {"GuildWar", "IsHeroBlock", Bound<&Ours<&GuildWarDBManager::IsHeroBlock>::Call>},
    {"GuildWar", "GetHeroFight", Bound<&Ours<&GuildWarDBManager::GetHeroFight>::Call>},
    {"GuildWar", "GetTeamTravelSpeedUpCost",
     Bound<&Ours<&GuildWarDBManager::GetTeamTravelSpeedUpCost>::Call>},
    {"GuildWar", "SendOperateTeam", Bound<&Ours<&GuildWarDBManager::SendOperateTeam>::Call>},
    {"GuildWar", "SendOperateTeamMove", Bound<&Ours<&GuildWarDBManager::SendOperateTeamMove>::Call>},
    {"GuildWar", "SendOperateTeamMoveAll", Bound<&Ours<&GuildWarDBManager::SendOperateTeamMoveAll>::Call>},
    {"GuildWar", "SendUpdateTeam", Bound<&Ours<&GuildWarDBManager::SendUpdateTeam>::Call>},
    {"GuildWar", "SendHeroFight", Bound<&Ours<&GuildWarDBManager::SendHeroFight>::Call>},

    {"GuildWar", "OpenScene", Bound<+[] { Map().OpenScene(); }>},
    {"GuildWar", "CloseScene", Bound<+[] { Map().CloseScene(); }>},
    {"GuildWar", "MoveTo", Bound<&Ours<&GuildWarSceneCanvasUI::MoveTo>::Call>},
    {"GuildWar", "RefreshGuildWarState", Bound<&GuildWarSceneCanvasUI::RefreshGuildWarState>},
    {"GuildWar", "ShowTip", Bound<&Ours<&GuildWarSceneCanvasUI::ShowTip>::Call>},
    {"GuildWar", "ShowTipLabel", Bound<&Ours<&GuildWarSceneCanvasUI::ShowTipLabel>::Call>},
    {"GuildWar", "ClearTips", Bound<&Ours<&GuildWarSceneCanvasUI::ClearTips>::Call>},
    {"GuildWar", "ShowConfrim", Bound<&Ours<&GuildWarSceneCanvasUI::ShowConfrim>::Call>},
    {"GuildWar", "ShowHelp", Bound<&Ours<&GuildWarSceneCanvasUI::ShowHelp>::Call>},
    {"GuildWar", "DelayOpen", Bound<+[] { Map().DelayOpen(); }>},
};

}  // namespace

const std::span<const engine::ScriptOffer> guild_war_offers = offers;

}  // namespace game
