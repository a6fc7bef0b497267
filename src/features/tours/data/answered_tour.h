#pragma once
// How the web service's answers about one tour are taken.
#include "features/tours/domain/tour.h"

QString idOf(const Json &answer); // empty when it can't be identified
// Some answers hold a tour's header only.
bool isWholeTour(const JsonObject &answer);

// The answer in the local encoding. What it doesn't mention is as it is known here; where files lie is each machine's
// own affair and left out.
JsonObject readAnswer(const JsonObject &answer, const JsonObject &known);
QStringList untoldLists(const JsonObject &answer, const JsonObject &read); // missing, or came as something else
JsonObject membersWithout(const QStringList &lists);                       // of an upload, null where it leaves one out
QString nameOfElement(const Json &element); // what tells it from the others of its list, unless two have it
// The tour as an answer would tell it.
JsonObject asAnswer(const Tour &tour);
JsonObject asAnswer(JsonObject map); // of the tour

// Two tours and the maps they were made from: the second one, with the lists of the first where both say the same. So
// nobody is told of records that did not change.
Tour withListsOf(const Tour &before, const JsonObject &mapBefore, Tour tour, const JsonObject &map);
