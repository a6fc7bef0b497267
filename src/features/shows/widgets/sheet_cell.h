#pragma once
// One cell of a sheet. It looks like text until the pointer is over it or the user types there.
#include <QString>
#include <QWidget>

#include <functional>

class Button;
class QuietField;

struct SheetColumn {
    enum class Kind { Text, Notes, Number, Choice };
    QString name;
    int share = 0; // of the width that the others leave; 0: as wide as said
    int width = 96;
    Kind kind = Kind::Text;
    int weight = 400;
    QList<std::pair<QString, QString>> choices = {}; // how each is stored, and what the user reads
    bool isBelow = false;                            // in a narrow window
};

class SheetCell : public QWidget {
public:
    SheetCell(const SheetColumn &column, const QString &text);
    ~SheetCell() override;
    QString text() const;
    void setText(const QString &text);
    void setReadOnly(bool on);
    void beginTyping();                // where its text ends
    void setHint(const QString &text); // while it is empty

    std::function<void()> edited, left;
    std::function<void()> entered; // Enter; in notes Shift and Enter begin a new line

protected:
    bool eventFilter(QObject *object, QEvent *event) override;

private:
    void choose();

    const SheetColumn column;
    QuietField *field = nullptr;
    Button *choice = nullptr;
    QString chosen;
};
