#include "ui/start/start_notices.h"

#include <algorithm>
#include <vector>

#include "app/startup/startup_events.h"
#include "app/text/text_of.h"
#include "config/constants/define.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(AgePopUI, title_text, content_text);
FIELDS(MemorySizeErrorUI, In(Hidden(errorUI), btn_close));
FIELDS(VersionUI, In(client_gob, client_text), In(res_gob, res_text), In(ab_gob, ab_text));

// ---- the age

void AgePopUI::OnShow() {
    BasicUIScreen::OnShow();
    Open();
}

void AgePopUI::Open() {
    const auto show = [](const Widget<Text>& widget, std::string_view key) {
        const std::string text = TextOf(key);
        if (!text.empty() && text != key) widget->SetValue(text);
    };
    show(title_text, "SYSTEM_TIPS_657");
    show(content_text, "SYSTEM_TIPS_658");
}

// ---- the device

void MemorySizeErrorUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&MemorySizeErrorUI::Close>(this));
    Listen(EVENT_DEFINE::SHOW_MEMORY_SIZEUI, Bind<&MemorySizeErrorUI::OpenErrorUI>(this));
}

void MemorySizeErrorUI::OpenErrorUI() {
    errorUI.SetActive(true);
}

void MemorySizeErrorUI::Close() {
    errorUI.SetActive(false);
    engine::Runtime::Current().Quit();
}

// ---- the versions

void VersionUI::OnShow() {
    BasicUIScreen::OnShow();
    Object().GetOrAdd<engine::StaysInFront>();
    UpdateVersion(false);
    Listen(EVENT_DEFINE::SHOW_VERSION, Bind<&VersionUI::UpdateVersion>(this));
}

void VersionUI::OnStep() {
    const std::vector<SceneObject*> hits =
        engine::Pointer::HitsAt(engine::Area::Of(*res_gob)->ScreenRect().Center());
    const bool dimmed = std::any_of(hits.begin(), hits.end(), [](const SceneObject* object) {
        const auto* backdrop = object->Get<engine::Backdrop>();
        return backdrop && backdrop->CurrentStyle() == engine::Backdrop::Style::Dim;
    });
    engine::Area::Of(Object())->SetOpacity(dimmed ? 0 : 1);
}

void VersionUI::UpdateVersion(bool show) {
    client_gob.SetActive(show);
    res_gob.SetActive(show);
    ab_gob.SetActive(show && !DEFINE::CURRENT_AB_VERSION.Empty());
    client_text->SetValue(engine::Concat(DEFINE::CLIENT_VERSION));
    res_text->SetValue(engine::Concat(DEFINE::RES_VERSION.load()));
    ab_text->SetValue(DEFINE::CURRENT_AB_VERSION.Get());
}

}  // namespace game
