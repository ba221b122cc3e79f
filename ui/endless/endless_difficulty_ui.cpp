#include "ui/endless/endless_difficulty_ui.h"

#include <optional>

#include "app/states/state_events.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/constants/game_function.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/ui/look.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/endless/endless_events.h"
#include "ui/endless/endless_levels.h"
#include "ui/endless/endless_main_ui.h"

namespace game {

using engine::Area;
using engine::Concat;

FIELDS(EndlessDifficultyAttachment, locked, levelName, wave_text);
FIELDS(EndlessDifficultyUI, field, attachment, close_button, levelUnLockInfo);

namespace {

const tolvi::Rows<EndlessLevelInfo>& Levels() {
    return EndlessLevelCampaignConfigManager::Instance().GetLevelInfos();
}

// Whether levels that need stones are switched off: they are a function of their own.
bool IsStoneOff() {
    return Store<FunctionOpening>().IsFunctionOff(GameFunction::ENDLESS_USE_STONE);
}
bool LeadsThere(int32_t level) {
    const bool is_off = EndlessLevels::TypeOf(level) == EndlessType::USE_STONE && IsStoneOff();
    return !is_off && EndlessDifficultyUI::IsOpen(level);
}

}  // namespace

// ---- a level

// Centres the icon and the words together.
void EndlessDifficultyAttachment::OnCreate() {
    BasicUIScreen::OnCreate();
    for (const Widget<Text>& text : {levelName, wave_text})
        if (text) Area::Of(text->Object())->SetFit(Area::Fit::Width);
}

void EndlessDifficultyAttachment::SetData(const EndlessLevelInfo& level) {
    const int32_t wave = EndlessLevels::FurthestWave(level.level);
    levelName->SetValue(EndlessLevels::NameOf(level.level));
    locked.SetActive(!EndlessDifficultyUI::IsOpen(level.level));
    wave_text.SetActive(wave > 0);
    wave_text->SetValue(TextOf("ENDLESS_BAND", {std::to_string(wave)}));
}

// ---- all of them

void EndlessDifficultyUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::ENDLESS_DIFFICULTY_CLICK, Bind<&EndlessDifficultyUI::OnChooseDifficulty>(this));
    Listen(EVENT_DEFINE::ENDLESS_UPDATA, Bind<&EndlessDifficultyUI::ShowLevels>(this));
    const Callback<void()> ask([] { Server::Send(C2S_MESSAGE_TYPE::GET_ALCHEMY_INFO); });
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS, ask);  // also for the lobby of a level, which lies over the map
    ask();                                         // the player may have risen since he was told
    size_t pad = 0;
    for (const EndlessLevelInfo& level : Levels()) {
        if (const Widget<Button> box = field->Pad(pad++))
            Listen(box, [name = Concat(click_prefix, level.level)] {
                EVENT_DEFINE::ENDLESS_DIFFICULTY_CLICK.Raise(name);
            });
    }
}

void EndlessDifficultyUI::Open() {
    levelUnLockInfo->Close();
    if (attachments_.size() != Levels().Count()) ShowField();
    ResetPosition();
    Object().SetActive(true);
    ShowLevels();
}

void EndlessDifficultyUI::ShowField() {
    attachments_.clear();
    field->Show(EndlessWay::PlanOf(static_cast<int>(Levels().Count())),
                {.left = 80, .top = 110, .right = 80, .bottom = 90, .colors = "abyss"});
    for (size_t pad = 0; pad < field->PadCount(); ++pad) {
        EndlessDifficultyAttachment& name = attachment.Copy(&field->Pad(pad)->Object());
        Area& area = *Area::Of(name.Object());
        area.SetLayout(FieldView::SignAt(FieldView::Side::Under, area.Layout().size, -2));
        attachments_.emplace_back(name);
    }
}

// Marks the deepest level that is open.
void EndlessDifficultyUI::ShowLevels() {
    constexpr engine::Color closed = engine::Hex(0x6a7890), open = engine::Hex(0xc8d4e4);
    constexpr engine::Color in_the_dark = engine::Hex(0x9aa6b8);
    std::optional<int32_t> deepest;
    for (const EndlessLevelInfo& level : Levels()) {
        const bool is_of_stone = EndlessLevels::TypeOf(level.level) == EndlessType::USE_STONE;
        if (!is_of_stone && IsOpen(level.level) && level.level > deepest.value_or(0)) deepest = level.level;
    }
    size_t pad = 0;
    for (const EndlessLevelInfo& level : Levels()) {
        if (pad >= attachments_.size()) break;
        attachments_[pad]->SetData(level);
        const std::vector<std::string> enemies = EndlessLevels::EnemiesOf(level.level);
        const bool is_open = LeadsThere(level.level);
        const bool is_lit = EndlessLevels::TypeOf(level.level) != EndlessType::USE_STONE || !IsStoneOff();
        field->Put(pad++, {.figure = enemies.empty() || !is_lit ? "" : enemies.back(),
                           .ring = deepest == level.level ? engine::look::gold
                                   : is_open              ? open
                                                          : closed,
                           .tint = is_open ? engine::Color() : in_the_dark});
    }
}

void EndlessDifficultyUI::ResetPosition() {
    close_button.SetActive(true);
}

bool EndlessDifficultyUI::IsOpen(int32_t level) {
    return Store<CampaignProgress>().EndlessIsOpenLevel(level);
}

void EndlessDifficultyUI::OnChooseDifficulty(const std::string& name) {
    int32_t level = 0;
    if (name.starts_with(click_prefix) &&
        engine::ParseNumber(std::string_view(name).substr(click_prefix.size()), level))
        OpenDifficulty(level);
}

void EndlessDifficultyUI::OpenDifficulty(int32_t level) {
    if (!EndlessLevels::InfoOf(level)) {
        return engine::LogWarning("there is no level ", level, " of the abyss");
    }
    levelUnLockInfo->Close();
    if (!IsOpen(level)) return levelUnLockInfo->OpenEndless(level);
    if (EndlessLevels::TypeOf(level) == EndlessType::USE_STONE && IsStoneOff())
        return UIUtils::ShowTip("SYSTEM_TIPS_13");
    close_button.SetActive(false);
    HallScreens::OpenPage<EndlessMainUI>([level](EndlessMainUI& lobby) { lobby.Open(level); });
}

}  // namespace game
