#pragma once

class QWidget;

void showBookingBestPractices(QWidget *context); // advice for those who write to venues
