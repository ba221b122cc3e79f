#include "ui/profile/photo_user_ui.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/text/game_utils.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "net/messages/account.h"
#include "net/messages/profile.h"
#include "ui/base/number_text.h"
#include "ui/base/player_name.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/lists/pull_for_more.h"
#include "ui/profile/photo_pop_ups.h"
#include "ui/profile/profile_events.h"

namespace game {

using engine::Concat;
namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

FIELDS(PhotoUserItem, In(photo_gob, choose_gob, icon, checking_icon, failed_icon, choose_button), add_button);
FIELDS(PhotoLikedUserUI, icon, name_text);
FIELDS(PhotoUserUI, Hidden(In(noPhotoTag, add_first_button)),
       Hidden(In(hasPhotoTag, curIcon, pageNum, handOk, handNum, seeNum, checkTag, checkingTag, checkFaileTag,
                 checkOkTag, btn_left, btn_right, firstListUser, photoAdapter, likeButton, noLikeButton,
                 btn_report, btn_hasReported, setButton, seted_Obj, delButton, btn_upload_photo,
                 testPassButton, testNoPassButton, firstLike_Text, photoLikeGridAdapter)));

namespace {

// States of a picture, as the server numbers them.
enum State : int32_t { waits, passed, failed };

std::string AddressOf(const std::string& path) {
    return UserDBManager::Instance().domain + path;
}

}  // namespace

// ---- parts

void StageSwing::SetSwitchState(bool is_on) {
    is_on_ = is_on;
    if (auto* area = is_on ? nullptr : engine::Area::Of(Object())) area->SetShift({});
}

void StageSwing::OnStep() {
    constexpr float frames = 60;  // a second, in which it would go so far
    engine::Area* area = is_on_ ? engine::Area::Of(Object()) : nullptr;
    if (!area) return;
    const auto time = static_cast<float>(engine::Runtime::Current().Clock().total);
    const float way = vectorValue * frames / speed * std::sin(time * speed);
    area->SetShift({isLeft ? way : -way, 0});
}

void PhotoUserItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, [this] {
        EVENT_DEFINE::CHOOSE_PHOTO.Raise(image_.id, image_.imageurl, image_.image_preview_url);
    });
    Listen(add_button, [] { EVENT_DEFINE::SHOW_ADD_PHOTO.Raise(); });
}

void PhotoUserItem::SetData(const PhotoListItemModel& photo) {
    image_ = photo.image;
    photo_gob.SetActive(!photo.is_add);
    add_button.SetActive(photo.is_add);
    if (photo.is_add) return;
    SetUrlRawImage(icon, AddressOf(image_.image_preview_url));
    choose_gob.SetActive(photo.is_chosen);
    checking_icon.SetActive(image_.state == waits);
    failed_icon.SetActive(image_.state == failed);
}

void PhotoLikedUserUI::SetItemData(const S2C_ImageLikeUser& player) {
    const PlayerCard card = CardOf(player);
    icon->SetData(card);
    ShowPlayerName(name_text, card.name);
}

// ---- the wall

void PhotoUserUI::OnCreate() {
    ProfilePage::OnCreate();
    curPhotoLikeList_.ask = Bind<&PhotoUserUI::AskForPage>(this);
    photoLikeGridAdapter->drawn = Bind<&PagedItems<S2C_ImageLikeUser>::OnDrawn>(&curPhotoLikeList_);
    PullForMore(photoLikeGridAdapter, curPhotoLikeList_);
    for (const Widget<Button>& arrow : {btn_left, btn_right}) {
        if (arrow) arrow->Object().GetOrAdd<StageSwing>().isLeft = arrow == btn_left;
        arrow->SetInteractable(false);  // they only sway
    }
    ListenForLife(answer::IMAGE_LIKE_LIST, Bind<&PhotoUserUI::TakeLikers>(this));
    ListenForLife(answer::IMAGE_LIKE_LIST_ERROR, [this] {
        if (curPhotoLikeList_.Take({}, 0)) ShowLikers(Then::Stay);
    });
}

