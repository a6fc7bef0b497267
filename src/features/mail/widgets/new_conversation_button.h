#pragma once
#include <QString>

class Button;
class Scope;

Button *makeNewConversationButton(Scope &scope, const QString &conversation);
