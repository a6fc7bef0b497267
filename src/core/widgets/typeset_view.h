#pragma once
// Shows the pages of one of the application's own documents, as its PDF has them.
#include "core/typesetting/typeset_document.h"
#include "core/widgets/pages_view.h"

class TypesetView : public PagesView {
    Q_OBJECT
public:
    explicit TypesetView(TypesetDocument document, QWidget *parent = nullptr);

protected:
    void paintPage(QPainter &painter, int page, const QRect &box) override;

private:
    const TypesetDocument document;
};
