#include "ui/heroes/growth/growth_button.h"

#include <optional>

#include "app/services/sound_play_manager.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/question.h"
#include "app/stores/store.h"
#include "app/text/reward_look.h"
#include "app/text/text_of.h"
#include "config/constants/sound_define.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "engine/ui/pointer.h"
#include "net/messages/gve.h"
#include "ui/base/long_press.h"
#include "ui/base/ui_utils.h"
#include "ui/heroes/growth/growth_effects.h"
#include "ui/heroes/hero_events.h"

namespace game {

FIELDS(GrowthButton, btn_levelUp, btn_break, lvup_text, break_text, btn_disLevelUp);

namespace {

struct Words {
    const char *icon, *name;
};
// In the order of HeroStep::To.
constexpr Words words[] = {{"laurel-crown", "HERO_STEP_DONE"},
                           {"upgrade", "HERO_STEP_LEVEL"},
                           {"breaking-chain", "HERO_STEP_BREAK"},
                           {"rank-3", "HERO_STEP_QUALITY"}};

std::string PriceOf(const HeroStep& step) {
    if (step.to == HeroStep::To::Nothing) return {};
    if (step.needed_quality > 0)
        return TextOf(step.to == HeroStep::To::Break ? "SYSTEM_TIPS_593" : "SYSTEM_TIPS_594",
                      {std::to_string(step.needed_quality)});
    if (step.needed_others) return TextOf("SYSTEM_TIPS_632", {std::to_string(step.needed_others->level + 1)});
    if (step.to == HeroStep::To::Level)
        return TextOf("HERO_STEP_EXPERIENCE", {std::to_string(step.experience)});
    return step.resource ? TextOf("HERO_STEP_SILVER", {std::to_string(step.resource->item_count)})
                         : std::string();
}

// A break or a quality has several prices: of the one that the player can't pay.
std::string LackOf(const ItemAnyInfo& missing) {
    const std::string name =
        missing.item_type == ITEM_TYPE::hero ? "HERO_CARD" : RewardLook::GetName(missing);
    return TextOf("HERO_STEP_MISSING", {TextOf(name), std::to_string(missing.item_count)});
}

}  // namespace

void GrowthButton::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_levelUp, Bind<&GrowthButton::Take>(this));
    Listen(btn_break, Callback<void()>([this] { look_first ? look_first(step_.to) : Take(); }));
    Listen(btn_disLevelUp, Bind<&GrowthButton::TellWhatIsMissing>(this));
    if (!btn_levelUp) return;
    const Widget<LongPress> press = LongPress::On(btn_levelUp);
    press->after = LongPress::soon;
    press->clicks_too = true;
    press->held = [this] {
        is_held_ = true;
        Take();
    };
    auto& released =
        btn_levelUp->Object().GetOrAdd<engine::PointerListener>().On(engine::PointerStep::Release);
    const Callback<void(const engine::PointerEvent&)> let_go([this](const auto&) { is_held_ = false; });
    released.Add(let_go);
    WhenItEnds([&released, let_go] { released.Remove(let_go); });
}

void GrowthButton::OnHide() {
    BasicUIScreen::OnHide();
    CancelCalls();
    is_held_ = false;
}

void GrowthButton::Show(const HeroStep& step, size_t choice) {
    const bool is_level = step.to == HeroStep::To::Level || step.to == HeroStep::To::Nothing;
    if (step.skin != step_.skin || !is_level) is_held_ = false;
    step_ = step;
    choice_ = choice;
    const Widget<Button>& button = is_level ? btn_levelUp : btn_break;
    const Widget<Text>& price = is_level ? lvup_text : break_text;
    for (const auto& one : {btn_levelUp, btn_break}) one.SetActive(one == button);
    for (const auto& one : {lvup_text, break_text}) one.SetActive(one == price);
    const Words& shown = words[static_cast<size_t>(step.to)];
    button->SetIcon(shown.icon);
    button->SetLabel(TextOf(step.is_lent ? "HERO_STEP_LENT" : shown.name));
    const std::optional<ItemAnyInfo> missing = step.IsOpen() ? step.Missing(choice) : std::nullopt;
    const bool is_ready = step.IsOpen() && !missing;
    button->SetInteractable(is_ready);
    price->SetValue(missing && !is_level ? LackOf(*missing) : PriceOf(step));
    price->SetColor(is_ready ? engine::look::text : engine::look::note);
    btn_disLevelUp.SetActive(!is_ready && step.to != HeroStep::To::Nothing);
}

