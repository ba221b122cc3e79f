#pragma once

#include "engine/templates/view.h"

namespace game {

// All pieces that screens share, side by side: ./run --screen test/shared. A section is a trial of its own,
// whose address begins with "test/shared/", so that every family adds its pieces among its own rows:
//
//     constexpr TrialRow trials[] = {Trial<HeroFacesSection>("test/shared/hero_faces")};
//
// Its layout file begins like the others: what the pieces are called, and what they do.
//
//     screen size=300,208 frame=none backdrop=none
//     +text name     at=12,8,276,26 text=HeroFace font=18 color=#f9c65a
//     +text purpose  at=12,32,276,22 text="a hero, wherever one is shown" font=14 color=#9db2cc
class SharedPiecesUI final : public engine::View {
  public:
    void OnCreate() override;
};

}  // namespace game
