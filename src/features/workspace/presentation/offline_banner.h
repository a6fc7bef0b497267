#pragma once
#include <QWidget>

class Scope;

// Says along the lower edge of the workspace that the internet can't be reached. Everything else goes on.
class OfflineBanner : public QWidget {
public:
    explicit OfflineBanner(Scope &scope, QWidget *parent = nullptr);

protected:
    void paintEvent(QPaintEvent *event) override;
};
