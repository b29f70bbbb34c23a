#!/usr/bin/env python3
"""Names every file of ours that includes a header of a room it may not lean on. src/CMakeLists.txt says what links what."""
import re
import sys
from pathlib import Path

SOURCE = Path(__file__).resolve().parent.parent / 'src'
folders, links = {'protocol': 'protocol'}, {}
for name, inside, linked in re.findall(r'^room\((\w+)\s+FOLDERS([^)]*?)LINKS([^)]*)\)',
                                       (SOURCE / 'CMakeLists.txt').read_text(), re.M):
    folders.update(dict.fromkeys(inside.split(), name))
    links[name] = linked.split()


def below(room):
    """The room and all that it leans on."""
    return {room}.union(*(below(link) for link in links.get(room, ())))


def room_of(path):
    return next((folders[str(folder)] for folder in Path(path).parents if str(folder) in folders), None)


wrong = 0
for file in sorted(path for path in SOURCE.rglob('*') if path.suffix in ('.h', '.cpp')):
    room = room_of(file.relative_to(SOURCE))
    allowed = below(room) if room else None
    for number, line in enumerate(file.read_text().splitlines(), 1):
        included = re.match(r'#include "([^"]+)"', line)
        target = included and room_of(included[1])
        if allowed and target and target not in allowed:
            print(f'{file.relative_to(SOURCE.parent)}:{number}: {room} may not include {included[1]} of {target}')
            wrong += 1
sys.exit(wrong > 0)
