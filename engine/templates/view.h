#pragma once

#include "engine/scene/component.h"

namespace engine {

class FieldList;

// Base of screens, panels, list entries and all else that keeps its widgets in fields. It lists them once,
// and a template is made from the list; copies of the template find their own widgets in them.
//
//     class ErrorUI : public View {                     // in the header
//       public:
//         void ListFields(FieldList& list) override;
//
//         Widget<Text> desc_text;
//         Widget<Button> close_button;
//     };
//
//     FIELDS(ErrorUI, desc_text, close_button);         // in the source file, with engine/templates/fields.h
class View : public Component {
  public:
    static constexpr bool has_fields = true;
    virtual void ListFields(FieldList&) {}

    void OnCopied(const CopyMap& copies) override;
};

}  // namespace engine
