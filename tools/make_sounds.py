#!/usr/bin/python3
"""Makes every sound and both pieces of music of the game, from nothing but this text.

    apt-get install python3-numpy vorbis-tools
    tools/make_sounds.py                       every file of assets/sounds
    tools/make_sounds.py rope-sliding ...      only these

No recordings and no soundfonts: bodies ring, strings are plucked, reeds speak, noise is painted.
"""
import subprocess
import sys
import zlib
from functools import lru_cache
from pathlib import Path

import numpy as np

SOUNDS = Path(__file__).parent.parent / 'assets' / 'sounds'
RATE = 44100
TURN = 2 * np.pi
FOREVER = 1e9


# The kit.

def dice(*name):
    """Chance that falls the same way every time (numpy keeps this generator's sequence frozen)."""
    return np.random.RandomState(zlib.crc32(repr(name).encode()))


def clock(seconds):
    return np.arange(int(seconds * RATE)) / RATE


def curve(t, *points):
    """The value at time t of a line through (time, value) points, eased at every point."""
    times, values = np.array(points, float).T
    place = np.interp(t, times, np.arange(len(times)))
    before = np.minimum(place.astype(int), len(times) - 2)
    part = place - before
    return values[before] + (values[before + 1] - values[before]) * (3 - 2 * part) * part ** 2


def smooth(values, seconds):
    """A running mean that holds the ends."""
    pulse = np.hanning(int(seconds * RATE))
    return np.convolve(np.pad(values, len(pulse), 'edge'), pulse / pulse.sum(), 'same')[len(pulse):-len(pulse)]


def ring(hz, fade, level, seconds):
    """Damped sine waves: anything struck or plucked. `fade` is the time to fall by 60 dB."""
    hz, fade, level = np.broadcast_arrays(*np.atleast_1d(hz, fade, level))
    turn = (1j * TURN * hz - 6.91 / fade) / RATE
    starts, block = np.arange(0, seconds * RATE, 512), np.arange(512)
    return ((np.exp(np.outer(starts, turn)) * level) @ np.exp(np.outer(turn, block))).imag.ravel()


def touch(sound, seconds):
    """Makes a hard blow soft: the time that knuckle, thumb or felt stays on."""
    pulse = np.hanning(int(seconds * RATE) + 2)
    return np.convolve(sound, pulse / pulse.sum())


