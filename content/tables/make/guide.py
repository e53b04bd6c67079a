#!/usr/bin/env python3
"""Writes ../guide.json, and the tutorials' texts (from FIRST_TEXT on) into ../../texts/zh.json.

The screens move a tutorial on by themselves, each at its own moments, and some of them wait for a certain step of a
certain stage. So the number and order of the steps matter; TutorialJourneys and FeatureTutorialJourneys play them.
"""
import re

from rows import TABLES, text as line

TEXTS = TABLES.parent / 'texts/zh.json'
FIRST_TEXT, LAST_TEXT = 78000, 78999
LINE_LENGTH, MOST_LINES = 20, 3  # Of the story box.

# How far a control moves down for each 100 units that the stage is higher than 960.
TOP, CENTRED, CITY, HERO_SCREEN, BOTTOM = 0, 50, 72, 81, 100


def box(x, y, w, h, follows):
    return {'x': x, 'y': y, 'yy': follows, 'w': w, 'h': h, 'r': 16}


def ring(x, y, r, follows):
    return {'x': x, 'y': y, 'yy': follows, 'r': r}


def menuRow(place):
    return {**box(55 + 99 * place, 906, 96, 104, BOTTOM), 'a': 0.4}  # The menu may dim the screen too.


def artifactTab(place):
    return box(80 + 100 * place, 112, 106, 58, CENTRED)


def menuColumn(place):
    return {**box(591, 806 - 99 * place, 94, 98, BOTTOM), 'a': 0.4}


GATE, SUMMONING = box(323, 385, 196, 236, CITY), box(559, 498, 126, 196, CITY)
MENU, HOME = ring(587, 907, 50, BOTTOM), ring(53, 903, 50, BOTTOM)
HEROES, QUESTS, DRAGONS, RELICS = (menuRow(place) for place in (0, 2, 3, 4))
ARENA, CARDS, TOWER, MINES = (menuColumn(place) for place in range(4))
FIRST_CHAPTER, ELITE_TAB = box(330, 541, 130, 170, CENTRED), box(242, 46, 156, 64, TOP)
START, FORMATION = box(517, 819, 200, 82, CENTRED), box(94, 744, 138, 64, CENTRED)
FORMATION_DONE, SEATS = box(320, 838, 218, 82, 84), box(320, 292, 600, 200, 16)
FIRST_DRAW, SECOND_DRAW = box(472, 290, 140, 56, TOP), box(472, 600, 140, 56, TOP)
DRAW_DONE, LEAVE_SUMMONING = box(430, 757, 136, 70, CENTRED), box(592, 43, 96, 72, TOP)
FIRST_HERO = box(171, 184, 300, 124, CENTRED)
WEAPON, EQUIP_ALL = box(350, 705, 98, 98, HERO_SCREEN), ring(350, 797, 50, HERO_SCREEN)
SKILLS_TAB, RAISE_SKILL = box(390, 914, 138, 68, HERO_SCREEN), box(560, 590, 80, 80, HERO_SCREEN)
STAR_BAR, LEAVE_HERO = box(160, 844, 236, 60, HERO_SCREEN), box(577, 422, 102, 72, HERO_SCREEN)
WEAR, GROW = box(478, 656, 238, 68, CENTRED), box(215, 564, 148, 68, CENTRED)
RESULT = {'x': 320, 'y': 690, 'yy': CENTRED}  # The hand alone: a tap anywhere closes it.
YES = box(245, 564, 136, 68, CENTRED)
FIRST_QUEST, REWARD_DONE = box(315, 215, 560, 124, CENTRED), box(320, 540, 146, 70, CENTRED)
LEAVE_QUESTS = ring(597, 150, 36, CENTRED)
CARD_BUTTON = box(320, 766, 224, 94, CENTRED)
RESERVE, DRAGON_BUTTON = box(76, 835, 104, 120, BOTTOM), ring(570, 835, 62, BOTTOM)

# Speakers: the unit, and its name where it is no hero.
SPRITE, BLOWER, LADY = ('W995', '灯灵小满'), ('W106', '吹灯人'), ('W102', '芦花夫人')
ME, REED, SWALLOW, DOCTOR = ('user', None), ('A001', None), ('A003', None), ('A006', None)
SWORDSMAN, GRANNY, KEEPER = ('A013', None), ('A020', None), ('A022', None)
OPPOSITE = {BLOWER, LADY, ME}  # They answer from the right.

