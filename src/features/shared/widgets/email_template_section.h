#pragma once
// A template editor in a section of a settings page. It waits while the default templates are being saved.
#include "features/shared/widgets/expandable_section.h"

#include <QStringList>

#include <functional>

class Scope;
class TextController;

struct EmailTemplateSectionSpec {
    QString title, description;
    QStringList variables = {};
    std::function<void()> onFocusLost = {};
    bool readOnly = false;
    std::function<void()> onReset = {}; // without one there is no "Reset to Default"
    QWidget *header = nullptr;          // above the editor
    QWidget *footer = nullptr;          // below it
};

class EmailTemplateSection : public ExpandableSection {
public:
    EmailTemplateSection(Scope &scope, TextController &controller, const EmailTemplateSectionSpec &spec,
                         QWidget *parent = nullptr);
};
