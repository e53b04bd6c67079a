#!/usr/bin/env python3
"""Writes the rows of special_effect that skills and buffs show, and leaves all others as they are.

Lengths are pixels of a line, where a figure is about 120 high; what hangs on a figure (buffs, "pre") is in the
figure's own units, where it is 160. "r": 1 keeps an effect upright, mirrored for the side that strikes.
"""
import json
import re
from pathlib import Path

TABLE = Path(__file__).resolve().parent.parent / 'special_effect.json'

WHITE, GOLD, BRASS, FIRE, RED = 0xFFFFFF, 0xFFD36B, 0xF2C230, 0xFF8A3C, 0xFF5A4A
WATER, FROST, GREEN, LEAF, VIOLET = 0x6FC8F0, 0xBFEFFF, 0x70F090, 0x9CCB5A, 0xB98CFF
STONE, MUD, REED, DARK = 0xA89C8C, 0x8A6A45, 0xF2EAD0, 0x3A2C4E
KINDS = [STONE, FIRE, WATER, VIOLET]  # Of damage.
FALL = 0.2  # Seconds that things take to come down; their steps carry it as "delay".
SOLID = {'bfd': 13}  # Covers what is behind it instead of lighting it.


# Pieces

def picture(name, **keys):
    return {'id': name, 'img': 1, **keys}


def particles(texture, motion, colour, **keys):
    return {'id': texture, 'xml': motion, 'ec': colour, **keys}


def flash(name, colour, size, seconds=0.3, **keys):
    return picture(name, c=colour, sc=size, r=1, t=seconds, ap={'t': 0.1, 'sc': 0.4, 'a': 1}, **keys)


def cut(colour, size=0.8, **keys):
    return flash('fx_cut', colour, size, 0.32, **keys)


def impact(colour, size=0.7, **keys):
    return flash('fx_impact', colour, size, m='add', **keys)


def ring(colour, size, flat=1, **keys):
    return picture('fx_ring', c=colour, m='add', scx=size, scy=round(size * flat, 2), r=1, t=0.45,
                   ap={'t': 0.4, 'sc': 0.2, 'a': 1}, **keys)


def shock(colour, size=1.3):
    return ring(colour, size, 0.35, align=-1, behind=1)


def sparks(texture, colour, size=0.7):
    return particles(texture, 'px01', colour, sc=size, r=1, t=0.35, ep={'maxp': 14})


def debris(texture, colour, size=0.8):
    return particles(texture, 'px14', colour, sc=size, r=1, t=0.5, ep={'maxp': 16})


def smoke(colour, size=1.0):
    return particles('p06', 'px01', colour, sc=size, size=2.4, rate=0.6, r=1, t=0.7, ep={'maxp': 14, **SOLID})


def rising(texture, colour):
    return particles(texture, 'px03', colour, align=0.2, r=1, rate=1.8, sc=0.8, t=0.9, ep={'maxp': 10, **SOLID})


def pillar(colour):
    return picture('fx_pillar', c=colour, m='add', align=-1, py=0.92, sc=0.8, r=1, t=0.6, ap={'t': 0.2, 'scx': 0.2})


def from_ground(name, size, **keys):
    return picture(name, align=-1, py=0.92, sc=size, r=1, t=0.6, ap={'t': 0.15, 'scy': 0.1, 'a': 1}, **keys)


def above(name, size, **keys):
    return picture(name, align=1.35, sc=size, r=1, t=0.7, ap={'t': 0.15, 'sc': 0.3}, **keys)


def falling(name, size, align=0.7):
    return picture(name, align=align, sc=size, r=1, t=0.7, ap={'t': FALL, 'y': -260, 'a': 0.4})


def on_landing(*effects):
    late = [{**effect, 'd': FALL, 't': round(effect['t'] + FALL, 2)} for effect in effects]
    return [{**effect, 'ap': {**effect['ap'], 'd': FALL}} if 'ap' in effect else effect for effect in late]


def series(key, effects):
    return {key + (str(number) if number else ''): effect for number, effect in enumerate(effects)}


# Whole rows

def hit(sound, *effects, quake=0):
    """The last effect carries sound and quake."""
    *others, last = effects
    last = {**last, 's': {'id': sound, 'v': 0.6, **({'d': last['d']} if 'd' in last else {})}}
    return series('h', [*others, {**last, 'q': quake} if quake else last])


