#pragma once
// Text in one of the theme's styles. It wraps, or is cut with an ellipsis after its last line and then told whole by
// its tooltip; it never forces its row to be wide.
//     new TextLabel("Upcoming tours", {.role = TextRole::titleLarge, .maxLines = 1})
#include "core/theme/app_theme.h"

#include <QHash>
#include <QLabel>

#include <optional>

struct TextLook {
    TextRole role = TextRole::bodyMedium;
    std::optional<ThemeColor> color;
    std::optional<int> weight;
    std::optional<double> size;
    std::optional<double> letterSpacing;
    std::optional<double> lineHeight;
    int maxLines = 0; // 0: as many as it needs
    Qt::Alignment alignment = Qt::AlignLeft | Qt::AlignVCenter;
    bool struckOut = false;
    bool italic = false;
    TextStyle style() const; // in the theme in force
    bool operator==(const TextLook &) const = default;
};

class TextLabel : public QLabel {
    Q_OBJECT
public:
    explicit TextLabel(const QString &text = {}, TextLook look = {}, QWidget *parent = nullptr);

    const TextLook &look() const { return wanted; }
    void setLook(TextLook look);
    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;
    int heightForWidth(int width) const override;

protected:
    bool event(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void changeEvent(QEvent *event) override;

private:
    struct Measured {
        QString text;
        int width = -1;                // without breaks of its own
        QHash<int, QStringList> lines; // by the width in which they were broken
    };
    Measured &measured() const;
    const QStringList &linesFor(int width) const;
    qsizetype lineCount(int width) const;
    double lineHeight() const;
    bool isCut() const;

    TextLook wanted;
    mutable Measured measures;
};
