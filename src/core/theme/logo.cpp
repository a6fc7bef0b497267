#include "core/theme/logo.h"

#include <QPainter>
#include <QSvgRenderer>

void paintLogo(QPainter &painter, const QRectF &box) { QSvgRenderer(QString(":/icon/icon.svg")).render(&painter, box); }

QIcon logoIcon() {
    QIcon icon;
    for (const int side : {16, 24, 32, 48, 64, 128, 256}) {
        QPixmap picture(side, side);
        picture.fill(Qt::transparent);
        QPainter painter(&picture);
        paintLogo(painter, picture.rect());
        icon.addPixmap(picture);
    }
    return icon;
}
