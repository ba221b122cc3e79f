#include "app/rooms/joining.h"

#include "app/assets/asset_bundle_download_data_manager.h"
#include "app/rooms/rooms.h"
#include "app/scenes/scene_dialogs.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/constants/game_function.h"

namespace game {

std::string_view WhyNot(GameMode mode, int32_t level, RoomWay way) {
    constexpr std::string_view not_yet = "SYSTEM_TIPS_13";
    const RoomRules* rules = Rooms::RulesOf(mode);
    if (!rules) return not_yet;
    return rules->why_not ? rules->why_not(level, way) : "";
}

namespace {

// They open all at once for a player, who reads when.
bool AreRaidsClosed() {
    std::string why;
    const bool is_open = Store<FunctionOpening>().IsFunctionTipsOpen(GameFunction::raids, why);
    if (!is_open) SceneDialogs::ShowTip(why);
    return !is_open;
}

}  // namespace

bool IsRefused(GameMode mode, int32_t level, RoomWay way) {
    if (mode == GameMode::raid && AreRaidsClosed()) return true;
    const std::string_view why = WhyNot(mode, level, way);
    if (!why.empty()) SceneDialogs::ShowError(TextOf(why));
    return !why.empty();
}

bool IsStillDownloading(GameMode mode, int32_t level) {
    const RoomRules* rules = Rooms::RulesOf(mode);
    if (!rules || !rules->files) return false;
    int64_t size = 0;
    if (AssetBundleDownloadDataManager::Instance().IsDownloadFile(rules->files(level), size)) return false;
    SceneDialogs::ShowTip(mode == GameMode::gve ? "SYSTEM_TIPS_894" : "SYSTEM_TIPS_891");
    return true;
}

void Join(GameMode mode, int32_t room, const std::string& password) {
    if (LastAsked().room != room || !password.empty()) LastAsked() = {};
    if (const RoomRules* rules = Rooms::RulesOf(mode); rules && rules->join) rules->join(room, password);
}

AskedRoom& LastAsked() {
    static AskedRoom asked;
    return asked;
}

}  // namespace game
