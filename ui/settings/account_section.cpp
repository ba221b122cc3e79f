#include "ui/settings/account_section.h"

#include "engine/templates/fields.h"

namespace game {

FIELDS(AccountSection);
FIELDS(PrivacySection);

}  // namespace game
