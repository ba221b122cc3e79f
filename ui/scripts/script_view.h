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

// A screen that a script has made, or a row on one. Its layout file came with the scripts.
//
//     local page = View("GiftPage", {"back_button Button", "gifts Gift[]"})
//     page.back_button:Listen(function() page:Close() end)
//     page.gifts:Show(list, function(row, gift) row.name_text:SetValue(gift.name) end)
//
// As soon as something of it fails, it closes.
class ScriptView final : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = false;

    struct Field {
        std::string name;
        std::unique_ptr<ScriptWidget> widget;
    };
    explicit ScriptView(std::vector<Field> fields);
    ScriptView(const ScriptView&) = delete;

    // Calls the scripts' function for a screen of theirs: "GAME_STATE_ACTIVITY", "4". False when they have
    // none, or it fails: then nothing of it is seen.
    static bool Open(std::string_view screen, int32_t argument = 0);
    // All that was opened for this screen.
    static void Close(std::string_view screen);
    static void CloseAll();

    // On the foremost canvas, over what is there.
    using FieldNames = std::vector<std::string>;  // "back_button Button"
    static ScriptView& MakePage(const std::string& name, const FieldNames& fields);
    // In the content of something that scrolls.
    static ScriptView& MakeRow(engine::ScrollView& place, const std::string& name, const FieldNames& fields);
    void CloseThis();
    // Called when it closes.
    void WhenItCloses(const Callback<void()>& call);
    // From now on a failure of this function closes the screen that the object belongs to.
    static void Guard(const SceneObject& object, const std::shared_ptr<engine::ScriptReference>& function);
    // The same of one that others are going to call.
    void GuardKept(const std::shared_ptr<engine::ScriptReference>& function);

    // Into the table on the stack, by their names.
    void PushWidgets(lua_State* state) const;

    void ListFields(engine::FieldList& list) override;

  private:
    void Fail();

    std::vector<Field> fields_;
    std::vector<std::shared_ptr<engine::ScriptReference>> kept_;
    std::string screen_;  // that was being opened when it was made
};

extern const std::span<const engine::ScriptOffer> view_offers;
extern const std::string_view view_library;

}  // namespace game
