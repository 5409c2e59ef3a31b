"""What one place knows best is asked there, and nowhere else: a rule that is kept in twenty places is forgotten in one."""
import re

from .sources import Finding

# A name, who may use it, and what all others call
ASKED = [
    ("saleRequirements", ("game/backend/", "game/player/shop/"),
     "is the table's price: `SaleRules::getCosts` knows what a sale costs now"),
    ("checkGemsConfirmation", ("game/Core.h", "game/session/", "game/player/inventory/Gems.cpp"),
     "only asks: `payGems` looks at the price again, sends him to more gems, and takes them"),
]


def check(project):
    for name, homes, why in ASKED:
        for path, source in project.sources.items():
            if not source.is_test and not path.startswith(homes):
                for found in re.finditer(rf"\b{name}\b", source.code):
                    yield Finding(path, source.line(found.start()), path, f"{name} {why}")
