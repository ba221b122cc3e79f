/*
 * Keeps the pictures that players upload, together with what each player has liked and reported,
 * and answers the messages about them. PhotosOf joins the made-up photos of sample players with
 * the stored uploads into the wall as the asking player may see it, and lists, likes and picture
 * reports read from there. Stored uploads are changed inside Players::Change, mostly through
 * ChangePhoto. An upload starts in the state waits until Judge gives it a verdict, either at the
 * owner's own request or from PassAll after a while; only then can it become a portrait or cover,
 * or be seen by others.
 */
#include <algorithm>
#include <chrono>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "base/serialization/own_records.h"
#include "base/utils.h"
#include "config/managers/lookup.h"
#include "config/records/player.h"
#include "engine/render/photo.h"
#include "net/messages/account.h"
#include "net/messages/honours.h"
#include "net/messages/profile.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/ornaments/ornaments.h"
#include "tools/local_server/people.h"
#include "tools/local_server/pictures/refusals.h"
#include "tools/local_server/pictures/reports.h"
#include "tools/local_server/pictures/sample_photos.h"
#include "tools/local_server/social/social.h"
#include "tools/local_server/social/ties.h"

// Photos on players' walls: uploading, likes and reports.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// The numbers are stored in the records and sent to clients as they are, so their order must not
// change. The first one is what a new picture starts with.
enum State : int32_t { waits, passed, failed };
constexpr int32_t photo = 2;  // the type of those on the wall; the others are portraits

// A picture that a player has uploaded. The id is also the name of its file; the small version has an ending
// (SamplePhotos::small).
struct SentPicture {
    std::string id;
    int32_t type = photo;
    int32_t state = waits;
    int64_t time = 0;  // when it has come, in ms since 1970
    int64_t watch_times = 0;
    std::vector<int32_t> likers;  // the latest last

    static const tolvi::RecordType Type;
};
RECORD(SentPicture, id, type, state, time, watch_times, likers);

// A player's pictures, and the photos of sample players that he has liked or reported, as these save nothing
// themselves.
struct Pictures {
    // In the order of uploading, portraits and photos together, whatever their state.
    std::vector<SentPicture> sent;
    // Both hold ids of pictures. Uploaded pictures keep their likes in their own likers instead.
    std::vector<std::string> liked_samples, reported;
    std::vector<int32_t> reported_players;

    static const tolvi::RecordType Type;
};
RECORD(Pictures, sent, liked_samples, reported, reported_players);
// The key with which the functions below reach a player's Pictures through Players.
constexpr Kept<Pictures> kept_pictures{"pictures"};

// Saving, showing and deleting must all build the name here, or the small file couldn't be found
// again.
std::string PreviewOf(const std::string& id) {
    return id + std::string(SamplePhotos::small);
}

bool IsAmong(const std::vector<std::string>& texts, const std::string& text) {
    return std::ranges::find(texts, text) != texts.end();
}
// Erasing first keeps a text from being in the list twice, so a repeated like or report does no
// harm; it only moves to the end. Taking out a text that isn't there changes nothing.
void PutText(std::vector<std::string>& texts, const std::string& text, bool is_in) {
    std::erase(texts, text);
    if (is_in) texts.push_back(text);
}

// ---- a player's wall