void PhotoUserUI::OnShow() {
    ProfilePage::OnShow();
    Listen(likeButton, [this] { Like(likeButton, ask::IMAGE_LIKE, answer::IMAGE_LIKE); });
    Listen(noLikeButton, [this] { Like(noLikeButton, ask::IMAGE_UNLIKE, answer::IMAGE_UNLIKE); });
    Listen(btn_report, Bind<&PhotoUserUI::Report>(this));
    Listen(setButton, Bind<&PhotoUserUI::SetCover>(this));
    Listen(testPassButton, [this] { Judge(true); });
    Listen(testNoPassButton, [this] { Judge(false); });
    Listen(delButton, [this] {
        HallScreens::Open<PhotoUserDelPopUI>([id = curSelectId_](PhotoUserDelPopUI& question) {
            question.Open(id, Enum_UserImageType::PhotoWall);
        });
    });
    const auto add = [] {
        HallScreens::Open<PhotoUserAddPopUI>([](PhotoUserAddPopUI& question) { question.Open(); });
    };
    Listen(btn_upload_photo, add);
    Listen(add_first_button, add);
    Listen(EVENT_DEFINE::SHOW_ADD_PHOTO, Callback<void()>(add));
    Listen(EVENT_DEFINE::CHOOSE_PHOTO, Callback<void(std::string, std::string, std::string)>(
                                           [this](const std::string& id, const std::string&,
                                                  const std::string&) { Choose(id, View::Counts); }));
    Listen(EVENT_DEFINE::DELETE_PHOTO, Bind<&PhotoUserUI::ForgetPhoto>(this));
    Listen(answer::CC_IMAGE_REVIEW, Bind<&PhotoUserUI::TakeVerdict>(this));
    Listen(answer::REPORT_IMAGE, Bind<&PhotoUserUI::TakeReport>(this));
    Listen(answer::USER_UPLOAD_IMAGE, Bind<&PhotoUserUI::TakeUpload>(this));
    Listen(answer::USER_UPLOAD_IMAGE_ERROR, Bind<&PhotoUserUI::RefuseUpload>(this));
    Listen(answer::UPDATE_USER_DATA, Bind<&PhotoUserUI::TakeUser>(this));
    Listen(answer::SET_COVER_ERROR, &UIUtils::ShowRefusal);
}

void PhotoUserUI::Ask() {
    photoList_.clear();
    curSelectId_.clear();
    noPhotoTag.SetActive(false);
    hasPhotoTag.SetActive(false);
    wall_.Ask(*this, ask::IMAGE_WALL, {.session_id = session_id}, answer::IMAGE_WALL,
              Bind<&PhotoUserUI::TakeWall>(this));
}

bool PhotoUserUI::IsOwn() const {
    return session_id == Store<UserCurrentDBVO>().session_id;
}

S2C_WallImage* PhotoUserUI::Find(const std::string& id) {
    const auto image = std::ranges::find(photoList_, id, &S2C_WallImage::id);
    return image == photoList_.end() ? nullptr : &*image;
}

void PhotoUserUI::TakeWall(const S2C_WallImages& wall) {
    UserDBManager::Instance().domain = wall.domain;
    photoList_ = wall.images;
    curCoverImageId_ = wall.cover_image_id;
    ShowWall();
    Choose(photoList_.empty() ? "" : photoList_[0].id, View::Counts);
}

void PhotoUserUI::ShowWall() {
    const bool is_own = IsOwn();
    noPhotoTag.SetActive(photoList_.empty());
    hasPhotoTag.SetActive(!photoList_.empty());
    for (const Widget<Button>& button : {add_first_button, delButton, btn_upload_photo})
        button.SetActive(is_own);
}

void PhotoUserUI::Choose(const std::string& id, View view) {
    curSelectId_ = id;
    RefreshCurBigPhotoInfo(view);
    Refresh();
    AskForLikers();
}

void PhotoUserUI::RefreshCurBigPhotoInfo(View view) {
    const S2C_WallImage* image = Find(curSelectId_);
    if (!image) return;
    const bool is_own = IsOwn();
    pageNum->SetValue(Concat(image - photoList_.data() + 1, '/', photoList_.size()));
    handOk->SetTint(image->liked ? engine::Hex(0xff7b9c) : engine::look::note);
    ShowNumber(handNum, image->like);
    ShowNumber(seeNum, image->watch_times);
    SetUrlRawImage(curIcon, AddressOf(image->imageurl));
    checkTag.SetActive(image->state != passed);
    checkingTag.SetActive(image->state == waits);
    checkFaileTag.SetActive(image->state == failed);
    checkOkTag.SetActive(image->state == passed);
    ShowCover();
    likeButton.SetActive(!is_own && !image->liked);
    noLikeButton.SetActive(!is_own && image->liked);
    btn_report.SetActive(!is_own && !image->reported);
    btn_hasReported.SetActive(!is_own && image->reported);
    btn_hasReported->SetInteractable(false);
    if (view == View::Counts && !is_own) Server::Send(ask::IMAGE_VIEW, Chosen());
}

void PhotoUserUI::ShowCover() {
    const bool is_cover = curCoverImageId_ == curSelectId_;
    setButton.SetActive(IsOwn() && !is_cover);
    seted_Obj.SetActive(IsOwn() && is_cover);
}

void PhotoUserUI::Refresh() {
    std::vector<PhotoListItemModel> photos;
    for (const S2C_WallImage& image : photoList_)
        photos.push_back({.image = image, .is_chosen = image.id == curSelectId_});
    if (IsOwn()) photos.push_back({.is_add = true});
    FillLater(photoAdapter, [list = photoAdapter, photos] { list->SetData(photos); });
}

// ---- what others think of it

C2S_ImageIdent PhotoUserUI::Chosen() const {
    return {.target_session_id = session_id, .image_id = curSelectId_};
}

void PhotoUserUI::Like(const Widget<Button>& button, Request<C2S_ImageIdent> request,
                       Reply<S2C_LikeResult> reply) {
    LockUntilAnswer(button, {reply});
    Question::AskOnce(*this, request, Chosen(), reply,
                      [this, id = curSelectId_](const S2C_LikeResult& result) { TakeLike(id, result); });
}

