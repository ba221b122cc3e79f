#include "ui/settings/credits_ui.h"

#include <optional>
#include <vector>

#include "base/string_data.h"
#include "engine/scene/runtime.h"
#include "engine/ui/area.h"

namespace game {

FIELDS(NameItem, title, about_name);
FIELDS(CreditsUI, In(name_parent, name_template));

using engine::Area;
using tolvi::StringData;

namespace {

struct Person {
    std::string title, name;
};
// Reads a text with three parts; nothing for any other.
std::optional<Person> ReadPerson(const std::string& text) {
    const size_t title = text.find('#') + 1, name = text.find('#', title) + 1;
    if (title == 0 || name == 0 || text.find('#', name) != std::string::npos) return std::nullopt;
    return Person{text.substr(title, name - 1 - title), text.substr(name)};
}

}  // namespace

void NameItem::SetData(const std::string& title_of_name, const std::string& name) {
    title->SetValue(title_of_name);
    about_name->SetValue(name);
}

void CreditsUI::OnCreate() {
    BasicUIScreen::OnCreate();
    Area::Of(Object())->SetClips(true);
}

void CreditsUI::OnShow() {
    BasicUIScreen::OnShow();
    SetAboutPeople();
    place_ = -Area::Of(Object())->Size().y / 2;  // time to read the first ones
}

void CreditsUI::SetAboutPeople() {
    const StringData& texts = StringData::Instance();
    const auto first = texts.TryGetStringIndex("ABOUT_1"), end = texts.TryGetStringIndex("ABOUT_END");
    std::vector<Person> people;
    for (int32_t place = 0; first && end && place < *end - *first; ++place) {
        const auto person = ReadPerson(texts.GetStringOffset("ABOUT_1", place));
        if (person) people.push_back(*person);
    }
    names_.Show(name_template, people, [](NameItem& row, const Person& person, int index) {
        Area& area = *Area::Of(row.Object());
        row.SetData(person.title, person.name);
        area.SetLayout(engine::AreaLayout::At(0, static_cast<float>(index) * area.Size().y, area.Size().x,
                                              area.Size().y));
    });
}

void CreditsUI::OnStep() {
    constexpr float points_a_second = 75;
    BasicUIScreen::OnStep();
    if (names_.Count() == 0) return;
    const float window = Area::Of(Object())->Size().y;
    const float length = static_cast<float>(names_.Count()) * Area::Of(names_[0]->Object())->Size().y;
    place_ += points_a_second * static_cast<float>(engine::Runtime::Current().Clock().delta);
    // After the last name, the list begins again below the window.
    if (place_ > length) place_ = -window;
    Area::Of(*name_parent)->SetShift({0, place_});
}

}  // namespace game
