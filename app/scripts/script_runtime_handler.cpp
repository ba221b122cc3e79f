#include "app/scripts/script_runtime_handler.h"

#include "app/scripts/event_offers.h"
#include "app/scripts/script_component.h"
#include "app/scripts/script_json.h"
#include "app/scripts/script_library.h"
#include "app/scripts/yvk_launcher.h"
#include "app/scripts/yvk_res.h"
#include "app/services/red_dot_manager.h"
#include "app/stores/tower/tower_db_manager.h"
#include "app/text/text_of.h"
#include "engine/core/log.h"
#include "engine/script/script_value.h"
#include "ui/guild/war/guild_war_offers.h"
#include "ui/scripts/mode_offers.h"
#include "ui/scripts/script_view.h"
#include "ui/scripts/script_widgets.h"
#include "ui/scripts/zq_runtime_utils.h"

namespace game {

namespace {

void LogError(const std::string& text) {
    engine::LogError("script: ", text);
}
std::string TextForScripts(const std::string& key) {
    return TextOf(key);
}
constexpr engine::ScriptOffer texts[] = {{"", "LogError", engine::Bound<&LogError>},
                                         {"", "TextOf", engine::Bound<&TextForScripts>}};

// What only their screens know: that the player has looked, and which activity's tower he climbs.
void VisitNode(int32_t dot) {
    RedDotManager::Instance().VisitNode(dot);
}
bool CheckRedDot(int32_t dot) {
    return RedDotManager::Instance().CheckRedDot(dot);
}
void SetActivity(int32_t activity) {
    TowerDBManager::Instance().activity_id = activity;
}
constexpr engine::ScriptOffer stores[] = {
    {"RedDotManager", "CheckRedDot", engine::Bound<&CheckRedDot>},
    {"RedDotManager", "VisitNode", engine::Bound<&VisitNode>},
    {"RedDotManager", "IsHasNewPetItemReddot", engine::Bound<&RedDotManager::IsHasNewPetItemReddot>},
    {"RedDotManager", "IsHasNewPetSkinReddot", engine::Bound<&RedDotManager::IsHasNewPetSkinReddot>},
    {"RedDotManager", "SetHasNewPetItemReddot", engine::Bound<&RedDotManager::SetHasNewPetItemReddot>},
    {"RedDotManager", "SetHasNewPetSkinReddot", engine::Bound<&RedDotManager::SetHasNewPetSkinReddot>},
    {"TowerDBManager", "SetActivity", engine::Bound<&SetActivity>},
};

}  // namespace

bool ScriptRuntimeHandler::Init(engine::Sandbox& domain) {
    Domain = domain;
    InitAdaptors();
    InitDelegates();
    domain.Offer(json_offers);
    domain.Offer(texts);
    domain.Offer(stores);
    return SetupRedirection();
}

void ScriptRuntimeHandler::InitAdaptors() {
    for (const auto& offers : {component_offers, widget_offers, view_offers, runtime_utils_offers,
                               asset_offers, mode_offers, guild_war_offers})
        Domain->Offer(offers);
}

void ScriptRuntimeHandler::InitDelegates() {
    for (const auto& offers : {event_offers, launcher_offers}) Domain->Offer(offers);
}

bool ScriptRuntimeHandler::SetupRedirection() {
    return Domain->Run(class_library, "class library") && Domain->Run(status_library, "status library") &&
           Domain->Run(view_library, "view library");
}

}  // namespace game
