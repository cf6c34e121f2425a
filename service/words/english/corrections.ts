/*
 * Turns hand-written word lists, kept as template strings, into lookup tables for short
 * explanations and Chinese words that suit a child. All parsing happens once, while the module
 * loads, and afterwards the exported tables are simply read. Two of the lists pass through the
 * same line parser and become maps from a word to its list of meanings; the third is split at
 * commas and becomes a map from a word with its kind to a single Chinese word. The strings are
 * constants, so each must stand above the statement that parses it. An entry that doesn't fit its
 * pattern throws during loading, so the import fails.
 */
import { addTo } from '@/lib/groups';

/**
 * The words between the others, which hold most sentences together, and sounds. Dictionaries explain
 * them as linguists do, or as elements and measures ("he" is helium).
 *
 * As in `MEANINGS`, a line holds the words, their kind, the Chinese word, and the meaning as one would
 * tell a child. A word that stands here has these meanings and no others.
 */
const LITTLE_WORDS = `
a,an det 一个 one; any one
the det 这个 this one, the one that we mean
this det 这个 the one here
that det 那个 the one over there
these det 这些 the ones here
those det 那些 the ones over there
i pron 我 the person who is speaking
me pron 我 the person who is speaking
my det 我的 belonging to me
mine pron 我的 the one that belongs to me
mine n 矿井 a deep hole where people dig for gold or coal
myself pron 我自己 me and nobody else
you pron 你 the person who is spoken to
your det 你的 belonging to you
yours pron 你的 the one that belongs to you
yourself pron 你自己 you and nobody else
he pron 他 that boy, man or male animal
him pron 他 that boy, man or male animal
his det 他的 belonging to him
himself pron 他自己 he and nobody else
she pron 她 that girl, woman or female animal
her det 她的 belonging to that girl or woman
her pron 她 that girl, woman or female animal
hers pron 她的 the one that belongs to her
herself pron 她自己 she and nobody else
it pron 它 that thing or animal
its det 它的 belonging to that thing or animal
itself pron 它自己 that thing or animal and no other
we pron 我们 you and I, or some others and I
us pron 我们 you and me, or some others and me
our det 我们的 belonging to us
ours pron 我们的 the one that belongs to us
ourselves pron 我们自己 we and nobody else
they pron 他们 those people, animals or things
them pron 他们 those people, animals or things
their det 他们的 belonging to them
theirs pron 他们的 the one that belongs to them
themselves pron 他们自己 they and nobody else
who pron 谁 which person
whose det 谁的 belonging to which person
what pron 什么 which thing
which pron 哪个 what one of several
where adv 哪里 in what place
when adv 什么时候 at what time
when conj 当……时 at the time that
why adv 为什么 for what reason
how adv 怎么 in what way
someone,somebody pron 有人 a person, but we don't say or know who
something pron 某个东西 a thing, but we don't say or know which
somewhere adv 某个地方 in a place, but we don't say or know where
anyone,anybody pron 任何人 any person at all
anything pron 任何东西 any thing at all
everyone,everybody pron 每个人 all the people
everything pron 一切 all the things
nobody pron 没有人 not one person
nothing pron 什么也没有 not one thing
none pron 没有一个 not one of them
other det 别的 not this one
another det 另一个 one more, or a different one
each det 每个 every one by itself
every det 每个 all of them, one after the other
both det 两个都 the one and the other
all det 所有的 every one, or the whole of it
some det 一些 a few, or a little of it
any det 任何的 one or some, no matter which
many det 许多 a large number of
much det 很多 a large amount of
more det 更多 a larger number or amount
most det 大多数 nearly all
few det 很少 not many
a few det 几个 a small number of
a lot,lots phr 很多 a large number or amount
enough det 足够的 as much as we need
only adv 只 no more than this, and no other
own adj 自己的 belonging to this person and nobody else
and conj 和 also; together with
or conj 或者 the one if not the other
but conj 但是 however; shows that something is different
because conj 因为 for the reason that
if conj 如果 only when this is so
than conj 比 used to compare: bigger than a mouse
while conj 当……时 during the time that
until,till conj 直到 up to the time that
since conj 自从 from that time on; because
unless conj 除非 only if this is not so
whether conj 是否 if it is so or not
whenever conj 每当 every time that
whatever pron 无论什么 any thing, no matter which
either det 任一个 the one or the other
neither det 两个都不 not the one and not the other
though,although conj 虽然 even if this is so
so adv 这么 very; as much as that
so conj 所以 and for that reason
as conj 像……一样 in the same way; to the same amount
of prep ……的 belonging to, or a part of
to prep 到 towards a place or a person
from prep 从 beginning at that place or time
in prep 在……里 with something all around
into prep 进入 from the outside to the inside
out adv 出去 away from the inside
on,upon prep 在……上 touching the top or the side of something
onto prep 到……上 to a place on top of something
off prep 离开 away from the place where it was; not on any more
at prep 在 in or near a place; when the clock says that time
by prep 在……旁边 next to; near
with prep 和……一起 together; having or using something
without prep 没有 not having or using something
for prep 为了 meant to help or to be given to somebody
about prep 关于 telling of something
about adv 大约 nearly that much
up adv 向上 to a higher place
down adv 向下 to a lower place
over prep 在……上方 above something, or across it
under prep 在……下面 lower than something; below it
below,beneath prep 在……下面 lower than something
above prep 在……上面 higher than something
behind prep 在……后面 at the back of something
except prep 除了 but not
between prep 在……之间 with one on this side and one on that side
among prep 在……中间 in the middle of many others
beside prep 在……旁边 next to something
near prep 在……附近 not far from something
through prep 穿过 in at one side and out at the other
across prep 横过 from one side to the other
along prep 沿着 from one end towards the other
around,round prep 围绕 in a circle, or on every side of something
round adj 圆的 with the shape of a ball or a ring
against prep 靠着 touching something, or not on its side
towards,toward prep 朝 in the direction of something
past prep 经过 up to something and on to its other side
past n 过去 the time before now
before prep 在……之前 earlier than
after prep 在……之后 later than; behind
during prep 在……期间 while something goes on
inside prep 在……里面 in something
outside prep 在……外面 not in something, but near it
be,am,is,are v 是 to be somebody or something, or to be in a place
was,were,been v 是 “is” or “are”, when we speak of the past
have,has v 有 to own or hold something
had v 有 “have”, when we speak of the past
do,does v 做 to work at something or make it happen
did,done v 做 “do”, when we speak of the past
can v 能 to be able to, or to be allowed to
can n 罐头 a tin in which food is sold
could v 能 “can”, when we speak of the past or only imagine it
will v 会 shows what is going to happen
would v 会 “will”, when we only imagine it or ask politely
shall v 将 shows what is going to happen
should v 应该 shows what is the right thing to do
may v 可以 to be allowed to; perhaps it will be so
may n 五月 the fifth month of the year
might v 可能 perhaps it will be so
must v 必须 to have to, with no way around it
like v 喜欢 to find somebody or something nice
like prep 像 in the same way as; it looks, sounds, feels or is nearly the same
let v 让 to say yes to what somebody wants to do
not adv 不 the opposite is true
no int 不 the answer when something isn't true or you don't want it
no det 没有 not any
yes int 是的 the answer when something is true or you want it
please int 请 a friendly word when you ask for something
thank you,thanks int 谢谢 what you say when somebody is kind to you
hello,hi int 你好 what you say when you meet somebody
goodbye,good-bye,bye,bye-bye int 再见 what you say when you leave
good morning int 早上好 what you say when you meet somebody in the morning
good night,goodnight int 晚安 what you say before you go to sleep
sorry int 对不起 what you say when you have done something wrong
oh int 哦 what you say when you are surprised
hey int 嘿 what you shout so that somebody looks at you
shh,sh int 嘘 what you say when somebody should be quiet
ouch int 哎哟 what you say when something hurts
oops int 哎呀 what you say when you have made a small mistake
wow,ooh int 哇 what you say when something is wonderful
hooray,hurray int 好哇 what you shout when you are very happy
woof int 汪汪 the sound of a dog
baa int 咩咩 the sound of a sheep
oink int 哼哼 the sound of a pig
yum int 好吃 what you say when something tastes good
uh-oh int 哎呀 what you say when something has gone wrong
once upon a time phr 从前 long, long ago; so begin many stories
here adv 这里 in this place
there adv 那里 in that place
now adv 现在 at this time
then adv 然后 after that; at that time
again adv 再 one more time
always adv 总是 every time
never adv 从不 at no time
ever adv 曾经 at any time
once adv 一次 one time; long ago
twice adv 两次 two times
soon adv 很快 in a short time
too adv 也 also; more than is good
also adv 也 as well
very adv 很 more than usual
just adv 刚刚 a moment ago; only
still adv 仍然 now as before
still adj 静止的 not moving
yet adv 还 until now
away adv 离开 to another place, not here
together adv 一起 with each other
maybe,perhaps adv 也许 it can be so or not
even adv 甚至 shows that something is surprising
zero num 零 the number before one; nothing at all
one num 一 the number 1
two num 二 the number 2
three num 三 the number 3
four num 四 the number 4
five num 五 the number 5
six num 六 the number 6
seven num 七 the number 7
eight num 八 the number 8
nine num 九 the number 9
ten num 十 the number 10
eleven num 十一 the number 11
twelve num 十二 the number 12
thirteen num 十三 the number 13
fourteen num 十四 the number 14
fifteen num 十五 the number 15
sixteen num 十六 the number 16
seventeen num 十七 the number 17
eighteen num 十八 the number 18
nineteen num 十九 the number 19
twenty num 二十 the number 20
thirty num 三十 the number 30
forty num 四十 the number 40
fifty num 五十 the number 50
sixty num 六十 the number 60
seventy num 七十 the number 70
eighty num 八十 the number 80
ninety num 九十 the number 90
hundred num 一百 the number 100; ten times ten
thousand num 一千 the number 1,000; ten times a hundred
first adj 第一 before all the others
second adj 第二 the next one after the first
second n 秒 a very short time; a minute has sixty of them
third adj 第三 the next one after the second
don't v 不要 do not
doesn't v 不 does not
didn't v 没有 did not
can't,cannot v 不能 is not able to, or is not allowed to
couldn't v 不能 could not
won't v 不会 will not
wouldn't v 不会 would not
shouldn't v 不应该 should not
mustn't v 不可以 must not; is not allowed to
isn't,aren't v 不是 is not, are not
wasn't,weren't v 不是 was not, were not
hasn't,haven't,hadn't v 没有 has not, have not, had not
i'm v 我是 I am
you're v 你是 you are
he's v 他是 he is, or he has
she's v 她是 she is, or she has
it's v 它是 it is, or it has
we're v 我们是 we are
they're v 他们是 they are
that's v 那是 that is
there's v 有 there is
what's v 什么是 what is
where's v 在哪里 where is
who's v 谁是 who is
i'll v 我会 I will
we'll v 我们会 we will
you'll v 你会 you will
i've v 我有 I have
let's v 让我们 let us; come, we will do it together

achoo,atchoo int 阿嚏 the sound of a sneeze
ah,aah int 啊 what you say when something is nice or becomes clear
aha int 啊哈 what you say when you have found something out
argh,aargh int 啊 what you shout when you are angry or afraid
bam,wham int 砰 the sound of a hard hit
boo int 嘘 what you shout to frighten somebody
boom int 轰隆 the loud, deep sound of thunder or a drum
boom v 轰隆响 to make a loud, deep sound
bravo int 太棒了 what you shout when somebody has done something very well
brr int 好冷 what you say when you are cold
choo-choo int 呜呜 the sound of a train
eek int 呀 what you shout when something frightens you
ew,yuck int 恶心 what you say when something is nasty
gosh,gee int 天哪 what you say when you are surprised
grr int 呜噜 the sound of an angry dog or bear
ha,ha-ha int 哈哈 the sound of laughing
hmm,um int 嗯 what you say while you think
ho,ho-ho-ho int 嗬 the sound of a deep laugh
huh int 嗯？ what you say when you haven't understood
knock-knock int 咚咚 the sound of somebody at the door
mmm int 嗯 what you say when something tastes good
ow int 哎哟 what you say when something hurts
phew int 呼 what you say when you are glad that something is over
poof int 噗 the sound when something is suddenly gone
psst int 嘘 what you whisper so that somebody listens
ribbit int 呱呱 the sound of a frog
ta-da int 当当 what you say when you show something wonderful
tick-tock int 滴答 the sound of a clock
ugh int 啊 what you say when something is nasty or hard to do
vroom int 呜 the sound of an engine
whee int 哟嗬 what you shout when you have fun, as on a slide
whoa int 哇 what you say when you are surprised, or to stop a horse
whoops int 哎呀 what you say when you have made a small mistake
whoosh int 嗖 the sound of something that moves fast
yay,yippee int 好耶 what you shout when you are happy
yikes int 哎呀 what you say when something frightens you
zap int 嗞 the sound of lightning or magic
zzz int 呼噜 the sound of somebody asleep`;

