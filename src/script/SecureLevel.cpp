#include "script/SecureLevel.h"

static int secureLevel = 0;

int SecureLevel::Adjust(bool raise) { return secureLevel += raise ? 1 : -1; }
bool SecureLevel::IsSecure() { return secureLevel > 0; }
