#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "app/scripts/yvk_bridge_manager.h"
#include "base/signed_list.h"

namespace game {

// Have every screen and method, answer yes, and write down what they are asked.
struct TestScripts final : ScriptLayer {
    bool Serves(std::string_view) const override { return true; }
    bool Invoke(std::string_view type, std::string_view method, std::span<const ScriptValue> arguments,
                ScriptAnswer answer) override {
        std::string call(type.substr(type.rfind('.') + 1));
        call += '.';
        call += method;
        for (const ScriptValue& argument : arguments) {
            using tolvi::Kind;
            const Kind kind = argument.type->kind;
            if (kind == Kind::Int32)
                call += ' ' + std::to_string(*static_cast<const int32_t*>(argument.place));
            if (kind == Kind::String) call += ' ' + *static_cast<const std::string*>(argument.place);
            if (kind == Kind::Bytes)
                call += " bytes:" + std::to_string(static_cast<const engine::Bytes*>(argument.place)->size());
        }
        calls.push_back(call);
        if (answer.type) *static_cast<bool*>(answer.place) = true;
        return method != fails;
    }
    static inline std::vector<std::string> calls;
    static inline std::string fails;  // a method

    static constexpr const char* code = "code";
    static constexpr const char* publisher =
        "3d4017c3e843895a92b70aa74d1b7ebc9c982ccf2ec4968cc0cd55f12af4660c";
    // The list that this publisher has signed.
    static std::string Sign(const std::vector<std::pair<std::string, std::string>>& files,
                            int32_t version = 1) {
        tolvi::SignedList::Files listed;
        for (const auto& [name, text] : files) listed[name] = engine::AsBytes(text);
        return tolvi::SignedList::Sign("4ccd089b28ff96da9db6c346ec114e0f5b8a319f35aba624da8cf6ed4fb8a6fb",
                                       version, listed);
    }
    static YVKBridgeManager::Interpreter Interpreter() {
        return {[](engine::ByteView) { return std::make_unique<TestScripts>(); }, publisher};
    }
};

// They run while it lives.
class RunningTestScripts {
  public:
    RunningTestScripts() : usual_(std::exchange(bridge_.interpreter, TestScripts::Interpreter())) {
        bridge_.Dispose();
        const auto bytes = [](std::string_view text) { return engine::Bytes(text.begin(), text.end()); };
        bridge_.UseFiles(
            bytes(TestScripts::code),
            {{"yvk_code.sig", bytes(TestScripts::Sign({{"yvk_code.bytes", TestScripts::code}}))}});
        bridge_.Init();
    }
    ~RunningTestScripts() {
        bridge_.Dispose();
        bridge_.UseFiles({}, {});
        bridge_.interpreter = usual_;
    }
    RunningTestScripts(const RunningTestScripts&) = delete;

  private:
    YVKBridgeManager& bridge_ = YVKBridgeManager::Instance();
    YVKBridgeManager::Interpreter usual_;
};

}  // namespace game
