#include "core/services/invoice_pages.h"

#include "core/typesetting/text_block.h"
#include "core/utils/number_format.h"
#include "features/tours/domain/invoice.h"
#include "features/tours/domain/invoice_sums.h"

#include <array>

namespace {

constexpr PageFormat format{.margin = 36};
constexpr double width = format.width();
constexpr double centimetre = 72 / 2.54;

const TypeStyle plain, bold{.isBold = true}, large{.size = 14, .isBold = true};
const TextSetting atRight{.align = LineAlign::Right};

Block divider(double length = width) { return rule(length, 16, 1); }

Block setHead(const Invoice &invoice) {
    const StyledText title{"INVOICE", {.size = 32, .isBold = true}};
    const Block word = setText({title}, width);
    const double left = widthOf(title) + centimetre;
    const Block number = setText({{"Invoice #: " + invoice.invoiceNumber, plain}}, width - left, atRight);
    const double onOneLine = 0.92 * (title.style.size - plain.size);
    return beside({{0, word}, {left, space(onOneLine) + number}}) + divider() + space(centimetre / 2);
}

QString onLines(const QString &address) {
    QStringList lines = address.split(',');
    for (QString &line : lines) line = line.trimmed();
    return lines.join('\n');
}

// An address that is cut in two can't be copied. Both parties' stand in one size.
TypeStyle styleOfEmails(const Invoice &invoice, double room) {
    constexpr double smallest = 8;
    const double needed = std::max(widthOf({invoice.fromEmail, plain}), widthOf({invoice.toEmail, plain}));
    TypeStyle style = plain;
    if (needed > room) style.size = std::max(smallest, style.size * (room - 1) / needed);
    return style;
}

Block setParty(const QString &role, const QString &name, const QString &address, const StyledText &email, double room) {
    return setText({{role, bold}}, room) + setText({{name, plain}}, room) + setText({{onLines(address), plain}}, room) +
           setText({email}, room);
}

Block setParties(const Invoice &invoice, const DateFormat &dateFormat) {
    QStringList dates{"Date Issued: " + dateFormat(invoice.invoiceDate)};
    if (invoice.dueDate) dates << "Date Due: " + dateFormat(*invoice.dueDate);
    double datesWidth = 0;
    for (const QString &date : dates) datesWidth = std::max(datesWidth, widthOf({date, plain}) + 1);
    const double half = (width - datesWidth - 2 * centimetre) / 2;
    const TypeStyle emails = styleOfEmails(invoice, half);
    const Block from = setParty("From:", invoice.fromName, invoice.fromAddress, {invoice.fromEmail, emails}, half) +
                       setText({{invoice.fromPhone, plain}}, half);
    const Block to = setParty("To:", invoice.toName, invoice.toAddress, {invoice.toEmail, emails}, half);
    return beside({{0, from},
                   {half + centimetre, to},
                   {width - datesWidth, setText({{dates.join('\n'), plain}}, datesWidth, atRight)}}) +
           space(centimetre);
}

// ---- The table of items ----

QString unitPriceOf(const InvoiceItem &item) { return money(inCents(item.unitPrice.value_or(0))); }

// An amount that is broken in two reads as another one.
double numberWidthFor(const Invoice &invoice, const InvoiceSums &sums) {
    double widest = 72;
    for (const auto &item : invoice.items) widest = std::max(widest, widthOf({unitPriceOf(*item), plain}) + 1);
    for (const double line : sums.lines) widest = std::max(widest, widthOf({money(line), plain}) + 1);
    return std::min(widest, width / 4);
}

Block setRow(const std::array<QString, 4> &cells, const TypeStyle &style, double numberWidth, const Block &line) {
    constexpr double gap = 12;
    const double left = width - 3 * (numberWidth + gap);
    QList<Column> columns{{0, setText({{cells[0], style}}, left - gap)}};
    for (int i = 1; i < 4; ++i)
        columns.append({left + i * gap + (i - 1) * numberWidth, setText({{cells[i], style}}, numberWidth, atRight)});
    return undivided(space(5) + beside(columns) + space(5) + line);
}

Block setItems(const Invoice &invoice, const InvoiceSums &sums) {
    const double numberWidth = numberWidthFor(invoice, sums);
    const auto head = std::make_shared<Block>(
        setRow({"Description", "Quantity", "Unit Price", "Total"}, bold, numberWidth, rule(width, 0.75, 0.75)));
    Block table = withNext(setText({{"Items", {.size = 16, .isBold = true}}}, width) + divider() + *head);
    for (qsizetype i = 0; i < invoice.items.size(); ++i) {
        const InvoiceItem &item = *invoice.items[i];
        const bool isLast = i + 1 == invoice.items.size();
        Block row = setRow({item.description, QString::number(item.quantity), unitPriceOf(item), money(sums.lines[i])},
                           plain, numberWidth, isLast ? Block() : rule(width, 0.5, 0.5, QColor(0xFFE0E0E0)));
        for (Strip &strip : row) strip.head = head;
        table += isLast ? withNext(row) : row; // no sums on a page without an item
    }
    return table;
}

Block setTotals(const Invoice &invoice, const InvoiceSums &sums) {
    constexpr double room = 0.4 * width;
    const auto line = [](const QString &label, double amount, const TypeStyle &labelStyle, const TypeStyle &style) {
        return beside(
            {{0, setText({{label, labelStyle}}, room)}, {0, setText({{money(amount), style}}, room, atRight)}});
    };
    Block totals = divider(room) + line("Subtotal:", sums.subtotal, bold, plain);
    if (invoice.taxRate.value_or(0) > 0)
        totals += space(4) + line("Tax (" + shortestDecimal(*invoice.taxRate) + "%):", sums.tax, bold, plain);
    totals += divider(room) + line("Total:", sums.total, large, large);
    return withNext(beside({{width - room, totals}})); // else the notes may stand alone on a page
}

Block setFooter(const Invoice &invoice) {
    Block footer;
    if (!invoice.notes.isEmpty())
        footer += setText({{"Notes:", bold}}, width) + setText({{invoice.notes, plain}}, width);
    footer += space(centimetre / 2);
    if (!invoice.paymentDetails.isEmpty())
        footer += setText({{"Payment Details:", bold}}, width) + setText({{invoice.paymentDetails, plain}}, width);
    const bool areTerms = heightOf(footer) > format.height() / 3; // which may go on for pages
    return areTerms ? space(centimetre) + footer : withNext(space(centimetre)) + undivided(spring() + footer);
}

// In the margin, where it takes no room.
void putNumberOnFurtherPages(TypesetDocument &document, const QString &number) {
    const auto count = document.pages.size();
    for (qsizetype page = 1; page < count; ++page) {
        const QString text = QString("Invoice #: %1  ·  Page %2 of %3").arg(number).arg(page + 1).arg(count);
        const Block line = setText({{text, {.size = 9}}}, width, atRight);
        for (Drawing drawing : line.first().drawings) {
            drawing.place += QPointF(format.margin, format.margin / 2);
            document.pages[page] << drawing;
        }
    }
}

} // namespace

TypesetDocument invoicePages(const Invoice &invoice, const DateFormat &dateFormat) {
    const InvoiceSums sums = sumsOf(invoice);
    TypesetDocument document = setOnPages("Invoice " + invoice.invoiceNumber, format,
                                          setHead(invoice) + setParties(invoice, dateFormat) + setItems(invoice, sums) +
                                              setTotals(invoice, sums) + setFooter(invoice));
    putNumberOnFurtherPages(document, invoice.invoiceNumber);
    return document;
}
