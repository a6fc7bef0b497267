#pragma once
// The text with which every booking inquiry of a tour begins.
#include "core/async/task.h"
#include "core/state/scope.h"

#include <QWidget>

class BookingTemplateEditing;

class TemplateView : public QWidget {
public:
    TemplateView(Scope &scope, const QString &tourId, QWidget *parent = nullptr);

private:
    Task<> resetBookingTemplate();
    void make(bool isReadOnly);

    Scope &scope;
    const QString tourId;
    BookingTemplateEditing *const booking;
    std::optional<bool> isReadOnly;
    QWidget *section = nullptr;
};
