#include "features/inquiries/domain/inquiry_report.h"

QString InquiryReport::summary() const {
    const auto counted = [](qsizetype count, const QString &what) {
        return QString("%1 %2").arg(count).arg(count == 1 ? what : what + "s");
    };
    QString text = "Sent " + counted(sent.size(), "email") + ".";
    if (!unsent.isEmpty())
        text += " " + QString::number(unsent.size()) + (unsent.size() == 1 ? " was" : " were") + " not sent.";
    if (!uncertain.isEmpty()) text += " " + QString::number(uncertain.size()) + " may have been sent.";
    return text;
}
