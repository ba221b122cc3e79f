#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "app/scripts/script_call.h"
#include "base/event.h"
#include "base/serialization/byte_buf.h"
#include "base/singleton.h"
#include "config/records/downloads.h"
#include "config/records/shared.h"
#include "engine/core/callback.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(OPEN_STAR_MAP, int32_t)  // a page of it, or -1
}

// An item that somebody wants to buy.
struct ItemSimpleInfo {
    int32_t id = 0;
    int32_t count = 0;
};

// The way to the screens that are made of downloaded scripts, and what these hear of the game. Each method of
// the scripts is a member that is called like a function. There is no interpreter yet, so nothing happens,
// and screens of ours stand in for those that a player needs (ui/scripts). Main thread only.
//
//     YVKBridgeManager::Instance().OpenModStory(level);
class YVKBridgeManager : public tolvi::Singleton<YVKBridgeManager> {
  public:
    // What runs the scripts, and with which key they have to be signed (base/signature.h): others never run.
    struct Interpreter {
        std::function<std::unique_ptr<ScriptLayer>(engine::ByteView code)> load;
        std::string publisher;
    };
    Interpreter interpreter;

    // At each start: the scripts, and the tables that they read, among which is their signature. Whoever
    // waits hears of each file.
    using Loaded = std::function<void(bool success, const std::string& url)>;
    void LoadHotFixCodeFormURL(const std::string& url, const Loaded& loaded);
    void LoadDataFromURL(const std::vector<FileVO>& files, const Loaded& loaded);

    // From now on they are called. The second time they only forget what they know of the last player.
    void Init();
    void Dispose() { scripts_.reset(); }
    bool is_init() const { return scripts_ != nullptr; }

    // A new scene is there: loads what the tables want to have in it, tells the scripts, and goes on.
    void OnChangeScene(const std::string& scene, const engine::Callback<void()>& done);
    // Messages whose records only they know.
    void BytesToMessage(const tolvi::ByteBuf& message, int32_t type, int64_t server_time) const;

    // Pages that the shop and the summons open with.
    int32_t shopPage = -1, gachaPage = 0;

    ScriptCall<> ResetYVKInfo{"ResetYVKInfo"}, Preload{"Preload"};
    // What stands in front of each request: token, versions of the client and of its resources.
    ScriptCall<std::string, int32_t, int32_t> SetUDPInfo{"SetUDPInfo"};
    ScriptCall<> CloseAllUI{"CloseAllUI"};

    // Modes.
    ScriptCall<> OpenActivityModMainUI{"OpenActivityModMainUI"},
        CloseActivityModMainUI{"CloseActivityModMainUI"};
    ScriptCall<int32_t> OpenModStory{"OpenModStory"};  // a level
    ScriptCall<> LoadModStory{"LoadModStory"};
    ScriptCall<int32_t> OpenStoneStoryUI{"OpenStoneStoryUI"};  // how the battle there has ended
    ScriptCall<> CloseRaid{"CloseRaid"}, ClosePvp2v2{"ClosePvp2v2"};
    ScriptCall<> OpenBSYZCreateRoomUI{"OpenBSYZCreateRoomUI"}, OpenYLQYMainUI{"OpenYLQYMainUI"};
    ScriptCall<> OpenActivityTowerUI{"OpenActivityTowerUI"}, OpenGuildWarMainUI{"OpenGuildWarMainUI"};
    // Level, hero, player, server, mode.
    ScriptCall<int32_t, int32_t, int32_t, int32_t, int32_t> OpenRecommendbattle{"OpenRecommendBattle"};
    ScriptCall<int32_t> OpenEndlessKeyBackpackUI{"OpenEndlessKeyBackpackUI"};
    ScriptCall<int32_t> OpenEndlessSecretRewardUI{"OpenEndlessSecretRewardUI"};
    ScriptCall<int32_t> OpenEndlessDaluTipsUI{"OpenEndlessDaluTipsUI"};
    ScriptCall<> OpenEndlessKeyUseUI{"OpenEndlessKeyUseUI"},
        OpenEndlessTransactionUI{"OpenEndlessTransactionUI"};
    ScriptCall<> OpenEndlessPlayerApplyUI{"OpenEndlessPlayerApplyUI"};
    ScriptCall<> OpenEndlessStoneApplyUI{"OpenEndlessStoneApplyUI"};
    ScriptCall<> OpenEGVEAuctionTransactionInfoUI{"OpenEGVEAuctionTransactionInfoUI"};