// Levels may be asked for faster than the answers come, up to the next break, which nobody has asked for
// then. A break or a new quality locks the button until its answer.
void GrowthButton::Take() {
    const bool is_level = step_.to == HeroStep::To::Level;
    const Widget<Button>& button = is_level ? btn_levelUp : btn_break;
    if (!button->Interactable()) return;
    const auto take = [this, step = step_] { OnTaken(step); };
    const int32_t hero = HeroUtils::GetHeroOriginalId(step_.skin);
    if (step_.to == HeroStep::To::Quality) {
        LockUntilAnswer(button,
                        {S2C_MESSAGE_TYPE::GVE_HERO_QUALITY_UP, S2C_MESSAGE_TYPE::GVE_HERO_QUALITY_UP_ERROR});
        return Question::AskOnce(
            *this, C2S_MESSAGE_TYPE::GVE_HERO_QUALITY_UP, {.hero_id = hero},
            S2C_MESSAGE_TYPE::GVE_HERO_QUALITY_UP, take,
            {S2C_MESSAGE_TYPE::GVE_HERO_QUALITY_UP_ERROR, Bind<&GrowthButton::OnRefused>(this)});
    }
    if (!is_level) {
        LockUntilAnswer(button,
                        {S2C_MESSAGE_TYPE::GVE_HERO_LEVEL_UP, S2C_MESSAGE_TYPE::GVE_HERO_LEVEL_UP_ERROR});
    } else {
        const HeroStep next_break = HeroStep::ToBreak(step_.skin);
        const int32_t level = step_.level + Question::OnTheirWay(C2S_MESSAGE_TYPE::GVE_HERO_LEVEL_UP);
        if (next_break.to == HeroStep::To::Break && level >= next_break.level) return;
    }
    Question::AskOnce(*this, C2S_MESSAGE_TYPE::GVE_HERO_LEVEL_UP,
                      {.hero_id = hero, .use_which_item = is_level ? 0 : static_cast<int32_t>(choice_)},
                      S2C_MESSAGE_TYPE::GVE_HERO_LEVEL_UP, take,
                      {S2C_MESSAGE_TYPE::GVE_HERO_LEVEL_UP_ERROR, Bind<&GrowthButton::OnRefused>(this)});
}

// By now the store knows the new level.
void GrowthButton::OnTaken(const HeroStep& step) {
    if (!Visible()) return;
    if (step.to == HeroStep::To::Break) return GrowthEffects::ShowBreak(step.skin);
    if (step.to == HeroStep::To::Quality) return GrowthEffects::ShowQuality(step.skin);
    GrowthEffects::ShowLevel(step.skin);
    if (raised) raised();
    CancelCall(Bind<&GrowthButton::GoOn>(this));
    if (is_held_) CallLater(0.1f, Bind<&GrowthButton::GoOn>(this));
}
// Meanwhile the player may have let go, or have turned to another hero.
void GrowthButton::GoOn() {
    const bool is_answered = Question::OnTheirWay(C2S_MESSAGE_TYPE::GVE_HERO_LEVEL_UP) == 0;
    if (is_held_ && is_answered && step_.to == HeroStep::To::Level) Take();
}

void GrowthButton::OnRefused(const S2C_Lobby_Error& error) {
    is_held_ = false;
    if (Visible()) UIUtils::ShowRefusal(error);
}

void GrowthButton::TellWhatIsMissing() {
    if (!step_.IsOpen()) return UIUtils::ShowTip(PriceOf(step_));
    const bool is_quality = step_.to == HeroStep::To::Quality;
    if (const auto missing = is_quality ? step_.MissingResource() : step_.Missing(choice_)) {
        EVENT_DEFINE::SHOW_GET_ITEM_TIPS.Raise(*missing);
    } else if (is_quality && step_.MissingCards() > 0) {
        UIUtils::ShowTip("SYSTEM_TIPS_847");
    }
}

}  // namespace game
