#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/picture.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// A page of an activity, which brings its own pictures.
class UIActivitySyncPannel : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Null when the page has no picture of this name.
    const engine::Sprite* GetSpriteByName(std::string_view name) const;

    std::vector<engine::Sprite> atalas;
    int32_t update_activity_message_id = -1;  // asks for news of the page when it's shown; -1: nothing does
};

// A picture on such a page.
class UIActivitySyncImage : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // Shows a picture of the page; an unknown name changes nothing.
    void SetImageSprite(std::string_view name);

    Widget<UIActivitySyncPannel> pannel;
    Widget<Picture> image;
};

// A text on such a page, or the time until something.
class UIActivitySyncText : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    // Sets the text; for a countdown, its end in ms since 1970. Ignores a text that should be a number and
    // isn't.
    void TextString(const std::string& value);

    Widget<Text> current_text;
    bool auto_reduction_time = false;

  private:
    int64_t reduction_finish_time_ = 0;
};

}  // namespace game