def shot(body, texture, colour, sound, spin=0, size=1, solid=False, burst=0):
    """A spin of 0 faces the flight, one of 0.5 stays upright."""
    row = {'b': picture(body, r=spin, sc=size),
           'ps': particles(texture, 'px02', colour, sc=0.7, ep={'maxp': 14, 'life': 0.3, **(SOLID if solid else {})}),
           'fire': impact(colour, 0.4),
           **hit(sound, impact(colour), (debris if solid else sparks)(texture, colour))}
    return {**row, 'bang': ring(colour, burst, 0.5, align=-1)} if burst else row


def beam(colour, thickness=1, mix='add'):
    return {'p': picture('fx_beam', w=1, px=1, c=colour, m=mix, scy=thickness)}


def aid(texture, colour, sound, *more):
    return {**beam(colour, 0.7), **hit(sound, *more, shock(colour, 0.9), rising(texture, colour))}


def circle(colour):
    """At the caster's feet. Without a place of its own it would take that of the caster on the screen."""
    return {'pre': picture('fx_circle', x=-1, y=-1, c=colour, m='add', scx=1.2, scy=0.42, t=1.4,
                           ap={'t': 0.3, 'sc': 0.3})}


def ultimate(colour, sound, *effects, quake=0.25):
    return {**circle(colour), **hit(sound, *effects, quake=quake)}


def dropped(colour, sound, thing, texture):
    return ultimate(colour, sound, thing, *on_landing(shock(colour), impact(colour, 0.7, align=0.1),
                                                      debris(texture, colour, 1)))


