#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "net/messages/endless_records.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/lists/list_adapter.h"

namespace game {

// A burden that a key puts upon all players of its room.
class EndlessKeyBurdenItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(int32_t burden_id);

    Widget<Text> name_text, desc_text;
};

struct EndlessKeyBurdenAdapter : ListOf<int32_t, EndlessKeyBurdenItem> {};

// All burdens of a key, or of the present battle.
class EndlessKeyRoomBuffUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { Object().SetActive(true); }
    void Open(const S2C_EndlessGVERoomKeyInfo& key);
    void Close() { Object().SetActive(false); }
    // Shows the burdens of this key; an unknown key changes nothing.
    void UpdateInfo(const S2C_EndlessGVERoomKeyInfo& key);
    // Shows the burdens of the present battle.
    void InitData();

    Widget<SceneObject> window_gob;
    Widget<Text> text_key_info_name;
    Widget<Button> close_button, close_big_button;
    Widget<EndlessKeyBurdenAdapter> burden_list;

  private:
    void Show(const std::string& name, std::vector<int32_t> burdens);
    void Draw();

    std::string name_;  // the key of a text; empty: the window has one of its own
    std::vector<int32_t> burdens_;
};

}  // namespace game
