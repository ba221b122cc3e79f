#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/picture.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// A page of an activity, whose pictures come with it.
class UIActivitySyncPannel : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Null when the page has none of that name.
    const engine::Sprite* GetSpriteByName(std::string_view name) const;

    std::vector<engine::Sprite> atalas;
    int32_t update_activity_message_id = -1;  // asks for news of the page when it's shown; -1: nothing does
};

// On such a page.
class UIActivitySyncImage : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // One that the page doesn't have changes nothing.
    void SetImageSprite(std::string_view name);

    Widget<UIActivitySyncPannel> pannel;
    Widget<Picture> image;
};

// A text, or the time until something.
class UIActivitySyncText : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    // Where it counts, the end in ms since 1970. What is no number changes nothing.
    void TextString(const std::string& value);

    Widget<Text> current_text;
    bool auto_reduction_time = false;

  private:
    int64_t reduction_finish_time_ = 0;
};

}  // namespace game
