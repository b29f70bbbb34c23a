#!/usr/bin/env python3
"""Assembles the card pictures from the blocks in assets/cards and assets/art, as SVG files for the art packer.

    draw_cards.py ASSETS OUT

OUT/cards holds the layers that the game lays over each other, in card units (a card is 250 x 350):
    paper-KEY  main-KEY  colour-order  back   as large as the card, without its frame
    index-KEY (top left corner, 32 x 80)  mark-KEY (top right corner, 32 x 32)
A KEY is the value and the colour letter: 7G, 10Y, 3R, 1M (all colours), 11G, 11Y (phoenix), 12R (dragon).

OUT/avatars holds the players' pictures in the colours of the seats: tiger-purple.

OUT/text holds the cards as chips among words (32 x 44), named as texts name them: G7, and G7W for the same card where
the reader compares hands. Show them 1.5 times as high as the text or more. The suits are there by their own names.
"""
import re
import sys
from pathlib import Path

ASSETS, OUT = (Path(argument) for argument in sys.argv[1:])
W, H = 250, 350
IVORY, INK, PAPER = '#fff8e6', '#4a2a0a', '#fff6e0'
# letter: suit block, deep ink on paper, ribbon, text on the ribbon, porthole, special background
SUITS = {
    'G': ('suit-anchor', '#17785a', '#1f8a63', IVORY, 'porthole-sea', 'card-sea'),
    'Y': ('suit-bell', '#d98a10', '#f2b233', INK, 'porthole-sun', 'card-sun'),
    'R': ('suit-pennant', '#c83a28', '#d6452f', IVORY, 'porthole-sky', 'card-sky'),
    'M': ('suit-star', INK, IVORY, INK, 'porthole-star', 'card-paper'),
}
SHADE = {'G': '#0f5a40', 'Y': '#ffe08a', 'R': '#962414'}          # under the figure in the porthole
CREATURE_INK = {'G': '#17785a', 'Y': '#b86a00', 'R': '#c83a28'}   # phoenixes and dragon, on ivory
CHIP_RIM = {'G': '#1f8a63', 'Y': '#e39a1c', 'R': '#d6452f'}       # their chips' rims
FACES = [(1, 'M')] + [(v, c) for c in 'GYR' for v in range(1, 11)] + [(11, 'G'), (11, 'Y'), (12, 'R')]
_blocks = 0


def source(name):
    for folder in ('cards', 'art'):
        path = ASSETS / folder / f'{name}.svg'
        if path.exists():
            return path.read_text()
    sys.exit(f'no block {name}.svg in {ASSETS}')


def block(name, x=0, y=0, w=None, colour=None):
    """A block as a nested picture, with its ids made unique."""
    global _blocks
    _blocks += 1
    head, body = re.search(r'<svg([^>]*)>(.*)</svg>', source(name), re.S).groups()
    body = re.sub(r'<!--.*?-->\s*', '', body, flags=re.S)
    body = re.sub(r'(\bid="|href="#|url\(#)', rf'\1b{_blocks}-', body)
    box = re.search(r'viewBox="([^"]*)"', head).group(1)
    width, height = (float(v) for v in box.split()[2:])
    w = w or width
    own = re.search(r'\bcolor="([^"]*)"', head)
    colour = colour or (own and own.group(1))
    tint = f' color="{colour}"' if colour else ''
    return (f'<svg x="{x:g}" y="{y:g}" width="{w:g}" height="{w * height / width:g}" viewBox="{box}"{tint}>'
            f'{body.strip()}</svg>')


NUMERALS = dict(re.findall(r'id="n(\d)"[^>]*? d="([^"]*)"', source('numerals')))


def number(value, cx, y, height, colour, squeeze=.8, pen=15):
    """The value centred on cx; two figures are set narrower."""
    digits, scale = str(value), height / 80
    across = scale * (squeeze if len(digits) > 1 else 1)
    widths = [36 if d == '1' else 50 for d in digits]
    x, out = cx - (sum(widths) + 3 * (len(digits) - 1)) * across / 2, ''
    for digit, width in zip(digits, widths):
        out += f'<path transform="translate({x:.1f} {y:g}) scale({across:.3f} {scale:.3f})" d="{NUMERALS[digit]}"/>'
        x += (width + 3) * across
    return (f'<g fill="none" stroke="{colour}" stroke-width="{pen}" stroke-linecap="round" '
            f'stroke-linejoin="round">{out}</g>')


