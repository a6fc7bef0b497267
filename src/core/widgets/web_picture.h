#pragma once
// A picture that lies at a web address, for a widget that paints it. The widget is painted again once it is there.
#include "core/async/task.h"
#include "core/state/scope.h"

#include <QPixmap>

class QPainter;
class QWidget;

class WebPicture : public QObject {
public:
    WebPicture(Scope &scope, QWidget *shownIn);

    const QString &address() const { return wanted; }
    void setAddress(const QString &address); // an empty one: no picture
    bool isThere() const { return !picture.isNull(); }
    void paint(QPainter &painter, const QRectF &box, double radius) const; // cropped to fill it

private:
    Task<> load(QString address);
    void show(const QPixmap &now);

    Scope &scope;
    QWidget *const shownIn;
    QString wanted;
    QPixmap picture;
};
