#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "app/stores/people/player_card.h"
#include "base/event.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/input_field.h"
#include "net/messages/profile_records.h"
#include "ui/base/photo_slot.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(ADD_PHOTO_ITEM, std::string, std::string)  // key and address of a picture that the server has now
EVENT(DELETE_PHOTO_ITEM, std::string)
}  // namespace EVENT_DEFINE

// A picture of a report. Once it's shown, the server has it.
class ReportPhotoItem : public PhotoSlot {
  public:
    static constexpr std::string_view none = "empty";

    void OnShow() override;

    void Open(const std::string& key, const std::string& path);

    std::string uuid{none};

  protected:
    void Take(const engine::Bytes& file) override;
    void DeletePhoto() override;

  private:
    void TakeAnswer(const S2C_FilePathHolder& stored);
};

// Reports a player, with pictures and a text.
class ReportUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const S2C_SimplePannel& player);
    void Close() { Object().SetActive(false); }

    Widget<Text> player_name;
    Widget<engine::DropDown> type, reason, reason_photo;
    Widget<engine::InputField> description;
    std::array<Widget<ReportPhotoItem>, 4> reportPhotoItems;
    Widget<Button> btn_report, close;

  private:
    void ShowReasons(int chosen);
    void ShowPhotos();
    void LetSend();
    void Send();

    S2C_SimplePannel s2C_SimplePannel_;
    std::vector<S2C_FilePathHolder> path_holder_list_;
};

// Reports something that a player has written or shown.
class ReportSimpleUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;
    enum Type : int32_t { message, photo };

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t player, const std::string& name, const std::string& id, Type type);
    void Close() { Object().SetActive(false); }

    Widget<Text> txt_be_reported_name;
    Widget<engine::DropDown> dropdown;
    Widget<Button> btn_report, close;

  private:
    void Send();

    Type type_ = message;
    int32_t session_id_ = PlayerCard::nobody;
    std::string message_id_;
};

}  // namespace game
