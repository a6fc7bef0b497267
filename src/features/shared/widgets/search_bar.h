#pragma once
// A search field with a menu of filters at its end.
#include <QWidget>

class IconButton;
class QMenu;
class TextField;

struct SearchFilter {
    QString key;
    QString label;
};

class SearchBar : public QWidget {
    Q_OBJECT
public:
    explicit SearchBar(const QString &hint, const QString &text = {}, QWidget *parent = nullptr);

    TextField *field() const { return search; }

Q_SIGNALS:
    void searchChanged(const QString &text); // by the user
    void filterChosen(const QString &key);

protected:
    void setMenu(const QList<SearchFilter> &filters, const QString &selected,
                 bool isActive); // without filters there is no button

private:
    TextField *search;
    IconButton *button;
    QMenu *menu;
};