def index(value, letter):
    """A ribbon with the value over the suit. Square at the card's corner."""
    suit, _, ribbon, ink, _, _ = SUITS[letter]
    if letter == 'M':
        return ('<path fill="#1f8a63" d="M0 53H32V69A11 11 0 0 1 21 80H0Z"/><path fill="#f2b233" d="M0 27H32V54H0Z"/>'
                '<path fill="#d6452f" d="M0 0H32V27H0Z"/>' + number(value, 16, 8, 37, INK, pen=28) +
                number(value, 16, 8, 37, IVORY) + block(suit, 5, 50, 22, IVORY))
    if value > 10:
        ribbon, ink = IVORY, CREATURE_INK[letter]
    return (f'<path fill="{ribbon}" d="M0 0H32V69A11 11 0 0 1 21 80H0Z"/>' + number(value, 16, 8, 37, ink, .68) +
            block(suit, 5, 50, 22, ink))


def mark(value, letter):
    """The suit alone."""
    suit, colour = SUITS[letter][:2]
    if value > 10:
        colour = INK if letter == 'Y' else IVORY
    return block(suit, 5, 7, 20, colour)


def paper(value, letter):
    return block(SUITS[letter][5] if value > 10 else 'card-paper')


def main(value, letter):
    """The creature, or a porthole with the value."""
    if value == 12:
        return block('dragon', 20, 42, 212)
    if value == 11:
        return block('phoenix', 22, 34, 206)
    ink, porthole = SUITS[letter][3:5]
    out = block(porthole, 31, 74, 188) + block('rope-ring', 31, 74, 188)
    if letter == 'M':                         # over three colours the figure needs an outline
        return out + number(value, 125, 124, 88, INK, pen=26) + number(value, 125, 124, 88, IVORY)
    return out + number(value, 125, 128, 88, SHADE[letter]) + number(value, 125, 124, 88, ink)


def colour_order():
    """Says on every face how the suits rank."""
    suits = (block(SUITS[letter][0], x - 9, 309, 18) for letter, x in (('G', 95), ('Y', 125), ('R', 155)))
    return block('colour-order', 77, 304, 96) + ''.join(suits)


def chip(value, letter):
    suit, _, fill, ink, _, _ = SUITS[letter]
    rim = PAPER
    if value > 10:
        rim, fill, ink = CHIP_RIM[letter], IVORY, CREATURE_INK[letter]
    out = f'<rect width="32" height="44" rx="8" fill="{rim}"/>'
    if letter == 'M':
        out += ('<path fill="#d6452f" d="M8 2H24A6 6 0 0 1 30 8V16H2V8A6 6 0 0 1 8 2Z"/>'
                '<path fill="#f2b233" d="M2 16H30V28H2Z"/>'
                '<path fill="#1f8a63" d="M2 28H30V36A6 6 0 0 1 24 42H8A6 6 0 0 1 2 36Z"/>' +
                number(value, 16, 5, 22, INK, pen=30))
        ink = IVORY
    else:
        out += f'<rect x="2" y="2" width="28" height="40" rx="6" fill="{fill}"/>'
    return out + number(value, 16, 5, 22, ink, .78, pen=16) + block(suit, 9, 28, 14, ink)


def avatar(portrait, colour):
    return block('seat-disc', 0, 0, 200, colour) + block(portrait) + block('seat-ring', 0, 0, 200, colour)


def save(name, body, w=W, h=H, shown=None):
    path = OUT / f'{name}.svg'
    path.parent.mkdir(parents=True, exist_ok=True)
    size = f' data-size="{shown}"' if shown else ''
    path.write_text(f'<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" '
                    f'viewBox="0 0 {w} {h}"{size}>{body}</svg>\n')


for v, c in FACES:
    save(f'cards/paper-{v}{c}', paper(v, c))
    save(f'cards/main-{v}{c}', main(v, c))
    save(f'cards/index-{v}{c}', index(v, c), 32, 80)
    save(f'cards/mark-{v}{c}', mark(v, c), 32, 32)
    save(f'text/{c}{v}', chip(v, c), 32, 44)
    save(f'text/{c}{v}W', chip(v, c), 32, 44)
for suit, colour in (('anchor', '#17785a'), ('bell', '#d98a10'), ('pennant', '#c83a28'), ('star', '#e3a02a')):
    save(f'text/{suit}', block(f'suit-{suit}', 0, 0, 32, colour), 32, 32)
save('cards/colour-order', colour_order())
save('cards/back', block('card-back'))

SEATS = {'blue': '#3d86c6', 'yellow': '#e3a02a', 'purple': '#8d5fb5', 'green': '#3f9c6b'}
for seat, tint in SEATS.items():
    for who in ('human', 'buffalo', 'rabbit', 'tiger', 'random', 'guest'):
        save(f'avatars/{who}-{seat}', avatar(f'portrait-{who}', tint), 200, 200, 120)
