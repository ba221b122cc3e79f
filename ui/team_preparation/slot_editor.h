#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "app/stores/question.h"
#include "ui/base/message_dialogs.h"
#include "ui/base/text_dialog.h"

namespace game {

// Base of the editors for the three teams or ban pools that a player can save. Before the editor closes or
// turns to another slot, it asks whether to save changes, and only goes on when the server has stored them.
// After a refusal the changes are still there.
class SlotEditor : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;
    static constexpr int32_t slots = 3;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    virtual void Save() = 0;
    // Closes the editor, after asking about unsaved changes. `left` is called when it's closed.
    void CheckSave(const Callback<void()>& left = {});
    void Close() { Object().SetActive(false); }
    // For whoever leads the player elsewhere. Where an editor is open with unsaved changes, it asks, and
    // calls this when it's closed: true.
    static bool AsksFirst(const Callback<void()>& then);

    Widget<Text> name_text;
    Widget<Button> rename_button, cancel_button, save_button, close_button;
    Widget<MainConfirmUI> poolSavePopUI;
    Widget<TextDialog> renameUI;

  protected:
    virtual bool IsChanged() const = 0;
    // Whether both lists have the same heroes, in any order.
    static bool AreSame(std::vector<int32_t> heroes, std::vector<int32_t> saved);
    virtual void Cancel() = 0;  // nobody is chosen any more
    // By default the name is only saved together with the rest.
    virtual void Rename(const std::string& name);

    // A slot without a name is shown with its number.
    void SetSlot(int32_t slot);
    size_t Slot() const { return slot_; }
    void SetName(const std::string& saved);
    const std::string& Name() const { return name_; }
    const std::string& SavedName() const { return saved_name_; }
    bool IsRenamed() const { return name_ != saved_name_; }

    void AskToSave(const Callback<void()>& then);
    // Whether the player is told when the server has saved something.
    enum class Tell : uint8_t { Player, Nobody };
    // Before `saving` asks for it. Its answer leads to TakeSaved.
    void AwaitSaved(const std::string& name, std::initializer_list<int32_t> replies,
                    Tell tell = Tell::Player);
    void TakeSaved();

    Question saving{Question::IfLost::Forget};

  private:
    void OpenRename();
    void ShowName();

    size_t slot_ = 0;
    std::string saved_name_, name_, sent_name_;
    Tell tell_ = Tell::Player;
    Callback<void()> next_;  // what the player wants after the save that begins
    Callback<void()> then_;  // the same for the one that was sent last
};

}  // namespace game
