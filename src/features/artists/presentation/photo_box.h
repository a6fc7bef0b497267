#pragma once
// An artist's photo in the artist form: a click chooses another one, the badge in its corner takes it away.
#include "core/widgets/web_picture.h"

#include <QAbstractButton>

class IconButton;

class PhotoBox : public QAbstractButton {
public:
    PhotoBox(Scope &scope, const QString &address, QWidget *parent = nullptr);

    const QString &address() const { return picture.address(); }
    void setAddress(const QString &address);
    void setUploading(bool on);

protected:
    bool event(QEvent *event) override;
    bool eventFilter(QObject *object, QEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void paintEvent(QPaintEvent *event) override;

private:
    void react(); // to the pointer, the focus and the picture

    WebPicture picture;
    IconButton *const removal;
    bool isUploading = false;
};