    // Shops, gifts, seasons.
    ScriptCall<int32_t> OpenMainShop{"OpenMainShop"};  // shopPage
    ScriptCall<> OpenSeasonShop{"OpenSeasonShop"}, OpenSeasonStore{"OpenSeasonStore"};
    ScriptCall<int32_t> OpenSeason{"OpenSeason"};  // a mode
    ScriptCall<> GetSeasonReddot{"GetSeasonReddotInfo"};
    ScriptCall<> OpenGacha{"OpenGacha"}, OpenLuckyBox{"OpenLuckyBox"}, OpenBackpack{"OpenBackpack"};
    ScriptCall<> OpenPopGift{"OpenPopGift"}, OpenFristPay{"OpenFristPay"}, OpenNewerGift{"OpenNewerGift"};
    ScriptCall<> OpenBackRewardGift{"OpenBackRewardGift"}, OpenAchieve{"OpenAchieve"};
    ScriptCall<ResourceCountVO, std::vector<ItemSimpleInfo>> OpenItemBuyUI{"UpdateBuyInfo"};
    ScriptCall<int32_t, int32_t> ShowItemBatch{"ShowItemBatch"};  // an exchange, a hero
    ScriptCall<> OpenGuildShop{"OpenGuildShop"}, CloseGuildShop{"CloseGuildShop"};
    ScriptQuestion<> IsCanShowInvitation{"IsCanShowInvitation", true};
    ScriptQuestion<> IsBuyResCard{"IsBuyResCard", false};
    ScriptQuestion<int32_t> GetTypeTimes{"GetVipCardDoubleDiamondTimes", false};

    // Heroes.
    ScriptCall<int32_t, int32_t> OpenHeroAccessories{"OpenHeroAccessories"};  // and a place
    ScriptCall<int32_t> OpenHeroRune{"OpenHeroRune"}, OpenHeroAnnalUI{"OpenHeroAnnalUI"};
    ScriptCall<int32_t> OpenHeroStoneUI{"OpenHeroStoneUI"}, OpenWingConfigUI{"OpenWingConfigUI"};
    ScriptCall<> OpenHeroStarSwitch{"OpenHeroStarSwitch"}, OpenHeroResonanceUI{"OpenHeroResonanceUI"};

    // Homes, and anywhere.
    ScriptCall<> OpenHomeLoftUI{"OpenHomeLoftUI"};
    ScriptCall<int32_t, std::string> OpenDispatchUI{"OpenDispatchUI"};  // a player
    // Ours.
    void OpenStarMapUI(int32_t jump_index) const { EVENT_DEFINE::OPEN_STAR_MAP.Raise(jump_index); }
    ScriptCall<int32_t> GoToAnywhere{"Go", "YVK.GoToAnywhere"};
    ScriptCall<int32_t, std::vector<std::string>> GoToAnywhereWithArgs{"GoWithArgs", "YVK.GoToAnywhere"};
    ScriptCall<int32_t, std::vector<std::string>> ShowUIInString{"ShowUIInString"};
    ScriptCall<int32_t, std::vector<int32_t>> ShowUIInInt{"ShowUIInInt"};

  private:
    friend ScriptLayer* Scripts();

    static constexpr std::string_view signature = "yvk_code.sig";  // among the tables

    const ScriptCall<engine::Bytes, int32_t, int64_t> on_message_{"OnMessage"};
    const ScriptCall<std::string, engine::Bytes> load_config_{"LoadConfig"};
    const ScriptCall<> start_{"Start", "YVK.YVKLauncherBridge"};
    engine::Bytes code_data_;
    std::map<std::string, engine::Bytes> file_data_;  // by name
    std::unique_ptr<ScriptLayer> scripts_;
};

}  // namespace game
