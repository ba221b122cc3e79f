#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "engine/core/bytes.h"
#include "engine/ui/input_field.h"
#include "ui/base/photo_slot.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(ADD_PHOTO_INDEX, int32_t)     // the place has a new picture
EVENT(DELETE_PHOTO_INDEX, int32_t)  // the player has removed the picture of this place
}  // namespace EVENT_DEFINE

// A picture for the player's report.
class BugPhotoItem : public PhotoSlot {
  public:
    // Shows a picture; without data, a place for the next one.
    void Open(const engine::Bytes& imagedata);
    const engine::Bytes& ImageData() const { return imagedata_; }

    int32_t index = 0;

  protected:
    void Take(const engine::Bytes& file) override;
    void DeletePhoto() override { EVENT_DEFINE::DELETE_PHOTO_INDEX.Raise(index); }

  private:
    engine::Bytes imagedata_;
};

// Lets the player report what went wrong, in words and pictures.
class BugFeedBackUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // `battleid` is set after a battle, otherwise empty.
    void Open(const std::string& battleid);
    void Close() { Object().SetActive(false); }

    Widget<Button> closeButton;
    Widget<engine::InputField> shuomingIF;
    std::array<Widget<BugPhotoItem>, 4> reportPhotoItems;
    Widget<Button> sendButton;

  private:
    void InputEndValue(const std::string& value);
    void AddPhotoItem(int32_t place);
    void DeletePhotoItem(int32_t place);
    void ShowPhotos();
    void LetSend();
    void OnClickSend();

    std::vector<engine::Bytes> themary_;
    std::string battle_report_id_;
};

}  // namespace game
