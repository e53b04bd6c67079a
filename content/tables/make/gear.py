#!/usr/bin/env python3
"""Makes the tables that repeat one pattern: equipment, its materials, hero fragments and rank ladders.

Names, places and growth stand in the lists below; run this after changing them.
"""
import json
import math

from rows import TABLES, write

# Each tier: the word in front of every piece, and its three materials
# [id, name, the stage that drops it, what people say about it].
TIERS = [
    ('旧街', [
        ('I0001', '青竹片', 'C1003', '城墙根下随手就能折，削好了不比刀差。'),
        ('I0002', '粗麻布', 'C1003', '扎人，所以结实。'),
        ('I0003', '旧铜铃', 'C1003', '摇不响了，风里偶尔自己响一声。')]),
    ('渡口', [
        ('I0004', '硬芦杆', 'C1004', '经过三个冬天还站着的芦苇。'),
        ('I0005', '补丁帆', 'C1004', '补丁比帆布多，比帆布牢。'),
        ('I0006', '小螺壳', 'C1006', '贴在耳边，里面有人在搬家。')]),
    ('河灯', [
        ('I0007', '铁锚钉', 'C1006', '拔下来的时候，船叹了口气。'),
        ('I0008', '桐油布', 'C1007', '下雨天最受欢迎的东西。'),
        ('I0009', '河灯蕊', 'C1008', '漂了一夜还没湿透的愿望。')]),
    ('窑砖', [
        ('I0010', '砖铁', 'C1010', '混着铁砂烧的砖，敲一下会嗡嗡地骂人。'),
        ('I0011', '火浣布', 'C1010', '脏了就丢进火里洗。'),
        ('I0012', '青花碎片', 'C1011', '半朵莲花，另一半在别人手里。')]),
    ('冷炭', [
        ('I0013', '冷炭钢', 'C1011', '越冷越硬，像窑主的脾气。'),
        ('I0014', '窑工皮', 'C1013', '围裙传了三代，烫痕可以当地图看。'),
        ('I0015', '釉滴', 'C1014', '烧制时流下的一滴，没有人舍得擦掉。')]),
    ('金缮', [
        ('I0016', '赤铜锭', 'C1014', '握久了会暖手。'),
        ('I0017', '靛染绸', 'C1015', '染了十二遍，只为像黄昏后的天。'),
        ('I0018', '金缮粉', 'C1016', '碎过的东西，用它补好会更贵。')]),
    ('夜市', [
        ('I0019', '夜市银', 'C1018', '天亮会变轻，所以要趁夜花掉。'),
        ('I0020', '戏台锦', 'C1018', '正面是将军，反面是线头。'),
        ('I0021', '缺角铜钱', 'C1019', '那个角，据说买过一场好梦。')]),
    ('掌柜', [
        ('I0022', '算盘铁木', 'C1019', '拨一下，心里就有数。'),
        ('I0023', '面具绒', 'C1020', '贴着脸的那一层，最软，也最累。'),
        ('I0024', '糖琥珀', 'C1020', '里面封着一只贪嘴的蚂蚁。')]),
    ('松影', [
        ('I0025', '山铁', 'C1022', '山的骨头，借用要还。'),
        ('I0026', '松纹缎', 'C1022', '织的时候，窗外正好有松树。'),
        ('I0027', '雾狐毫', 'C1023', '一根就能写满一场雾。')]),
    ('惊雷', [
        ('I0028', '雷击木', 'C1023', '被劈过的地方会发芽。'),
        ('I0029', '云纱', 'C1024', '要在它飘走之前裁好。'),
        ('I0030', '石灯苔', 'C1024', '长在空灯里，替火陪着石像。')]),
    ('归灯', [
        ('I0031', '月亮铁', 'C1024', '只在满月夜里打得动。'),
        ('I0032', '晨雾绫', 'C1025', '太阳出来前织完，就不会散。'),
        ('I0033', '归灯玉', 'C1025', '捂热了会透一点光，像有人在里面点灯。')]),
    ('母灯', [
        ('I0034', '母灯铜', 'C1025', '灯座上掉下来的一小块，还记得所有人的名字。'),
        ('I0035', '黎明绢', 'C1025', '第一缕光落下来时接住的。'),
        ('I0036', '母灯芯', 'C1025', '它没有灭，只是睡着了。')]),
]

# Each line: id, noun, what each tier adds (a stat gives first + step * tier), and the materials of one piece:
# how many of the tier's first, second and third.
LINES = [
    ('EQ11', '短刀', {'ap0': (6, 17), 'cp1': (1, 1.5)}, (2, 0, 1), '刃口朝外，心口朝里。'),
    ('EQ12', '长杖', {'ap1': (6, 17), 'cp1': (1, 1.5)}, (1, 0, 2), '杖头的火苗总朝着家的方向歪。'),
    ('EQ13', '水囊', {'ap1': (6, 16), 'hp1': (2, 3)}, (0, 2, 1), '装过河水、药汤和一次眼泪。'),
    ('EQ14', '机括', {'ap1': (6, 17), 'cp2': (2, 4)}, (2, 1, 0), '拧三圈，别拧第四圈。'),
    ('EQ21', '铁笠', {'hp0': (20, 66), 'dp0': (3, 9)}, (1, 1, 0), '挡雨，挡石头，也挡得住别人看见你哭。'),
    ('EQ22', '布帽', {'hp0': (18, 56), 'dp1': (3, 10)}, (0, 1, 1), '帽檐里缝着一张写了名字的纸条。'),
    ('EQ31', '护甲', {'hp0': (34, 104), 'dp0': (4, 13)}, (1, 2, 0), '肩上两块补过，说明上一次也活下来了。'),
    ('EQ32', '长衫', {'hp0': (30, 92), 'dp1': (4, 14)}, (0, 2, 1), '走起来有风，停下来有火盆的味道。'),
    ('EQ40', '护腕', {'ap0': (2, 5), 'ap1': (2, 5)}, (1, 0, 0), '系紧一点，手就不抖了。'),
    ('EQ50', '腰带', {'hp0': (24, 74), 'hp1': (3, 4)}, (0, 1, 1), '再勒一格，还能撑一顿。'),
    ('EQ60', '布靴', {'cp3': (1, 1.6), 'dp0': (3, 7), 'dp1': (3, 7)}, (0, 1, 0), '底子纳了千层，走多远都知道回来。'),
    ('EQ70', '平安坠', {'p1': (1, 2), 'p2': (1, 2), 'p3': (1, 2)}, (0, 0, 1), '临出门时有人塞进你手里的。'),
    ('EQ80', '提灯', {'ap0': (3, 8), 'ap1': (3, 8), 'cp4': (1, 1.5)}, (1, 0, 1), '别问它能照多远，问你想走多远。'),
]