// By then the player may look at another picture.
void PhotoUserUI::TakeLike(const std::string& id, const S2C_LikeResult& result) {
    S2C_WallImage* image = Find(id);
    if (!image) return;
    image->like = result.like;
    image->liked = result.liked;
    if (id == curSelectId_) Choose(id, View::IsSeenAgain);
}

void PhotoUserUI::AskForLikers() {
    liked_photo_ = curSelectId_;
    firstLike_Text.SetActive(false);
    firstListUser.SetActive(false);
    photoLikeGridAdapter.SetActive(false);
    if (!liked_photo_.empty()) curPhotoLikeList_.Start();
}

void PhotoUserUI::AskForPage(int64_t page) {
    Server::Send(
        ask::IMAGE_LIKE_LIST,
        {.target_session_id = session_id, .image_id = liked_photo_, .page = static_cast<int32_t>(page)});
}

void PhotoUserUI::TakeLikers(const S2C_ImageLikeList& list) {
    constexpr int32_t PHOTO_LIKE_PAGE_LIME_COUNT = 20;
    const int64_t page = curPhotoLikeList_.Page();
    const bool has_more = page * PHOTO_LIKE_PAGE_LIME_COUNT < list.total;
    if (curPhotoLikeList_.Take(list.list, has_more ? page + 1 : 0))
        ShowLikers(page == 1 ? Then::ToStart : Then::Stay);
}

// Players may be on two pages, as new ones move the others down: each is shown once.
void PhotoUserUI::ShowLikers(Then then) {
    std::set<int32_t> known;
    std::vector<S2C_ImageLikeUser> likers;
    for (const S2C_ImageLikeUser& liker : curPhotoLikeList_.Items()) {
        if (known.insert(liker.session_id).second) likers.push_back(liker);
    }
    firstLike_Text.SetActive(likers.empty());
    firstListUser.SetActive(!likers.empty());
    if (!likers.empty()) firstListUser->SetItemData(likers[0]);
    photoLikeGridAdapter.SetActive(!likers.empty());
    FillLater(
        photoLikeGridAdapter, [list = photoLikeGridAdapter, likers] { list->SetData(likers); }, then);
}

void PhotoUserUI::Report() {
    EVENT_DEFINE::REPORT_PHOTO.Raise(session_id, owner_name ? owner_name() : "", curSelectId_);
}

void PhotoUserUI::TakeReport(const D2D_StringHolder& image_id) {
    if (S2C_WallImage* image = Find(image_id.str)) image->reported = true;
    RefreshCurBigPhotoInfo(View::IsSeenAgain);
}

// ---- the player's own

void PhotoUserUI::SetCover() {
    const S2C_WallImage* image = Find(curSelectId_);
    if (!image) return;
    if (image->state != passed) return UIUtils::ShowTip("PICTURE_NOT_PASSED");
    Server::Send(ask::SET_COVER, {.external_id = curSelectId_});
    LockUntilAnswer(setButton, {answer::SET_COVER});
}

void PhotoUserUI::TakeUser(const S2C_UserInfo& user) {
    if (!IsOwn()) return;
    const auto cover = std::ranges::find(photoList_, user.cover, &S2C_WallImage::imageurl);
    curCoverImageId_ = cover == photoList_.end() ? "" : cover->id;
    ShowCover();
}

void PhotoUserUI::Judge(bool is_passed) {
    Server::Send(ask::CC_IMAGE_REVIEW,
                 {.image = {.target_session_id = session_id, .image_id = curSelectId_}, .result = is_passed});
}

// A picture has been approved or refused: it's shown, whichever was looked at.
void PhotoUserUI::TakeVerdict(const S2C_WallImage& image) {
    S2C_WallImage* known = Find(image.id);
    if (!known) return;
    *known = image;
    Choose(image.id, View::IsSeenAgain);
}

void PhotoUserUI::TakeUpload(const S2C_ExternalImages& sent) {
    if (sent.images.empty() || !IsOwn()) return;
    const S2C_ExternalImage& image = sent.images[0];
    UserDBManager::Instance().domain = sent.domain;
    photoList_.push_back({.id = image.id,
                          .imageurl = image.imageurl,
                          .image_preview_url = image.image_preview_url,
                          .state = image.state});
    ShowWall();
    Choose(image.id, View::IsSeenAgain);
    EVENT_DEFINE::CUT_IMAGE_FINISH.Raise();
}

void PhotoUserUI::RefuseUpload(const S2C_Lobby_Error& error) {
    HallScreens::Held<CuttingImageUI>()->EndSending();
    UIUtils::ShowRefusal(error);
}

void PhotoUserUI::ForgetPhoto(const std::string& id) {
    std::erase_if(photoList_, [&](const S2C_WallImage& image) { return image.id == id; });
    ShowWall();
    Choose(photoList_.empty() ? "" : photoList_[0].id, View::IsSeenAgain);
}

}  // namespace game
