#pragma once

#include <string>
#include <string_view>

#include "engine/animation/figure.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/picture.h"

namespace game {

// Stands in a slot of a figure, beside what the figure has there or in its place. A slot is the object of a
// bone, and what is below it are its attachments, of which one is seen.
class SkeletonSlotFollower final : public engine::Component {
  public:
    bool hideOriginalAttachment = false;  // and it stays hidden when this is gone

    void OnStart() override;
    void OnDestroy() override;

    void ShowOriginalAttachment() { SetAttachment(original_); }
    void HideOriginalAttachment() { SetAttachment({}); }
    void SetAttachment(std::string_view name);  // none without a name, and for one that the slot doesn't have

  private:
    std::string original_;
};

// What goes where a bone of a figure goes, such as a wing on "role_chi_bang".
struct SkeletonAttachmentHelper {
    // Puts the object itself there, not a copy. Answers what holds it.
    static engine::SceneObject& CreateBoneAttachment(engine::Figure& figure, std::string_view bone,
                                                     engine::SceneObject* attachment);
    // In its own size.
    static engine::Picture& AttachImageToSlot(engine::Figure& figure, std::string_view slot,
                                              engine::Sprite sprite, bool hide_original);
    static engine::Vec3 GetBoneWorldPosition(engine::Figure& figure, std::string_view bone);
};

struct SkeletonPlayer {
    // Again and again. One that the figure doesn't have changes nothing.
    static void Play(engine::Figure& figure, std::string_view animation);
};

}  // namespace game
