#include "app/feature.h"
#include "ui/base/text_dialog.h"

namespace game {

namespace {

constexpr HallScreenRow screens[] = {
    HallScreen<TextDialog>("mainui/text_dialog", "textDialogRoot"),
};

}  // namespace

namespace features {
extern const Feature base{.screens = screens};
}

}  // namespace game
