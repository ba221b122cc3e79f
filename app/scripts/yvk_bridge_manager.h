#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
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

    static const tolvi::RecordType Type;
};

// The way to the screens that are made of downloaded scripts, and what these hear of the game. Each method of
// the scripts is a member that is called like a function; where they have none nothing happens, or a plain
// page opens, and screens of ours stand in for those that a player needs (ui/scripts). Main thread only.
//
//     YVKBridgeManager::Instance().OpenModStory(level);
class YVKBridgeManager : public tolvi::Singleton<YVKBridgeManager> {
  public:
    YVKBridgeManager();

    // What runs the scripts, null for code that it can't run, and the key of their publisher
    // (base/signature.h), which never comes from a server. Others are for tests.
    struct Interpreter {
        std::function<std::unique_ptr<ScriptLayer>(engine::ByteView code)> load;
        std::string publisher;
    };
    Interpreter interpreter;

    // At each start: the scripts, and the files that they read, among which is the list that their publisher
    // has signed. Whoever waits hears of each file.
    using Loaded = std::function<void(bool success, const std::string& url)>;
    void LoadHotFixCodeFormURL(const std::string& url, const Loaded& loaded);
    void LoadDataFromURL(const std::vector<FileVO>& files, const Loaded& loaded);
    // The same from where they lie already.
    using Files = std::map<std::string, engine::Bytes, std::less<>>;  // by name
    void UseFiles(engine::Bytes code, Files files);

    // From now on they are called, if all files are as they were signed, and no older than those of the last
    // time. Once they run, they only forget what they know of the last player.
    void Init();
    // The screens of ours are back.
    void Dispose();
    bool is_init() const { return scripts_ != nullptr; }
    // One of the listed files; null without scripts.
    const engine::Bytes* FileOfScripts(std::string_view name) const;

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
    ScriptPageCall<int32_t, int32_t, int32_t, int32_t, int32_t> OpenRecommendbattle{"OpenRecommendBattle",
                                                                                    "PLAIN_RECOMMENDED"};
    ScriptPageCall<int32_t> OpenEndlessKeyBackpackUI{"OpenEndlessKeyBackpackUI", "PLAIN_KEYS"};
    ScriptPageCall<int32_t> OpenEndlessSecretRewardUI{"OpenEndlessSecretRewardUI", "PLAIN_TABLET_REWARDS"};
    ScriptCall<int32_t> OpenEndlessDaluTipsUI{"OpenEndlessDaluTipsUI"};
    ScriptPageCall<> OpenEndlessKeyUseUI{"OpenEndlessKeyUseUI", "PLAIN_KEY_CHOICE"},
        OpenEndlessTransactionUI{"OpenEndlessTransactionUI", "PLAIN_TRADE"};
    ScriptCall<> OpenEndlessPlayerApplyUI{"OpenEndlessPlayerApplyUI"};
    ScriptPageCall<> OpenEndlessStoneApplyUI{"OpenEndlessStoneApplyUI", "PLAIN_TABLET"};
    ScriptCall<> OpenEGVEAuctionTransactionInfoUI{"OpenEGVEAuctionTransactionInfoUI"};

    // Shops, gifts, seasons.
    ScriptCall<int32_t> OpenMainShop{"OpenMainShop"};  // shopPage
    ScriptCall<> OpenSeasonShop{"OpenSeasonShop"};
    ScriptPageCall<> OpenSeasonStore{"OpenSeasonStore", "PLAIN_SEASON_STORE"};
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
    ScriptCall<int32_t> OpenHeroRune{"OpenHeroRune"}, OpenWingConfigUI{"OpenWingConfigUI"};
    ScriptCall<int32_t> OpenHeroStoneUI{"OpenHeroStoneUI"};
    ScriptPageCall<int32_t> OpenHeroAnnalUI{"OpenHeroAnnalUI", "PLAIN_ANNALS"};
    ScriptPageCall<> OpenHeroStarSwitch{"OpenHeroStarSwitch", "PLAIN_STAR_SWITCH"},
        OpenHeroResonanceUI{"OpenHeroResonanceUI", "PLAIN_RESONANCE"};

    // Homes, and anywhere.
    ScriptPageCall<> OpenHomeLoftUI{"OpenHomeLoftUI", "PLAIN_LOFT"};
    ScriptPageCall<int32_t, std::string> OpenDispatchUI{"OpenDispatchUI", "PLAIN_DISPATCH"};  // a player
    // Ours, unless they have one.
    void OpenStarMapUI(int32_t jump_index) const;
    ScriptCall<int32_t> GoToAnywhere{"Go", "YVK.GoToAnywhere"};
    ScriptCall<int32_t, std::vector<std::string>> GoToAnywhereWithArgs{"GoWithArgs", "YVK.GoToAnywhere"};
    ScriptCall<int32_t, std::vector<std::string>> ShowUIInString{"ShowUIInString"};
    ScriptCall<int32_t, std::vector<int32_t>> ShowUIInInt{"ShowUIInInt"};

  private:
    friend ScriptLayer* Scripts();

    // Whether they may run. Forgets what isn't listed.
    bool CheckFiles();
    bool LoadData() const;

    const ScriptCall<engine::Bytes, int32_t, int64_t> on_message_{"OnMessage"};
    const ScriptCall<std::string, engine::Bytes> load_config_{"LoadConfig"};
    // Gets lists of classes, of the game and of theirs, which nobody here has.
    using Classes = std::vector<std::string>;
    const ScriptCall<Classes, Classes> start_{"Start", "YVK.YVKLauncherBridge"};
    const ScriptCall<int32_t> open_star_map_{"OpenStarMapUI"};
    engine::Bytes code_data_;
    Files file_data_;
    std::unique_ptr<ScriptLayer> scripts_;
};

}  // namespace game
