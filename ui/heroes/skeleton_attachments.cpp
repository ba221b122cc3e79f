#include "ui/heroes/skeleton_attachments.h"

#include <utility>

#include "engine/core/log.h"
#include "engine/core/text.h"

namespace game {

using engine::Figure;
using engine::Picture;
using engine::SceneObject;

// ---- slots

void SkeletonSlotFollower::OnStart() {
    for (const SceneObject* attachment : Object().Parent()->Children()) {
        if (attachment->Active() && !attachment->Get<SkeletonSlotFollower>()) original_ = attachment->Name();
    }
    if (hideOriginalAttachment) HideOriginalAttachment();
}

void SkeletonSlotFollower::OnDestroy() {
    if (!hideOriginalAttachment && !Object().Parent()->Dying()) ShowOriginalAttachment();
}

void SkeletonSlotFollower::SetAttachment(std::string_view name) {
    for (SceneObject* attachment : Object().Parent()->Children()) {
        if (!attachment->Get<SkeletonSlotFollower>()) attachment->SetActive(attachment->Name() == name);
    }
}

// ---- figures

SceneObject& SkeletonAttachmentHelper::CreateBoneAttachment(Figure& figure, std::string_view bone,
                                                            SceneObject* attachment) {
    SceneObject& holder = figure.Bone(bone);
    if (attachment) {
        attachment->SetParent(&holder);
        attachment->SetLocalPosition({});
        attachment->SetLocalRotation({});
        attachment->SetLocalScale({1, 1, 1});
    }
    return holder;
}

Picture& SkeletonAttachmentHelper::AttachImageToSlot(Figure& figure, std::string_view slot,
                                                     engine::Sprite sprite, bool hide_original) {
    SceneObject& holder = SceneObject::Make(engine::Concat("SlotImage_", slot), figure.Bone(slot));
    holder.Add<engine::Area>();
    auto& picture = holder.Add<Picture>(std::move(sprite));
    picture.UseNativeSize();
    holder.Add<SkeletonSlotFollower>().hideOriginalAttachment = hide_original;
    return picture;
}

engine::Vec3 SkeletonAttachmentHelper::GetBoneWorldPosition(Figure& figure, std::string_view bone) {
    return figure.Bone(bone).Position();
}

void SkeletonPlayer::Play(Figure& figure, std::string_view animation) {
    if (!figure.HasAnimation(animation)) return engine::LogWarning("Can't Find Animation:", animation);
    figure.ClearTracks();
    figure.Play(animation, engine::Wrap::Loop);
}

}  // namespace game