// The photos on a player's wall. Those of sample players are made up, with likes from others of them.
std::vector<SentPicture> PhotosOf(const Asked& asked, int32_t player) {
    std::vector<SentPicture> photos;
    for (int32_t place = 0; place < SamplePhotos::CountOf(player); ++place) {
        // Made-up photos count as passed, so they never wait for a verdict.
        SentPicture& one = photos.emplace_back(
            SentPicture{.id = SamplePhotos::NameOf(player, place), .state = passed, .watch_times = 40});
        for (const Person& person : People()) {
            // Computed instead of stored, so a photo has the same likers at each call. Of seven
            // people with successive ids, three like it. For person 90001 and the wall of 90002,
            // the remainder is 2 at place 0 and 0 at place 1, which are likes, but 5 at place 2,
            // which is none.
            if ((person.player.id * 3 + player + place * 5) % 7 < 3) one.likers.push_back(person.player.id);
        }
        // Each liker stands for at least 9 views, so there are always more views than likes: 10
        // likers at place 2 make 40 + 10 * 11 = 150. The asking player is added after this, so his
        // like doesn't change the views.
        one.watch_times += std::ssize(one.likers) * (9 + place);
        // His like is stored with him and not with the photo, so he alone sees it counted.
        if (IsAmong(asked.players.Find(asked.player, kept_pictures).liked_samples, one.id))
            one.likers.push_back(asked.player);
    }
    // Pictures that haven't been approved are only visible to their owner.
    for (SentPicture& one : asked.players.Find(player, kept_pictures).sent) {
        // Portraits are left out even for their owner. He does see his waiting and failed photos,
        // and their state tells him why others don't.
        if (one.type == photo && (player == asked.player || one.state == passed))
            photos.push_back(std::move(one));
    }
    return photos;
}

// Searches the wall as the asking player sees it, so a photo of somebody else that hasn't passed
// is as unknown as a wrong id. The result is separate from the stored picture; changes have to go
// through ChangePhoto.
std::optional<SentPicture> FindPhoto(const Asked& asked, const C2S_ImageIdent& wanted) {
    std::vector<SentPicture> photos = PhotosOf(asked, wanted.target_session_id);
    const auto found = std::ranges::find(photos, wanted.image_id, &SentPicture::id);
    return found == photos.end() ? std::nullopt : std::optional(std::move(*found));
}

// Runs inside Players::Change and reaches stored uploads only. It looks at neither type nor state,
// which Judge needs, as its pictures are still waiting and may be portraits. An unknown player or
// id changes nothing.
void ChangePhoto(Changes& all, const C2S_ImageIdent& wanted, const auto& change) {
    if (!all.Has(wanted.target_session_id)) return;
    for (SentPicture& one : all.Of(wanted.target_session_id, kept_pictures).sent) {
        if (one.id == wanted.image_id) change(one);
    }
}

// The fields liked and reported are about the asking player, so the result must not be sent to
// anybody else. The urls are mere file names, to which the domain in the list's answer belongs.
S2C_WallImage SeenBy(const Asked& asked, const SentPicture& picture) {
    return {.id = picture.id,
            .imageurl = picture.id,
            .image_preview_url = PreviewOf(picture.id),
            .state = picture.state,
            .watch_times = picture.watch_times,
            .like = static_cast<int32_t>(picture.likers.size()),
            .liked = IsIn(picture.likers, asked.player),
            .reported = IsAmong(asked.players.Find(asked.player, kept_pictures).reported, picture.id)};
}

Messages ListWall(const Asked& asked, const D2D_SessionIdHolder& wanted) {
    const FoundPlayer owner = asked.players.Find(wanted.session_id);
    if (!owner) return {Refuse(answer::IMAGE_WALL_ERROR, refused::NoSuchPlayer)};
    S2C_WallImages wall{.domain = asked.service.uploads.Address()};
    for (const SentPicture& one : PhotosOf(asked, wanted.session_id)) {
        wall.images.push_back(SeenBy(asked, one));
        // The cover is only named if it's among the photos that this player can see; otherwise the
        // field keeps its default.
        if (one.id == owner->character.cover) wall.cover_image_id = one.id;
    }
    return {Say(answer::IMAGE_WALL, wall)};
}

// Answers with the request itself, whether or not a stored picture was found. The views of made-up
// photos are computed and don't grow.
Messages CountView(const Asked& asked, const C2S_ImageIdent& wanted) {
    asked.players.Change(
        [&](Changes& all) { ChangePhoto(all, wanted, [](SentPicture& picture) { ++picture.watch_times; }); });
    return {Say(answer::IMAGE_VIEW, wanted)};
}

