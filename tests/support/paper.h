#pragma once
// What a PDF says and how it looks to whoever opens it.
#include <QImage>
#include <QString>

QString textOf(const QByteArray &pdf); // in lines, as it is searched and copied
int pageCountOf(const QByteArray &pdf);
QImage pageOf(const QByteArray &pdf, int page = 1, int dotsPerInch = 72); // one pixel for each point

// Saves NAME-1.png and so on for people to look at; does nothing when SCREENSHOTS isn't set.
void showPages(const QString &name, const QByteArray &pdf);
