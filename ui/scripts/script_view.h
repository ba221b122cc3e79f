#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/script/sandbox.h"
#include "engine/script/script_reference.h"
#include "engine/ui/scroll_view.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/scripts/script_widgets.h"

namespace game {

// A screen that a script has made, or a row of such a screen. Its layout file has come with the scripts.
//
//     local page = View("GiftPage", {"back_button Button", "gifts Gift[]"})
//     page.back_button:Listen(function() page:Close() end)
//     page.gifts:Show(list, function(row, gift) row.name_text:SetValue(gift.name) end)
//
// The screen closes as soon as one of its functions fails.
class ScriptView final : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = false;

    struct Field {
        std::string name;
        std::unique_ptr<ScriptWidget> widget;
    };
    explicit ScriptView(std::vector<Field> fields);
    ScriptView(const ScriptView&) = delete;

    // Calls the scripts' function for one of their screens, such as "GAME_STATE_ACTIVITY" or "4". False when
    // there is none, or when it fails: then nothing of the screen stays open.
    static bool Open(std::string_view screen, int32_t argument = 0);
    // Closes all pages that were opened for this screen.
    static void Close(std::string_view screen);
    static void CloseAll();

    // Makes a page on the foremost canvas.
    using FieldNames = std::vector<std::string>;  // "back_button Button"
    static ScriptView& MakePage(const std::string& name, const FieldNames& fields);
    // Makes a row in the content of a scrolling widget.
    static ScriptView& MakeRow(engine::ScrollView& place, const std::string& name, const FieldNames& fields);
    void CloseThis();
    // Calls this function when the page closes.
    void WhenItCloses(const Callback<void()>& call);
    // An error in this function closes the screen that the object belongs to.
    static void Guard(const SceneObject& object, const std::shared_ptr<engine::ScriptReference>& function);
    // Does the same for a function that is called later.
    void GuardKept(const std::shared_ptr<engine::ScriptReference>& function);

    // Puts all widgets into the table on the stack, by their names.
    void PushWidgets(lua_State* state) const;

    void ListFields(engine::FieldList& list) override;

  private:
    void Fail();

    std::vector<Field> fields_;
    std::vector<std::shared_ptr<engine::ScriptReference>> kept_;
    std::string screen_;  // the screen that was being opened when this page was made
};

extern const std::span<const engine::ScriptOffer> view_offers;
extern const std::string_view view_library;

}  // namespace game