// ---- who likes them

template <bool is_on, auto reply>
Messages Like(const Asked& asked, const C2S_ImageIdent& wanted) {
    // Liking and unliking share this body: is_on chooses between adding and removing, and reply is
    // the matching answer. Being template parameters, they let each variant stand in the table of
    // answers as a function of its own.
    asked.players.Change([&](Changes& all) {
        // The owner of a made-up photo saves nothing, so the like goes into the record of the
        // player who gives it, from where PhotosOf adds it again.
        if (SamplePhotos::Has(wanted.image_id))
            PutText(all.Of(asked.player, kept_pictures).liked_samples, wanted.image_id, is_on);
        ChangePhoto(all, wanted, [&](SentPicture& picture) { Put(picture.likers, asked.player, is_on); });
    });
    // Read anew after the change, so that the count includes it. If the photo can't be found, the
    // answer says 0 likes and not liked.
    const SentPicture picture = FindPhoto(asked, wanted).value_or(SentPicture());
    return {Say(reply, {.like = static_cast<int32_t>(picture.likers.size()),
                        .liked = IsIn(picture.likers, asked.player)})};
}

Messages ListLikers(const Asked& asked, const C2S_ImageIdentPage& wanted) {
    constexpr size_t rows = 20;  // of a page
    const std::optional<SentPicture> picture =
        FindPhoto(asked, {.target_session_id = wanted.target_session_id, .image_id = wanted.image_id});
    if (!picture) return {Refuse(answer::IMAGE_LIKE_LIST_ERROR, refused::NoSuchPicture)};
    const std::vector<int32_t>& likers = picture->likers;
    // Pages count from 1; zero and negative ones are taken as the first, which also keeps the
    // subtraction below from going negative.
    const int32_t page = std::max(wanted.page, 1);
    S2C_ImageLikeList list{.page = page, .total = static_cast<int32_t>(likers.size())};
    // Limited to the number of likers, so a page after the last is empty. With 45 likers, page 3
    // starts at 40 and has 5 rows, while page 4 would start at 60 and is cut to 45.
    const size_t first = std::min(static_cast<size_t>(page - 1) * rows, likers.size());
    for (size_t i = first; i < std::min(first + rows, likers.size()); ++i) {
        // Counts from the end: with 45 likers, i = 0 reads index 44.
        const int32_t liker = likers[likers.size() - 1 - i];  // the latest first
        // Likers who can't be found are skipped, so a page may have fewer than 20 rows although
        // the total counts them.
        if (asked.players.Find(liker)) list.list.push_back(Shown<S2C_ImageLikeUser>(PageOf(asked, liker)));
    }
    return {Say(answer::IMAGE_LIKE_LIST, list)};
}

// ---- his own

S2C_ExternalImage OwnImage(const SentPicture& picture) {
    return {.id = picture.id,
            .imageurl = picture.id,
            .image_preview_url = PreviewOf(picture.id),
            .state = picture.state};
}

// Whether the player isn't uploading too often. Reading a picture blocks the server.
bool MayBringPicture(const Asked& asked) {
    return asked.service.Allows("upload a picture", asked.player, 10, std::chrono::seconds(10));
}

