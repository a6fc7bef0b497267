#pragma once
// The text of a document as it stands on paper, which is white in the dark, too.
#include "core/async/task.h"
#include "core/widgets/page_text.h"
#include "features/shared/domain/delta.h"

QFont paperFont(double size, bool isBold = false);

class DocumentText : public PageText {
public:
    explicit DocumentText(const Delta &text, QWidget *parent = nullptr);
    QSize sizeHint() const override { return {800, 0}; }

protected:
    QVariant loadResource(int type, const QUrl &name) override;

private:
    void write(const Delta &text);
    Task<> loadPicture(QUrl name);
};
