#include "ui/base/basic_ui_screen.h"

#include <algorithm>
#include <optional>

#include "app/stores/question.h"
#include "app/stores/server.h"
#include "app/stores/user_db_manager.h"
#include "app/text/error_code_utils.h"
#include "app/text/text_of.h"
#include "app/tutorials/guide_manager.h"
#include "app/tutorials/tutorial_battle_manager.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "app/tutorials/tutorial_main_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/constants/shared_events.h"
#include "config/managers/steps/guide_config_manager.h"
#include "config/managers/steps/story_dialogue_config_manager.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "engine/animation/tween.h"
#include "engine/core/log.h"
#include "net/messages/account.h"
#include "net/messages/refusal_of.h"
#include "net/udp_net_manager.h"
#include "ui/canvases/main_scene_canvas_ui.h"

namespace game {

namespace {

// The tables of tutorials name buttons and screens by their path without the canvas.
std::string KeyOf(const SceneObject& object) {
    const std::string path = object.Path();
    const size_t slash = path.find('/');
    return slash == std::string::npos ? path : path.substr(slash + 1);
}

// ---- clicks that do more than their handler

struct WrappedClick {
    std::string button_key;
    BasicUIScreen::Click call;
    std::string locktip;  // empty: it's not locked

    void Run() const {
        if (!locktip.empty()) {
            EVENT_DEFINE::TIPS.Raise(TextOf(locktip));
            return;
        }
        call();
        EVENT_DEFINE::ON_TUTORIAL_BUTTON_EVENT.Raise(button_key);
    }
};

struct WrappedEntry {
    engine::Ref<Button> button;
    BasicUIScreen::Click handler;
    BasicUIScreen::Click wrapper;
};

// All wrapped clicks of this run; those of one button stand in the order in which they were bound.
std::vector<WrappedEntry>& WrappedEntries() {
    static auto& entries = *new std::vector<WrappedEntry>;
    return entries;
}

bool TutorialWaitsFor(const std::string& key) {
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    if (battle.is_story()) return StoryDialogueConfigManager::Instance().IsNeedButtonCheck(key);
    if (battle.is_single_prologue() && TutorialBattleManager::Instance().IsHasTutorial()) {
        return TutorialBattleConfigManager::Instance().IsNeedTutorialCheck(key);
    }
    if (UserDBManager::Instance().IsRunTutorialBattle()) {
        return TutorialBaseConfigManager::Instance().IsNeedTutorialCheck(key);
    }
    return TutorialMainConfigManager::Instance().IsNeedTutorialCheck(key) &&
           !TutorialMainManager::Instance().IsFinish();
}

bool GuideWaitsFor(const std::string& key) {
    return GuideManager::Instance().IsHasStep() && GuideConfigManager::Instance().IsNeedButtonCheck(key);
}

bool MainTutorialRuns() {
    return BattleUserDBManager::Instance().curTutorial_type == TutorialType::MAIN &&
           !TutorialDBManager::Instance().IsFinish(TutorialType::MAIN);
}

// Keeps a button closed while a request is on its way, also for who closes the window and opens it again. The
// answer to an earlier one of the same kind, from wherever it was sent, doesn't open it.
class AnswerLock final : public engine::Component, Listener {
  public:
    void Close(std::initializer_list<int32_t> replies) {
        Open();
        const auto take_answer = [this](const S2C_MessageVO&) {
            if (!Question::IsForEarlier(Latest())) Open();
        };
        for (const int32_t reply : replies) {
            Listen(reply, take_answer);
            Listen(RefusalOf(reply), take_answer);
        }
        Listen(S2C_MESSAGE_TYPE::GLOBAL_ERROR_MESSAGE.id,
               [this, own = std::vector(replies)](const S2C_MessageVO&) {
                   for (const int32_t reply : own) Question::GiveUp(RequestBehind(reply), Latest());
                   Open();
               });
        latest_.reset();
        is_closed_ = true;
        since_ = UDPNetManager::Instance().Moment();
        auto& button = *Object().Get<Button>();
        button.SetWaiting(true);
        button.SetTakesTwoTapsAsOne(true);  // the answer may come before the second one
    }
    void OnStep() override {
        if (!is_closed_) return;
        Latest();
        if (!Server::IsConnected() || UDPNetManager::Instance().HasHadTime(since_)) Open();
    }
    void OnHide() override { Latest(); }  // there are no steps then

  private:
    // What it waits for may go out just behind Close, and something else behind that. So it's the last one of
    // its kind up to this number.
    int64_t Latest() {
        if (!latest_) latest_ = Question::Latest();
        return *latest_;
    }
    void Open() {
        EndListening();
        is_closed_ = false;
        Object().Get<Button>()->SetWaiting(false);
    }

