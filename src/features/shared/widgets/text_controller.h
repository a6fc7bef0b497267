#pragma once
// A text that a screen owns and saves while a field edits it; both hear of each change.
#include <QObject>

class TextController : public QObject {
    Q_OBJECT
public:
    explicit TextController(QString text = {}, QObject *parent = nullptr);
    const QString &text() const { return current; }
    void setText(const QString &text);
    Q_SIGNAL void textChanged(const QString &text);
    Q_SIGNAL void begun(); // with this text: "Undo" brings back none from before

private:
    QString current;
};
