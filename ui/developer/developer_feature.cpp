#include "app/feature.h"
#include "app/game.h"
#include "app/states/way_back.h"
#include "app/stores/server.h"
#include "base/storage/download_manager.h"
#include "engine/core/text.h"
#include "net/messages/developer.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/developer/zuobi_setting_ui.h"
#include "ui/downloads/clean_up_ui.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(BATTLE_EDITOR_LOAD_SCENE)
}

namespace {

namespace ask = C2S_MESSAGE_TYPE;

// Reads "100001 5", an item and how many; without a number, one.
void AddItems(const std::string& argument) {
    const size_t gap = std::min(argument.find(' '), argument.size());
    C2S_ItemReward item{.count = 1};
    const bool is_understood =
        engine::ParseNumber(argument.substr(0, gap), item.id) &&
        (gap == argument.size() || engine::ParseNumber(argument.substr(gap + 1), item.count));
    if (!is_understood) return UIUtils::ShowError("请填写编号和数量，如 100001 5");
    Server::Send(ask::CC_ADD_ITEMS, item);
}
template <int32_t id, int32_t count>
void Add(const std::string&) {
    Server::Send(ask::CC_ADD_ITEMS, C2S_ItemReward{.id = id, .count = count});
}
template <const auto& request>
void Ask(const std::string&) {
    Server::Send(request);
}

void CheckFiles(const std::string&) {
    HallScreens::Open<CleanUpUI>([](CleanUpUI& screen) {
        screen.Open();
        screen.autoCheckUI->Open();
    });
}
// The editor of battles isn't a part of the game: it only opens if somebody listens to this event.
void OpenBattleEditor(const std::string&) {
    if (EVENT_DEFINE::BATTLE_EDITOR_LOAD_SCENE.IsHeard())
        EVENT_DEFINE::BATTLE_EDITOR_LOAD_SCENE.Raise();
    else
        UIUtils::ShowTip("SYSTEM_TIPS_13");
}

constexpr DeveloperRow developer[] = {
    {"物品", "添加物品", AddItems},
    {"物品", "银两 +10000", Add<0, 10'000>},
    {"物品", "勾玉 +1000", Add<1, 1'000>},
    {"物品", "阅历 +1000", Add<19, 1'000>},
    {"物品", "全部英雄", Ask<ask::CC_ADD_PVP_CARDS>},
    {"物品", "贵族等级 +1", Ask<ask::ADD_VIP_LEVEL>},
    {"物品", "公会满级", Ask<ask::CC_GUILD_LEVEL_MAX>},
    {"关卡", "解锁全部关卡", Ask<ask::UNLOCK_ALL_BATTLE_LEVEL>},
    {"关卡", "背水一战的房间",
     [](const std::string&) { WayBack::To(*Game::Instance(), "GAME_STATE_BSYZ_CREATEROOM"); }},
    {"工具", "检查文件", CheckFiles},
    {"工具", "战斗编辑器", OpenBattleEditor},
    {"工具", "清除下载缓存",
     [](const std::string&) { tolvi::DownLoadManager::Instance().ClearAllDownloadCache(); }},
    {"工具", "重新启动", [](const std::string&) { Game::Instance()->Restart(); }},
};
constexpr CanvasRow canvases[] = {SceneCanvas<DeveloperCanvasUI>("main", 1)};

bool WantPanel(const char*) {
    DeveloperCanvasUI::is_wanted = true;
    return true;
}
constexpr LaunchOption options[] = {
    {"--developer", "",
     "the hall has a spanner that opens any battle and screen, and gives any goods if the server was started "
     "with it, too",
     WantPanel, true}};

}  // namespace

namespace features {
extern const Feature developer{.canvases = canvases, .developer = game::developer, .options = options};
}

}  // namespace game
