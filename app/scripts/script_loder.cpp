#include "app/scripts/script_loder.h"

#include <algorithm>

#include "app/scripts/script_records.h"
#include "app/scripts/script_runtime_handler.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/scripts/yvk_launcher.h"
#include "engine/core/log.h"
#include "engine/core/main_thread.h"
#include "ui/scripts/script_view.h"

namespace game {

namespace {

using engine::Sandbox;

class SandboxedScripts final : public ScriptLayer {
  public:
    ~SandboxedScripts() override {
        ScriptView::CloseAll();
        YVKLauncher::Clear();
        // One of them may have ended all, and runs still.
        if (sandbox_->Running()) engine::MainThread::Post([ended = std::move(sandbox_)] {});
    }

    bool Read(engine::ByteView code) {
        return ScriptRuntimeHandler::Init(*sandbox_) && sandbox_->Run(engine::AsText(code), "yvk_code");
    }

    bool Serves(std::string_view name) const override {
        bool has = false;
        sandbox_->Enter(name, [&](lua_State* state) {
            constexpr const char* tables[] = {"YVK.screens", "YVK.YVKGameBridge", "YVK.GoToAnywhere"};
            has =
                std::ranges::any_of(tables, [&](const char* one) { return Sandbox::Find(state, one, name); });
        });
        return has;
    }

    bool Invoke(std::string_view type, std::string_view method, std::span<const ScriptValue> arguments,
                ScriptAnswer answer) override {
        std::optional<Sandbox::Starting> starting;
        if (!has_started_) starting.emplace(*sandbox_);
        has_started_ |= type == "YVK.YVKLauncherBridge";
        const bool is_fine = sandbox_->Enter(method, [&](lua_State* state) {
            if (!Sandbox::Find(state, type, method)) return;
            for (const ScriptValue& value : arguments) PushValue(state, *value.type, value.place);
            engine::script::Call(state, static_cast<int>(arguments.size()), answer.type ? 1 : 0);
            if (answer.type) ReadValue(state, -1, *answer.type, answer.place);
        });
        if (!is_fine) EndIfFull();
        return is_fine;
    }

  private:
    // Without memory nothing of theirs would ever work again.
    void EndIfFull() const {
        if (sandbox_->Memory() < Sandbox::Limits().memory / 4 * 3) return;
        engine::LogError("the scripts have filled their memory, and end");
        engine::MainThread::Post([] { YVKBridgeManager::Instance().Dispose(); });
    }

    // Also held by what is posted.
    std::shared_ptr<Sandbox> sandbox_ = std::make_shared<Sandbox>();
    bool has_started_ = false;
};

}  // namespace

std::unique_ptr<ScriptLayer> ScriptLoder::Load(engine::ByteView code) {
    auto scripts = std::make_unique<SandboxedScripts>();
    if (!scripts->Read(code)) return nullptr;
    engine::LogInfo("热更dll加载成功");
    return scripts;
}

}  // namespace game
