#pragma once
// The text with which every booking inquiry of a tour begins.
#include "core/async/task.h"
#include "core/state/scope.h"

#include <QWidget>

class TextController;

class TemplateView : public QWidget {
public:
    TemplateView(Scope &scope, const QString &tourId, QWidget *parent = nullptr);

private:
    QString defaultTemplate() const;
    Task<> resetBookingTemplate();
    void make(bool isReadOnly);

    Scope &scope;
    const QString tourId;
    TextController *const body;
    class TourTextKeeper *const keeper;
    std::optional<bool> isReadOnly;
    QWidget *section = nullptr;
};
