/*
 * Turns two hand-written tables into one map from an English word or phrase to its short meanings.
 * Both tables are plain text, parsed once by the loops at the end while the module loads, so the
 * map is full before an importer can read it. The first loop takes one entry from each line and
 * reads the kind from it; the second takes one from each piece between commas and works out the
 * number from its place. Both add through `addTo`, and nothing here removes or changes a meaning
 * afterwards. A malformed line in the first table makes the import itself fail.
 */
import { addTo } from '@/lib/groups';

/**
 * The words between the others, which hold most sentences together. Dictionaries explain them as
 * linguists do, or as elements and measures ("he" is helium), so they have their own meanings here:
 * the words, the kind, the Chinese word, and what it means in words that a child knows.
 */
const WORDS = `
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
whose pron 谁的 belonging to which person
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
yet adv 还 until now
away adv 离开 to another place, not here
together adv 一起 with each other
maybe,perhaps adv 也许 it can be so or not
even adv 甚至 shows that something is surprising
zero num 零 the number before one; nothing at all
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
let's v 让我们 let us; come, we will do it together`;

/** From one to twenty, then in tens. */
const NUMBERS = `
  one 一, two 二, three 三, four 四, five 五, six 六, seven 七, eight 八, nine 九, ten 十, eleven 十一,
  twelve 十二, thirteen 十三, fourteen 十四, fifteen 十五, sixteen 十六, seventeen 十七, eighteen 十八,
  nineteen 十九, twenty 二十, thirty 三十, forty 四十, fifty 五十, sixty 六十, seventy 七十, eighty 八十,
  ninety 九十`;

/**
 * The compiler doesn't check `pos`: it is whatever stands in the table, or "num" for the second
 * one. Two of the kinds used, `phr` and `int`, are no keys of FOLLOWING in kind-in-sentence.ts,
 * where a meaning of such a kind counts as `.`, the edge of a clause. A new kind would be treated
 * in the same way there.
 */
type LittleMeaning = { pos: string; zh: string; text: string };

/**
 * Keys are exactly as the tables spell them: in small letters even for "i" and "i'm", with a
 * straight apostrophe, and with spaces in phrases such as "once upon a time". Whoever looks up a
 * word must bring it into that form first, since `get` finds nothing for "I" or for a curly
 * apostrophe. The value is a list because a word can be of several kinds, as "mine" is a pronoun
 * and a noun. All importers share this one map and its lists, so changing them in one place
 * changes them for everybody.
 */
export const littleWords = new Map<string, LittleMeaning[]>();
// The table's text begins with a line break, right after its opening backtick. Without `trim`, the
// first line would be empty and wouldn't match below. For the same reason no blank line may stand
// between the entries.
for (const line of WORDS.trim().split('\n')) {
  // Spaces separate the four fields but also occur within the first and the last, so the Chinese
  // marks the border: it is the first run without ASCII that follows a word in small letters. In
  // "a few det 几个 a small number of", the shortest try is "a" with the kind "few", but "det" isn't
  // Chinese, so the first field grows to "a few". The Chinese itself can't contain a space, or its
  // rest would land in `text`. A line that doesn't match gives null, and taking that apart throws;
  // the `!` only quiets the compiler.
  const [, words = '', pos = '', zh = '', text = ''] = /^(.+?) ([a-z]+) (\P{ASCII}+) (.+)$/u.exec(
    line,
  )!;
  // Only the first field is split, so commas in the explanation do no harm. There must be no space
  // after a comma there, as it would become part of the key. Each spelling gets an object of its
  // own: "someone,somebody" makes two equal meanings under two keys. A word on several lines, such
  // as "round", is added once for each.
  for (const word of words.split(',')) addTo(littleWords, word, { pos, zh, text });
}
// The pieces end at commas and not at line breaks, so `at` runs through the whole list from 0 for
// "one" to 26 for "ninety". A comma after the last piece would add an entry with an empty word.
NUMBERS.split(',').forEach((line, at) => {
  // Pieces still carry the space, or the line break and indent, that followed the comma before
  // them. Untrimmed, they would begin with an empty part, and `word` would be empty.
  const [word = '', zh = ''] = line.trim().split(' ');
  // The value comes from the position alone and is never compared with the word. "Twenty" is at 19
  // and gives 20; "thirty" is at 20 and gives (20 - 17) * 10 = 30; "ninety" is at 26 and gives 90.
  // Adding, removing or moving a number therefore shifts the values of those after it without any
  // error, which is why "zero", "hundred" and "thousand" can't simply join this list.
  const value = at < 20 ? at + 1 : (at - 17) * 10;
  // These entries have no field for the kind or the explanation, so both are made here: "thirteen"
  // at 12 becomes a `num` with the text "the number 13".
  addTo(littleWords, word, { pos: 'num', zh, text: `the number ${value}` });
});