// Saves an uploaded picture. It's decoded and encoded anew, so that hidden data such as the place where it
// was taken is removed.
Messages TakePicture(const Asked& asked, const C2S_UserUploadImage& sent) {
    // The checks go from cheap to costly. Bytes and dimensions are tested before decoding, because
    // a small file can unfold into a huge image.
    constexpr size_t most_bytes = 1'000'000, most_pictures = 30;
    constexpr int most_pixels = 1280, small_pixels = 160;
    const auto refuse = [](Refused why) -> Messages {
        return {Refuse(answer::USER_UPLOAD_IMAGE_ERROR, why)};
    };
    Uploads& uploads = asked.service.uploads;
    const std::string file = uploads.Collect(asked.player, sent.file);
    // Without a file there is nothing to answer yet, neither success nor refusal.
    if (file.empty()) return {};
    if (file.size() > most_bytes) return refuse(refused::PictureTooLarge);
    const std::optional<engine::PictureSize> size = engine::SizeOfPicture(engine::AsBytes(file));
    if (!size) return refuse(refused::NoPicture);
    if (std::max(size->width, size->height) > most_pixels) return refuse(refused::PictureTooLarge);
    // Counts portraits and failed pictures too; deleting one makes room again.
    const size_t known = asked.players.Find(asked.player, kept_pictures).sent.size();
    if (known >= most_pictures || !MayBringPicture(asked)) return refuse(refused::TooManyPictures);
    const std::optional<engine::Image> image = engine::DecodeImage(engine::AsBytes(file));
    // A file whose dimensions could be read may still be damaged further on.
    if (!image) return refuse(refused::NoPicture);
    const auto jpeg = [](const engine::Image& shown) {
        return std::string(engine::AsText(engine::EncodeJpeg(shown, 85)));
    };
    // The id is the name that Keep returns for the large version, so this must be saved before the
    // small one, whose name is derived from it. The state stays at waits.
    const SentPicture picture{
        .id = uploads.Keep(jpeg(*image)), .type = sent.type, .time = tolvi::Utils::GetCurrentMillisecond()};
    // A whole divisor that brings the longer side near 160, not strictly below it: 1280 gives 8
    // and thus 160, 1000 gives 6 and thus about 166, and 300 gives 1 and stays as it is. Below 160
    // the division yields 0, which is raised to 1.
    const int times = std::max(1, std::max(image->width, image->height) / small_pixels);
    uploads.Keep(PreviewOf(picture.id), jpeg(engine::Shrunk(*image, times)));
    // Both files are kept before the record names them, so no list points to a file that isn't
    // there yet.
    asked.players.Change(asked.player, kept_pictures,
                         [&](Pictures& own, Player&) { own.sent.push_back(picture); });
    return {Say(answer::USER_UPLOAD_IMAGE, {.domain = uploads.Address(), .images = {OwnImage(picture)}})};
}

Messages ListOwn(const Asked& asked) {
    S2C_ExternalImages own{.domain = asked.service.uploads.Address(),
                           .profile_image_id = asked.Self().character.image.external_id};
    // Unlike the wall, this includes portraits, and pictures in every state.
    for (const SentPicture& one : asked.players.Find(asked.player, kept_pictures).sent)
        own.images.push_back(OwnImage(one));
    return {Say(answer::USER_IMAGE_LIST, own)};
}

// Whether the picture has been approved.
bool HasPassed(const Pictures& own, const std::string& id) {
    // An unknown id gives the same answer as a picture that hasn't passed. Since the search is in
    // the player's own record, nobody can use the pictures of others.
    const auto picture = std::ranges::find(own.sent, id, &SentPicture::id);
    return picture != own.sent.end() && picture->state == passed;
}

// The player chooses an approved picture of his own as his portrait, or one that all players can use.
Messages ChooseFace(const Asked& asked, const C2S_UserSelectImage& wanted) {
    const std::string& id = wanted.external_id;
    const auto& faces = asked.service.tables.Get<PlayerConfigVO>().user_avatar;
    // A standard portrait must be one of the icons in the table, so that no other path from a
    // client gets into the profile.
    const bool is_there = wanted.is_image_external
                              ? HasPassed(asked.players.Find(asked.player, kept_pictures), id)
                              : FirstWhere(faces, &UserAvatarConfigVO::icon, wanted.imageurl) != nullptr;
    if (!is_there) return {Refuse(answer::USER_SELECT_IMAGE_ERROR, refused::NoSuchPicture)};
    asked.players.Change(asked.player, [&](Player& player) {
        // The whole image is replaced, not single fields. So a standard portrait leaves no
        // external_id behind, by which Remove would take an earlier upload for the current
        // portrait.
        player.character.image = wanted.is_image_external
                                     ? S2C_ImageInfo{.image_type = 0,
                                                     .imageurl = id,
                                                     .image_preview_url = PreviewOf(id),
                                                     .external_id = id}
                                     : S2C_ImageInfo{.image_type = 1, .imageurl = wanted.imageurl};
    });
    ShowOthers(asked);
    return {Say(answer::UPDATE_USER_DATA, asked.Self().character), Say(answer::USER_SELECT_IMAGE)};
}

