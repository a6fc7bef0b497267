#pragma once
// The user's signature, and how he draws, changes or removes it. It stands in the settings, and beside the contracts
// that it signs.
#include "core/async/task.h"
#include "core/state/scope.h"

#include <QWidget>

class AppTapArea;
class SignaturePreview;
class TextLabel;

struct SignatureSectionLook {
    bool isFlat = false; // beside a plain heading, else in a section that opens and closes
    bool initiallyExpanded = false;
};

class SignatureSettingsSection : public QWidget {
public:
    explicit SignatureSettingsSection(Scope &scope, SignatureSectionLook look = {}, QWidget *parent = nullptr);
    void setReadOnly(bool on);

private:
    QWidget *makeContent(QWidget *row);
    QWidget *makeButtons();
    void follow();
    Task<> show(QString signature);
    void arrange();
    Task<> remove();

    Scope &scope;
    bool isReadOnly = false, isThere = false;
    QString shown;
    TextLabel *status = nullptr, *failure = nullptr;
    QWidget *waiting = nullptr, *buttons = nullptr;
    AppTapArea *row = nullptr;
    SignaturePreview *preview = nullptr;
};

Task<> drawSignature(Scope &scope, QWidget *context); // and stores it; tells what became of it
