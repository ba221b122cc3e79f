#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "app/stores/question.h"
#include "base/event.h"
#include "net/messages/profile_records.h"
#include "ui/heroes/hero_card.h"
#include "ui/lists/list_adapter.h"
#include "ui/lists/paged_items.h"
#include "ui/players/player_icon_item.h"
#include "ui/profile/profile_page.h"

namespace game {

struct S2C_UserInfo;

namespace EVENT_DEFINE {
EVENT(CHOOSE_PHOTO, std::string, std::string, std::string)  // its id and the paths of both of its files
EVENT(SHOW_ADD_PHOTO)
EVENT(DELETE_PHOTO, std::string)  // the server has taken away the picture with this id
}  // namespace EVENT_DEFINE

// Lets an object sway around its place.
class StageSwing final : public engine::Component {
  public:
    void SetSwitchState(bool is_on);
    void OnStep() override;

    bool isLeft = false;  // where it begins
    float vectorValue = 0.5f, speed = 2;

  private:
    bool is_on_ = true;
};

// One of the small pictures. On the own wall, the last one adds another.
struct PhotoListItemModel {
    S2C_WallImage image;
    bool is_add = false;
    bool is_chosen = false;
};
class PhotoUserItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void SetData(const PhotoListItemModel& photo);

    Widget<SceneObject> photo_gob;
    Widget<Picture> icon;
    Widget<ChosenRing> choose_gob;
    Widget<Picture> checking_icon, failed_icon;
    Widget<Button> choose_button, add_button;

  private:
    S2C_WallImage image_;
};
struct PhotoAdapter : GridOf<PhotoListItemModel, PhotoUserItem> {};

// A player who likes the picture.
class PhotoLikedUserUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetItemData(const S2C_ImageLikeUser& player);
    void SetData(const S2C_ImageLikeUser& player) { SetItemData(player); }

    Widget<PlayerIconItem> icon;
    Widget<Text> name_text;
};
struct PhotoLikeGridAdapter : GridOf<S2C_ImageLikeUser, PhotoLikedUserUI> {};

// The wall with a player's pictures, and the players who like them.
class PhotoUserUI : public ProfilePage {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;

    Callback<std::string()> owner_name;  // set by the page that knows it

    Widget<SceneObject> noPhotoTag, hasPhotoTag;
    Widget<Button> add_first_button;
    Widget<Picture> curIcon;
    Widget<Text> pageNum, handNum, seeNum;
    Widget<Picture> handOk;
    Widget<SceneObject> checkTag, checkingTag, checkFaileTag, checkOkTag;
    Widget<Button> btn_left, btn_right;
    Widget<PhotoLikedUserUI> firstListUser;

    Widget<PhotoAdapter> photoAdapter;
    Widget<Button> likeButton, noLikeButton, btn_report, btn_hasReported;  // on another player's wall
    Widget<Button> setButton, delButton, btn_upload_photo;                 // on the own one
    Widget<SceneObject> seted_Obj;
    Widget<Button> testPassButton, testNoPassButton;
    Widget<Text> firstLike_Text;
    Widget<PhotoLikeGridAdapter> photoLikeGridAdapter;

  protected:
    void Ask() override;

  private:
    enum class View { Counts, IsSeenAgain };  // whether the server hears that he looks at it

    bool IsOwn() const;
    S2C_WallImage* Find(const std::string& id);
    void Choose(const std::string& id, View view);
    void ShowWall();
    void RefreshCurBigPhotoInfo(View view);
    void ShowCover();
    void Refresh();

    void TakeWall(const S2C_WallImages& wall);
    void TakeLike(const std::string& id, const S2C_LikeResult& result);
    void TakeVerdict(const S2C_WallImage& image);
    void TakeReport(const D2D_StringHolder& image_id);
    void TakeUpload(const S2C_ExternalImages& sent);
    void RefuseUpload(const S2C_Lobby_Error& error);
    void TakeUser(const S2C_UserInfo& user);
    void ForgetPhoto(const std::string& id);

    void AskForLikers();
    void AskForPage(int64_t page);
    void TakeLikers(const S2C_ImageLikeList& list);
    void ShowLikers(Then then);

    C2S_ImageIdent Chosen() const;
    void Like(const Widget<Button>& button, Request<C2S_ImageIdent> request, Reply<S2C_LikeResult> reply);
    void SetCover();
    void Judge(bool is_passed);
    void Report();

    std::vector<S2C_WallImage> photoList_;
    std::string curSelectId_, curCoverImageId_;
    PagedItems<S2C_ImageLikeUser> curPhotoLikeList_;
    std::string liked_photo_;  // the picture whose likes are being loaded
    Question wall_;
};

}  // namespace game