// Deletes a picture. If it was the player's portrait, he gets a standard one.
Messages Remove(const Asked& asked, const C2S_UserDeletePhoto& wanted) {
    const std::string& id = wanted.external_id;
    // Set inside the change and read after it, when files and messages are dealt with.
    bool is_his = false, was_shown = false;
    asked.players.Change(asked.player, kept_pictures, [&](Pictures& own, Player& player) {
        S2C_UserInfo& character = player.character;
        is_his = std::erase_if(own.sent, [&](const SentPicture& one) { return one.id == id; }) > 0;
        // An id that isn't his must leave cover and portrait as they are.
        if (!is_his) return;
        if (character.cover == id) {
            character.cover.clear();
            was_shown = true;
        }
        if (character.image.external_id == id) {
            character.image = {.image_type = 1, .imageurl = "empty"};
            was_shown = true;
        }
    });
    if (!is_his) return {Refuse(answer::USER_DELETE_PHOTO_ERROR, refused::NoSuchPicture)};
    // Must stay below the check of is_his, as the id comes from the client and is the name of a
    // file. The record has let go of the picture by now, so no list names the missing files.
    asked.service.uploads.Remove(id);
    asked.service.uploads.Remove(PreviewOf(id));
    Messages messages;
    // The new profile is only sent, to him and to others, if the picture was his cover or
    // portrait.
    if (was_shown) {
        messages.push_back(Say(answer::UPDATE_USER_DATA, asked.Self().character));
        ShowOthers(asked);
    }
    messages.push_back(Say(answer::USER_DELETE_PHOTO));
    return messages;
}

Messages SetCover(const Asked& asked, const C2S_SetCover& wanted) {
    // Taking the cover away needs no picture, so the id isn't looked at then.
    if (!wanted.cancel && !HasPassed(asked.players.Find(asked.player, kept_pictures), wanted.external_id))
        return {Refuse(answer::SET_COVER_ERROR, refused::NoSuchPicture)};
    asked.players.Change(asked.player, [&](Player& player) {
        player.character.cover = wanted.cancel ? std::string() : wanted.external_id;
    });
    return {Say(answer::SET_COVER), Say(answer::UPDATE_USER_DATA, asked.Self().character)};
}

// ---- who looks whether they may be shown

void Judge(GameService& service, int32_t owner, const std::string& id, State verdict) {
    // Acts in the name of the owner, so that SeenBy fills in his own likes and reports for the
    // message to him.
    const Asked asked = service.For(owner);
    const C2S_ImageIdent wanted{.target_session_id = owner, .image_id = id};
    asked.players.Change([&](Changes& all) {
        ChangePhoto(all, wanted, [verdict](SentPicture& picture) { picture.state = verdict; });
    });
    // Reads the pictures again after the change, so the message has the new state. It goes through
    // the stored uploads and not the wall, as the owner must hear about portraits, too. An unknown
    // id sends nothing.
    for (const SentPicture& one : asked.players.Find(owner, kept_pictures).sent) {
        if (one.id == id) service.Tell(owner, Say(answer::CC_IMAGE_REVIEW, SeenBy(asked, one)));
    }
}

// A player can approve or reject his own pictures here, as there are no reviewers.
Messages Review(const Asked& asked, const C2S_ImageReview& wanted) {
    // Requests for pictures of others are dropped without an answer. For his own, Judge sends the
    // message itself, so nothing is returned here.
    if (wanted.image.target_session_id == asked.player)
        Judge(asked.service, asked.player, wanted.image.image_id, wanted.result ? passed : failed);
    return {};
}

