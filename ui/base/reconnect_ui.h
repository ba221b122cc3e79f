#pragma once

#include <cstdint>

#include "ui/base/basic_ui_screen.h"

namespace game {

// Stands in front of everything while the game connection is being made again. When it's back, this closes
// by itself and raises "RECONNECT_SUCCESS"; when nobody wants it any more, it only closes. After a while it
// tells what the content host knows, and offers a new start.
class ReconnectUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void OpenTip(int32_t attempt, int32_t limit);
    void Close();

    Widget<Text> tip_text;
    Widget<SceneObject> restart_gob;
    Widget<Text> reason_text;
    Widget<Button> restart_button;

  protected:
    virtual bool OffersRestart() const { return true; }

  private:
    void Explain(const std::string& reason);

    double shown_for_ = 0;  // seconds
    double asks_at_ = 0;    // of them
};

// The same before the hall, where players may turn to another account meanwhile: it covers nothing, and the
// start screen itself offers a new start.
class StartReconnectUI : public ReconnectUI {
  public:
    void OnShow() override;

  protected:
    bool OffersRestart() const override { return false; }
};

}  // namespace game