    bool is_closed_ = false;
    std::optional<int64_t> latest_;
    int64_t since_ = 0;  // a moment of the connection
};

void TellTutorials(const SceneObject& object, const tolvi::Event<std::string>& main_event,
                   const tolvi::Event<std::string>& guide_event) {
    const bool main = MainTutorialRuns();
    const bool guide = GuideManager::Instance().isRuning();
    if (!main && !guide) return;
    const std::string key = KeyOf(object);
    if (main && TutorialMainManager::Instance().IsNeedUICheck(key)) {
        main_event.Raise(key);
    }
    if (guide && GuideManager::Instance().IsNeedUICheck(key)) {
        guide_event.Raise(key);
    }
}

}  // namespace

BasicUIScreen::BasicUIScreen() = default;
BasicUIScreen::BasicUIScreen(const BasicUIScreen& other) = default;
BasicUIScreen::~BasicUIScreen() = default;

void BasicUIScreen::OnShow() {
    UseTutorial(Object());
}

void BasicUIScreen::OnHide() {
    UseTutorialDisable(Object());
    EndListening();
}

void BasicUIScreen::ButtonOnClickAddListener(const engine::Ref<Button>& button, const Click& handler) {
    if (!button) return;
    const std::string key = KeyOf(button->Object());
    const std::string locktip(BattleUserDBManager::Instance().IsHasBattleFunctionLockTip(key));
    if (locktip.empty() && !TutorialWaitsFor(key) && !GuideWaitsFor(key)) {
        button->clicked.Add(handler);
        return;
    }
    const Click wrapper = [click = WrappedClick{key, handler, locktip}] { click.Run(); };
    std::erase_if(WrappedEntries(), [](const WrappedEntry& entry) { return !entry.button; });
    WrappedEntries().push_back({button, handler, wrapper});
    button->clicked.Add(wrapper);
}

void BasicUIScreen::ButtonOnClickRemoveListener(const engine::Ref<Button>& button, const Click& handler) {
    if (!button) return;
    std::vector<WrappedEntry>& entries = WrappedEntries();
    const auto entry = std::find_if(entries.begin(), entries.end(), [&](const WrappedEntry& entry) {
        return entry.button == button && entry.handler == handler;
    });
    if (entry == entries.end()) {
        button->clicked.Remove(handler);
    } else {
        button->clicked.Remove(entry->wrapper);
        entries.erase(entry);
    }
}

std::vector<BasicUIScreen::Click> BasicUIScreen::GetWrappedAction(const Button& button) {
    std::vector<Click> handlers;
    for (const WrappedEntry& entry : WrappedEntries()) {
        if (entry.button.Get() == &button) handlers.push_back(entry.handler);
    }
    return handlers;
}

void BasicUIScreen::UseTutorial(const SceneObject& object) {
    TellTutorials(object, EVENT_DEFINE::ON_TUTORIAL_GAME_UI_CHANGE_SHOW, EVENT_DEFINE::GUIDE_CHANGE_UI_SHOW);
}

void BasicUIScreen::UseTutorialDisable(const SceneObject& object) {
    TellTutorials(object, EVENT_DEFINE::ON_TUTORIAL_GAME_UI_CHANGE_HIDE, EVENT_DEFINE::GUIDE_CHANGE_UI_HIDE);
}

void BasicUIScreen::UseTutorialSendState(std::string_view state) {
    const std::string name(state);
    if (MainTutorialRuns()) {
        EVENT_DEFINE::ON_TUTORIAL_GAME_STATE_CHANGE.Raise(name);
    }
    if (UserDBManager::Instance().IsSendMainGuideEvent()) {
        EVENT_DEFINE::GUIDE_CHANGE_STATE.Raise(name);
    }
}

void BasicUIScreen::PlayAnimation() {
    constexpr float seconds = 0.15f;
    auto& area = Object().GetOrAdd<engine::Area>();
    area.SetOpacity(0);
    engine::PlayTween(engine::FadeTo(area, 1, seconds).WhenDone(Bind<&BasicUIScreen::MyCallback>(this)));
}

void BasicUIScreen::SetAllName(const Widget<Text>& nametext, const Widget<Text>& gamenametext,
                               const std::string& name, const std::string& gamename) {
    nametext->SetValue(name == "empty" ? gamename : name);
    gamenametext->SetValue("(" + (gamename == "empty" ? name : gamename) + ")");
}

void BasicUIScreen::CommonErrorUI(const S2C_MessageVO& message) {
    engine::LogWarning("收到错误码:", message.type);
    const MainSceneCanvasUI* canvas = MainSceneCanvasUI::Instance();
    if (!canvas) return;
    canvas->error_ui->OpenError(ErrorCodeUtils::GetErrorCodeTips(message.GetData<S2C_Lobby_Error>()),
                                TextOf("SYSTEM_TIPS_1"));
}

void BasicUIScreen::LockUntilAnswer(const Widget<Button>& button, std::initializer_list<int32_t> replies) {
    if (button) button->Object().GetOrAdd<AnswerLock>().Close(replies);
}

}  // namespace game
