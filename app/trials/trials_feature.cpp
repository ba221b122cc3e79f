/*
 * Collects the trials, scenes and launch options of this part of the program in tables and hands
 * them out as one Feature. The login view is the one trial written here; its button can be pressed
 * only while the agreement is ticked.
 */
#include "app/battles/prepare_battle.h"
#include "app/feature.h"
#include "app/trials/figure_parade.h"
#include "app/trials/sample_shapes.h"
#include "app/trials/shared_pieces.h"
#include "app/trials/test_lists.h"
#include "app/trials/test_scene.h"
#include "app/trials/test_world.h"
#include "app/trials/watched_battle.h"
#include "engine/ui/control.h"
#include "engine/ui/input_field.h"
#include "engine/ui/text.h"

namespace game {

using engine::Bind;
using engine::Widget;

namespace {

class TestLoginUI final : public engine::View {
  public:
    void ListFields(engine::FieldList& list) override;
    // Agree is called at once because the toggle reports changes, not its present state. OnHide
    // removes the same two bindings, so showing the view again doesn't add them twice.
    void OnShow() override {
        login_button->clicked.Add(Bind<&TestLoginUI::Login>(this));
        agreement_toggle->changed.Add(Bind<&TestLoginUI::Agree>(this));
        Agree(agreement_toggle->On());
    }
    void OnHide() override {
        login_button->clicked.Remove(Bind<&TestLoginUI::Login>(this));
        agreement_toggle->changed.Remove(Bind<&TestLoginUI::Agree>(this));
    }

  private:
    void Agree(bool agreed) { login_button->SetInteractable(agreed); }
    void Login() { state_text->SetValue(phone_input->Value().empty() ? "请输入手机号" : "登录中…"); }

    Widget<engine::InputField> phone_input, code_input;
    Widget<engine::Button> get_code_button, login_button, account_button;
    Widget<engine::Toggle> agreement_toggle;
    Widget<engine::Text> state_text, server_text;
};
FIELDS(TestLoginUI, phone_input, code_input, get_code_button, agreement_toggle, login_button, account_button,
       state_text, server_text);

constexpr TrialRow trials[] = {
    Trial<TestLoginUI>("test/login"),
    Trial<SharedPiecesUI>("test/shared"),
    Trial<ShapesSection>("test/shared/paint_list"),
};

// Leaves its wish in wanted_company, which is declared elsewhere; the option's argument isn't
// used.
bool WaitForCompany(const char*) {
    wanted_company = 2;
    return true;
}
constexpr LaunchOption options[] = {
    {"--guest", "", "./run: a second client, on the server of another ./run",
     [](const char*) { return true; }},
    {"--with-guest", "",
     "a battle in a room waits until somebody else is ready: ./run brings him along, but not to duels",
     WaitForCompany}};

constexpr SceneRow scenes[] = {
    {"test", BuildTestScene},
    {"world", BuildTestWorld},
    {"lists", BuildTestLists},
    {"figures", BuildFigureParade},
    {"battle/", BuildWatchedBattle, "tower_busy@1800"},
};

}  // namespace

namespace features {
// A const at namespace level is private to its source file without extern. The tables need game::
// in front, since plain trials would mean the Feature itself here.
extern const Feature trials{.trials = game::trials, .scenes = game::scenes, .options = game::options};
}

}  // namespace game
