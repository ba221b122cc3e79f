/*
 * Tells the packer that title, content and sender of a mail name texts; all three may be absent.
 */
#include "tools/pack_content/content_feature.h"

namespace game {

namespace {

constexpr Reference mail_references[] = {
    {"S2C_MailVO.title", "string"},
    {"S2C_MailVO.content", "string"},
    {"S2C_MailVO.sender", "string"},
};

}  // namespace

namespace content_features {
extern const ContentFeature mail{.references = mail_references};
}

}  // namespace game
