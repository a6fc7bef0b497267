#pragma once
// The text with which every booking inquiry of a tour begins, and the file that goes along.
#include "features/mail/widgets/tour_template_section.h"

class TemplateView : public TourTemplateSection {
public:
    TemplateView(Scope &scope, const QString &tourId, QWidget *parent = nullptr);
};
