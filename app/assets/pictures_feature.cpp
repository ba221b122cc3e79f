#include "app/assets/passing_pictures.h"
#include "app/feature.h"

namespace game {

namespace {

constexpr StoreRow stores[] = {{.each_login = &PassingPictures::TidyUp}};

}  // namespace

namespace features {
extern const Feature pictures{.stores = stores};
}

}  // namespace game
