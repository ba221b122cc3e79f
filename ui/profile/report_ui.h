#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/input_field.h"
#include "net/messages/profile.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/players/player_card.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(ADD_PHOTO_ITEM, std::string, std::string)  // key and address of a picture that the server has now
EVENT(DELETE_PHOTO_ITEM, std::string)
}  // namespace EVENT_DEFINE

// A place for a picture that goes with a report: empty, on its way, or there.
class ReportPhotoItem : public BasicUIScreen {
  public:
    static constexpr std::string_view none = "empty";

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void Open(const std::string& key, const std::string& path);
    void Close() { Object().SetActive(false); }
    bool IsSending() const { return is_sending_; }

    Widget<Button> btn_add_photo;
    Widget<SceneObject> icon_obj;
    Widget<Picture> icon;
    Widget<Button> btn_delete_photo;
    Widget<SceneObject> wait_gob;

    std::string uuid{none};
    Callback<void()> changed;  // whether it's on its way

  private:
    void Add();
    void Send(const engine::Bytes& file);
    void SetSending(bool is_sending);
    void GiveUp();
    void Take(const S2C_FilePathHolder& stored);

    bool is_sending_ = false;
};

// Tells the server about somebody, with pictures and words of the player's own.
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

// The same about something that he has shown or written.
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
