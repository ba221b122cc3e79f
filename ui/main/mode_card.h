#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "ui/base/basic_ui_screen.h"

namespace game {

// A mode of the game, as the hall leads to it.
struct HallMode {
    std::string_view state;      // where it begins
    std::string_view battle;     // fought at once if there's no such state
    int32_t answer;              // the first message of that battle
    int32_t function;            // of the player table, which says when it opens; 0: from the start
    std::string_view name;       // text key
    std::string_view note;       // the same: what it's like
    std::string (*progress)();   // how far the player has come, in place of the note; or null, or nothing
    void (*ask_progress)();      // of the server; or null
    bool (*is_left)();           // whether there's still something to do; null: always
    std::string_view landscape;  // address
    std::string_view icon;
    engine::Color color;

    // Those that the player can enter now, the one that he should go on with first.
    static std::vector<const HallMode*> Open();
    // One begins in this state, but at a later level.
    static bool IsClosed(std::string_view state);

    std::string Name() const;
    std::string Progress() const;
    // Those that are open hear how far the player has come.
    static void AskProgress();
    // The player has reached the level that opens it, and hasn't been there yet.
    bool IsNew() const;
};

class ModeCard : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const HallMode* mode);
    // The button has been pressed.
    static void Enter(const HallMode& mode, const Widget<Button>& button);

    const HallMode* mode = nullptr;
    Widget<SceneObject> landscape_gob;
    Widget<Picture> mode_icon;
    Widget<Text> name_text, note_text;
    Widget<SceneObject> new_gob;
    Widget<Button> mode_button;
};

}  // namespace game
