#include "ui/team_preparation/slot_editor.h"

#include <algorithm>
#include <utility>

#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/page_window.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(SlotEditor, name_text, rename_button, cancel_button, save_button, close_button, poolSavePopUI,
       renameUI);

namespace {

// The one that was opened last.
engine::Ref<SlotEditor>& Latest() {
    static engine::Ref<SlotEditor> latest;
    return latest;
}

}  // namespace

void SlotEditor::OnShow() {
    BasicUIScreen::OnShow();
    Latest() = this;
    PageWindow::On(this);
    PageWindow::On(poolSavePopUI);
    saving.Forget();
    Listen(close_button, [this] { CheckSave(); });
    Listen(save_button, [this] { Save(); });
    Listen(cancel_button, [this] { Cancel(); });
    Listen(rename_button, Bind<&SlotEditor::OpenRename>(this));
}

// ---- its name

void SlotEditor::SetSlot(int32_t slot) {
    slot_ = static_cast<size_t>(std::clamp(slot, 0, slots - 1));
}

void SlotEditor::SetName(const std::string& saved) {
    saved_name_ = name_ = saved;
    ShowName();
}

void SlotEditor::ShowName() {
    const bool has_name = !name_.empty() && name_ != "empty";
    name_text->SetValue(has_name ? name_ : engine::Concat(TextOf("SYSTEM_TIPS_45"), slot_ + 1));
}

void SlotEditor::OpenRename() {
    constexpr int longest = 8;
    renameUI->Open({.title = TextOf("LINE_UP_RENAME"), .limit = longest},
                   [this](const std::string& name) { Rename(name); });
}

void SlotEditor::Rename(const std::string& name) {
    name_ = name;
    ShowName();
}

// ---- saving and leaving

bool SlotEditor::AreSame(std::vector<int32_t> heroes, std::vector<int32_t> saved) {
    std::ranges::sort(heroes);
    std::ranges::sort(saved);
    return heroes == saved;
}

void SlotEditor::AwaitSaved(const std::string& name, std::initializer_list<int32_t> replies, Tell tell) {
    tell_ = tell;
    sent_name_ = name;
    then_ = next_;
    LockUntilAnswer(save_button, replies);
}

void SlotEditor::TakeSaved() {
    saved_name_ = sent_name_;
    if (tell_ == Tell::Player) UIUtils::ShowTip("SYSTEM_TIPS_310");
    if (const Callback<void()> then = std::exchange(then_, {})) then();
}

void SlotEditor::AskToSave(const Callback<void()>& then) {
    if (!IsChanged()) return then();
    const Callback<void()> save = [this, then] {
        next_ = then;
        Save();
        next_ = {};
    };
    poolSavePopUI->ShowConfirm(TextOf("SYSTEM_TIPS_529"), save, TextOf("SYSTEM_TIPS_1"), then);
}

bool SlotEditor::AsksFirst(const Callback<void()>& then) {
    const engine::Ref<SlotEditor> editor = Latest();
    if (!editor || !editor->Visible() || !editor->IsChanged()) return false;
    editor->CheckSave(then);
    return true;
}

void SlotEditor::CheckSave(const Callback<void()>& left) {
    AskToSave([this, left] {
        Close();
        if (left) left();
    });
}

}  // namespace game
