#pragma once
// The text of a document as it stands on paper, which is white in the dark, too. It can be selected, is as high as it
// takes, and scrolls with its page.
#include "core/async/task.h"
#include "features/shared/domain/delta.h"

#include <QHash>
#include <QTextBrowser>

QFont paperFont(double size, bool isBold = false);

class DocumentText : public QTextBrowser {
public:
    explicit DocumentText(const Delta &text, QWidget *parent = nullptr);
    QSize sizeHint() const override { return {800, 0}; }
    QSize minimumSizeHint() const override { return {24, 0}; }
    bool hasHeightForWidth() const override { return true; }
    int heightForWidth(int width) const override;

protected:
    void keyPressEvent(QKeyEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    QVariant loadResource(int type, const QUrl &name) override;

private:
    void write(const Delta &text);
    void layOut(int width) const;
    Task<> loadPicture(QUrl name);

    mutable QHash<int, int> heights; // by width
};
