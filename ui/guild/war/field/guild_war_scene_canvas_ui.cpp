#include "ui/guild/war/field/guild_war_scene_canvas_ui.h"

#include <algorithm>
#include <functional>
#include <optional>
#include <vector>

#include "app/scripts/yvk_bridge_manager.h"
#include "app/stores/people/guild_war_events.h"
#include "app/text/error_code_utils.h"
#include "app/text/text_of.h"
#include "config/constants/shared_events.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/render/world/camera.h"
#include "engine/templates/fields.h"
#include "ui/base/target_follower.h"
#include "ui/guild/war/field/war_field.h"
#include "ui/tips/item_info_tips_ui.h"

namespace game {

// Later fields lie in front of earlier ones.
FIELDS(GuildWarSceneCanvasUI, In(labels_gob, city_template, team_template), helpUI, confirmUI, tipUI,
       reconnectUI, tipLabelUI);

using engine::Vec2;
using engine::Vec3;

void GuildWarSceneCanvasUI::OnShow() {
    SingletonOnHierarchy::OnShow();
    if (!guildWarScene) {
        guildWarScene = SceneObject::Make("guildWarScene");
        field_ = guildWarScene->Add<WarField>();
    }
    Listen(EVENT_DEFINE::GUILD_WAR_CITY_UPDATE, Bind<&GuildWarSceneCanvasUI::Refresh>(this));
    Listen(EVENT_DEFINE::GUILD_WAR_TEAM_UPDATE, Bind<&GuildWarSceneCanvasUI::Refresh>(this));
    Listen(EVENT_DEFINE::TIPS,
           Callback<void(std::string)>([this](const std::string& text) { ShowTipLabel(text, 1); }));
}

void GuildWarSceneCanvasUI::OnDestroy() {
    if (guildWarScene) guildWarScene->Destroy();
    SingletonOnHierarchy::OnDestroy();
}

// The ways come from a file that may be loaded after the server's answer, and a new phase begins without a
// map.
bool GuildWarSceneCanvasUI::IsMapKnown() const {
    return field_ && field_->IsThere() && GuildWarDBManager::Instance().isInWarMap;
}

void GuildWarSceneCanvasUI::OnStep() {
    SingletonOnHierarchy::OnStep();
    if (IsMapKnown() == was_known_) return;
    OpenScene();
    Refresh();
}

void GuildWarSceneCanvasUI::Open() {
    engine::LogInfo("GuildWarSceneCanvasUI open");
    OpenScene();
    Refresh();
}

void GuildWarSceneCanvasUI::OpenScene() {
    guildWarScene->SetActive(true);
    labels_gob.SetActive(true);
}
void GuildWarSceneCanvasUI::CloseScene() {
    guildWarScene->SetActive(false);
    labels_gob.SetActive(false);
}
bool GuildWarSceneCanvasUI::IsOpendSence() const {
    return guildWarScene && guildWarScene->Visible();
}

// ---- labels

void GuildWarSceneCanvasUI::Refresh() {
    was_known_ = IsMapKnown();
    FillCities();
    UpdateTeamPath();
    if (!was_known_) return;
    const GuildWarDBManager& war = GuildWarDBManager::Instance();
    const int32_t home = war.hasQualification ? war.mainCityId : 0;
    const std::optional<Vec3> middle = field_->FootOf(war.maxCityId), zone = field_->FootOf(home);
    constexpr float to_the_middle = 0.2f;  // where the way to all others begins
    const Vec3 seen = middle.value_or(Vec3());
    const Vec3 below_teams = {0, 0, -3};  // the teams cover the lower edge
    field_->Eye().ComeTo(home, zone ? Lerp(*zone, seen, to_the_middle) + below_teams : seen);
}

void GuildWarSceneCanvasUI::FillCities() {
    std::vector<GuildWarfareGroupCityInfo> cities;
    for (const auto& [id, city] : GuildWarDBManager::Instance().cityInfoDict) {
        if (field_->FootOf(id)) cities.push_back(city);
    }
    // Cities in front come last, so that the signs above them cover the names of those behind.
    std::ranges::stable_sort(cities, std::greater(), [this](const GuildWarfareGroupCityInfo& city) {
        return field_->FootOf(city.city_id)->z;
    });
    cityAttachArray.Show(
        city_template, cities, [&](GuildWarSceneCityAttach& attach, const GuildWarfareGroupCityInfo& city) {
            attach.SetData(city);
            TargetFollower::On(attach.top_gob)->Follow(*field_->TopOf(city.city_id), {0, 30});
            TargetFollower::On(attach.bottom_gob)->Follow(*field_->GateOf(city.city_id), {0, -14});
        });
}

// Only shows teams that travel: those that rest are shown by their cities.
void GuildWarSceneCanvasUI::UpdateTeamPath() {
    const auto place_of = [field = field_](int32_t index) -> std::optional<Vec3> {
        const std::optional<WarWays::Spot> spot = field ? field->SpotOf(index) : std::nullopt;
        return spot ? std::optional(spot->place) : std::nullopt;
    };
    selfPathIconArray.Show(
        team_template, GuildWarDBManager::Instance().myTeamList,
        [&](GuildWarScenePathAttachIcon& icon, const ReadySquadInfo& team, int index) {
            icon.SetData(team.skin_id, index);
            TargetFollower::On(engine::Ref<SceneObject>(icon.Object()))
                ->Follow(ScreenTarget(ScreenTarget::Place([=] { return place_of(index); })));
        });
}

// ---- touches

int32_t GuildWarSceneCanvasUI::CityAt(Vec2 pixel) const {
    const engine::Camera* camera = engine::Camera::Main();
    if (!IsOpendSence() || !camera) return 0;
    int32_t nearest = 0;
    float nearest_away = 1;  // in radii of the city
    for (int row = 0; row < cityAttachArray.Count(); ++row) {
        const Widget<GuildWarSceneCityAttach> attach = cityAttachArray[row];
        const int32_t city = attach->CityId();
        if (engine::Area::Of(*attach->bottom_gob)->ContainsScreenPoint(pixel)) return city;
        const Vec3 foot = *field_->FootOf(city), gate = *field_->GateOf(city);
        const Vec2 middle = camera->ToScreen(foot + Vec3(0, 1, 0)).XY();
        const float radius =
            Distance(camera->ToScreen(foot + Vec3(foot.z - gate.z, 0, 0)).XY(), camera->ToScreen(foot).XY());
        const float away = Distance(middle, pixel) / radius;
        if (away < nearest_away) nearest = city, nearest_away = away;
    }
    return nearest;
}

void GuildWarSceneCanvasUI::MoveTo(int32_t city_id) const {
    if (const std::optional<Vec3> place = field_->FootOf(city_id)) field_->Eye().MoveTo(*place);
}

// ---- what is told

void GuildWarSceneCanvasUI::ShowTip(const std::string& text) const {
    tipUI->OpenError(text, TextOf("SYSTEM_TIPS_1"));
}
void GuildWarSceneCanvasUI::ShowTipLabel(const std::string& text, float seconds) const {
    tipLabelUI->ShowTipLabel(text, seconds);
}
void GuildWarSceneCanvasUI::ClearTips() const {
    if (!tipLabelUI) return;
    for (SceneObject* label : tipLabelUI->Object().Children()) label->SetActive(false);
}
void GuildWarSceneCanvasUI::ShowConfrim(const std::string& desc, const Callback<void()>& cb_confirm,
                                        const std::string& title, const Callback<void()>& cb_cancel) const {
    confirmUI->ShowConfirm(desc, cb_confirm, title, cb_cancel);
}
void GuildWarSceneCanvasUI::ShowHelp(const std::string& key) const {
    helpUI->Show(TextOf(key));
}
void GuildWarSceneCanvasUI::ShowItemTips(const ItemAnyInfo& info) {
    OpenItemTip(info);
}
void GuildWarSceneCanvasUI::CommonErrorUI(const S2C_MessageVO& message) const {
    engine::LogWarning("收到错误码:", message.type);
    ShowTip(ErrorCodeUtils::GetErrorCodeTips(message.GetData<S2C_Lobby_Error>()));
}

std::string GuildWarSceneCanvasUI::RefreshGuildWarState(int32_t phase, int32_t status) {
    constexpr int32_t rank_text = 946, first_text = 947, statuses = 3;
    const auto text = [](int32_t number) { return TextOf(engine::Concat("SYSTEM_TIPS_", number)); };
    if (phase == static_cast<int32_t>(GuildWarPhaseType::rank)) return text(rank_text);
    if (phase < 1 || phase > static_cast<int32_t>(GuildWarPhaseType::rank)) return "";
    if (status < 1 || status > statuses) return "";
    return text(first_text + (phase - 1) * statuses + status - 1);
}

void GuildWarSceneCanvasUI::DelayOpen() {
    CallLater(5, [] { YVKBridgeManager::Instance().OpenGuildWarMainUI(); });
}

}  // namespace game
