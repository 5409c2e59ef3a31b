"""A file includes only what lies on its own floor or below."""
from .sources import Finding


def check(project):
    for source in project.sources.values():
        floor = project.floor(source.path)
        if floor is None or source.is_test:
            continue
        for line, included in source.includes:
            above = project.floor(included) if included in project.sources else None
            if above is not None and above > floor:
                yield Finding(source.path, line, f"{source.path} {included}",
                              f"{project.floors[floor]}/ lies below {project.floors[above]}/ and must not include {included}: "
                              "let the upper floor register itself, or declare what you need of it below")
