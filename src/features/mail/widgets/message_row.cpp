#include "features/mail/widgets/message_row.h"

#include "core/theme/app_style.h"
#include "core/theme/paint.h"
#include "core/utils/date_format.h"
#include "core/widgets/card.h"
#include "core/widgets/column.h"
#include "core/widgets/page_text.h"
#include "core/widgets/text_label.h"
#include "core/widgets/wrap_layout.h"
#include "features/mail/domain/message_links.h"

#include <QAbstractButton>

namespace {

constexpr double largestShare = 0.65; // of the window's width
constexpr int gap = 5, sharpCorner = 6;
constexpr qsizetype longestText = 50'000;

QColor ownFill() {
    return blend(AppTheme::current().surface, withOpacity(0xFF34D399, AppTheme::current().isDark() ? 0.16 : 0.12));
}
QColor ownBorder() { return withOpacity(0xFF34D399, 0.4); }
QColor otherFill() { return AppTheme::current().isDark() ? QColor(0xFF171A21) : QColor(Qt::white); }
QColor otherBorder() { return AppTheme::current().isDark() ? 0xFF282C37 : 0xFFE2E8F0; }
QColor linkColor() { return AppTheme::current().isDark() ? 0xFF60A5FA : 0xFF2563EB; }

// ---- The text, which can be selected, and its links ----

class MessageText : public PageText {
public:
    MessageText(const QString &text, std::function<void(const QString &)> openLink) : pieces(withLinks(text)) {
        setAccessibleName("Message");
        connect(this, &QTextBrowser::anchorClicked, this,
                [openLink](const QUrl &link) { openLink(QString::fromUtf8(link.toEncoded())); });
        write();
    }

    QSize sizeHint() const override { return {widest, 0}; }
    int heightForWidth(int width) const override {
        return width < widest ? PageText::heightForWidth(width) : leastHeight;
    }

protected:
    void keyPressEvent(QKeyEvent *event) override {
        const bool opensLink = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
        opensLink ? QTextBrowser::keyPressEvent(event) : PageText::keyPressEvent(event);
    }
    void changeEvent(QEvent *event) override {
        PageText::changeEvent(event);
        if (event->type() == QEvent::PaletteChange || event->type() == QEvent::FontChange)
            if (writtenIn != AppTheme::current()) write();
    }

private:
    void write() {
        writtenIn = AppTheme::current();
        const TextStyle style = TextLook{.size = 13.5}.style();
        QTextBlockFormat block;
        block.setLineHeight(120, QTextBlockFormat::ProportionalHeight);
        QTextCharFormat plain;
        plain.setFont(style.font());
        plain.setForeground(QColor(AppTheme::current().isDark() ? 0xFFF1F5F9 : 0xFF0F172A));
        clear();
        document()->setTextWidth(-1);
        QTextCursor cursor(document());
        cursor.beginEditBlock(); // else it is laid out after each piece
        cursor.setBlockFormat(block);
        for (const auto &[text, address] : pieces) {
            QTextCharFormat format = plain;
            if (!address.isEmpty()) {
                format.setAnchor(true);
                format.setAnchorHref(address);
                format.setForeground(linkColor());
                format.setFontUnderline(true);
            }
            cursor.insertText(text, format);
        }
        cursor.endEditBlock();
        widest = int(std::ceil(document()->idealWidth())) + 1;
        leastHeight = int(std::ceil(document()->size().height()));
        forgetHeights();
    }

    const QList<MessagePiece> pieces;
    AppTheme writtenIn;
    int widest = 0, leastHeight = 0; // where no line has to be broken
};

// ---- A file that came with it ----

class FileChip : public QAbstractButton {
public:
    explicit FileChip(const QString &fileName) : name(fileName) { // no text(): it would take "&" for a key
        setAccessibleName(name);
        setFocusPolicy(Qt::StrongFocus);
        setCursor(Qt::PointingHandCursor);
        setProperty(cornerRadiusProperty, Radius::small);
    }
    QSize sizeHint() const override {
        return {scaled(20) + int(std::ceil(QFontMetricsF(fontOfName()).horizontalAdvance(name))) + 2, scaled(22)};
    }
    QSize minimumSizeHint() const override { return {scaled(60), scaled(22)}; }

protected:
    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        const double side = scaled(15);
        paintIcon(painter, AppIcon::attach, {0, (height() - side) / 2, side, side}, 0xFF34D399);
        const QRect place = rect().adjusted(scaled(20), 0, 0, 0);
        painter.setFont(fontOfName());
        painter.setPen(underMouse() ? AppTheme::current().selectedTab : AppTheme::current().text);
        painter.drawText(place, Qt::AlignLeft | Qt::AlignVCenter | Qt::TextSingleLine,
                         QFontMetrics(fontOfName()).elidedText(name, Qt::ElideRight, place.width()));
    }
    void keyPressEvent(QKeyEvent *event) override {
        const bool enter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
        enter && !event->isAutoRepeat() ? click() : QAbstractButton::keyPressEvent(event);
    }

private:
    static QFont fontOfName() {
        QFont font = TextLook{.weight = 500, .size = 13}.style().font();
        font.setUnderline(true);
        return font;
    }
    const QString name;
};