/**
 * What words mean in picture books, where the English dictionary begins with something else: a queen
 * is a bee there, and a turtle a sweater. A line takes the place of all that the dictionary has for
 * the word as this kind.
 */
const MEANINGS = `
alligator n 短吻鳄 a big animal like a crocodile, with a wide mouth
ass n 驴 an animal like a small horse with long ears; a donkey
ball n 球 a round thing to throw, kick or roll
ball n 舞会 a big party where people dance
banana n 香蕉 a long, yellow fruit with a thick skin
band n 乐队 people who play music together
band n 带子 a strip that goes around something
bank n 岸 the land along a river
bank n 银行 a place where people keep their money
barber n 理发师 a person who cuts men's hair
bark n 狗叫声 the sound of a dog
bark n 树皮 the hard skin of a tree
bark v 吠 to make the sound of a dog
barrel n 桶 a big, round container made of wood
bat n 蝙蝠 an animal like a mouse with wings, which flies at night
bat n 球棒 a stick to hit a ball with
bath n 洗澡 a wash of the whole body in a tub full of water
batter n 面糊 flour, eggs and milk stirred together, to bake or fry
battery n 电池 what gives power to a toy or a torch
beak n 鸟嘴 the hard mouth of a bird
beam n 光束 a line of light, as from a torch or the sun
beam n 横梁 a long, thick piece of wood that holds up a roof
beam v 眉开眼笑 to smile very happily
beat v 打 to hit again and again, as a drum
beat v 打败 to win against somebody
beat v 跳动 to move as the heart does
beaver n 河狸 an animal with a flat tail that builds dams of wood
belt n 腰带 a strip that you wear around your waist
bike n 自行车 a thing with two wheels that you ride with your feet
bill n 鸟嘴 the hard mouth of a bird
bill n 账单 a paper that says how much you have to pay
birdie n 小鸟 a child's word for bird
birthday n 生日 the day on which you were born, each year
biscuit n 饼干 a small, flat, hard cake
blow v 吹 to let air out of your mouth, or to move as the wind does
bored adj 无聊的 with nothing nice to do
bow n 蝴蝶结 a knot with two loops, as on a shoe or a present
bow n 弓 a bent piece of wood with a string, which shoots arrows
bow v 鞠躬 to bend your head or body forward, to be polite
break v 打破 to make something go to pieces
break n 休息 a short time in which you stop working
bug n 虫子 a small insect
building n 大楼 a house or another thing with walls and a roof
bulb n 灯泡 the glass part of a lamp that gives light
butcher n 肉店老板 a person who sells meat
cabin n 小木屋 a small house made of wood
cake n 蛋糕 a sweet food that is baked, as for a birthday
canary n 金丝雀 a small yellow bird that sings
cape n 披风 a coat without sleeves that hangs from the shoulders
captain n 船长 the person who leads a ship or a team
carousel,merry-go-round n 旋转木马 wooden horses at a fair that go round and round
cartwheel n 侧手翻 a turn sideways on your hands, with the legs in the air
catch v 抓住 to get hold of something that moves
cereal n 麦片 what many people eat with milk in the morning
charm n 护身符 a thing that is said to bring luck
charm v 迷住 to please somebody very much
chat v 聊天 to talk in a friendly way
cheer n 欢呼 a happy shout
cheer v 欢呼 to shout because you are happy
cherry n 樱桃 a small, round, red fruit with a stone
chest n 胸 the front of the body, between the neck and the tummy
chest n 箱子 a big, strong box with a lid
chicken n 鸡 a farm bird that lays eggs
chip n 薯条 a long piece of fried potato
chocolate n 巧克力 a sweet, brown food
christmas n 圣诞节 the feast on December 25, with a tree and presents
circus n 马戏团 a show with clowns and acrobats in a big tent
clap v 拍手 to hit your hands together
clever adj 聪明的 quick to understand and learn
clog n 木屐 a wooden shoe
close v 关 to shut, as a door or your eyes
close adj 近的 not far away
close adv 近 near
clover n 三叶草 a small plant, mostly with three leaves
coach n 马车 a big carriage that horses pull
coach n 教练 somebody who trains a team
coat n 外套 what you wear over other clothes when it is cold
coat n 皮毛 the hair of an animal
cobbler n 鞋匠 a person who mends shoes
cock n 公鸡 a male chicken
colour,color n 颜色 what makes a thing red, green or blue
conductor n 指挥 the person who leads an orchestra
conductor n 售票员 the person who checks the tickets on a train
corn n 玉米 a tall plant with yellow grains, which are eaten
cosy,cozy adj 舒适的 warm and comfortable
cot,crib n 婴儿床 a small bed with high sides for a baby
court n 宫廷 the people around a king or queen
court n 球场 a place to play tennis or basketball
crane n 起重机 a tall machine that lifts heavy things
crane n 鹤 a tall bird with long legs that stands in water
crest n 羽冠 the feathers that stand up on the head of a bird
croak v 呱呱叫 to make the sound of a frog
cross v 穿过 to go from one side to the other
cross adj 生气的 angry
cross n 十字 two lines that meet in the middle
crown n 王冠 the golden ring that a king or queen wears on the head
crunchy adj 脆脆的 making a noise when you bite it
crush v 压碎 to press something until it breaks
cry v 哭 to have tears in your eyes, because you are sad or hurt
cry v 喊 to shout
cry n 叫喊 a shout
curious adj 好奇的 wanting to know or learn
cushion n 垫子 a soft thing to sit on or lean against
dart n 飞镖 a small arrow that you throw
dart v 猛冲 to move suddenly and very fast
den n 兽穴 the place where a wild animal lives
desert n 沙漠 a dry place with much sand and hardly any plants
dive v 潜水 to go down into the water, head first
diver n 潜水员 a person who swims deep under water
dock n 码头 a place where ships stop
doodle v 乱画 to draw for fun, without a plan
dragon n 龙 a big animal in stories, with wings and fire in its mouth
draw v 画 to make a picture with a pencil
drift v 漂 to be carried along by water or wind
drill v 钻 to make a hole with a tool that turns
drill n 钻 a tool that turns and makes holes
duckling n 小鸭子 a young duck
dull adj 沉闷的 not interesting
dull adj 阴沉的 not bright, as a day without sun
dummy n 安慰奶嘴 what a baby sucks to be calm
dungarees,overalls n 背带裤 trousers with a top part that goes over the chest
dwarf n 小矮人 a very small man in stories
earth n 地球 the world on which we live
earth n 泥土 the ground in which plants grow
easter n 复活节 a feast in spring, with colored eggs
eel n 鳗鱼 a long fish that looks like a snake
emperor n 皇帝 a man who rules many countries
fair adj 公平的 the same for everybody
fall v 落下 to go down to the ground
fall n 秋天 the time of the year when the leaves come down; autumn
favourite adj 最喜欢的 liked more than all others
female adj 雌性的 being a girl, a woman, or an animal that can be a mother
fig n 无花果 a soft, sweet fruit full of small seeds
fireman n 消防员 a person who puts out fires
flap v 扑打 to move up and down as wings do
flipper n 鳍状肢 the flat arm of a seal or penguin, used to swim
fries n 薯条 long pieces of fried potato
fringe n 刘海 hair that is cut straight above the eyes
frisbee n 飞盘 a flat, round thing to throw and catch
fudge n 软糖 a soft, sweet food made of sugar, butter and milk
fur n 毛 the soft, thick hair of an animal
gallop v 飞奔 to run as a fast horse does
ghost n 鬼 a dead person who comes back in stories
glass n 玻璃 what windows are made of
glass n 玻璃杯 what you drink water or juice from
globe n 地球仪 a ball with a map of the world on it
glove n 手套 what you wear on your hand, with a place for each finger
glue n 胶水 what makes things stick together
glue v 粘 to make things stick together
gnome n 小矮人 a very small old man in stories, who lives in the ground
goggles n 护目镜 big glasses that keep water or dust out of your eyes
goods n 货物 things that are sold or carried
grey adj 灰色的 of the color between black and white, as an elephant
greyhound n 灵缇犬 a thin dog that runs very fast
griffin n 狮鹫 an animal in stories, half lion and half eagle
grin v 咧嘴笑 to smile with your mouth wide open
groceries n 食品杂货 food and other things that you buy every week
groom n 新郎 a man on the day of his wedding
grow v 长大 to become bigger
grubby adj 脏兮兮的 rather dirty
gum n 口香糖 a sweet that you chew and don't swallow
hammer n 锤子 a tool to hit nails with
hammer v 锤打 to hit again and again with a hammer
hammock n 吊床 a net or cloth to lie in, which hangs between two trees
hard adj 硬的 not soft, as a stone
hard adj 难的 not easy
hard adv 努力地 with much strength or work
harvest n 收获 the time when the corn or fruit is brought in
hatch v 孵化 to come out of an egg
hatchet n 斧头 a small axe
hedgehog n 刺猬 a small animal with spines on its back
heel n 脚跟 the back part of the foot
hive n 蜂巢 the house of bees
hold v 拿着 to have in your hands or arms
home n 家 the place where you live
home adv 回家 to the place where you live
hood n 兜帽 the part of a coat that covers your head
hop v 蹦 to jump on one foot, or as a rabbit does
horn n 角 a hard, pointed part on the head of some animals
horn n 喇叭 a thing that makes a loud sound, as in a car
hose n 水管 a long, soft pipe for water
hot dog n 热狗 a sausage in a long bread roll
huff v 吹气 to blow out air hard
hunter n 猎人 a person who hunts animals
hut n 小屋 a small, simple house
iron n 铁 a hard, heavy metal
iron n 熨斗 a hot tool that makes clothes smooth
jam n 果酱 fruit that is boiled with sugar, to put on bread
jealous adj 嫉妒的 angry or sad because somebody else has what you want
jet n 喷气飞机 a very fast plane
jigsaw n 拼图 a picture in pieces that you put together
juggle v 玩杂耍 to throw several things up and catch them again and again
jumper n 毛衣 a warm piece of clothing that you pull over your head
jungle n 丛林 a thick forest in a hot country
key n 钥匙 what opens a lock
key n 琴键 one of the parts of a piano that you press
kid n 小孩 a child
kid n 小山羊 a young goat
kind adj 善良的 good and friendly to others
kind n 种类 a group of things that are alike
kite n 风筝 a toy on a long string, which flies in the wind
kiwi n 猕猴桃 a brown, hairy fruit that is green inside
kiwi n 几维鸟 a bird that cannot fly
knight n 骑士 a man in armor who fought on a horse long ago
knit v 编织 to make clothes out of wool with two long needles
lace n 鞋带 a string to tie a shoe
lap n 大腿 the place where a child sits when somebody holds it
last adj 最后的 after all the others
last adv 最后 after all the others
last n 最后 the end, or the one that comes after all others
lay v 放 to put something down carefully
lay v 下蛋 to make an egg, as a hen does
lazy adj 懒的 not wanting to work or move
lead n 牵绳 a rope to hold a dog
lead v 带领 to go in front and show others the way
left adj 左边的 on the side where most people don't hold the pencil
left adv 向左 to the left side
leopard n 豹子 a big wild cat with spots
letter n 信 a message on paper that you send to somebody
letter n 字母 one of the signs that we write words with, as A or B
lick v 舔 to touch with your tongue
lid n 盖子 the top of a pot or box, which you can take off
lie v 躺 to be flat on a bed or on the ground
lie v 说谎 to say something that isn't true
lie n 谎话 something that isn't true, though somebody says so
light n 光 what comes from the sun or a lamp, so that we can see
light adj 轻的 easy to lift; not heavy
light adj 明亮的 not dark
light v 点亮 to make a fire or a lamp burn
lime n 青柠 a sour, green fruit like a small lemon
limpet n 帽贝 a small sea animal with a shell, which sits on rocks
line n 线 a long, thin mark
line n 队 people who stand one behind another
litter n 垃圾 paper and other things that people have thrown on the ground
lobster n 龙虾 a sea animal with a hard shell and two big claws
lorry n 卡车 a big car that carries heavy things
lumberjack n 伐木工人 a person who cuts down trees
lute n 鲁特琴 an old instrument like a guitar
maiden n 少女 a girl or young woman, in old stories
mailbox n 信箱 the box in which you find your letters
male adj 雄性的 being a boy, a man, or an animal that can be a father
match n 火柴 a small stick that makes fire
match n 比赛 a game between two players or teams
match v 相配 to go well together
mean adj 刻薄的 not kind
mean v 意思是 to want to say
mew,meow,miaow v 喵喵叫 to make the sound of a cat
miller n 磨坊主 a person who makes flour in a mill
mole n 鼹鼠 a small animal that digs tunnels and hardly sees anything
monster n 怪物 a big, ugly and frightening creature in stories
mug n 杯子 a big cup with a handle
mum,mummy,mama n 妈妈 a child's word for mother
muzzle n 口鼻 the nose and mouth of a dog or horse
nail n 钉子 a thin, pointed piece of metal, to hold things together
nail n 指甲 the hard part at the end of a finger or toe
nanny n 保姆 a woman who looks after other people's children
nap n 小睡 a short sleep during the day
needle n 针 a thin, pointed thing to sew with
neighbour n 邻居 a person who lives next to you
net n 网 strings tied together with holes between them, to catch fish or a ball
nibble v 小口咬 to eat with very small bites
note n 便条 a few words on a piece of paper
note n 音符 one sound in music
notebook n 笔记本 a book with empty pages to write in
nutcracker n 胡桃夹子 a tool to open nuts
octopus n 章鱼 a sea animal with eight arms
odd adj 奇怪的 strange
orphan n 孤儿 a child whose parents are dead
otter n 水獭 an animal that swims well and eats fish
palm n 手掌 the inner side of the hand
palm n 棕榈树 a tall tree without branches in hot countries
pant v 喘气 to breathe fast, as after running
pants n 裤子 what you wear on your legs
park n 公园 a big garden for everybody, with grass and trees
park v 停车 to leave a car somewhere for a time
party n 聚会 people who meet to have fun, as on a birthday
patch n 补丁 a piece of cloth over a hole
patch n 一小块地 a small piece of ground, as for pumpkins
patient adj 耐心的 able to wait without being angry
patient n 病人 a person whom a doctor helps
peach n 桃子 a round, sweet fruit with soft skin
peacock n 孔雀 a male bird with a big, colorful tail
pen n 笔 a thing to write with, which holds ink
pen n 圈 a small place with a fence for animals
phoenix n 凤凰 a bird in stories that burns and lives again
pigtail n 辫子 hair that is tied together behind the ear
pilot n 飞行员 a person who flies a plane
pinwheel n 风车 a toy with paper wings that the wind turns
pip n 果核 a small seed in an apple or orange
pirate n 海盗 a person who robs ships at sea
pit n 坑 a deep hole in the ground
pitch v 搭 to put up a tent
pitch v 扔 to throw
pitcher n 水罐 a big jug for water or juice
plant n 植物 something that grows in the ground, as a flower or a tree
plant v 种 to put a plant or seed into the ground so that it grows
plate n 盘子 a flat, round thing that you eat from
point v 指 to show something with your finger
point n 尖 the sharp end of something
pony n 小马 a small horse
pool n 水池 a place full of water to swim in
popcorn n 爆米花 grains of corn that have burst open in the heat
port n 港口 a place where ships come in
porter n 搬运工 a person who carries other people's bags
post n 柱子 a thick piece of wood that stands in the ground
post n 邮件 letters and parcels
post v 寄 to send a letter
potty n 便盆 a small pot on which little children go to the toilet
pout v 噘嘴 to push out your lips, because you are angry or sad
present n 礼物 something that you give to somebody, as on a birthday
present v 赠送 to give something to somebody
pretty adj 漂亮的 nice to look at
pretty adv 相当 rather
puddle n 水坑 a little water on the ground after rain
pupil n 学生 a child who learns at a school
puzzle n 拼图 a game in which you have to find how things fit together
pyjama,pyjamas n 睡衣 what you wear in bed
quack n 鸭子叫 the sound of a duck
quack v 嘎嘎叫 to make the sound of a duck
queen n 女王 a woman who rules a country, or the wife of a king
queue n 队 people who wait one behind another
raccoon n 浣熊 an animal with a striped tail and dark fur around its eyes
race n 赛跑 a game to see who is the fastest
race v 赛跑 to run or drive as fast as you can
racket n 球拍 what you hit the ball with in tennis
ram n 公羊 a male sheep
rattle n 拨浪鼓 a baby's toy that makes a noise when you shake it
rattle v 嘎嘎作响 to make many short, hard sounds
recorder n 竖笛 a simple flute made of wood
rest n 休息 a time in which you do nothing, because you are tired
rest n 其余的 what is left
rest v 休息 to do nothing for a while, because you are tired
retriever n 寻回犬 a big, friendly dog that brings things back
ribbon n 丝带 a long, thin strip of cloth, as for the hair or a present
riddle n 谜语 a question that is hard to guess
right adj 对的 not wrong
right adj 右边的 on the side where most people hold the pencil
right adv 向右 to the right side
ring n 戒指 a small circle of gold or silver for the finger
ring n 环 a circle around something
ring v 响 to make the sound of a bell
rinse v 冲洗 to wash with clean water
roll v 滚 to move by turning over and over
roll n 小面包 a small, round bread
rose n 玫瑰 a flower that smells sweet and has thorns
row n 排 things or people side by side in a line
row v 划船 to move a boat with oars
ruff n 轮状皱领 a stiff, round collar of long ago
sailor n 水手 a person who works on a ship
sandbox n 沙坑 a place with sand where children play
scale n 鳞片 one of the small, hard pieces on the skin of a fish
scale n 秤 a thing that shows how heavy something is
scooter n 滑板车 a board on wheels that you push with one foot
seahorse,sea horse n 海马 a small fish with a head like a horse
seal n 海豹 an animal that swims in cold seas and rests on the shore
see v 看见 to notice with your eyes
set v 放 to put something somewhere
set v 落下 to go down, as the sun does in the evening
share v 分享 to let others have a part of something
shears n 大剪刀 big scissors, as for the wool of a sheep
shed n 棚子 a small house for tools or bikes
sheet n 床单 a big piece of cloth on a bed
sheet n 一张纸 a flat piece of paper
shell n 壳 the hard outside of a snail, an egg or a nut
shepherd n 牧羊人 a person who looks after sheep
show v 给……看 to let somebody see something
show n 表演 something that people watch, as in a theater
shy adj 害羞的 afraid to talk to people
skip v 蹦跳 to jump lightly from one foot to the other
sleek adj 光滑的 smooth and shining, as the coat of a cat
slide n 滑梯 a toy that you climb up and glide down
slide v 滑 to move smoothly over something
sling n 弹弓 a thing to throw small stones with
slot n 投币口 a narrow hole for a coin or a letter
slug n 蛞蝓 a small, soft animal like a snail without a shell
smack v 拍打 to hit with a flat hand
smoothie n 果昔 a thick drink made of fruit
sneaker n 运动鞋 a soft shoe for sports
snip v 剪 to cut with scissors, a little at a time
snowball n 雪球 snow pressed into a ball, to throw
soil n 土壤 the ground in which plants grow
sound n 声音 something that you can hear
sound v 听起来 to seem so when you hear it
sour adj 酸的 with the taste of a lemon
spade n 铲子 a tool to dig with
sparkler n 仙女棒 a stick that burns with many little stars
sparkly adj 闪亮的 shining with many small lights
spectacles n 眼镜 two pieces of glass in front of the eyes, to see better
spell n 咒语 words that do magic
spill v 洒 to let water or food run out by mistake
spinner n 纺纱工人 a person who makes thread
split v 劈开 to break into two parts
spot n 斑点 a small, round mark
spot n 地方 a place
spot v 看见 to see something that is hard to find
spring n 春天 the time of the year after winter
spring n 泉水 a place where water comes out of the ground
spring n 弹簧 a piece of metal that jumps back when you press it
spring v 跳 to jump suddenly
squelch v 咯吱响 to make the sound of wet mud
stable n 马厩 a house for horses
stall n 摊位 a table or small shop at a market
stamp n 邮票 a small piece of paper that you stick on a letter
stamp v 跺脚 to put your foot down hard
steep adj 陡的 going up or down very fast, as a high hill
step n 台阶 one of the flat places on which you go up to a door
step n 脚步 one move of a foot when you walk
step v 踩 to put your foot somewhere
stick n 棍子 a thin piece of wood from a tree
stick v 粘住 to hold fast, as with glue
stiff adj 僵硬的 hard to bend
sting v 蜇 to hurt as a bee does
stinger n 刺 the sharp part with which a bee stings
story n 故事 what happens to people or animals, told or written in a book
stretch v 伸懒腰 to make your arms and legs as long as you can
stuck adj 卡住的 not able to move or get away
surprise n 惊喜 something that you didn't expect
surprise v 使吃惊 to do something that somebody didn't expect
swallow n 燕子 a small bird with a tail like a fork
swallow v 咽 to let food or drink go down your throat
swing n 秋千 a seat on ropes that moves to and fro
swing v 摇摆 to move to and fro
tabby n 虎斑猫 a cat with stripes
table n 桌子 a piece of furniture with legs and a flat top
tail n 尾巴 the part at the back of an animal that can wag
tailor n 裁缝 a person who makes clothes
take v 拿 to get something into your hands
tame adj 驯服的 not wild, and not afraid of people
tank n 水箱 a big box for water, as for fish
tap n 水龙头 what you turn to get water
tap v 轻敲 to hit lightly
target n 靶子 what you try to hit
tart n 果馅饼 an open pie with fruit on it
tear v 撕破 to pull something to pieces, as paper
tear n 眼泪 a drop of water from your eye when you cry
teddy n 玩具熊 a soft toy bear
temper n 脾气 how easily somebody becomes angry
tender adj 温柔的 kind and gentle
terrier n 梗犬 a small, lively dog
tickle v 挠痒痒 to touch somebody lightly so that they laugh
tidy adj 整齐的 with everything in its place
tidy v 整理 to put everything in its place
tie n 领带 a long strip of cloth that men wear around the neck
tie v 系 to make a knot with a string or rope
tinker n 补锅匠 a man who went from place to place and mended pots
tiptoe v 踮着脚走 to walk on your toes, without a sound
today n 今天 this day
top n 顶部 the highest part of something
top n 陀螺 a toy that spins on its point
torch n 手电筒 a small lamp that you carry in your hand
torch n 火把 a stick with fire at one end
treasure n 宝藏 gold, jewels and other things worth a lot
treat n 好吃的东西 something special that you get because it is nice
treat v 对待 to be good or bad to somebody
troll n 巨怪 a big, ugly creature in stories, often under a bridge
trolley n 手推车 a cart that you push, as in a supermarket
trophy n 奖杯 a cup for the winner
trunk n 象鼻 the long nose of an elephant
trunk n 树干 the thick middle part of a tree, under the branches
trunk n 箱子 a big box for clothes, for a long journey
turtle n 乌龟 an animal with a hard shell that lives in water
twin n 双胞胎 one of two children who were born together
upset adj 难过的 sad or worried because something bad has happened
van n 面包车 a car with much room for things
wake v 醒来 to stop sleeping, or to stop somebody's sleep
wash v 洗 to make clean with water
wave n 海浪 a line of water that rises and moves along the sea
wave n 挥手 a sign with your hand, to say hello or goodbye
weave v 编织 to make cloth or baskets out of threads or strips
weaver n 织布工 a person who makes cloth
web n 蜘蛛网 the net in which a spider catches flies
whisk n 打蛋器 a tool to beat eggs with
wild adj 野生的 living in nature, not with people
wind n 风 air that moves
wind v 上发条 to turn a key until a toy or clock can go
wind v 蜿蜒 to go in bends, as a path or a river does
wind v 缠 to turn wool or thread around something
wizard n 巫师 a man in stories who can do magic
wound n 伤口 a place where the skin is cut or hurt
wrap v 包 to put paper or cloth all around something
yard n 院子 the piece of land around a house
young adj 年轻的 not old
yucky adj 恶心的 very nasty`;

