#include "core/values/content_ids.h"

#include <QHash>
#include <QUuid>

namespace {

bool lacksId(const Json &element) { return element.isMap() && element[u"id"].isNull(); }

} // namespace

Json::List withIds(Json::List elements) {
    if (std::none_of(elements.cbegin(), elements.cend(), &lacksId)) return elements;
    QHash<QByteArray, int> equalOnes;
    for (Json &element : elements) {
        if (!lacksId(element)) continue;
        const QByteArray content = element.toUtf8(), number = QByteArray::number(++equalOnes[content]);
        JsonObject map = element.map();
        map.set("id", QUuid::createUuidV5(QUuid(), content + number).toString(QUuid::WithoutBraces));
        element = map;
    }
    return elements;
}
