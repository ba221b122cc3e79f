#pragma once

#include <cstdint>
#include <string>
#include <type_traits>
#include <vector>

#include "app/stores/question.h"
#include "engine/ui/input_field.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"
#include "ui/rewards/currency_item.h"

namespace game {

// What a TextDialog asks the player for.
struct TextRequest {
    std::string title;
    std::string text = {};  // there to begin with
    int limit = 0;          // in UTF-16 units, as the server counts; 0 for none
    struct Cost {
        int32_t type = 0;  // of resource
        int32_t count = 0;
    };
    std::vector<Cost> costs = {};
    // Of texts that are sent as they were typed: what who has typed nothing is told, a text key. Empty: it's
    // a name without spaces, and the button waits for one.
    std::string empty_tip = {};
};

// Lets the player type a name or another short text.
//
//     Widget<TextDialog> rename_dialog;  // a field of the screen
//
//     rename_dialog->Open({.title = "改名", .text = team.name, .limit = 12}, Bind<&TeamUI::Rename>(this));
//
// A text with bad words is never sent. Who has too few bricks is asked whether he pays with another currency;
// other prices are the server's matter. In the hall there is a dialog
// for everybody, too: HallScreens::Open<TextDialog>.
class TextDialog : public BasicUIScreen {
  public:
    using Send = Callback<void(const std::string& text)>;
    using Ask = Callback<void(TextDialog& dialog, const std::string& text)>;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const TextRequest& request, const Send& send);
    // In place of closing, the dialog waits until the server has taken the text, and stays open when it's
    // refused: `ask` calls AskServer.
    void OpenToAsk(const TextRequest& request, const Ask& ask);
    template <class Record>
    void AskServer(Request<Record> request, const std::type_identity_t<Record>& record, Reply<> reply) {
        LockUntilAnswer(ok_button, {reply});
        question_.Ask(*this, request, record, reply, Bind<&TextDialog::Close>(this));
    }
    void Close();

    Widget<Text> title_text;
    Widget<engine::InputField> text_input;
    Widget<SceneObject> cost_gob;
    engine::Template<CurrencyItem> cost_template;
    Widget<Button> close_button, ok_button;

  private:
    void Follow(const std::string& typed);
    void Confirm();
    std::string Typed() const;

    TextRequest request_;
    Ask ask_;
    Question question_{Question::IfLost::Forget};
    RowPool<CurrencyItem> costs_;
};

}  // namespace game