/**
 * One explained sense of a word. `pos` holds the kind just as the line spells it, such as `n`,
 * `det` or `phr`; its type is a plain string, so the compiler doesn't notice a kind that is
 * spelled differently from the one a reader compares with. `zh` is a run of characters outside
 * ASCII without a plain space. `text` is the whole rest of the line, even where it gives two
 * explanations: for `once adv` it is "one time; long ago" as one string, with the semicolon left
 * in. The word itself isn't stored here, since it is the key of the map.
 */
export type ToldMeaning = { pos: string; zh: string; text: string };

/**
 * Reads one meaning per line, laid out as words, kind, Chinese word and explanation with single
 * spaces between them. Nothing is trimmed or changed to lower case, so lines must start at the
 * margin: a space before `ball` would become part of the key, and a lookup of "ball" would miss
 * it. A line that has no Chinese word, or has ASCII letters in it, doesn't match and stops the
 * reading with a TypeError, so that no half-filled map is ever returned.
 */
function readMeanings(lines: string): Map<string, ToldMeaning[]> {
  // The value is a list because a word may stand on several lines, even with the same kind. "Ball"
  // has two lines with `n`, one for the toy and one for the party, and "close" has lines as `v`,
  // `adj` and `adv`. The key is the word alone, so a reader who wants one kind has to look at
  // `pos` in the list.
  const meanings = new Map<string, ToldMeaning[]>();
  // The filter drops empty strings, which the pattern below could not match. There is one at the
  // start of each list, because the text begins with a line break right after the backtick, and
  // another at the blank line before `achoo`. Only truly empty lines are dropped: one that holds
  // just spaces is a truthy string, goes on to the pattern and throws. Line ends need no further
  // care, since JavaScript turns CRLF inside a template literal into a plain line feed.
  for (const line of lines.split('\n').filter(Boolean)) {
    // The Chinese word is the anchor: the first group grows only until a kind and a run of
    // non-ASCII characters follow it, so words may contain spaces. In `hot dog n 热狗 a sausage in a
    // long bread roll` it first tries "hot" with "dog" as the kind, but then meets "n" where
    // Chinese must come, and grows to "hot dog". The Chinese run ends at the next plain space, so
    // it can hold `……` or `？` but no space; curly quotes in the explanation stay there, as after
    // `had v 有`. The `!` only quiets the compiler: without a match, destructuring null throws.
    // After a match all groups are set, so the empty defaults serve the types alone.
    const [, words = '', pos = '', zh = '', text = ''] = /^(.+?) ([a-z]+) (\P{ASCII}+) (.+)$/u.exec(
      line,
    )!;
    // Words that share a line are split at bare commas and each gets an entry of its own, so
    // `someone,somebody` gives two keys. A space after the comma would stay in the second key,
    // while a space inside a word belongs there: `thank you,thanks` gives "thank you" and
    // "thanks". The object is built anew in each round, so the two words have equal meanings but
    // don't share one object. The explanation may contain commas freely, because only the first
    // group is split.
    for (const word of words.split(',')) addTo(meanings, word, { pos, zh, text });
  }
  // Each call fills a map of its own, so the two tables built below have no lists or objects in
  // common. What a reader gets from them is the stored list itself and not a copy: sorting it or
  // changing a meaning in place would alter the answer for all later lookups, as the lists are
  // read only once.
  return meanings;
}

