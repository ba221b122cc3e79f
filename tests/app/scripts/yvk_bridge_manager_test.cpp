#include "app/scripts/yvk_bridge_manager.h"

#include <gmock/gmock.h>

namespace game {
namespace {

using testing::ElementsAre;

// Answers yes, and writes down what it is asked.
struct TestScripts final : ScriptLayer {
    std::any Invoke(std::string_view type, std::string_view method,
                    const std::vector<std::any>& arguments) override {
        std::string call(type.substr(type.rfind('.') + 1));
        call += '.';
        call += method;
        for (const std::any& argument : arguments) {
            if (const auto* number = std::any_cast<int32_t>(&argument)) call += ' ' + std::to_string(*number);
            if (const auto* text = std::any_cast<std::string>(&argument)) call += ' ' + *text;
            if (const auto* bytes = std::any_cast<engine::Bytes>(&argument))
                call += " bytes:" + std::to_string(bytes->size());
        }
        calls.push_back(call);
        return true;
    }
    static inline std::vector<std::string> calls;
};

TEST(YVKBridgeManager, CallsReachTheScriptsWhileThereAreAny) {
    YVKBridgeManager& bridge = YVKBridgeManager::Instance();
    const auto use = [&] {
        tolvi::ByteBuf message(16);
        message.WriteByte(1);
        message.WriteByte(2);
        message.ReadByte();
        bridge.OpenModStory(12);
        bridge.GoToAnywhere(52);
        bridge.OpenDispatchUI(812, "晨星");
        bridge.BytesToMessage(message, 40001, 99);
        return std::vector<bool>{bridge.IsCanShowInvitation(), bridge.GetTypeTimes(3), bridge.IsBuyResCard()};
    };
    TestScripts::calls.clear();
    EXPECT_THAT(use(), ElementsAre(true, false, false));
    bridge.Init(std::make_unique<TestScripts>());
    EXPECT_THAT(use(), ElementsAre(true, true, true));
    bridge.Dispose();
    use();
    EXPECT_THAT(TestScripts::calls,
                ElementsAre("YVKGameBridge.ResetYVKInfo", "YVKGameBridge.OpenModStory 12",
                            "GoToAnywhere.Go 52", "YVKGameBridge.OpenDispatchUI 812 晨星",
                            "YVKGameBridge.OnMessage bytes:1 40001", "YVKGameBridge.IsCanShowInvitation",
                            "YVKGameBridge.GetVipCardDoubleDiamondTimes 3", "YVKGameBridge.IsBuyResCard"));
}

}  // namespace
}  // namespace game
