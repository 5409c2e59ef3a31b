"""A function that nobody calls is only there to be read."""
import re
from collections import Counter, defaultdict

from .sources import ROOT, Finding, closing, files

WORD = re.compile(r"[A-Za-z_]\w+")
FUNCTION = re.compile(r'\b([A-Za-z_]\w+)\s*(\()(?!\s*["\[{\d])')   # `static const Register<X> x("X");` is none
# A type before the name, and nothing that makes it a call: "else f();", "return a * f();"
HEAD = re.compile(r"(?:\s*(?:public|private|protected)\s*:|\s*#.*\n|\s*template\s*<[^;{}]*>)*\s*"
                  r"(?!(?:return|else|throw|new|delete|case|goto|do|friend)\b)\w[\w:<>,&*\s]*[\s&*>](?:\w+::)*$")
TAIL = re.compile(r"\s*(?:(?:const|noexcept|override|final|&)\s*)*(?:[{;]|=\s*(?:0|default|delete)\b|->)")
FORGETS_QUIETLY = True                                     # who calls or deletes a known one needn't know of the list
MOST = 8                                                   # declarations of one name, in classes that know nothing of each other


def check(project):
    said = Counter(word for source in project.sources.values() for word in WORD.findall(source.said))
    for path in files("desk/shipped/*.xml"):                # templates call by name
        said.update(WORD.findall((ROOT / path).read_text()))
    declared = defaultdict(list)
    for source in project.sources.values():
        for found in FUNCTION.finditer(source.code):
            name, place = found.group(1), found.start()
            if said[name] <= MOST and TAIL.match(source.code, closing(source.code, found.start(2))):
                statement = max(source.code.rfind(sign, 0, place) for sign in ";{}") + 1
                head = source.code[statement:place]
                if HEAD.match(head) and " < " not in head:
                    declared[name].append((source, place))
    for name, places in declared.items():
        if said[name] == len(places):
            source, place = places[0]
            yield Finding(source.path, source.line(place), name, f"nobody calls {name}(): delete it")