# From this tier on a piece also takes the cloth of the tier before.
FIRST_MIXED = 3
CLOTH = 1

RANK_MAX = 10
PROMOTION_TOKEN = 'I4301'
# The hero level that each promotion asks for.
RANK_LEVELS = [4, 8, 12, 17, 22, 27, 33, 39, 45, 52, 60]
# What a rank gives at rank 0, a rank and a squared rank more. Monsters share three ladders by build.
LADDERS = {
    'RKJ00': {'hp0': (330, 95, 23), 'ap0': (20, 8, 2), 'dp0': (10, 8, 1.5), 'dp1': (8, 5, 1), 'hp1': (30, 8, 1)},
    'RKJ01': {'hp0': (250, 75, 18), 'ap1': (21, 9, 2.2), 'dp0': (7, 5, 1), 'dp1': (10, 8, 1.5), 'mp1': (30, 6, 0)},
    'RKJ02': {'hp0': (270, 82, 20), 'ap1': (19, 8, 2), 'dp0': (8, 6, 1), 'dp1': (10, 7, 1.2), 'cure': (0, 12, 0)},
    'RKJ03': {'hp0': (270, 80, 20), 'ap1': (20, 8, 2), 'dp0': (9, 7, 1.2), 'dp1': (9, 7, 1.2), 'cp1': (2, 3, 0)},
    'RKW01': {'hp0': (70, 85, 14), 'ap0': (7, 20, 7), 'ap1': (7, 20, 7), 'dp0': (2, 6, 1), 'dp1': (2, 6, 1)},
    'RKW02': {'hp0': (110, 110, 20), 'ap0': (9, 24, 8), 'ap1': (9, 24, 8), 'dp0': (4, 7, 1), 'dp1': (4, 7, 1)},
    'RKW03': {'hp0': (180, 150, 26), 'ap0': (11, 28, 9), 'ap1': (11, 28, 9), 'dp0': (8, 10, 1.4), 'dp1': (8, 10, 1.4)},
}


def wearers(tier, material):
    also = TIERS[tier + 1:tier + 2] if material == CLOTH and tier + 1 >= FIRST_MIXED else []
    return '、'.join(word for word, _ in [TIERS[tier], *also])


def materials():
    return {
        item: {'name': name, 'info': info, 'desc': f'制作{wearers(tier, material)}装备的材料。', 'tl': tier,
               'gold': 40 + 35 * tier, 'need_cid': stage}
        for tier, (_, items) in enumerate(TIERS)
        for material, (item, name, stage, info) in enumerate(items)
    }


def piece(tier, noun, stats, shares, info):
    word, items = TIERS[tier]
    amount = 1 + tier // 3
    need = {items[i][0]: share * amount for i, share in enumerate(shares) if share}
    if tier >= FIRST_MIXED and sum(shares) > 1:
        need[TIERS[tier - 1][1][CLOTH][0]] = 1
    return {
        'name': f'{word}{noun}',
        'info': info,
        'gold': 60 + 90 * tier,
        'need': need,
        'need_cid': next(items[i][2] for i, share in enumerate(shares) if share),
        'attrs': {stat: math.ceil(first + step * tier) for stat, (first, step) in stats.items()},
    }


def rank_row(ladder, rank):
    row = {'attrs': {stat: math.ceil(a + b * rank + c * rank * rank) for stat, (a, b, c) in ladder.items()}}
    if rank < RANK_MAX:
        row = {'lv': RANK_LEVELS[rank], 'gold': 500 * (rank + 1) ** 2, **row}
        if rank >= 2:
            row['need'] = {PROMOTION_TOKEN: 2 * (rank - 1)}
    return row


def fragments():
    heroes = json.loads((TABLES / 'avatar.json').read_text(encoding='utf-8'))
    rows = {'I2000': {'name': '无名灯纸', 'info': '还没写上名字的灯纸，谁的灯都能补。', 'desc': '可代替任意英雄的灯纸。',
                      'tl': 4, 'gold': 200}}
    for hero, row in sorted(heroes.items()):
        rows[row['starNeed']] = {
            'name': f'{row["name"]}的灯纸', 'info': f'集齐@0张，就能为{row["name"]}点一盏灯。',
            'desc': '用于招募英雄或提升星级。', 'tl': row['starMin'], 'gold': 100, 'avatarid': hero}
    return rows


write('equip_material', materials())
write('equip', {line: [piece(tier, *rest) for tier in range(len(TIERS))] for line, *rest in LINES})
write('rank', {line: [rank_row(ladder, rank) for rank in range(RANK_MAX + 1)] for line, ladder in LADDERS.items()})
write('avatar_fragment', fragments())
