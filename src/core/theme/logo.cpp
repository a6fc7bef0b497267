#include "core/theme/logo.h"

#include "core/theme/kept_pictures.h"

#include <QSvgRenderer>

void paintLogo(QPainter &painter, const QRectF &box) {
    paintKept(painter, box, "logo", [](QPainter &first, const QRectF &place) {
        QSvgRenderer(QString(":/icon/icon.svg")).render(&first, place);
    });
}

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
