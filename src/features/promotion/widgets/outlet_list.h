#pragma once
// Media outlets below the places around which they were found, by type. Types that can be closed are so at first.
#include "core/widgets/lazy_rows.h"
#include "features/promotion/domain/media_campaign.h"

struct OutletListSpec {
    std::function<QWidget *(const Shared<MediaOutlet> &outlet)> makeRow; // it follows the tour by itself
    int usualHeight = 72;                                                // of such a row
    bool closesTypes = false;
    int spacing = 8;
};

class OutletList : public LazyRows {
public:
    explicit OutletList(OutletListSpec spec);
    void setGroups(QList<OutletGroup> groups);

private:
    struct Row {
        qsizetype group = 0, type = -1; // its heading when there is no outlet, that of the group when there is no type
        Shared<MediaOutlet> outlet = {};
    };
    QWidget *makeRow(int place);
    void refresh(QWidget *row, int place);
    int usualHeight(int place) const;
    QString nameOf(const Row &row) const;
    void showRows();

    const OutletListSpec spec;
    QList<OutletGroup> groups;
    QList<Row> shown;
    QSet<QString> openTypes;
    QHash<QString, qint64> numbers; // of the rows, by their names
};
