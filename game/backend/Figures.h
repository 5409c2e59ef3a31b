#pragma once
#include "base/Dynamic.h"
#include <string>

std::string formatThousands(const Dynamic& value, const std::string& separator = ","); // 1,234,567
/// A formula of a table: numbers, + - * / and parentheses, without blanks.
double evaluateFormula(const std::string& formula);
