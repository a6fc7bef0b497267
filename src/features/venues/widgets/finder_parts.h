#pragma once
// What the tabs of the venue finder are made of.
#include "core/state/scope.h"
#include "core/widgets/card.h"
#include "core/widgets/web_picture.h"

class AppControlTile;
class TextField;

class FinderCard : public Card {
public:
    explicit FinderCard(const QString &title, QWidget *atEnd = nullptr);
    void add(QWidget *widget);
};

class ArtistPicture : public QWidget {
public:
    ArtistPicture(Scope &scope, const QString &address, int side);

protected:
    void paintEvent(QPaintEvent *event) override;

private:
    WebPicture picture;
};

// A number that counts while its box is ticked.
struct LimitSpec {
    QString label, toolTip;
    QString numberLabel, numberHint;
    int usual; // also when nothing is typed
};
class LimitField : public QWidget {
public:
    LimitField(Scope &scope, const QString &tourId, const LimitSpec &spec);
    bool isOn() const;
    int number() const;
    std::optional<int> limit() const { return isOn() ? std::optional(number()) : std::nullopt; }

private:
    const int usual;
    AppControlTile *const tile;
    TextField *const field;
};