def paint(seconds, picture, *seed):
    """Noise with a drawn spectrogram: picture(t, hz) is the level at each time and frequency."""
    size, hop = 512, 128
    frames = int(seconds * RATE / hop) + 5
    at = np.arange(frames)[:, None] * hop
    window = np.hanning(size + 1)[:size]
    noise = dice('noise', *seed).standard_normal(frames * hop + size)
    spectrum = np.fft.rfft(noise[at + np.arange(size)] * window)
    spectrum *= picture(np.maximum(at - size / 2, 0) / RATE, np.fft.rfftfreq(size, 1 / RATE)[None])
    sound = np.zeros(frames * hop + size)
    for start, frame in zip(at[:, 0], np.fft.irfft(spectrum) * window):
        sound[start:start + size] += frame / 1.5
    return sound[size // 2:][:int(seconds * RATE)]


def band(hz, low, high, steep=4):
    """A soft band-pass, for pictures."""
    return 1 / (1 + (low / np.maximum(hz, 1)) ** steep) / (1 + (hz / high) ** steep)


def mix(*placed):
    """Adds up (start in seconds, level, sound)."""
    ends = [int(start * RATE) + len(sound) for start, _, sound in placed]
    total = np.zeros(max(ends))
    for end, (_, level, sound) in zip(ends, placed):
        total[end - len(sound):end] += level * sound
    return total


@lru_cache(None)
def room(seconds, side=0):
    """How a panelled room answers: a few walls, then a wash whose treble dies first."""
    def wash(t, hz):
        return 10 ** (-3 * t * (1 + hz / 3500) / seconds) * band(hz, 150, 6000, 2)

    answer = paint(seconds, wash, 'room', side)
    answer[:int(.004 * RATE)] = 0
    for wall in dice('walls', side).uniform(.004, .03, 6):
        answer[int(wall * RATE)] += 5 * np.exp(-40 * wall)
    return answer / np.sqrt((answer ** 2).sum())


def in_room(sound, wet, seconds=.35):
    size = len(sound) + int(seconds * RATE)
    answer = np.fft.irfft(np.fft.rfft(sound, size) * np.fft.rfft(room(seconds), size), size)
    return mix((0, 1, sound), (0, wet, answer))


# The instruments.

def pitches(names):
    """Semitones, A4 being 69."""
    scale = 'C C# D D# E F F# G G# A A# B'.split()
    return [12 * int(name[-1]) + 12 + scale.index(name[:-1]) for name in names.split()]


def hertz(pitch):
    return 440 * 2 ** ((pitch - 69) / 12)


def string(hz, fade, level, body, attack, seconds, chance):
    """A plucked string swings in two planes that drift apart and die at different speeds; the body knocks."""
    phase, drift = chance.uniform(0, TURN, len(hz)), chance.uniform(-1, 1, len(hz))
    planes = np.exp(1j * np.r_[phase, phase + .8 * drift]) * np.r_[.6 * level, .5 * level]
    fades = np.r_[1.2 * fade, .5 * fade, body[1]]
    sound = ring(np.r_[hz, hz * (1 + 6e-4 * drift), body[0]], fades, np.r_[planes, body[2]], seconds + .25)
    t = np.arange(len(sound)) / RATE
    return sound * (1 - np.exp(-t / attack)) * curve(t, (0, 1), (seconds, 1), (seconds + .2, 0), (FOREVER, 0))


# How the bodies answer a pluck: hertz, seconds to fade, level.
GUITAR_BODY = np.array([(118, .16, .16), (208, .13, .55), (246, .1, .24), (395, .06, .2), (560, .05, .13),
                        (830, .04, .1), (1240, .03, .08), (1900, .02, .08), (2800, .015, .08),
                        (3900, .01, .06), (5200, .01, .03)]).T
BASS_BODY = np.array([(74, .2, .15), (112, .16, .2), (186, .1, .15), (340, .05, .1), (620, .04, .07), (1150, .03, .06),
                      (2100, .02, .06), (3300, .015, .04)]).T


def guitar(seconds, pitch, force, *seed):
    """Nylon, plucked near the rosette: the harder, the brighter."""
    chance, hz = dice('guitar', pitch, *seed), hertz(pitch)
    n = np.arange(1, int(9000 / hz) + 1)
    tone = n * hz * np.sqrt(1 + 6e-5 * n * n)
    wood = np.exp(.45 * np.sin(9 * np.log(tone) + 1) + .35 * np.sin(23 * np.log(tone) + 2))
    level = (np.abs(np.sin(np.pi * n * chance.uniform(.12, .16))) + .08) / n ** .85 * wood
    level /= np.sqrt(1 + (tone / (700 + 2600 * force)) ** 2) * (1 + (120 / tone) ** 2)
    level /= np.sqrt((level ** 2).sum())
    return force * string(tone, 1 / (hz / 1600 + tone / 3100), level, GUITAR_BODY, .0025, seconds, chance)


def bass(seconds, pitch, force, *seed):
    """Upright, plucked with the side of the finger: round, with some growl for small speakers."""
    chance, hz = dice('bass', pitch, *seed), hertz(pitch)
    n = np.arange(1, int(2500 / hz) + 1)
    level = (np.abs(np.sin(np.pi * n * chance.uniform(.27, .31))) + .1) / n ** 1.4
    return force * string(n * hz, 1 / (hz / 400 + n * hz / 1200 + .05), level, BASS_BODY, .009, seconds, chance)


@lru_cache(None)
def reed(pitch, pressure):
    """One turn of a free reed's wave, as its own wooden chamber colours it."""
    n = np.arange(1, int(8000 / hertz(pitch)) + 1)
    chamber = 10 ** dice('reed', pitch).uniform(-.12, .12, len(n))
    level = chamber / n ** .85 / (1 + (n * hertz(pitch) / (2000 + 4000 * pressure)) ** 2)
    return np.sin(TURN * np.outer(np.arange(4097) / 4096, n)) @ (level / np.sqrt((level ** 2).sum()))


def concertina(seconds, pitch, force, *seed):
    """One reed on one button: more air makes it brighter, not only louder."""
    chance, t = dice('concertina', pitch, *seed), clock(seconds + .08)
    bloom, end = max(.1, seconds / 2), max(.15, seconds)
    air = curve(t, (0, 0), (.05, .9), (bloom, 1), (end, .75), (end + .07, 0), (FOREVER, 0))
    cents = chance.uniform(-2, 2) - 14 * np.exp(-t / .03) + 1.5 * np.sin(TURN * (.9 * t + chance.rand()))
    turns = np.cumsum(hertz(pitch + cents / 100)) / RATE % 1 * 4096
    soft, full = (np.interp(turns, np.arange(4097), reed(pitch, pressure)) for pressure in (.1, 1))
    return (.3 + .7 * force) * air * (soft + force * air * (full - soft))


def whistle(seconds, tones, force, *seed):
    """A low whistle plays a whole phrase in one breath: tones = [(seconds into the phrase, pitch), ...]."""
    chance, t = dice('whistle', *seed), clock(seconds + .15)
    starts, steps = np.array(tones, float).T
    now = np.searchsorted(starts, t, 'right') - 1
    held = t - starts[now]
    cut = (chance.rand(len(starts)) < .3)[now] & (now > 0) & (held < .05)    # a finger flicks off the hole above
    tongue = np.where((now > 0) & (held < .025), .45, 1)
    waver = curve(held, (0, 0), (.3, 0), (.9, 1), (FOREVER, 1)) * np.sin(TURN * 4.7 * t + chance.rand())
    pitch = smooth(steps[now] + 2 * cut + .09 * waver, .03) - .5 * np.exp(-t / .04)
    breath = curve(t, (0, 0), (.07, .9), (.6 * seconds, 1), (seconds - .05, .8), (seconds + .12, 0), (FOREVER, 0))
    breath *= smooth(tongue * (1 + .08 * waver) * curve(held, (0, .9), (.3, 1), (FOREVER, 1)), .03)
    breath *= 1 + .015 * (pitch - steps.mean())
    turn = TURN * np.cumsum(hertz(pitch)) / RATE
    rough = 1 + paint(seconds + .15, lambda t, hz: band(hz, 20, 150), 'rough', *seed)
    hiss = paint(seconds + .15, lambda t, hz: band(hz, 700, 3500, 2) * (.012 + .04 * np.exp(-t / .04)), 'hiss', *seed)
    overtones = sum(level * np.sin(n * turn) for n, level in ((2, .26), (3, .11), (4, .04), (5, .015)))
    return force * breath * (rough * (np.sin(turn) + breath * overtones) + hiss * (1 + .5 * np.sin(turn)))


@lru_cache(None)
def section(pitch):
    """Muted strings, six seconds that close on themselves: each overtone is a crowd round a leader."""
    size, hz = 1 << 18, hertz(pitch)
    line = np.fft.rfftfreq(size, 1 / RATE)
    level = np.zeros(len(line))
    for tone in hz * np.arange(1, int(7000 / hz) + 1):
        colour = (1 + .8 * np.exp(-6 * np.log(tone / 480) ** 2)) / np.sqrt(1 + (tone / 2300) ** 3) * hz / tone
        level += colour / np.sqrt(.009 * tone) * np.exp(-((line - tone) / (.009 * tone)) ** 2)
        level[int(tone * size / RATE)] += 2.2 * colour
    sides = np.fft.irfft(level * np.exp(1j * TURN * dice('strings', pitch).rand(2, len(line))))
    return (sides / sides.std()).T


def strings(seconds, pitch, force, *seed):
    t = clock(seconds + .7)
    bow = curve(t, (0, 0), (min(.6, .6 * seconds), 1), (seconds, .9), (seconds + .65, 0), (FOREVER, 0))
    start = dice('bow', pitch, *seed).randint(1 << 18)
    return force * bow[:, None] * section(pitch).take(range(start, start + len(t)), 0, mode='wrap')


def ships_bell(force, *seed):
    """The ship's one bell: D, cast so that its inner third is major and agrees with the music."""
    hz = 587.3 * np.array([.5, 1, 1.25, 1.5, 2, 2.5, 3, 4.07, 5.2, 6.4, 7.7])
    fade = np.array([2.6, 2.2, 1.7, 1.1, 1.5, .9, .8, .5, .35, .25, .18])
    level = .25 * np.array([.3, .7, .4, .2, 1, .35, .45, .35, .25, .15, .1])
    drift = dice('bell', *seed).uniform(.4, 1.2, len(hz))
    return force * touch(ring(np.r_[hz, hz + drift], np.r_[fade, fade], np.r_[level, .7 * level], 2.6), .0004)


def chime(seconds, pitch, force, *seed):
    """A small brass cup; every overtone is two that beat slowly."""
    ratio = np.array([1, 2, 3, 4.02, 5.43, 6.8])
    hz, fade, level = hertz(pitch) * ratio, seconds / ratio ** .8, .4 * np.array([1, .45, .4, .16, .12, .06])
    drift = dice('chime', pitch, *seed).uniform(.3, .9, len(hz))
    return force * touch(ring(np.r_[hz, hz + drift], np.r_[fade, fade], np.r_[level, level], seconds), .0006)


def oak(hz, contact, *seed):
    """A board, struck for `contact` seconds: a knuckle .0015, a nail .0005."""
    ratio = np.array([1, 1.53, 2.14, 2.8, 3.7, 4.6, 6.1, 7.9, 10.3])
    level = ratio ** -.5 * [1, -1, -1, 1, -1, 1, 1, -1, 1]    # neighbours start against each other: less of a spike
    grain = dice('oak', hz, *seed).uniform(.97, 1.03, len(ratio))
    return touch(ring(hz * ratio * grain, .2 / ratio ** .75, level, .35), contact)


def tap(seconds, pitch, force, *seed):
    """A knuckle on the guitar."""
    return force * oak(hertz(pitch), .003, *seed)


def pearl(size, *seed):
    """Two pearls meet: a tiny, dry, bright click with a body."""
    hz = np.array([1350, 2900, 4650, 6800, 9300]) / size * dice('pearl', *seed).uniform(.93, 1.07, 5)
    return touch(ring(hz, [.03, .06, .045, .03, .02], [.35, 1, .7, .4, .2], .12), .0002)


def card(seconds, *seed):
    """A card over cloth: the hiss follows its speed, until it lands flat at two thirds of the time."""
    tone, lands = dice('card', *seed).uniform(.92, 1.1), seconds / 1.5

    def slide(t, hz):
        speed = curve(t, (0, .5), (.25 * lands, 1), (lands, .45), (lands + .04, 0), (FOREVER, 0))
        return speed ** 1.5 * band(hz / tone, 500 + 700 * speed, 1500 + 2000 * speed, 3)

    def slap(t, hz):
        return np.exp(-t / .006) * band(hz, 300, 2600, 2)

    table = ring(np.array([190, 330, 560, 980]) * tone, [.06, .05, .035, .02], [.06, .07, .06, .05], .12)
    return mix((0, 1, paint(lands + .04, slide, 'slide', *seed)), (lands, .9, paint(.04, slap, 'slap', *seed)),
               (lands, 1, touch(table, .0015)))


# The effects.

def play_button():
    return mix((0, 1, oak(587, .0012)), (0, .3, oak(1174, .0006)), (.004, .12, pearl(1.3)))[:int(.13 * RATE)]


def panel(opening):
    """A board runs in its groove: it sings higher as it opens; as it closes, lower, and onto a deeper stop."""
    first, middle, last = (240, 420, 520) if opening else (460, 380, 230)

    def run(t, hz):
        speed = curve(t, (0, .3), (.09, 1), (.24, .8), (.35, 0), (FOREVER, 0))
        tone = curve(t, (0, first), (.17, middle), (.35, last), (FOREVER, last))
        return speed * (band(hz, tone, 1.8 * tone, 5) + .2 * band(hz, 900, 2600, 3))

    t = clock(.4)
    grain = 1 + .5 * np.sin(TURN * (40 * t + 9 * np.sin(9 * t))) * np.sin(TURN * 13 * t)
    if opening:
        stops = (0, .2, oak(700, .001)), (.33, .22, oak(245, .0012)), (.4, .07, oak(262, .0012))
    else:
        stops = (0, .1, oak(420, .001)), (.33, .36, oak(178, .001)), (.38, .15, oak(640, .001))
    return in_room(mix((0, .9, grain * paint(.4, run, 'panel', opening)), *stops), .15)


def pearls_colliding():
    """A string of pearls falls together and settles."""
    chance, at, clicks = dice('pearls'), 0, []
    for n in range(22):
        clicks.append((at, .9 ** n * chance.uniform(.5, 1), pearl(chance.uniform(.85, 1.35), n)))
        at += chance.choice([.006, .018, .035, .06], p=[.25, .3, .3, .15])
    return in_room(mix(*clicks, (0, .25, oak(520, .001)), (.2, .1, oak(610, .001))), .12)


def rope_sliding():
    """Rope over a wooden edge: each strand rubs by, quick, then slower, until it draws taut."""
    def speed(t):
        return curve(t, (0, .5), (.1, 1), (.3, .7), (.52, .1), (.6, 0), (FOREVER, 0))

    rub = paint(.62, lambda t, hz: speed(t) ** 1.3 * band(hz, 250 + 300 * speed(t), 900 + 1200 * speed(t)), 'rope')
    strand = 62 * np.cumsum(speed(clock(.62))) / RATE
    rub *= .25 + .75 * (.5 + .5 * np.cos(TURN * strand)) ** 2
    return in_room(mix((0, 1, rub), (.47, .22, oak(175, .006)), (.5, .1, oak(330, .003))), .12)


def knock_knock():
    """Two knuckles' worth of "not this time"; the second makes a pearl on the table jump."""
    first, second = (mix((0, .7, oak(hz, .001)), (0, .8, oak(2.7 * hz, .0007))) for hz in (232, 220))
    return in_room(mix((0, .85, first), (.165, 1, second), (.172, .015, pearl(1.2))), .15)


def several_cards():
    """Three, one after the other."""
    return mix((0, .8, card(.16, 1)), (.09, .9, card(.16, 2)), (.185, 1, card(.18, 3)))


def many_cards():
    """A packet pushed on together: one sweep, edges purring, one landing."""
    edge = touch(ring([900, 1900, 3400], [.012, .01, .008], [1, .8, .5], .03), .0003)
    edges = [(.025 + .11 * (n / 6) ** .8, .4, edge) for n in range(7)]
    return mix((0, 1, card(.27, 'packet')), *edges, (.18, .14, oak(230, .002)))


def hand(level):
    """While the cards fly, a chord of D is climbed in ever more and quicker steps; friends join at the top."""
    lands, chord = .32, pitches('D4 A4 D5 F#5 A5 D6 F#6 A6')
    steps = min(level, len(chord) - 1)
    parts = [(0, .6, card(1.5 * lands, 'hand'))]
    for n, pitch in enumerate(chord[:steps + 1]):
        wood = touch(ring(hertz(pitch) * np.array([1, 3.98]), [.35, .1], [.3, .1], .5), .0015)
        parts += [(lands * n / steps, 1, guitar(.5 + .12 * level, pitch, .5 + .04 * n)), (lands * n / steps, 1, wood)]
    if level >= 3:
        parts += [(lands + .03 * n, .06, pearl(1.2 - .05 * n, n)) for n in range(level)]
    if level >= 4:
        parts += [(lands, .1 * level + .1, ships_bell(1))]
    if level >= 5:
        d2, d3, a3 = pitches('D2 D3 A3')
        parts += [(lands, .6, bass(1.3, d2, .8)), (lands, .6, guitar(1.4, d3, .8)), (lands, .5, guitar(1.4, a3, .8))]
    if level >= 6:
        parts += [(lands, .25 * (level - 4), oak(92, .002))]
    if level >= 7:
        parts += [(lands, .14, strings(.6 + .1 * level, pitch, 1)[:, 0]) for pitch in pitches('D4 A4 F#5')]
    if level == 8:
        again = lands + .38
        parts += [(lands, .16, concertina(1.1, pitch, .7)) for pitch in pitches('F#4 A4 D5')]
        parts += [(again + .018 * n, .8, guitar(1.6, pitch, .8, 2)) for n, pitch in enumerate(chord[:6])]
        parts += [(lands + .19, .5, oak(92, .002)), (again, .9, oak(84, .002)), (again, .7, ships_bell(1, 2))]
    return in_room(mix(*parts), .1 + .02 * level, .4 + .1 * level)


def achievement_unlock():
    """The menu's tune in a hurry, and something shining at the top."""
    parts, top = [], .48
    for at, pitch in zip((0, .16, .24, .4, top), pitches('F#4 A4 C#5 B4 D5')):
        ringing = .6 if at < top else 1.6
        parts += [(at, .7, guitar(ringing, pitch, .8)), (at, .8, chime(ringing, pitch + 12, .7))]
    parts += [(top + .05 * n, .06 * .85 ** n, pearl(1.1 - .03 * n, n)) for n in range(9)]
    return in_room(mix(*parts, (top, .6, ships_bell(1)), (top, .7, guitar(1.5, *pitches('D4'), .7))), .25, .9)


def endofgame_transition():
    """A wave comes in, the band lands on its last chord, the bell strikes a pair, the wave goes out."""
    def wave(t, hz):
        height = curve(t, (0, .15), (.7, 1), (1.5, .45), (3, 0), (FOREVER, 0))
        return height * band(hz, 180, 400 + 1500 * height ** 2, 2)

    parts = [(0, .3, paint(3, wave, 'wave')), (.7, .8, bass(1.7, *pitches('D2'), .8))]
    parts += [(.03 * n, .6, guitar(.7, pitch, .7)) for n, pitch in enumerate(pitches('G3 B3 D4 G4 B4'))]
    parts += [(.7 + .03 * n, .9, guitar(1.9, pitch, .75)) for n, pitch in enumerate(pitches('D3 A3 D4 F#4 A4 D5'))]
    parts += [(.55, .13, strings(1.4, pitch, 1)[:, 0]) for pitch in pitches('D4 F#4 A4 D5')]
    parts += [(.8, .9, ships_bell(1, 1)), (1.16, 1, ships_bell(1, 2))]
    return in_room(mix(*parts), .3, 1.2)


# The scores.

# F#4:2 is a note two steps long, - a rest, | closes a bar. `chords` name the guitar's four strings, `picks` say
# which of them sounds on each step. `swell` is how strongly all play in each bar, `levels` each part's LUFS.

GUITAR_CHORDS = {    # what follows a slash is the bass's affair
    'D': 'F#3 A3 D4 F#4', 'Dadd9': 'D3 A3 E4 F#4', 'Dmaj7': 'D3 A3 C#4 F#4', 'G': 'G3 B3 D4 G4', 'Gm6': 'G3 A#3 D4 E4',
    'Gmaj9': 'D3 A3 B3 D4', 'Em9': 'E3 G3 B3 D4', 'E7': 'E3 G#3 B3 D4', 'F#m7': 'F#3 C#4 E4 A4', 'Bm7': 'F#3 A3 B3 D4',
    'A7': 'E3 G3 A3 E4', 'A7sus': 'E3 G3 A3 D4', 'A9sus': 'E3 A3 B3 D4',
}

# The menu rocks like a moored boat: a bar of two long beats, then one of three short ones. The tune climbs a
# wave and slides back (3 5 7 6 | 5 3 2), each time from a step higher; a chromatic bass takes the dusk in.
MENU = dict(
    step=1 / 3, bar=6, beats=(0, 3),
    levels=dict(guitar=-26.5, taps=-35, bass=-26.5, concertina=-24, whistle=-25,
                violins=-33, violas=-32, cellos=-32),
    swell='4444 4545 5654 4555 6665 5555 5565 5565 6664 4443',
    chords="""
        Dadd9 G/D  Dadd9 A7/D | Dmaj7 D/F# G Em9 | F#m7 Bm7 Em9,A7 D
        D     D/F# G     Em9  | F#m7  Bm7  Em9,A7 D,D/C
        G/B   Gm6  D/A   E7   | G     F#m7 Em9 A7sus,A7
        D     D/F# G     Em9  | F#m7  Bm7  Em9,A7 D | G D/F# Em9 A7sus""",
    picks="""
        1.3243 1.3243 1.3243 1.342. | 1.3.43 1.3.4. 1.3.43 1.3.4. | 1.3243 1.3.4. 1.31.3 1.342.
        143243 1.3.4. 143243 1.3.4. | 143243 1.3.4. 1.31.3 1.31.3
        1.2343 1.2343 1.2343 1.2343 | 143243 1.3.4. 143243 1.342.
        143243 1.3.4. 143243 1.3.4. | 143243 1.3.4. 1.31.3 1.342. | 143243 1.3.4. 1.324. 1.3...""",
    taps="""
        -:66 | -:4 A2 D3 | -:138 | -:4 A2 D3 | -:24""",
    bass="""
        D2:6 | D2:6 | D2:5 A2 | D2:4 -:2 | D2:3 A2:3 | F#2:6 | G2:3 D2:3 | E2:6
        F#2:3 C#3:3 | B2:2 A2:2 F#2:2 | E2:3 A2:3 | D2:4 -:2
        D2:3 A2:3 | F#2:2 A2:2 F#2:2 | G2:3 D3:3 | E2:2 G2:2 E2:2
        F#2:3 C#3:3 | B2:2 A2:2 F#2:2 | E2:3 A2:3 | D3:3 C3:3
        B2:6 | A#2:6 | A2:6 | G#2:6 | G2:3 D2:3 | F#2:6 | E2:5 B2 | A2:3 E2:3
        D2:3 A2:3 | F#2:2 A2:2 F#2:2 | G2:3 D3:3 | E2:2 G2:2 E2:2
        F#2:3 C#3:3 | B2:2 A2:2 F#2:2 | E2:3 A2:3 | D2:4 -:2
        G2:5 D2 | F#2:6 | E2:6 | A2:4 -:2""",
    concertina="""
        -:18 | -:4 C#4 E4 | F#4:2 A4 C#5:2 B4 | A4:2 F#4:2 E4:2 | G4:2 B4 D5:2 C#5 | B4:2 G4:2 F#4 -
        A4:2 C#5 E5:2 D5 | F#5:2 D5:2 B4:2 | G4 B4 E5 D5:2 C#5 | D5:4 -:2
        F#4:2 A4 C#5:2 B4 | A4 B4 A4 F#4:2 E4 | G4:2 B4 D5:2 C#5 | B4 C#5 B4 G4 F#4 -
        A4:2 C#5 E5:2 D5 | F#5:2 A5:2 F#5:2 | G5 F#5 E5 D5:2 C#5 | D5:5 -
        -:42 | -:4 C#4 E4
        D4:2 F#4 A4:2 F#4 | F#4:2 D4:2 A3:2 | D4:2 G4 B4:2 A4 | G4:2 E4:2 D4 -
        F#4:2 A4 C#5:2 B4 | D5:2 F#5:2 D5:2 | B4 A4 G4 G4:3 | F#4:4 -:2 | -:24""",
    whistle="""
        -:96 | -:24
        G5:3 F#5:2 D5 | E5:5 D5 | F#5:3 E5:2 A4 | D5:3 B4:2 -
        B4:2 D5 F#5:2 E5 | E5:2 C#5:2 A4:2 | G4:2 B4 D5:2 C#5 | E5:4 -:2
        F#4:2 A4 C#5:2 B4 | A4:2 F#4:2 E4:2 | G4:2 B4 D5:2 C#5 | B4:2 G4:2 F#4 -
        A4:2 C#5 E5:2 D5 | F#5:2 A5:2 F#5:2 | G5 F#5 E5 D5:2 C#5 | D5:4 -:2
        B4:2 D5 F#5:2 E5 | D5:2 B4:2 A4:2 | G4:5 - | -:6""",
    violins="""
        -:12 | A4:6 | A4:6 | -:48 | -:48
        G4:6 | G4:6 | F#4:6 | E4:6 | G4:6 | A4:6 | G4:6 | G4:6
        A4:6 | A4:6 | B4:6 | B4:6 | A4:6 | A4:6 | B4:3 A4:3 | A4:6 | G4:6 | A4:6 | B4:6 | A4:3 -:3""",
    violas="""
        -:12 | F#4:6 | E4:6 | -:48
        D4:6 | D4:6 | B3:3 D4:3 | E4:3 D4:3 | C#4:3 E4:3 | D4:3 F#4:3 | G4:3 E4:3 | F#4:3 D4:3
        D4:6 | D4:6 | D4:6 | D4:6 | D4:6 | C#4:6 | D4:6 | D4:3 C#4:3
        D4:6 | D4:6 | B3:3 D4:3 | E4:3 D4:3 | C#4:3 E4:3 | D4:3 F#4:3 | G4:3 E4:3 | D4:6
        D4:6 | D4:6 | D4:6 | D4:3 -:3""",
    cellos="""
        -:12 | D3:6 | D3:6 | -:48
        A3:6 | A3:6 | G3:6 | G3:6 | F#3:6 | F#3:6 | G3:6 | F#3:6
        B3:6 | A#3:6 | A3:6 | G#3:6 | G3:6 | F#3:6 | E3:6 | E3:6
        A3:6 | A3:6 | G3:6 | G3:6 | F#3:6 | F#3:6 | G3:6 | F#3:6 | B3:6 | A3:6 | G3:6 | G3:3 -:3""",
)

# At the table the same wave comes apart: three notes up, one that stays, and then room to think.
TABLE = dict(
    step=.4, bar=8, beats=(0, 3, 6),
    levels=dict(guitar=-25.5, lead=-28.5, bass=-26.5, concertina=-27, whistle=-27,
                violins=-36, violas=-35, cellos=-35),
    swell='4544 4433 4554 4433 4565 4554 3333 3334 4555 5554 4333',
    chords="""
        Gmaj9 Gmaj9 D/F#  D/F#  | Em9   Em9   A9sus Dadd9
        Gmaj9 F#m7  Bm7   Bm7   | Em9   A9sus Dadd9 Dadd9
        Bm7   G     D/F#  A9sus | Em9   F#m7  Gmaj9 A9sus
        Dadd9 Dadd9 G/D   G/D   | Em9   D/F#  Gmaj9 A9sus
        Gmaj9 D/F#  Em9   Bm7   | Gmaj9 F#m7  Em9   A9sus | Dadd9 G/D Dadd9 A7/D""",
    picks="""
        1..3..4. 1..3.... 1..3..4. 1..32.3. | 1..3..4. 1..3.... 1..3..4. 1..32...
        1..3..4. 1..3..2. 1..3..4. 1..34.3. | 1..3..4. 1..3..2. 1..3..4. 1..3....
        1..3..4. 1..3..4. 1..34.3. 1..3.... | 1..3..4. 1..3..4. 1..34.3. 1..3....
        1..34.32 1..3..4. 1..34.32 1..3.... | 1..3..4. 1..34.3. 1..3..4. 1..3....
        1..3..4. 1..34.3. 1..3..4. 1..3..2. | 1..3..4. 1..34.3. 1..3..4. 1..3....
        1..34.32 1..3..4. 1..34.32 1..3....""",
    lead="""
        B4:3 D5:3 F#5:2 | E5:8 | -:16 | D5:3 B4:3 A4:2 | F#4:8 | -:16
        -:128 | -:24 | -:4 A4:2 A4:2 | -:24 | -:4 B4:2 B4:2
        -:64 | -:3 A4:3 D5:2 | B4:8 | -:3 A4:3 D5:2 | E5:8""",
    bass="""
        G2:6 D2:2 | G2:8 | F#2:6 A2:2 | F#2:8 | E2:6 B2:2 | E2:8 | A2:6 E2:2 | D2:8
        G2:6 D2:2 | F#2:8 | B2:6 F#2:2 | B2:6 A2:2 | E2:6 G2:2 | A2:8 | D2:6 A2:2 | D2:8
        B2:3 F#2:5 | G2:6 D2:2 | F#2:3 A2:5 | A2:8 | E2:3 B2:5 | F#2:6 C#3:2 | G2:3 D2:5 | A2:8
        D2:8 | D2:6 A2:2 | D2:8 | D2:8 | E2:8 | F#2:8 | G2:6 D2:2 | A2:8
        G2:3 D2:5 | F#2:6 A2:2 | E2:3 B2:5 | B2:6 A2:2 | G2:3 D2:5 | F#2:8 | E2:6 G2:2 | A2:8
        D2:8 | D2:8 | D2:6 A2:2 | D2:8""",
    concertina="""
        -:64
        B4:3 D5:3 F#5:2 | E5:6 C#5:2 | D5:6 -:2 | -:8 | G4:3 B4:3 D5:2 | B4:6 A4:2 | F#4:6 -:2 | -:8
        -:128
        B4:3 D5:3 F#5:2 | E5:3 D5:3 A4:2 | B4:6 -:2 | -:8 | G4:3 B4:3 D5:2 | C#5:6 -:2 | B4:6 A4:2 | E4:6 -:2 | -:32""",
    whistle="""
        -:128
        D5:3 F#5:3 A5:2 | G5:6 F#5:2 | D5:6 -:2 | -:8 | G4:3 B4:3 D5:2 | C#5:6 B4:2 | A4:6 -:2 | -:8
        -:64
        -:16 | G5:3 F#5:3 D5:2 | F#5:6 -:2 | -:8 | -:3 A5:3 E5:2 | G5:3 F#5:3 D5:2 | E5:6 -:2 | -:32""",
    violins="""
        -:128 | F#4:8 | G4:8 | A4:16 | G4:8 | A4:16 | B4:8
        -:64 | A4:16 | G4:8 | F#4:8 | A4:16 | B4:16 | A4:8 | B4:8 | A4:8 | -:8""",
    violas="""
        -:128 | D4:24 | E4:8 | D4:8 | E4:8 | D4:16
        -:64 | D4:32 | D4:8 | E4:8 | D4:16 | F#4:8 | G4:8 | F#4:8 | -:8""",
    cellos="""
        -:128 | B3:16 | A3:16 | B3:8 | C#4:8 | B3:8 | A3:8
        -:64 | B3:8 | A3:8 | B3:16 | B3:8 | C#4:8 | G3:8 | A3:8 | D3:24 | -:8""",
)


# The band.

# How each part is played, from where (left -1 to right 1), and how much of the room answers.
BAND = {
    'guitar': (guitar, -.35, .16), 'lead': (guitar, -.25, .25), 'taps': (tap, -.35, .25), 'bass': (bass, .05, .05),
    'concertina': (concertina, .3, .28), 'whistle': (whistle, -.1, .4),
    'violins': (strings, -.2, .4), 'violas': (strings, .25, .4), 'cellos': (strings, .1, .4),
}


def read(line, bar):
    """[(first step, steps, pitch)] of a written line."""
    notes, at = [], 0
    for word in line.split():
        if word == '|':
            assert at % bar == 0, f'bar {at // bar + 1} is {at % bar} steps long'
            continue
        name, _, steps = word.partition(':')
        if name != '-':
            notes.append((at, int(steps or 1), *pitches(name)))
        at += int(steps or 1)
    return notes


def read_guitar(piece):
    """The same from chords and picks: a string rings until it is picked again or the chord changes."""
    notes, bar = [], piece['bar']
    bars = zip(piece['chords'].replace('|', '').split(), piece['picks'].replace('|', '').split())
    for number, (chords, picks) in enumerate(bars):
        chords = [pitches(GUITAR_CHORDS[chord.split('/')[0]]) for chord in chords.split(',')]
        length = bar // len(chords)
        for step, string in enumerate(picks):
            if string != '.':
                change = step // length * length + length
                again = picks.find(string, step + 1, change)
                notes.append((number * bar + step, (again if again > 0 else change) - step,
                              chords[step // length][int(string) - 1]))
    return notes


def check_harmony(parts, bar, beats):
    """No two notes a semitone or a minor ninth apart on a strong beat."""
    notes = [note for part in parts.values() for note in part]
    for beat in range(max(at for at, _, _ in notes)):
        if beat % bar in beats:
            now = {pitch for at, steps, pitch in notes if at <= beat < at + steps}
            assert not any({pitch + 1, pitch + 13} & now for pitch in now), f'clash in bar {beat // bar + 1}'


def in_breaths(notes, when):
    """Joins notes that touch into phrases: their pitch becomes [(seconds into the phrase, pitch), ...]."""
    breaths = []
    for at, steps, pitch in notes:
        if breaths and breaths[-1][0] + breaths[-1][1] == at:
            first, length, tones = breaths.pop()
            breaths.append((first, length + steps, tones + [(when(at) - when(first), pitch)]))
        else:
            breaths.append((at, steps, [(0, pitch)]))
    return breaths


def perform(piece):
    """Plays a score round and round: what still rings at the end rings on over the start."""
    step, bar, swell = piece['step'], piece['bar'], piece['swell'].replace(' ', '')

    def when(at):    # the band breathes: broader where four bars begin and end, lighter in between
        return at * step + .025 * np.sin(TURN * at / (4 * bar))

    parts = {part: read_guitar(piece) if part == 'guitar' else read(piece[part], bar) for part in piece['levels']}
    check_harmony(parts, bar, piece['beats'])
    size = round(len(swell) * bar * step * RATE)
    total, sent = np.zeros((2, size, 2))
    for part, notes in parts.items():
        voice, side, wet = BAND[part]
        chance, track, middle = dice(part), np.zeros((size, 2)), np.mean([pitch for _, _, pitch in notes])
        for number, (at, steps, pitch) in enumerate(in_breaths(notes, when) if voice is whistle else notes):
            force = (.3 + .05 * int(swell[at // bar])) * (1.06 if at % bar == 0 else 1) * chance.uniform(.92, 1.08)
            if voice is not whistle:
                force *= 1 + .012 * (pitch - middle)
            sound = voice(when(at + steps) - when(at), pitch, force, part, number)
            start = int((when(at) + chance.normal(.01, .006)) * RATE)
            track[np.arange(start, start + len(sound)) % size] += sound.reshape(len(sound), -1)
        track *= np.sqrt([1 - side, 1 + side]) * 10 ** ((piece['levels'][part] - loudness(track)) / 20)
        total += track
        sent += wet * track
    for side in (0, 1):
        total[:, side] += np.fft.irfft(np.fft.rfft(sent[:, side]) * np.fft.rfft(room(1.6, side), size), size)
    return total - total.mean(0)


# Finishing.

def moments(sound):
    """Power as the ear weighs it (ITU-R BS.1770), over each 0.4 s; silence follows what is shorter."""
    sound = sound.reshape(len(sound), -1)
    size = max(len(sound), int(.4 * RATE) + 1)
    s = 1j * np.fft.rfftfreq(size, 1 / RATE)[:, None]
    ear = (1.585 * s ** 2 + 2993 * s + 1682 ** 2) / (s ** 2 + 2378 * s + 1682 ** 2)
    ear *= s ** 2 / (s ** 2 + 76.2 * s + 38.1 ** 2)
    heard = np.fft.irfft(np.fft.rfft(sound, size, axis=0) * ear, size, 0)
    tenths = np.diff(np.cumsum(np.r_[0, (heard ** 2).sum(1)])[::RATE // 10])
    return np.convolve(tenths, np.ones(4), 'valid') / (.4 * RATE)


def lufs(power):
    return 10 * np.log10(power) - .691


def loudness(music):
    """LUFS of a whole piece or part, its silences left out."""
    power = moments(music)
    power = power[power > 1.2e-7]
    return lufs(power[power > power.mean() / 10].mean())


def soft_limit(sound, knee=.6, ceiling=.84):
    """Leaves everything below the knee alone and rounds off the rest."""
    over = np.maximum(np.abs(sound) - knee, 0) / (ceiling - knee)
    return np.sign(sound) * (np.minimum(np.abs(sound), knee) + (ceiling - knee) * np.tanh(over))


def trim(sound):
    """Takes out what lies below a speaker's reach, and the tail that nobody hears any more."""
    size = len(sound) + RATE // 2
    low = 45 / np.maximum(np.fft.rfftfreq(size, 1 / RATE), 1)
    sound = np.fft.irfft(np.fft.rfft(sound, size) / (1 + low ** 4), size)[:len(sound)]
    sound = sound[:np.flatnonzero(np.abs(sound) > np.abs(sound).max() / 250)[-1]]
    end = len(sound) / RATE
    return sound * curve(np.arange(len(sound)) / RATE, (0, 0), (.001, 1), (.8 * end, 1), (end, 0))


def write(name, sound, gain, quality):
    samples = np.round(soft_limit(sound * 10 ** (gain / 20)) * 32767).astype('<i2')
    subprocess.run(['oggenc', '-Q', '-s', '1', '-q', str(quality), '--raw', '-R', str(RATE), '-C', str(samples.ndim),
                    '-o', SOUNDS / (name + '.ogg'), '-'], input=samples.tobytes(), check=True)


# Every piece with its loudness in LUFS, and every effect with that of its loudest 0.4 s.
MUSIC = {'menu-music': (-20, MENU), 'in-game-music': (-20.5, TABLE)}
EFFECTS = {
    'play-button': (-29, play_button),
    'wood-panel-opening': (-25.5, lambda: panel(True)),
    'wood-panel-closing': (-25.5, lambda: panel(False)),
    'pearls-colliding': (-25, pearls_colliding),
    'endofgame-transition': (-17.5, endofgame_transition),
    'achievement-unlock': (-18, achievement_unlock),
    'rope-sliding': (-27, rope_sliding),
    'knock-knock-wood': (-26, knock_knock),
    'sliding-one-card': (-29, lambda: card(.24)),
    'sliding-several-cards': (-27, several_cards),
    'sliding-many-cards': (-28, many_cards),
    **{f'hand-level-{level}': (-24 + 1.1 * level, lambda level=level: hand(level)) for level in range(1, 9)},
}

if __name__ == '__main__':
    for name in sys.argv[1:] or [*MUSIC, *EFFECTS]:
        if name in MUSIC:
            target, piece = MUSIC[name]
            sound = perform(piece)
            write(name, sound, target - loudness(sound), 5)
        else:
            target, make = EFFECTS[name]
            sound = trim(make())
            write(name, sound, target - lufs(moments(sound).max()), 6)