/**
 * Since these meanings are meant to be the only ones for their word, other kinds that children
 * meet need their own lines here too: "can" stands as `v` and as `n` for the tin, "may" also as
 * the month, and "second" also as part of a minute. Leaving out such a line would leave the word
 * without that sense. Keys are in lower case with the straight apostrophe, such as `i'm` and
 * `don't`, so a lookup with a capital or a curly apostrophe finds nothing. Some keys are phrases
 * with spaces, such as "once upon a time".
 */
export const littleWords = readMeanings(LITTLE_WORDS);
/**
 * A lookup gives the meanings of all listed kinds together: "bark" has the sound and the skin of a
 * tree as `n`, and the barking as `v`. The rule of replacing goes by kind, so a reader must
 * compare `pos` as well as the word; "bat" has two lines as `n` and none as `v`, which says
 * nothing about the verb. Whoever adds a line for a kind should therefore write all the senses
 * wanted for it, as with the two of "bat". Spellings are found only if they are written out, as in
 * `colour,color`; any other word gives undefined.
 */
export const toldMeanings = readMeanings(MEANINGS);

/**
 * Words of which the explanation is right, but for which the English–Chinese dictionary begins with a
 * word that no child would say.
 */
const IN_CHINESE = {
  n: `
    acorn 橡子, actor 演员, airport 机场, album 相册, alien 外星人, alley 小巷, ankle 脚踝, anthill 蚁丘,
    ape 猿, avocado 牛油果, axe 斧头, baby 宝宝, bacon 培根, bang 砰的一声, basket 篮子, belly 肚子,
    bib 围嘴, binoculars 望远镜, block 积木, bluebell 蓝铃花, blueberry 蓝莓, bonfire 篝火, bonnet 帽子,
    bookworm 书虫, bottom 屁股, brain 大脑, breeches 马裤, budgie 虎皮鹦鹉, buggy 小推车, builder 建筑工人,
    bully 欺负人的人, bum 屁股, bumblebee 大黄蜂, bunting 小彩旗, bush 灌木丛, butter 黄油, buttercup 毛茛,
    button 纽扣, buzzard 秃鹰, cage 笼子, caravan 大篷车, cardigan 开襟毛衣, cart 马车, cartoon 动画片,
    cattle 牛, cave 山洞, centaur 半人马, centipede 蜈蚣, chain 链子, chameleon 变色龙,
    chatterbox 话匣子, checkers 跳棋, cheese 奶酪, cheesecake 芝士蛋糕, cherub 小天使, chipmunk 花栗鼠,
    cinder 灰烬, circle 圆圈, clam 蛤蜊, claw 爪子, clay 黏土, clip-clop 嘚嘚声, cloak 斗篷,
    cockatoo 凤头鹦鹉, cod 鳕鱼, comb 梳子, comma 逗号, couch 沙发, counter 柜台, countryside 乡下,
    cousin 表兄弟姐妹, cow 奶牛, coward 胆小鬼, cowbell 牛铃, cowshed 牛棚, creature 生物, crew 船员,
    crisp 薯片, crowd 人群, cub 幼崽, cupboard 柜子, cupcake 纸杯蛋糕, curry 咖喱, curtain 窗帘,
    custard 蛋奶沙司, cutlery 餐具, cymbal 钹, dentist 牙医, dessert 甜点, digger 挖掘机,
    ding-dong 叮咚, dirt 泥土, disguise 伪装, domino 多米诺骨牌, dominoes 多米诺骨牌, doormat 门垫,
    dormouse 睡鼠, dough 面团, doughnut 甜甜圈, dress 裙子, drizzle 毛毛雨, dumpling 饺子, dusk 黄昏,
    dustpan 簸箕, earmuff 耳罩, elephant 大象, eraser 橡皮, father 爸爸, faucet 水龙头, favour 帮忙,
    fence 篱笆, fete 游园会, fiddler 小提琴手, field 田野, finch 雀, firefighter 消防员, firework 烟花,
    fishing rod 钓鱼竿, flag 旗子, flask 水壶, flip-flop 人字拖, flock 一群, fluff 绒毛, foal 小马驹,
    forehead 额头, frame 框架, fridge 冰箱, frock 连衣裙, frosting 糖霜, fun 乐趣, gang 一伙人,
    genie 精灵, gerbil 沙鼠, gingersnap 姜饼, glasses 眼镜, gnat 小飞虫, goal 球门, gown 长裙,
    grandfather 爷爷, grandmother 奶奶, grapefruit 葡萄柚, grater 擦菜器, guard 守卫, gull 海鸥,
    gym 体育馆, hall 大厅, handful 一把, hazelnut 榛子, headstand 头倒立, helmet 头盔, hem 褶边,
    herd 一群, hobby 爱好, hobbyhorse 竹马, hole 洞, honeysuckle 金银花, honk 嘎嘎声, hook 钩子,
    hoop 圈, hopscotch 跳房子, hourglass 沙漏, hump 驼峰, hyena 鬣狗, icing 糖霜, igloo 冰屋, imp 小恶魔,
    jack-in-the-box 玩偶匣, jack-o'-lantern 南瓜灯, jar 罐子, jaw 下巴, jay 松鸦, jewellery 珠宝,
    joiner 木匠, joy 快乐, juggler 杂耍演员, juice 果汁, kayak 皮划艇, keeper 看守人, kettle 水壶,
    kingfisher 翠鸟, knee 膝盖, koala 考拉, ladder 梯子, lady 女士, larder 食品柜, laundry 要洗的衣服,
    leaf 叶子, ledge 壁架, leek 韭葱, leftovers 剩菜, lentil 小扁豆, lip 嘴唇, locket 挂坠盒, log 木头,
    lord 领主, lot 许多, magic 魔法, magician 魔术师, magpie 喜鹊, majesty 陛下, mammoth 猛犸象,
    marble 弹珠, marshmallow 棉花糖, mascot 吉祥物, mast 桅杆, mat 垫子, mate 伙伴, mechanic 修理工,
    mess 一团糟, milk 牛奶, milkman 送奶工, mischief 淘气, monk 和尚, moose 驼鹿, moth 蛾子, mother 妈妈,
    motorbike 摩托车, moustache 小胡子, mule 骡子, mustache 小胡子, nectar 花蜜, neighbourhood 街区,
    nightgown 睡袍, ninepins 九柱戏, nursery 儿童房, ogre 食人魔, orange 橙子, outfit 套装,
    paintbox 颜料盒, palace 宫殿, pan 平底锅, pancake 煎饼, panpipe 排箫, pantry 食品柜, papaya 木瓜,
    parsley 欧芹, pasta 意大利面, pastry 酥皮点心, path 小路, pavement 人行道, paw 爪子, pebble 小石子,
    pedlar 小贩, peg 夹子, pelican 鹈鹕, pheasant 野鸡, photo 照片, pickle 泡菜, piglet 小猪, pin 别针,
    pinafore 围裙, pineapple 菠萝, pinecone 松果, pipe 管子, pixie 小精灵, plane 飞机,
    playground 游乐场, plumber 水管工, pole 杆子, police car 警车, polliwog 蝌蚪, pot 锅, potion 魔药,
    prey 猎物, prize 奖品, prune 西梅干, puff 一股气, puppet 木偶, pushchair 婴儿车, quill 羽毛笔,
    quiz 小测验, radiator 暖气片, radio 收音机, raft 木筏, rainforest 雨林, rainstorm 暴雨, ranger 护林员,
    rascal 淘气鬼, raspberry 树莓, rat 老鼠, recess 课间休息, record 唱片, reef 礁石, referee 裁判,
    reflection 倒影, reward 奖励, rhino 犀牛, rice 米饭, robe 长袍, robin 知更鸟, robot 机器人, rope 绳子,
    roundabout 环岛, rubbish 垃圾, rucksack 背包, rug 地毯, ruler 尺子, sack 麻袋, safari 野生动物之旅,
    salad 沙拉, salamander 蝾螈, sandpit 沙坑, sash 饰带, sauce 酱, schoolbag 书包, screen 屏幕,
    screw 螺丝, seafood 海鲜, seagull 海鸥, seashell 贝壳, seat 座位, sequin 亮片,
    sewing machine 缝纫机, shade 树荫, shampoo 洗发水, shamrock 三叶草, shore 岸边, shoulder 肩膀,
    shovel 铲子, shrew 鼩鼱, sink 水槽, skateboard 滑板, ski 滑雪板, skull 头骨, sled 雪橇,
    sleepover 在朋友家过夜, sleigh 雪橇, slime 黏液, slope 山坡, sloth 树懒, snowflake 雪花, sock 袜子,
    soda 汽水, soldier 士兵, spaceman 宇航员, spell 咒语, spoon 勺子, squid 鱿鱼, stadium 体育场,
    stage 舞台, stair 楼梯, star 星星, steering wheel 方向盘, stew 炖菜, stream 小溪, streamer 彩带,
    stripe 条纹, stroller 婴儿车, stump 树桩, sty 猪圈, sultana 葡萄干, summer 夏天, supermarket 超市,
    swede 芜菁甘蓝, sweet 糖果, sword 剑, tail 尾巴, tambourine 铃鼓, tape 胶带, teacher 老师,
    thatch 茅草, theatre 剧院, thing 东西, thud 砰的一声, thumb 大拇指, thunderstorm 雷雨, tide 潮水,
    tightrope 钢丝, tights 连裤袜, tin 罐头, tissue 纸巾, toadstool 毒蘑菇, toaster 烤面包机,
    toddler 幼儿, toffee 太妃糖, tomato 西红柿, tongue 舌头, tornado 龙卷风, tortoise 陆龟, towel 毛巾,
    track 足迹, trailer 拖车, tram 有轨电车, trapeze 高空秋千, treetop 树梢, triceratops 三角龙,
    trick 把戏, trough 食槽, trout 鳟鱼, tub 盆, tube 管子, tummy 肚子, turnip 萝卜, tutu 芭蕾舞裙,
    tweet 啾啾声, tweezer 镊子, twig 小树枝, udder 奶牛的乳房, uncle 叔叔, unicorn 独角兽,
    vacuum cleaner 吸尘器, vine 藤蔓, violet 紫罗兰, waffle 华夫饼, waist 腰, waistcoat 马甲,
    waiter 服务员, waitress 女服务员, wallet 钱包, walnut 核桃, wand 魔杖, watch 手表, watchdog 看门狗,
    watchman 守夜人, wave 海浪, whale 鲸鱼, whisker 胡须, whistle 哨子, winter 冬天, wish 愿望,
    wombat 袋熊, wood 木头, woodcutter 伐木工, woodlouse 潮虫, workshop 工坊, worm 虫子, wrapper 包装纸,
    yarn 毛线, yoghurt 酸奶, yogurt 酸奶, zip 拉链, zucchini 西葫芦`,
  v: `
    amuse 逗乐, annoy 惹恼, bake 烤, bear 承受, behave 表现, build 建造, buzz 嗡嗡叫, cackle 咯咯笑,
    call 叫, carry 搬, check 检查, chirp 叽叽叫, chomp 大口咬, chuckle 轻声笑, climb 爬, cling 抱紧,
    copy 模仿, count 数, creak 嘎吱响, crumble 弄碎, crunch 嘎吱嘎吱地咬, cuddle 搂抱, curl 蜷缩,
    dangle 晃荡, dawdle 磨蹭, dip 蘸, drip 滴, drop 掉, duck 躲闪, embarrass 使尴尬, fetch 去拿,
    fling 扔, flip 翻转, float 漂, flop 扑通倒下, flutter 飘动, frighten 吓, gape 目瞪口呆, giggle 咯咯笑,
    glance 瞥, glitter 闪闪发光, glow 发光, grab 抓住, grate 磨碎, growl 低吼, grunt 哼哼, gulp 大口吞,
    hang 挂, hate 讨厌, hiss 嘶嘶叫, hoot 鸣叫, howl 嚎叫, hug 拥抱, hurry 赶快, hush 安静, jerk 猛拉,
    jingle 叮当响, kiss 亲吻, knock 敲, land 降落, live 住, lose 丢, lurch 摇晃, make 做, march 行进,
    marry 结婚, melt 融化, mend 修补, miss 想念, mix 混合, moo 哞哞叫, munch 大口嚼, nestle 依偎,
    notice 注意到, nudge 轻推, nuzzle 用鼻子蹭, paint 画, peel 剥皮, peep 偷看, ping 叮的一声响, plead 恳求,
    plunge 跳入, pop 爆开, practice 练习, practise 练习, prance 蹦蹦跳跳, promise 答应, prowl 悄悄走动,
    puff 喘气, punch 用拳打, raise 举起, realise 意识到, realize 意识到, rip 撕开, rustle 沙沙响, save 救,
    scamper 蹦蹦跳跳地跑, scare 吓, scoop 舀, scratch 抓, scribble 乱涂乱画, scurry 急匆匆地跑,
    scuttle 急匆匆地跑, seem 好像, seize 抓住, send 送, sew 缝, shake 摇, shiver 发抖, shuffle 拖着脚走,
    shut 关上, sip 小口喝, slip 滑倒, slither 滑行, slurp 咕噜咕噜地喝, smear 涂抹, snap 啪地折断, snatch 抢走,
    sneak 溜, sniff 闻, sniffle 抽鼻子, snort 喷鼻息, soak 浸泡, soothe 安抚, sparkle 闪闪发光, spin 旋转,
    spit 吐, splash 溅, spoil 弄坏, sprout 发芽, squawk 嘎嘎叫, squeal 尖叫, startle 吓一跳, stay 留下,
    stomp 跺脚, stroke 抚摸, strum 弹奏, sway 摇摆, swoop 俯冲, talk 说话, tease 逗, throw 扔,
    tire 使疲倦, toddle 摇摇晃晃地走, topple 倒下, toss 扔, touch 摸, tremble 发抖, trudge 吃力地走,
    tuck 塞, tumble 跌倒, turn 转动, wade 蹚水, water 浇水, wave 挥手, wear 穿, weigh 称重,
    whine 哼哼唧唧, whinny 嘶叫, whisper 低声说, wiggle 扭动, wish 希望, wobble 摇晃, wonder 想知道,
    wriggle 扭动, write 写, yelp 尖叫, zoom 飞驰`,
  adj: `
    blind 失明的, bony 瘦骨嶙峋的, bossy 爱指挥人的, bouncy 有弹性的, bushy 毛茸茸的, cheeky 调皮的,
    colourful 五颜六色的, cranky 爱发脾气的, crazy 疯狂的, creepy 吓人的, crispy 脆的, curly 卷曲的,
    dizzy 头晕的, eager 急切的, fat 胖的, fearful 害怕的, fine 好的, floppy 松软的, foggy 有雾的,
    frightened 害怕的, frisky 活蹦乱跳的, full 满的, furry 毛茸茸的, fuzzy 毛茸茸的, giddy 头晕的,
    gloomy 阴沉的, glossy 有光泽的, golden 金色的, great 很棒的, grumpy 脾气坏的, guilty 内疚的, itchy 痒的,
    jingly 叮当响的, lame 瘸的, late 晚的, loose 松的, lumpy 凹凸不平的, mad 生气的, magic 有魔法的,
    magical 神奇的, marvellous 极好的, marvelous 极好的, messy 乱糟糟的, mighty 强大的, nasty 讨厌的,
    nervous 紧张的, nice 好的, nosy 爱打听的, playful 爱玩的, queasy 想吐的, revolting 令人作呕的, rosy 红润的,
    rude 粗鲁的, sad 难过的, salty 咸的, scary 吓人的, shiny 闪亮的, shut 关着的, sick 生病的, silly 傻的,
    skinny 瘦瘦的, slimy 黏糊糊的, sneaky 鬼鬼祟祟的, soggy 湿透的, sore 疼的, speechless 说不出话的,
    spicy 辣的, spiky 尖尖的, spooky 吓人的, starry 布满星星的, sticky 黏的, stupid 笨的, sunny 晴朗的,
    surprised 惊讶的, tiny 很小的, tired 累的, tough 坚韧的, tricky 难办的, tubby 胖乎乎的, unfair 不公平的,
    unfriendly 不友好的, unkind 不友善的, vain 虚荣的, whole 整个的, wise 聪明的, wobbly 摇摇晃晃的,
    wonderful 美妙的, woolly 毛茸茸的`,
  adv: `
    ahead 在前面, apart 分开, awfully 非常, back 回来, far 远, finally 终于, fondly 深情地, gently 轻轻地,
    greedily 贪婪地, happily 快乐地, indoors 在室内, loudly 大声地, rather 相当, really 真的, sadly 难过地,
    sleepily 昏昏欲睡地, softly 轻轻地, straight 直直地, surely 一定, unfortunately 不幸地`,
};

