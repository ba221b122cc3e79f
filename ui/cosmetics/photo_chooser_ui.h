#pragma once

#include <string>
#include <vector>

#include "net/messages/profile_records.h"
#include "ui/cosmetics/ornament_pages.h"
#include "ui/heroes/hero_card.h"
#include "ui/lists/list_adapter.h"
#include "ui/players/player_icon_item.h"
#include "ui/profile/cutting_image_ui.h"

namespace game {

class PhotoChooserUI;

// A picture in the list: one that all players have, one of the player's own, or the place where he adds
// another.
struct PhotoChoice {
    enum class Kind { Usual, Own, Add };

    Kind kind = Kind::Add;
    std::string value;  // key that differs from those of all others
    S2C_ExternalImage image;
    bool is_chosen = false;
};
class UserIconItem final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const PhotoChoice& choice);

    Widget<PhotoChooserUI> chooser;  // around it
    Widget<SceneObject> icon_gob;
    Widget<Picture> icon;
    Widget<ChosenRing> choose_gob;
    Widget<Picture> review_gob, no_pass_gob;  // somebody has to look at it first, or has refused it
    Widget<Button> choose_button, del_button, add_button;

  private:
    PhotoChoice choice_;
};
using UserCoverItem = UserIconItem;
struct PhotoChoiceAdapter : GridOf<PhotoChoice, UserIconItem> {};
using UserIconFrameGridAdapter = PhotoChoiceAdapter;

// The player chooses his face, or the cover of his page, among pictures that all have and his own.
class PhotoChooserUI final : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(Enum_UserImageType type, const S2C_ExternalImages& own);
    void Close() { Object().SetActive(false); }

    void Choose(const PhotoChoice& choice);
    void Delete(const PhotoChoice& choice) const;
    void Add() const;
    std::string AddressOf(const std::string& own_picture) const { return domain_ + own_picture; }

    Widget<SceneObject> face_gob, cover_gob;  // how it looks, for each of both
    Widget<PlayerIconItem> face;
    Widget<Picture> cover;
    Widget<Text> usual_text;
    Widget<PhotoChoiceAdapter> usual_list, photo_list;

  private:
    std::string Shown() const;
    void ShowAll(Then then = Then::Stay);
    void UploadImage(const S2C_ExternalImages& sent);
    void TakeVerdict(const S2C_WallImage& judged);
    void DelPhoto(const std::string& id);

    Enum_UserImageType type_ = Enum_UserImageType::HeadPortrait;
    std::string domain_;  // before the addresses of his own pictures
    std::vector<S2C_ExternalImage> external_image_list_;
    std::string chosen_;
};
using UserIconListUI = PhotoChooserUI;
using UserCoverUI = PhotoChooserUI;

}  // namespace game
