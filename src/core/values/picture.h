#pragma once
// Pictures that come from outside. They are told by their contents, whatever their name says, and none can hold up the
// program or fill its memory: those that could count as no picture.
#include "core/async/task.h"

#include <QImage>

class QThreadPool;

inline constexpr int largestDrawing = 200'000; // bytes of an SVG file

// Fitted into a square of that side when it is larger; null when there is none.
QImage readPicture(const QByteArray &file, int largestSide);
bool isPicture(const QByteArray &file);
QByteArray pictureInAddress(const QString &address); // "data:image/png;base64,..."

// Threads for whatever draws them, see onWorker(). No file waits for these to be written, nor does the program's end.
QThreadPool *painters();
Task<QImage> drawPicture(QByteArray file, int largestSide); // by one of them
