#include "app/feature.h"
#include "app/trials/shared_pieces.h"
#include "app/trials/test_lists.h"
#include "app/trials/test_scene.h"
#include "app/trials/test_world.h"
#include "app/trials/watched_battle.h"
#include "engine/animation/figure.h"
#include "engine/ui/control.h"
#include "engine/ui/input_field.h"
#include "engine/ui/text.h"

namespace game {

namespace {

using namespace engine;

class TestLoginUI final : public View {
  public:
    void ListFields(FieldList& list) override;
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

    Widget<InputField> phone_input, code_input;
    Widget<Button> get_code_button, login_button, account_button;
    Widget<Toggle> agreement_toggle;
    Widget<Text> state_text, server_text;
};
FIELDS(TestLoginUI, phone_input, code_input, get_code_button, agreement_toggle, login_button, account_button,
       state_text, server_text);

class TestHallUI final : public View {
  public:
    void ListFields(FieldList& list) override;
    void OnShow() override {
        hero_spine->Play("idle", Wrap::Loop);
        exp_progress->SetValue(0.62f);
    }

  private:
    Widget<SceneObject> player_gob, menu_gob, mail_red_gob, gift_red_gob;
    Widget<Picture> player_icon;
    Widget<Text> player_name, player_level, gold_text, diamond_text, energy_text, chat_text;
    Widget<ProgressBar> exp_progress;
    Widget<Figure> hero_spine;
    Widget<Button> setting_button, signin_button, gift_button, season_button, task_button;
    Widget<Button> pvp_button, gve_button, endless_button, tower_button;
    Widget<Button> hero_button, backpack_button, shop_button, guild_button, friend_button, mail_button,
        rank_button;
};
FIELDS(TestHallUI, In(player_gob, player_icon, player_name, player_level, exp_progress), gold_text,
       diamond_text, energy_text, setting_button, hero_spine, signin_button, gift_button, gift_red_gob,
       season_button, task_button, pvp_button, gve_button, endless_button, tower_button,
       In(menu_gob, hero_button, backpack_button, shop_button, guild_button, friend_button, mail_button,
          mail_red_gob, rank_button),
       chat_text);

constexpr TrialRow trials[] = {
    Trial<TestLoginUI>("test/login"),
    Trial<TestHallUI>("test/hall"),
    Trial<SharedPiecesUI>("test/shared"),
};

constexpr SceneRow scenes[] = {
    {"test", BuildTestScene},
    {"world", BuildTestWorld},
    {"lists", BuildTestLists},
    {"battle/", BuildWatchedBattle, "tower_busy@1800"},
};

}  // namespace

namespace features {
extern const Feature trials{.trials = game::trials, .scenes = game::scenes};
}

}  // namespace game