STRIKES = {
    # Hand to hand
    'fx_slash': hit('slash', cut(WHITE), sparks('p02', GOLD)),
    'fx_heavy': hit('thump', cut(GOLD), impact(WHITE), debris('p26', STONE, 0.6)),
    'fx_claw': hit('slash', flash('fx_clawmark', RED, 0.8), sparks('p02', RED)),
    'fx_peck': hit('hit', impact(WHITE), debris('p14', WHITE)),
    'fx_gear': hit('clank', impact(BRASS), debris('p12', BRASS)),
    'fx_shard': hit('porcelain', cut(FROST), debris('p13', FROST)),
    'fx_slap': hit('splat', impact(REED), debris('p17', MUD)),
    'fx_bite': hit('coin', flash('fx_clawmark', BRASS, 0.7), debris('p10', BRASS)),
    'fx_weighthit': hit('thump', falling('fx_bigweight', 0.5, 1), *on_landing(shock(STONE), debris('p26', STONE))),
    'fx_flame': {**beam(FIRE, 2), **hit('flame', impact(FIRE), sparks('p03', FIRE, 0.9))},
    'fx_burst': hit('flame', from_ground('fx_bigflame', 0.65), sparks('p03', FIRE)),
    'fx_wave': hit('splash', from_ground('fx_bigwavecrest', 0.6), debris('p05', WATER)),
    'fx_leaf': {**beam(LEAF, 0.8, 'normal'), **hit('whip', cut(LEAF), debris('p07', LEAF))},

    # At once, from afar: a beam tells from whom
    'fx_lockhit': {**beam(BRASS), **hit('clank', ring(BRASS, 0.8), debris('p12', BRASS))},
    'fx_flash': {**beam(WHITE), **hit('chime', impact(WHITE, 1.2), sparks('p19', WHITE))},
    'fx_thread': {**beam(VIOLET, 0.4, 'normal'), **hit('whip', ring(VIOLET, 0.7), sparks('p23', VIOLET))},
    'fx_wail': {**beam(VIOLET), **hit('shout', ring(VIOLET, 0.9), sparks('p15', VIOLET))},
    'fx_drain': {**beam(VIOLET, 1.4), **hit('whip', smoke(DARK, 0.6), impact(VIOLET))},
    'fx_toll': {**beam(BRASS), **hit('coin', impact(BRASS), debris('p10', BRASS))},
    'fx_chill': {**beam(FROST), **hit('chime', impact(FROST), sparks('p16', FROST))},
    'fx_candlelight': aid('p03', GOLD, 'heal'),

    # Shots
    'fx_ember': shot('fx_comet', 'p03', FIRE, 'flame', size=0.8),
    'fx_blaze': shot('fx_comet', 'p03', FIRE, 'flame', size=1.3, burst=2.2),
    'fx_coal': shot('fx_coalball', 'p03', FIRE, 'flame', spin=12),
    'fx_firefly': shot('fx_comet_green', 'p01', 0xD8F07A, 'chime', burst=1.6),
    'fx_spinlamp': shot('fx_lantern', 'p03', FIRE, 'flame', spin=20),
    'fx_cracker': shot('fx_crackerbit', 'p02', GOLD, 'cracker', spin=18),
    'fx_rocket': shot('fx_rocketbit', 'p02', GOLD, 'firework', size=1.2, burst=1.3),
    'fx_drop': shot('fx_comet_water', 'p05', WATER, 'splash', size=0.75, solid=True),
    'fx_bubble': shot('fx_bubbleball', 'p24', WATER, 'splash', spin=0.5, size=0.8),
    'fx_frost': shot('fx_comet_frost', 'p16', FROST, 'chime', size=0.8),
    'fx_hook': {**shot('fx_hookbit', 'p05', WATER, 'whip', spin=0.5, solid=True),
                'p': picture('fx_beam', w=3, px=0, scy=0.2)},
    'fx_note': shot('fx_notebit', 'p15', GREEN, 'flute', spin=0.5),
    'fx_reed': shot('fx_reedtuft', 'p08', REED, 'wind', spin=6, solid=True),
    'fx_mud': shot('fx_mudball', 'p17', MUD, 'splat', spin=8, size=0.8, solid=True),
    'fx_syrup': shot('fx_mudball', 'p24', 0xFFB45A, 'splat', spin=8, size=0.7, solid=True),
    'fx_dust': shot('fx_dustball', 'p30', 0xC9BBD6, 'wind', spin=0.5, size=0.7, solid=True),
    'fx_gong': shot('fx_ring', 'p09', BRASS, 'gong', size=0.35),
    'fx_puppet': shot('fx_puppetfist', 'p02', VIOLET, 'knock', size=0.85),
    'fx_chain': {'b': picture('fx_chainhook', r=0.5), 'p': picture('fx_chainrun', w=3, px=0),
                 **hit('clank', impact(BRASS), sparks('p02', BRASS))},
    'fx_paper': shot('fx_paperbit', 'p11', WHITE, 'paper', solid=True),
    'fx_word': shot('fx_inkword', 'p02', GOLD, 'knock', spin=16, size=0.85),
    'fx_shadow': shot('fx_comet_shadow', 'p06', VIOLET, 'whip', size=0.85),
    'fx_coin': shot('fx_coinbit', 'p10', BRASS, 'coin', spin=22, solid=True),
    'fx_mask': shot('fx_maskbit', 'p06', VIOLET, 'porcelain', spin=10, size=0.85),
    'fx_needle': shot('fx_needlebit', 'p23', GREEN, 'whip'),
    'fx_spark': shot('fx_comet_spark', 'p25', 0xF5E97A, 'zap', size=0.7),
    'fx_rock': {**shot('fx_rockball', 'p26', STONE, 'thump', spin=14, size=1.3, solid=True),
                'p': picture('p30', c=STONE, nt=0.1, t=0.5, behind=1)},
    'fx_wind': shot('fx_windcurl', 'p06', FROST, 'wind', size=0.8),

    # For friends
    'fx_heal': aid('fx_plus', GREEN, 'heal', pillar(GREEN)),
    'fx_warm': aid('p03', GOLD, 'heal', pillar(FIRE)),
    'fx_guard': aid('p02', FROST, 'guard', flash('fx_dome', FROST, 0.8, 0.5)),
    'fx_shout': hit('shout', ring(RED, 1.4), shock(RED)),
    'fx_smoke': hit('wind', smoke(0xC8C4D0)),
    'fx_tailwind': hit('wind', flash('fx_windcurl', WHITE, 0.9, 0.6), shock(FROST)),
    'fx_stoke': hit('flame', pillar(FIRE), rising('p03', FIRE)),
    'fx_gearglow': aid('p12', BRASS, 'clank', pillar(BRASS)),
    'fx_buns': hit('heal', above('fx_bigbun', 0.8), rising('fx_plus', GREEN)),
    'fx_umbrella': hit('wind', above('fx_bigumbrella', 0.7), smoke(FROST, 0.7)),

    # Ultimates and dragons
    'fx_lampslash': ultimate(FIRE, 'slash', cut(FIRE, 1.35), cut(WHITE, 1), sparks('p03', FIRE, 1.1)),
    'fx_lanternrain': dropped(FIRE, 'flame', {**falling('fx_lantern', 1.2), 'rndx': 24}, 'p03'),
    'fx_reedsong': ultimate(GREEN, 'flute', pillar(GREEN), above('fx_notebit', 1.1), rising('p15', GREEN), quake=0),
    'fx_weight': dropped(STONE, 'thump', falling('fx_bigweight', 0.85, 0.9), 'p26'),
    'fx_scissors': ultimate(VIOLET, 'slash', cut(VIOLET, 1.1, rndy=20), flash('fx_bigscissors', WHITE, 0.8, x=-40),
                            sparks('p02', VIOLET, 1), quake=0),
    'fx_gongwave': ultimate(BRASS, 'gong', above('fx_biggong', 0.6), ring(BRASS, 1), impact(BRASS)),
    'fx_skylantern': ultimate(GOLD, 'flame', falling('fx_lantern', 1.8),
                              *on_landing(from_ground('fx_bigflame', 0.8), sparks('p18', GOLD, 1.3))),
    'fx_herb': ultimate(GREEN, 'heal', pillar(GREEN), shock(GREEN), rising('p07', GREEN), quake=0),
    'fx_axe': dropped(LEAF, 'thump', falling('fx_bigaxe', 1, 0.9), 'p26'),
    'fx_kiln': ultimate(FIRE, 'flame', from_ground('fx_bigflame', 1, a=0.85), shock(FIRE), sparks('p03', FIRE, 1.2)),
    'fx_stage': ultimate(VIOLET, 'drum', flash('fx_puppetfist', WHITE, 1.8, x=-40, rndy=20), impact(VIOLET, 1),
                         debris('p20', GOLD, 1), quake=0),
    'fx_net': dropped(WATER, 'splash', falling('fx_bignet', 0.85, 0.5), 'p05'),
    'fx_chainlong': {**circle(BRASS), 'b': picture('fx_chainhook', r=0.5, sc=1.8),
                     'p': picture('fx_chainrun', w=3, px=0, scy=1.8),
                     **hit('clank', impact(BRASS, 1.1), debris('p12', BRASS, 1), quake=0.2)},
    'fx_tea': ultimate(WATER, 'splash', above('fx_bigteapot', 0.7, x=-44), pillar(WATER), debris('p05', WATER, 1)),
    'fx_swordlight': {**circle(FROST), 'b': picture('fx_cut', c=FROST, sc=1.4),
                      'p': picture('fx_beam', w=3, px=0, c=FROST, m='add', scy=2.2),
                      **hit('slash', cut(WHITE, 1.1), sparks('p02', FROST, 1.1), quake=0.2)},
    'fx_firework': {**ultimate(GOLD, 'firework', impact(GOLD), quake=0),
                    **series('bang', [ring(0xFF80C0, 1.3, align=1),
                                      particles('p04', 'px10', GOLD, align=1, sc=0.6, r=1, t=0.5, ep={'maxp': 40})])},
    'fx_kites': dropped(WATER, 'wind', falling('fx_bigkite', 0.9), 'p11'),
    'fx_story': dropped(GOLD, 'knock', falling('fx_bigblock', 0.9, 1.05), 'p04'),
    'fx_mist': ultimate(FROST, 'wind', smoke(FROST, 1.2), sparks('p16', FROST, 1), quake=0),
    'fx_shadowplay': ultimate(VIOLET, 'drum', flash('fx_biggeneral', WHITE, 0.8, 0.45, x=-60, align=0.6),
                              cut(VIOLET, 1.2)),
    'fx_steam': ultimate(WHITE, 'steam', smoke(WHITE, 1.2), impact(WHITE, 1)),
    'fx_candles': ultimate(FIRE, 'flame', pillar(GOLD), from_ground('fx_bigflame', 0.6), quake=0),
    'fx_bigfish': dropped(WATER, 'splash', falling('fx_bigfishbody', 0.95, 0.8), 'p05'),
    'fx_bell': dropped(BRASS, 'bell', falling('fx_bigbell', 0.85, 0.7), 'p12'),
    'fx_bigwave': ultimate(WATER, 'splash', from_ground('fx_bigwavecrest', 1.1, a=0.85), debris('p05', WATER, 1.2)),
    'fx_reedstorm': ultimate(REED, 'wind', flash('fx_windcurl', WHITE, 1.4, 0.6), debris('p08', REED, 1.4)),
    'fx_kilnbreak': ultimate(FIRE, 'porcelain', from_ground('fx_bigflame', 0.9), debris('p13', FIRE, 1.3)),
    'fx_shardstorm': ultimate(FROST, 'porcelain', above('fx_maskbit', 1.2), cut(FROST, 1.1), debris('p13', FROST, 1.2)),
    'fx_abacus': dropped(BRASS, 'coin', falling('fx_bigabacus', 0.8, 1), 'p10'),
    'fx_darkness': ultimate(VIOLET, 'wind', smoke(DARK, 1.3), ring(VIOLET, 1)),
}


