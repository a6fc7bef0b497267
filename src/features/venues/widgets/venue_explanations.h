#pragma once

class QWidget;

void explainFreeDates(QWidget *context);     // where they come from
void explainAddressStates(QWidget *context); // "Verified", "Risky" ...