texts = {}


def text(words):
    return texts.setdefault(words, FIRST_TEXT + len(texts))


def inLines(words):
    """Lines end with a clause; left to itself the box would begin one with a full stop."""
    def fits(part):
        return len(re.sub(r'[][{}]', '', part)) < LINE_LENGTH

    lines = ['']
    for clause in re.findall(r'[^，。！？：…]+[，。！？：…]*', words):
        if not fits(lines[-1] + clause):
            lines.append('')
        lines[-1] += clause
    assert len(lines) <= MOST_LINES and all(map(fits, lines)), words
    return '\n'.join(lines)


def story(speaker, words, onRight):
    unit, name = speaker
    record = {'id': text(inLines(words)), 'sp': {'id': unit}}
    if name:
        record['name'] = text(name)
    if onRight:
        record['align'] = 1
    return record


def say(speaker, words, **keys):
    """Goes on at a tap anywhere."""
    return {'mask': {'free': 1, 'a': 0.4}, 'story': story(speaker, words, speaker in OPPOSITE), **keys}


def point(control, words=None, speaker=SPRITE, above=False, **keys):
    """Only the control takes a tap. The words stand clear of it, and the speaker on the other side."""
    step = {'mask': {key: value for key, value in control.items() if key != 'yy' or value}, **keys}
    if words:
        step['story'] = story(speaker, words, control['x'] < 320)
        height = control.get('h', 2 * control['r'])
        if above or control['y'] + height / 2 > 745:
            step['story'].update(y=control['y'] - height // 2 - 200, yy=control['yy'])
    return step


def show(control, words, speaker=SPRITE, **keys):
    """Lights something up that needs no tap now, and goes on at a tap anywhere."""
    step = point(control, words, speaker, **keys)
    step['mask'].update(free=1, hand=0)
    return step


def leave(control, words, speaker=SPRITE, **keys):
    """The last words of a lesson. The screen can be used meanwhile, so that a tap on the control counts."""
    return {'mask': {'free': 0, 'end': 8}, 'story': point(control, words, speaker, **keys)['story']}


def pointAtUnit(unit, team, words, speaker=SPRITE, **keys):
    return {'mask': {'wr': {'id': unit, 'team': team}}, 'story': story(speaker, words, team == 1), **keys}


def idle(**keys):
    """Shows nothing, until a screen moves it on."""
    return {'mask': {'free': 0}, **keys}


def toStage(words, speaker=SPRITE):
    """From the city, from the map or, after a defeat, from the stage itself."""
    return [point(GATE, words, speaker), point(FIRST_CHAPTER, skip='PanelPVECombat')]


def fight(words, speaker=SPRITE):
    """The battle ends the tutorial; the next stage begins behind its result."""
    return [point(START, words, speaker), idle()]


def draw(button, words, greeting, newcomer):
    return [point(button, words), idle(), point(DRAW_DONE, greeting, newcomer), point(LEAVE_SUMMONING)]


def toLeader(words, speaker=SPRITE, **keys):
    return [point(MENU, words, speaker, **keys), point(HEROES, **keys), point(FIRST_HERO, **keys)]


def leaveHero(words=None, speaker=SPRITE):
    return [point(LEAVE_HERO, words, speaker), point(HOME)]


def claimQuest(opening, speaker, atMenu, atQuest):
    return [say(speaker, opening), point(HOME, skip='-PanelPVECombat'), point(MENU, atMenu), point(QUESTS),
            point(FIRST_QUEST, atQuest), point(REWARD_DONE, skip='-PanelReward'), point(LEAVE_QUESTS)]


def swap(words):
    """The press on the reserve ends the first step, its drop the second."""
    press = point(RESERVE, words)
    press['mask'].update(swap='user', hand=0)
    press['story'].update(y=230, yy=CENTRED)  # Above the heroes, clear of the arrow.
    arrow = {key: RESERVE[key] for key in ('x', 'y', 'yy')}
    return [press, {'mask': {**arrow, 'swap': 'user', 'hand': 0}}]


def slash(speaker, words):
    """The first stroke ends it."""
    return {'mask': {'free': 0}, 'story': story(speaker, words, onRight=False)}


def darkness(speaker, words, seconds):
    return {'mask': {'free': 0, 'a': 0.95, 'end': seconds}, 'story': story(speaker, words, onRight=False)}


ON_VICTORY = -1

OPENING = [
    [],  # The first battle.
    [say(SPRITE, '醒啦？我叫小满，是母灯最后一点火星，昨晚掉进了你的灯里。别晃，我晕。'),
     say(ME, '铁心师傅他们都被那阵风吹散了……我得把母灯重新点起来。'),
     point(SUMMONING, '就凭你一个？先去[招贤]挂一盏灯笼。天越黑，肯循着光来的人越靠得住。'),
     *draw(FIRST_DRAW, '头一盏灯笼，烛婆婆不收钱。', '我叫阿芦，会摆渡，会吹笛子。河上出事了，你们也是去那儿的吧？', REED)],
    [*toStage('吹灯人是顺着暮河走的。出[城门]，我们从芦苇渡找起。', REED), *fight('岸上爬满了泥娃子。把灯提稳，上！')],
    [*toLeader('泥娃子掉了一地好材料。你那件家伙也该换换了，打开[菜单]。'),
     point(WEAPON, '有绿箭头，就是材料够了。先做一件[兵器]。'), idle(), point(WEAR),
     *leaveHero('趁手多了。桥头那边还有动静，我们回去。', ME)],
    [*toStage('桥上摆了三十双鞋，一个人也没有。去看看？', REED), *fight('别低头看鞋，看水里。')],
    [*toLeader('刚才那一下，你是闭着眼打的吧？来，我教你[技能]。'),
     point(SKILLS_TAB), point(RAISE_SKILL, '花一点[技能点]，绝技就强一分。技能点过一会儿会自己长回来。'),
     say(SPRITE, '记住，技能的等级高不过英雄自己。人长一级，本事才能长一级。'), *leaveHero()],
    [*toStage('听，芦苇在喊口令。我从小在渡口长大，它们以前只会沙沙响。', REED),
     *fight('这一关有[首领]。一个人都不倒下，就能拿到三颗星。')],
    [point(HOME, '芦苇兵招了：前头还有一大群。两个人不够，回城再请一位。'),
     point(SUMMONING, '这回挂一盏大的。'),
     *draw(SECOND_DRAW, '[重金招贤]请来的都是好手。这一次也算婆婆的。', '燕十七，裁缝。夜这么长，我来给它剪短些。', SWALLOW)],
    [*toStage('铺子里的灯全被蛾子啃了，害我缝错三只袖子。带路。', SWALLOW), *fight('它们是冲着我来的！快，挡住它们！')],
    claimQuest('街坊们看见河边有光，都从门缝里往外瞧呢。他们给你留了东西。', SPRITE,
               '大家的托付和谢礼，都记在[委托]里。', '队伍到了五级，这份是你的。'),
    [point(MENU, '你的灯，好像比昨天亮了一点。打开[菜单]看看。', skip=1),
     point(HEROES, '你的灯座底下压着一叠[灯纸]，是铁心师傅的字，写的全是你的名字。'), point(FIRST_HERO),
     point(STAR_BAR, '灯纸攒够就能[升星]。星越多，每升一级长的本事越多。'), point(GROW), point(RESULT),
     *leaveHero('第一颗星……师傅早就替我备好了。', ME)],
    [*toStage('渡口有条船，撑篙的不是我爹。我想去问问他，船是哪儿来的。', REED), *fight('他要是问你穿多大的鞋，千万别答。')],
    claimQuest('不是爹的船，是条药船。舱里还捆着一位大夫，吐得说不出话。', REED,
               '救了人，[委托]里准有回音。', '谢礼是大夫的灯纸！他想跟我们走。'),
    [point(MENU, '大夫缓过来了，在等你的回话。打开[菜单]。', skip=1), idle(),
     point(HEROES, '不挂灯笼也能请到人：[灯纸]够数，就能直接招募。'), point(FIRST_HERO), point(YES), idle(),
     point(HOME, '在下白汀。诊金以后再说，只求接下来走旱路。', DOCTOR)],
    [*toStage('捆我的是位白头发的夫人。她说，有人答应还她一个人，只要她守住渡口。', DOCTOR),
     point(FORMATION, '现在有四个人了。开打之前，先看看[布阵]。'),
     show(SEATS, '[前排]先上场，[后排]是替补。点下面的头像，就能换人。'), point(FORMATION_DONE), idle(), idle()],
    [say(LADY, '他说灯一灭，走了的人就认不得路，只好回来……原来是骗我的。他往上游去了。'),
     *toLeader('上游更难走。这一路攒的材料，够你从头到脚换一身了。'),
     point(EQUIP_ALL, '[一键制作]，能做的全给你穿上。')],
    [*toLeader('八件装备都齐了，还差最后一步。打开[菜单]。', skip='PanelRoleInfo'),
     point(EQUIP_ALL, '八件齐全就能[进阶]：装备化进身子里，还能学会新技能。'), point(GROW), point(RESULT),
     *leaveHero()],
    [say(GRANNY, '昨天还是个学徒，今天街坊们都管你叫守灯人了。拿着灯，别拿着架子。'),
     say(SPRITE, '我会的都教完啦。往后打不过，就回来招贤、做装备、练技能。'),
     say(ME, '走吧。天亮之前，把母灯点回去。')],
]

BATTLES = {
    'CGUIDE': [
        [[3, say(SWORDSMAN, '河里的东西全上岸了。小学徒，跟紧我，钟楼上见。')],
         [3, say(ME, '母灯三百年没灭过，不能灭在我值夜的这一晚！')]],
        [[4, say(BLOWER, '亮了三百年，它不累么？我只是来让它歇一歇。')],
         [4, say(KEEPER, '别听他的！护住灯芯，一步也不许退！')],
         [15, say(BLOWER, '好身手。可惜，刀剑拦不住一口气。{呼——}')],
         [15, darkness(ME, '灯……灭了。等等，有一点火星，落进我的灯里了……', 4)]]],
    'CGUIDE_RAGE_1': [[pointAtUnit('key', 2, '这棵松树发狂了！[点它]，别让它冲上钟楼！', SWORDSMAN, key='W025')]],
    'CGUIDE_RAGE_2': [[slash(SWORDSMAN, '就是现在，[来回划]，越快越好！')]],
    'C0001': [[[4, say(SPRITE, '大家会自己出手。你只管盯着头顶：谁亮起“绝”字，点谁，就能放[绝技]。')]],
              [[ON_VICTORY, say(REED, '它们不是坏，是怕黑，见了灯就想抱住。')]]],
    'C0001_SUPER_1': [[pointAtUnit('key', 1, '亮了亮了！[点一下]你自己！', key='user')]],
    'C0001_SUPER_2': [[say(SPRITE, '好亮！打人和挨打都会攒劲，攒满了就能再来一次。')]],
    'C1003_SUPER_1': [[pointAtUnit('key', 1, '我的笛声能给大家[疗伤]，点我！', REED, key='A001')]],
    'C1006': [[], [], [[4, say(LADY, '把灯放下。我等的人怕亮，有光，他就不回来了。')]]],
    'C1006_SWAP_1': [swap('替补准备好了！按住头像，[拖到]要换下的人身上。')],
    'C1006_SWAP_2': [[say(SPRITE, '刚上场的人劲头最足，换下去的也能喘口气。')]],
    'C1007_RAGE_1': [[pointAtUnit('key', 2, '老田螺[发狂]了，和钟楼那棵松树一样！快点它！', key='W007')]],
    'C1007_RAGE_2': [[slash(SPRITE, '[来回划]！划得越多，伤得越重。')]],
    'C1007_RAGE_3': [[say(SPRITE, '漂亮！收拾了发狂的家伙，全队都会跟着来劲。')]],
    'C1008_DRAGON_1': [[point(DRAGON_BUTTON, '跟着河灯回来的，还有暮河里的[龙]。点它，请它帮忙！', key='D01')]],
    'C0009': [[[3, say(SPRITE, '前头分了岔！我照出大家的[灯影]，两条路一起打。')]]],
    'C1010_DRAGON_1': [[point(DRAGON_BUTTON, '窑火里有条[龙]醒了，它肯帮我们一回。快请它！', key='D02')]],
    'C1010_DRAGON_2': [[say(SPRITE, '它又睡回去了。等走完冷窑坡，说不定它就肯跟着我们。', key='D02')]],
    'C1011_EXTRA_1': [[say(SWORDSMAN, '那阵风把我吹出去二十里。小学徒，长进不小，算我一个。')]],
    'C1011_EXTRA_2': [[say(ME, '聂大哥！铁心师傅呢？你见到他了吗？')]],
    'C1011_EXTRA_3': [[say(SWORDSMAN, '山那边夜夜有钟声，准是他。我先去探路，后会有期。')]],
    'C1013_SWAP_3': [[say(SPRITE, '当心，罐子里头还藏着一个！')]],
    'C1013_SWAP_4': [[say(SWALLOW, '换了件衣裳而已。扣子还是那几颗。')]],
}

# Each is one row of steps. None asks for a tap that costs what the player may lack.
FEATURES = {
    'ADVANCED': [
        point(ELITE_TAB, '地图多了[精英]这一页。翻过去看看。', skip='-PanelPVE'),
        say(REED, '走过的路上，又有东西聚起来了，比上回凶得多。'),
        say(SPRITE, '地图上的[精英]关更费体力，每天次数也有限，可是会掉英雄的[灯纸]。')],
    'SUMMON': [say(GRANNY, '免费的灯笼过些时候就有一盏，别忘了来[招贤]。')],
    'PVP': [
        point(ARENA, '提灯的不止你一个。大家搭了座[擂台]，比比谁的灯亮。', SWALLOW),
        show(box(320, 563, 590, 344, CENTRED), '赢了名次比你高的，他的位子就归你。', SWALLOW),
        leave(box(134, 281, 180, 66, CENTRED), '别人也会找上门。摆好[防守阵容]，每天按名次领赏。', SWALLOW)],
    'UNIVERSE': [
        point(CARDS, '茶馆里支起了牌桌。去[翻三牌]试试手气？'),
        point(CARD_BUTTON, '每天都有几把不要钱。'),
        point(box(320, 525, 204, 150, CENTRED), '三张凑得越齐，彩头越大。不中意的，点一下就能[换]。'),
        point(CARD_BUTTON, '见好就收！'), point(REWARD_DONE, skip='-PanelReward'),
        say(SPRITE, '每一把都算[积分]，排在前头的另有奖赏。')],
    'DRAGON': [
        point(DRAGONS, '暮河里跟来的那条[龙]，好像饿了。去看看它。', REED),
        point(box(467, 305, 304, 96, 30), '每条龙都护着一类英雄，本事全在[龙鳞]里。挑一片看看。', REED),
        show(box(320, 735, 620, 236, 70), '先[唤醒]，再喂饱，龙鳞就能升级。打起来的时候，它还会赶来帮忙。', REED)],
    'HELL': [
        point(TOWER, '母灯一灭，城外冒出来一座塔，高得看不见顶。', DOCTOR),
        point(box(320, 420, 260, 320, CENTRED), '一层一层往上走，宝箱和怪物都不少。', DOCTOR),
        say(DOCTOR, '丑话说在前头：塔里受的伤，我治不了，倒下的人也起不来。'),
        say(SPRITE, '走不动了就[重新来过]。捡到的东西，拿去[幽冥当铺]换。')],
    'GRAVE': [
        point(MINES, '后山的[古墓矿道]通了，里头有的是银钱。', SWALLOW),
        show(box(156, 546, 260, 146, CENTRED), '这一边，是去[劫]别人的矿。当然，别人也这么惦记你。', SWALLOW),
        point(box(484, 414, 260, 146, CENTRED), '这一边，是自己[挖]。', SWALLOW),
        leave(box(320, 510, 520, 220, CENTRED), '挑个时长，派人守着。挖得越久，挣得越多，也越招贼。', SWALLOW)],
    'HORCRUX': [
        point(RELICS, '你一路捡回来的老物件，夜里在发光。那是[遗物]。', GRANNY),
        point(box(125, 790, 178, 72, CENTRED), '它们不挑主人，全队都沾光。', GRANNY),
        show(box(320, 660, 480, 170, CENTRED), '升级要看[机缘]。一回不成，机缘就攒下一分，满了准成。', GRANNY, above=True),
        point(ring(587, 123, 36, CENTRED)),
        leave(box(515, 790, 178, 72, CENTRED), '[洗练]能给它添些别的本事。不着急，日子长着呢。', GRANNY)],
    'GODWEAPON1': [
        point(box(320, 775, 164, 78, CENTRED), '用久了的东西会有灵性，那就是[神器]。头一件，让小满替你请。', GRANNY),
        point(artifactTab(3), '请来了。它住在[神器匣]里。', GRANNY),
        say(GRANNY, '神器只认有缘人。有缘的英雄一上阵，它就跟着出力。')],
    'GODWEAPON2': [
        point(artifactTab(4), '每件神器都有自己的心愿，记在[委托]里。', GRANNY),
        point(box(195, 200, 350, 118, CENTRED), '纸船想见的人，就在你队里呢。', GRANNY),
        point(REWARD_DONE, skip='-PanelReward')],
    'GODWEAPON3': [
        point(artifactTab(1), '神器也能[升星]。', GRANNY),
        point(box(521, 775, 164, 78, CENTRED), '请它的时候掉下来的[星砂]，正好够用。', GRANNY),
        say(GRANNY, '多替它们了却心愿，就能请来更多神器。')],
    'ACTIVITY': [
        point(box(470, 869, 180, 72, CENTRED), '庙会开张啦！[天天来坐]，天天有礼。'),
        point(REWARD_DONE, skip='-PanelReward'),
        say(SPRITE, '上头每块招牌都是一个摊子。亮着红点的，不是新摊子，就是有东西可领。')],
}

FIRST_BATTLE = {
    'name': '最后一个有灯的黄昏',
    'seed': 7,
    'line': [
        ['M07',
         [[{'id': unit, 'lv': 30, 'rank': 3} for unit in ('W003', 'W005', 'W004')], []],
         [[{'id': 'user', 'lv': 40, 'star': 3, 'rank': 6}, {'id': 'A013', 'lv': 40, 'star': 4, 'rank': 6},
           {'id': 'A022', 'lv': 40, 'star': 4, 'rank': 6}], [{'id': 'A017', 'lv': 40, 'star': 4, 'rank': 6}]]],
        ['M10',
         [[{'id': 'W106', 'lv': 36, 'rank': 4, 'boss': 4, 'mul': {'hp0': 4}},
           {'id': 'W025', 'lv': 32, 'rank': 3, 'mul': {'hp0': 1.1}, 'add': {'dp0': 3000, 'dp1': 3000},
            'buffs': {'rage': {'t': 180, 'vl': [200, 300]}}}], []]]],
}


def writeTable():
    def steps(entries):
        return '[' + ','.join(f'\n            {line(entry)}' for entry in entries) + ('\n        ]' if entries else ']')

    groups = [f'    "{name}": [\n' + ',\n'.join(f'        {steps(part)}' for part in parts) + '\n    ]'
              for name, parts in {'A': OPENING, **BATTLES, **{name: [row] for name, row in FEATURES.items()}}.items()]
    groups.append(f'    "data": {{\n        "CGUIDE": {line(FIRST_BATTLE)}\n    }}')
    (TABLES / 'guide.json').write_text('{\n' + ',\n'.join(groups) + '\n}\n', encoding='utf-8')


def writeTexts():
    def number(row):
        found = re.match(r'\s*"(\d+)":', row)
        return int(found[1]) if found else 0

    rows = [row for row in TEXTS.read_text(encoding='utf-8').splitlines() if not FIRST_TEXT <= number(row) <= LAST_TEXT]
    place = next(index for index, row in enumerate(rows) if number(row) > LAST_TEXT)
    rows[place:place] = [f'    "{id}": {line(words)},' for words, id in texts.items()]
    TEXTS.write_text('\n'.join(rows) + '\n', encoding='utf-8')


writeTable()
writeTexts()