/** The Chinese words by the English ones with their kind, such as `elephant n`. */
export const saidToChildren = new Map(
  Object.entries(IN_CHINESE).flatMap(([kind, words]) =>
    words.split(',').map((line): [string, string] => {
      // Here the split is at the last space, because the first group takes as much as it can and
      // the Chinese word may hold no space: `sewing machine 缝纫机` gives "sewing machine" and 缝纫机.
      // Trimming comes first, since an entry at the start of a row still carries the line break
      // and the indentation. Commas may stand only between entries. One after the last entry would
      // leave an empty string, which doesn't match and throws. A forgotten one goes unnoticed:
      // `acorn 橡子 actor 演员` would be read as a single entry with the word "acorn 橡子 actor", and
      // neither word would be found.
      const [, word = '', zh = ''] = /^(.+) (\S+)$/.exec(line.trim())!;
      // The kind is part of the key because the same word can need different Chinese: `wave n` is
      // 海浪, but `wave v` is 挥手, and `magic n` is 魔法, but `magic adj` is 有魔法的. It comes from the
      // property names of the object above, so a lookup has to spell the kind as `n`, `v`, `adj`
      // or `adv`, after exactly one space. Phrases keep their inner space, as in `fishing rod n`.
      // A map holds one value for each key, so if a word stood twice under the same kind, the
      // later entry would win without any error.
      return [`${word} ${kind}`, zh];
    }),
  ),
);