// Approves pictures after a while, as nobody reviews them.
void PassAll(const Asked& asked) {
    constexpr int64_t wait = 10'000;  // ms
    // A picture that came at 5'000 passes as soon as the clock shows 15'000.
    const int64_t latest = tolvi::Utils::GetCurrentMillisecond() - wait;
    const auto pictures = asked.players.See(asked.player, kept_pictures);
    for (const SentPicture& one : pictures->sent) {
        // Only waiting pictures are taken, so one that its owner has rejected stays rejected.
        if (one.state == waits && one.time <= latest) Judge(asked.service, asked.player, one.id, passed);
    }
}

// ---- reports, which nobody reads here

Messages ReportPicture(const Asked& asked, const C2S_ReportImage& report) {
    // Only a photo that he can see is noted, once however often he reports it, and SeenBy marks it
    // for him from then on. The answer is the same in both cases.
    if (FindPhoto(asked, {.target_session_id = report.session_id, .image_id = report.image_id})) {
        asked.players.Change(asked.player, kept_pictures,
                             [&](Pictures& own, Player&) { PutText(own.reported, report.image_id, true); });
    }
    return {Say(answer::REPORT_IMAGE, {.str = report.image_id})};
}
// Nothing is stored; the id goes back so that the client can match the answer to its request.
Messages ReportMessage(const Asked&, const C2S_ReportReply& report) {
    return {Say(answer::REPORT_REPLY, {.str = report.message_id})};
}
Messages ReportPlayer(const Asked& asked, const C2S_ReportPanel& report) {
    // Unknown ids aren't stored but are still answered. HasReported reads this list.
    if (asked.players.Find(report.session_id)) {
        asked.players.Change(asked.player, kept_pictures,
                             [&](Pictures& own, Player&) { Put(own.reported_players, report.session_id); });
    }
    return {Say(answer::REPORT_PANEL, {.session_id = report.session_id})};
}
Messages ReportFighter(const Asked&, const C2S_BattleResultReport& report) {
    return {Say(answer::BATTLE_RESULT_REPORT, {.int_value = report.the_informant_session_id})};
}

// Ties each request to its function. A function above that handles a request has no effect until
// it stands here.
constexpr ServerAnswer answers[] = {
    On<ask::IMAGE_WALL, ListWall>(),
    On<ask::IMAGE_VIEW, CountView>(),
    On<ask::IMAGE_LIKE, Like<true, answer::IMAGE_LIKE>>(),
    On<ask::IMAGE_UNLIKE, Like<false, answer::IMAGE_UNLIKE>>(),
    On<ask::IMAGE_LIKE_LIST, ListLikers>(),
    On<ask::USER_UPLOAD_IMAGE, TakePicture>(),
    On<ask::USER_DELETE_PHOTO, Remove>(),
    On<ask::SET_COVER, SetCover>(),
    On<ask::USER_IMAGE_LIST, ListOwn>(),
    On<ask::USER_SELECT_IMAGE, ChooseFace>(),
    On<ask::CC_IMAGE_REVIEW, Review>(),
    On<ask::REPORT_IMAGE, ReportPicture>(),
    On<ask::REPORT_REPLY, ReportMessage>(),
    On<ask::REPORT_PANEL, ReportPlayer>(),
    On<ask::BATTLE_RESULT_REPORT, ReportFighter>(),
};

}  // namespace

// Has one direction: whether the asking player has reported the other one, not the reverse.
bool HasReported(const Asked& asked, int32_t player) {
    return IsIn(asked.players.Find(asked.player, kept_pictures).reported_players, player);
}

namespace server_features {
// A const object at namespace scope is otherwise visible in its own source file alone; extern lets
// the rest of the server link to it.
extern const ServerFeature pictures{.answers = answers, .look_after = PassAll};
}

}  // namespace game