# Buffs. What stops a unit covers it or circles its head; what changes a number is a badge at its feet, each
# kind in a place of its own.

def together(*effects, align):
    return {'effs': list(effects), 'align': align}


def pulsing(name, align, **keys):
    return together(picture(name, **keys, sw={'t': 0.5, 'sc': 1.08, 'a': keys.get('a', 1)}), align=align)


def badge(name, place, harms=0, **keys):
    return picture(name, align=0, x=(place - 1.5) * 40 + 14 * harms, y=20 + 8 * harms, sc=1.25, **keys)


def circling_star(phase):
    return picture('fx_stunstar', sc=1.2, x=-42, y=6 * (phase - 1), sw={'t': 0.45, 'd': -0.3 * phase, 'x': 84, 'a': 1})


LOOKS = {
    'invincible': pulsing('fx_dome', 0.65, c=GOLD, m='add', sc=1.05),
    'shield': pulsing('fx_dome', 0.65, c=FROST, a=0.75),
    'immune': badge('fx_ward', 3, c=GREEN),
    'stun': together(picture('fx_ring', c=GOLD, scx=0.7, scy=0.2), *map(circling_star, range(3)), align=1.25),
    'frozen': picture('fx_ice', align=0, py=0.92),
    'bind': picture('fx_ropes', align=0.3, sc=1.15),
    'silence': pulsing('fx_hush', 1, x=60, sc=1.2),
    'blind': pulsing('fx_blindcloud', 1.05, x=8),
    'taunt': pulsing('fx_anger', 1.15, x=-52, sc=1.2),
    'poison': particles('p24', 'px03', 0x8CE040, sc=0.8, size=1.3, ep={'maxp': 9, **SOLID}),
    'burn': particles('p03', 'px08', FIRE, align=0.4, sc=1.3),
    'rage': particles('p03', 'px12', RED, align=0, behind=1, size=1.6, ep={'maxp': 24}),
    'miss': particles('p29', 'px09', WHITE, size=2, ep={'maxp': 6, 'r1v': 0, 'r2v': 0}),
    'bless': particles('p02', 'px03', GOLD, size=1.3, ep={'maxp': 6}),
    'hide': particles('p06', 'px09', 0xC8C4D0, size=2.4, ep={'maxp': 6, **SOLID}),
    'attach': pulsing('fx_circle', 0, c=GOLD, m='add', scx=0.8, scy=0.28) | {'behind': 1},
    'curehp': particles('fx_plus', 'px03', GREEN, rate=1.6, ep={'maxp': 5, 'r1v': 0, 'r2v': 0, **SOLID}),
    'breakin': particles('p04', 'px01', GOLD, align=1.1, sc=0.5, ep={'maxp': 6}),
    'fast': badge('fx_paceup', 2),
    'slow': badge('fx_pacedown', 2, 1),
    **{f'strong{kind}': badge('fx_attackup', 0) for kind in ('', 0, 1)},
    **{f'weak{kind}': badge('fx_attackdown', 0, 1) for kind in ('', 0, 1)},
    **{f'steel{kind}': badge('fx_guardup', 1) for kind in ('', 0, 1)},
    **{f'sunder{kind}': badge('fx_guarddown', 1, 1) for kind in ('', 0, 1)},
    **{f'resistance{kind}': badge('fx_ward', 3, c=colour) for kind, colour in enumerate(KINDS)},
    **{f'amplify{kind}': badge('fx_mark', 3, 1, c=colour) for kind, colour in enumerate(KINDS)},

    'SUPER_PRE_EFF': {'bg': picture('fx_pillar', c=GOLD, m='add', align=0, py=0.92, sc=1.4, t=0.9,
                                    ap={'t': 0.25, 'scx': 0.1}),
                      'fg': particles('p02', 'px07', GOLD, t=0.8)},
    'SKILL_PRE_HALE': picture('fx_circle', m='add', a=0.7, align=0, behind=1, scx=0.75, scy=0.26, t=0.7,
                              ap={'t': 0.2, 'sc': 0.3}),
    'run': particles('p30', 'px09', 0xC8B89A, x=-14, y=-6, sc=0.7, size=1.8, ep={'maxp': 7, 'eyv': 4, **SOLID}),
}


def main():
    rows = {**STRIKES, **LOOKS}
    opening, *lines = TABLE.read_text(encoding='utf-8').splitlines()
    others = [line for line in lines
              if not (key := re.match(r'    "(\w+)":', line)) or not (key[1] in rows or key[1].startswith('fx_'))]
    ours = [f'    "{key}": {json.dumps(row)},' for key, row in rows.items()]
    TABLE.write_text('\n'.join([opening, *ours, *others]) + '\n', encoding='utf-8')


if __name__ == '__main__':
    main()
