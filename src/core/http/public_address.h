#pragma once
#include <QHostAddress>

// Whether it lies on the internet: not on this machine, nor in a network that it is part of.
bool isPublicAddress(const QHostAddress &address);
