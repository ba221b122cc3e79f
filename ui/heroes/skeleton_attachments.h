#pragma once

#include <string_view>

#include "engine/animation/figure.h"
#include "engine/core/log.h"
#include "engine/scene/scene_object.h"

namespace game {

// What goes where a bone of a figure goes, such as a wing on "role_chi_bang".
struct SkeletonAttachmentHelper {
    // Puts the object itself there, not a copy. Answers what holds it.
    static engine::SceneObject& CreateBoneAttachment(engine::Figure& figure, std::string_view bone,
                                                     engine::SceneObject* attachment) {
        engine::SceneObject& holder = figure.Bone(bone);
        if (attachment) {
            attachment->SetParent(&holder);
            attachment->SetLocalPosition({});
            attachment->SetLocalRotation({});
            attachment->SetLocalScale({1, 1, 1});
        }
        return holder;
    }
    static engine::Vec3 GetBoneWorldPosition(engine::Figure& figure, std::string_view bone) {
        return figure.Bone(bone).Position();
    }
};

struct SkeletonPlayer {
    // Again and again. One that the figure doesn't have changes nothing.
    static void Play(engine::Figure& figure, std::string_view animation) {
        if (!figure.HasAnimation(animation)) return engine::LogWarning("Can't Find Animation:", animation);
        figure.ClearTracks();
        figure.Play(animation, engine::Wrap::Loop);
    }
};

}  // namespace game