QWidget *makeFiles(const VenueMessage &message, const MessageActions &actions) {
    auto *files = new QWidget;
    auto *row = new WrapLayout(files, {6, 6}, message.isFromMe ? Qt::AlignRight : Qt::AlignLeft);
    for (const MailAttachment &file : message.attachments) {
        auto *chip = new FileChip(file.filename.isEmpty() ? "File" : file.filename);
        row->addWidget(chip);
        QObject::connect(chip, &QAbstractButton::clicked, files,
                         [open = actions.openFile, message, file] { open(message, file); });
    }
    return files;
}

// ---- The bubble ----

QPainterPath bubbleOutline(const QRectF &box, bool isFromMe) {
    const double round = Radius::card, left = isFromMe ? round : sharpCorner, right = isFromMe ? sharpCorner : round;
    QPainterPath path(QPointF(box.left() + round, box.top()));
    const auto corner = [&path](double x, double y, double radius, double angle) {
        path.arcTo(x, y, 2 * radius, 2 * radius, angle, -90);
    };
    corner(box.right() - 2 * round, box.top(), round, 90);
    corner(box.right() - 2 * right, box.bottom() - 2 * right, right, 0);
    corner(box.left(), box.bottom() - 2 * left, left, 270);
    corner(box.left(), box.top(), round, 180);
    return path;
}

class Bubble : public Card {
public:
    Bubble(const VenueMessage &message, const MessageActions &actions)
        : Card({.shadows = AppStyles::shadowSubtle()}), isFromMe(message.isFromMe) {
        const Qt::Alignment side = isFromMe ? Qt::AlignRight : Qt::AlignLeft;
        const QString time = DateFormat("MMM d, h:mm a")(DateTime(message.date));
        setAccessibleName((isFromMe ? "Sent, " : "Received, ") + time);
        auto *column = columnIn(this, 6);
        column->setContentsMargins(Space::l, Space::m, Space::l, Space::m);
        if (!message.author.isEmpty())
            column->addWidget(new TextLabel(
                message.author, {.color = &AppTheme::selectedTab, .weight = 600, .size = 12, .maxLines = 1}));
        if (!message.body.isEmpty()) {
            const bool isLong = message.body.size() > longestText;
            const QString text =
                isLong ? message.body.left(longestText) + "…\n\nThe rest is in your mailbox." : message.body;
            column->addWidget(new MessageText(text, actions.openLink));
        }
        if (!message.attachments.isEmpty()) column->addWidget(makeFiles(message, actions));
        column->addWidget(
            new TextLabel(time, {.color = &AppTheme::hint, .size = 11, .maxLines = 1, .alignment = side}));
    }

protected:
    void paintEvent(QPaintEvent *) override {
        QPainter painter(this);
        painter.setRenderHint(QPainter::Antialiasing);
        painter.setPen(isFromMe ? ownBorder() : otherBorder());
        painter.setBrush(isFromMe ? ownFill() : otherFill());
        painter.drawPath(bubbleOutline(QRectF(rect()).adjusted(0.5, 0.5, -0.5, -0.5), isFromMe));
    }

private:
    const bool isFromMe;
};

} // namespace

MessageRow::MessageRow(const VenueMessage &message, const MessageActions &actions)
    : bubble(new Bubble(message, actions)), isFromMe(message.isFromMe) {
    bubble->setParent(this);
}

int MessageRow::usualHeight(const VenueMessage &message) {
    const qsizetype lines = 1 + message.body.count('\n') + message.body.size() / 90;
    return scaled(double(std::min<qsizetype>(lines, 2000)) * 20 + 24 + 22 + 2 * gap +
                  (message.attachments.isEmpty() ? 0 : 28));
}

int MessageRow::widthOfBubble(int width) const {
    const int most = std::min(int(window()->width() * largestShare), width - (width > 300 ? 2 * Space::l : 0));
    return std::max(1, std::min(most, bubble->layout()->totalSizeHint().width()));
}

int MessageRow::heightForWidth(int width) const {
    return bubble->layout()->totalHeightForWidth(widthOfBubble(width)) + 2 * gap;
}

bool MessageRow::event(QEvent *event) {
    if (event->type() == QEvent::Resize || event->type() == QEvent::LayoutRequest) {
        const int inside = widthOfBubble(width());
        bubble->setGeometry(isFromMe ? width() - inside : 0, gap, inside, height() - 2 * gap);
    }
    if (event->type() == QEvent::LayoutRequest) updateGeometry();
    return QWidget::event(event);
}
