#pragma once

#include <string>
#include <string_view>

#include "engine/animation/figure.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/picture.h"

namespace game {

// Puts a widget into a slot of a figure, beside the figure's own picture there or in place of it. A slot is
// the object of a bone; the objects below it are its attachments, of which one is seen.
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

// Attaches something that follows a bone of a figure, such as a wing on "role_chi_bang".
struct SkeletonAttachmentHelper {
    // Moves the object itself there, without copying it. Returns the object that holds it.
    static engine::SceneObject& CreateBoneAttachment(engine::Figure& figure, std::string_view bone,
                                                     engine::SceneObject* attachment);
    // The picture has its own size.
    static engine::Picture& AttachImageToSlot(engine::Figure& figure, std::string_view slot,
                                              engine::Sprite sprite, bool hide_original);
    static engine::Vec3 GetBoneWorldPosition(engine::Figure& figure, std::string_view bone);
};

struct SkeletonPlayer {
    // Repeats an animation. An unknown name changes nothing.
    static void Play(engine::Figure& figure, std::string_view animation);
};

}  // namespace game
