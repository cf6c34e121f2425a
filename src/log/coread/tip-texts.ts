/** What a question asks of the child. */
type TipType = 'wh' | 'completion' | 'recall' | 'open_ended' | 'distancing';
/** Whether the answer needs the book, or only the reader. */
type TipQar = 'author_and_me' | 'on_my_own';

/**
 * The lines in `parts` belong together in their order, and in the lists below each card opens with
 * an instruction. Words to say may be missing, as in the second card of `MATCHING`, or come twice,
 * as in the first of `ANALYSING`: compare two things, ask which is bigger, then ask which is
 * longer. The type also allows an empty `parts`, so a card without lines would compile.
 */
export interface CoreadTip {
  /** An instruction to the adult, and the words to say to the child. */
  parts: TipPart[];
  /** How far the question leads away from the picture, from 1 to 4. */
  level?: number;
  /**
   * Set by `levelled` together with `level`; cards from `plain` and `asked` have neither. Each of
   * the four levels contains all five types, two of them twice, which makes seven cards. That
   * balance comes from the lists themselves, since `levelled` neither counts nor sorts, so adding
   * or removing a card shifts it.
   */
  type?: TipType;
  /**
   * Set by `asked` alone. No card in the lists below has it along with `type` or `level`, although
   * the interface would allow that, so code that groups cards by one of these fields has to expect
   * undefined.
   */
  qar?: TipQar;
}

/**
 * Instructions and spoken words are separate parts, because `quote` holds for a whole part. A card
 * that goes from one to the other and back therefore needs three, as the one about the covered
 * picture does: cover it, ask what was there, take the hand away.
 */
export interface TipPart {
  /**
   * The one text that no part can do without, since it also stands in for a missing `en`. The
   * lists below don't come to that, because `tell` and `say` ask for both texts.
   */
  zh: string;
  /** Missing in some prompts about a book's own pages; then `zh` is shown. */
  en?: string;
  /** Said aloud to the child. */
  quote?: true;
}

/**
 * Makes an instruction by leaving `quote` out; its type has no false. The Chinese text comes
 * first, and as both are plain strings, the compiler can't notice when they are swapped. They
 * correspond in meaning, not word for word: in the card about a line that comes back, the Chinese
 * text says to wait three seconds, the English one just to wait.
 */
const tell = (zh: string, en: string): TipPart => ({ zh, en });
const say = (zh: string, en: string): TipPart => ({ zh, en, quote: true });

/**
 * Takes the level once for a whole list and the first entry of each row as the type; whatever
 * follows becomes `parts` in the same order. So `levelled(2, [['wh', a, b, c, d]])` makes one card
 * with level 2, type `wh` and four parts. The tuple in the signature lets the compiler refuse a
 * row that begins with a part or an unknown type, and keeps `'wh'` from widening to a string. The
 * level is any number to the compiler, so the range from 1 to 4 rests on the calls.
 */
const levelled = (level: number, tips: [TipType, ...TipPart[]][]): CoreadTip[] =>
  tips.map(([type, ...parts]) => ({ level, type, parts }));

/** Questions that let the child name what is right there. */
const MATCHING = levelled(1, [
  [
    'wh',
    tell('挑画得最大的一样，指着问：', 'Point at the largest thing in the picture:'),
    say('这是什么呀？', 'What is this?'),
    tell(
      '孩子说不出，就说给孩子听，再指一次。',
      'No answer yet? Say the word and point once more.',
    ),
  ],
  [
    'completion',
    tell(
      '遇到反复出现的句子，念到最后一个词停住，看着孩子，等三秒。',
      'When a line comes back again, stop before its last word, look at your child and wait.',
    ),
  ],
  [
    'recall',
    tell('翻回上一页，先捂住画面问：', 'Turn back one page and cover the picture:'),
    say('刚才这儿有什么？', 'What was here?'),
    tell('再拿开手，一起看答案。', 'Then take your hand away and look together.'),
  ],
  [
    'open_ended',
    tell(
      '翻到最热闹的那一页，让孩子的手指先走：',
      'On the busiest page, let the small finger lead:',
    ),
    say('你找到什么了？', 'What did you find?'),
  ],
  [
    'distancing',
    tell('看到杯子、鞋子这样的东西，问：', 'When a cup or a shoe turns up, ask:'),
    say('我们家也有，在哪儿呢？', 'We have one too. Where is it?'),
    tell('读完一起去摸一摸。', 'Go and touch it when you have finished.'),
  ],
  [
    'wh',
    tell('看到谁在忙，指着问：', 'Where somebody is busy, point and ask:'),
    say('在干什么呀？', 'What’s going on here?'),
    tell('跟着做一遍动作，词更容易记住。', 'Do it together. That helps the word to stay.'),
  ],
  [
    'completion',
    tell(
      '看到三个一样的，点着数，最后一个留给孩子：',
      'Where there are three of a kind, count with your finger and leave the last one open:',
    ),
    say('一、二、……', 'One, two, …'),
  ],
]);

/** Questions about what things are like and what goes on. */
const ANALYSING = levelled(2, [
  [
    'wh',
    tell('找两样能比的东西：', 'Find two things to compare:'),
    say('哪个大？', 'Which one is bigger?'),
    tell('答对了，再问一个：', 'Then one more:'),
    say('哪个长？', 'Which one is longer?'),
  ],
  [
    'completion',
    tell('指着画里的一样东西，话只说一半：', 'Point at something and leave the last word open:'),
    say('你看，这个好……', 'Look, this one is very …'),
    tell('孩子填什么词都好，连起来再说一遍。', 'Any word will do. Say it all again with theirs.'),
  ],
  [
    'recall',
    tell('一起挑一样东西，翻过去再问：', 'Choose something together, turn the page and ask:'),
    say('刚才有几个？', 'How many were there?'),
    tell('翻回去数一数，猜错了也好玩。', 'Turn back and count. Wrong guesses are fun, too.'),
  ],
  [
    'open_ended',
    tell('先别念字，把书往孩子那边推一推：', 'Before you read, push the book a little closer:'),
    say('你看到了什么？', 'What do you see?'),
  ],
  [
    'distancing',
    tell('书里的人吃饭、洗澡、出门的时候，问：', 'When somebody eats, bathes or goes out, ask:'),
    say('你今天也这样了吗？', 'Did you do that today?'),
  ],
  [
    'wh',
    tell('挑一样颜色特别的东西：', 'Pick the thing with the boldest colour:'),
    say('它是什么颜色的？', 'What colour is it?'),
    tell('再看看屋里哪样东西也是这个颜色。', 'Then look for the same colour in the room.'),
  ],
  [
    'open_ended',
    tell('看到有表情的脸，指着问：', 'Where a face shows a feeling, point at it:'),
    say('这是高兴，还是难过？', 'Is that happy or sad?'),
    tell('接着问：', 'And then:'),
    say('你怎么看出来的？', 'How can you tell?'),
  ],
]);

/** Questions that ask to put things in order, to find evidence, or to take somebody's side. */
const REORDERING = levelled(3, [
  [
    'wh',
    tell('画里很热闹的时候，反过来问：', 'In a crowded picture, ask it the other way round:'),
    say('谁没有看着我们？', 'Who is not looking at us?'),
  ],
  [
    'recall',
    tell('读到一半停下来：', 'Stop halfway through:'),
    say('最先讲的是什么？后来呢？', 'What came first? And then?'),
    tell('记不清就往回翻，让孩子自己找。', 'Forgotten? Let your child turn back and look.'),
  ],
  [
    'open_ended',
    tell('手按住这一页，先不翻：', 'Keep your hand on the page:'),
    say('你猜翻过去会怎样？', 'What will be on the next page?'),
  ],
  [
    'completion',
    tell(
      '孩子听熟了的故事，留一个角色的话给孩子说，别的你来念。声音越怪越好。',
      'In a story that your child knows well, leave one character’s lines to them. The sillier the voice, the better.',
    ),
  ],
  [
    'distancing',
    tell('有谁遇到麻烦时，停一停：', 'When somebody is in trouble, stop and ask:'),
    say('你也遇到过吗？你是怎么办的？', 'Has that happened to you? What did you do?'),
  ],
  [
    'wh',
    tell('问一个带「不」的问题：', 'Try a question with a “not” in it:'),
    say('这里面哪样东西我们家没有？', 'Which of these don’t we have at home?'),
    tell('孩子会先愣一下，多等几秒。', 'It takes a moment. Wait a little longer than feels right.'),
  ],
  [
    'recall',
    tell('合上书，伸出三根手指：', 'Close the book and hold up three fingers:'),
    say('先怎样，再怎样，最后呢？', 'What came first, what next, what last?'),
  ],
]);

/** Questions about causes, about what might be, and about the child's own life. */
const REASONING = levelled(4, [
  [
    'open_ended',
    tell('读完别急着合上：', 'Don’t close the book yet:'),
    say('哪一句话最要紧？', 'Which line matters most?'),
    tell('你也选一句，互相说说为什么。', 'Choose one too, and tell each other why.'),
  ],
  [
    'wh',
    tell('有谁作了决定，就停下来问：', 'When somebody decides something, ask:'),
    say('为什么要这么做呢？', 'Why did they do that?'),
    tell('不管答什么，再问一句：', 'Whatever the answer, add:'),
    say('书里哪儿看出来的？', 'What in the book tells you?'),
  ],
  [
    'distancing',
    tell('把书里的事搬回家：', 'Move it all to your home:'),
    say('要是发生在我们家，会怎样？', 'What if this happened at our house?'),
  ],
  [
    'recall',
    tell(
      '一起找一件书里没有说出来、你们却都知道的事。',
      'Look together for something that the book never says, and yet you both know it.',
    ),
  ],
  [
    'completion',
    tell('第一次读的故事，最后一页先不念：', 'In a new story, leave the last page unread:'),
    say('最后一页归你来编。', 'The last page is yours. What happens?'),
    tell('讲完再看作者是怎么写的。', 'Then see what the author made of it.'),
  ],
  [
    'open_ended',
    tell(
      '书里有谁做得不对吗？你来演，让孩子跟你讲道理，别轻易认输。',
      'Is anybody in the book in the wrong? Play them, let your child argue with you, and don’t give in too soon.',
    ),
  ],
  [
    'distancing',
    tell('读过几本以后问：', 'After a few books together, ask:'),
    say('这本像我们读过的哪一本？', 'Which of our other books is like this one?'),
    tell('像在哪儿，比答案更有意思。', 'What makes them alike is the best part.'),
  ],
]);

/** The cards of a level stand side by side in this order. */
export const COREAD_TIPS: CoreadTip[] = [...MATCHING, ...ANALYSING, ...REORDERING, ...REASONING];

/**
 * Leaves `level`, `type` and `qar` out altogether, for cards that belong to no level or group. The
 * arguments are collected into the array, so their order is the order of the lines. As a constant
 * it has to stand above `SOLO_PROMPTS` and `WORDLESS_TIPS`, which call it while the module loads.
 */
const plain = (...parts: TipPart[]): CoreadTip => ({ parts });

/** For children who read by themselves. */
export const SOLO_PROMPTS: CoreadTip[] = [
  plain(
    tell(
      '开读前只看封面，猜一句；读完再对一对：',
      'Guess from the cover before reading, and compare afterwards:',
    ),
    say('猜中了多少？', 'How much did you get right?'),
  ),
  plain(
    tell(
      '用三句话把这本书讲给没读过的人听：讲什么，哪里没想到，喜不喜欢。',
      'Tell somebody about the book in three sentences: what it is about, what surprised you, and whether you like it.',
    ),
  ),
  plain(
    tell('有谁遇到难处时，停下来想：', 'When somebody is in a tight spot, stop and think:'),
    say('换成我，我会怎么办？', 'What would I do in their place?'),
  ),
  plain(
    tell(
      '挑一句最喜欢的话，大声念给家里人听，念两遍，第二遍慢一点。',
      'Choose the line you like best and read it aloud to somebody at home. Twice, and slower the second time.',
    ),
  ),
  plain(
    tell('故事读到一半，合上书想一想：', 'In the middle of a story, close the book and think:'),
    say('接下来会发生什么？为什么？', 'What happens next, and why?'),
  ),
  plain(
    tell('不说细节，只说意思：', 'Leave the details aside:'),
    say('这本书其实在讲什么？', 'What is this book really about?'),
  ),
  plain(
    tell('读完一个故事，翻回开头再看看：', 'After a story, look at its beginning again:'),
    say('谁和开头不一样了？为什么？', 'Who is different now, and why?'),
  ),
  plain(
    tell('给这本书打个分，满分十分。', 'Give the book a mark out of ten.'),
    say('改一个地方，能多得一分，你改哪儿？', 'What one change would earn it one more?'),
    tell('写成一条笔记，下次再看。', 'Write it down as a note for the next time.'),
  ),
];

/**
 * The first argument labels the card and the rest become its lines: `asked('on_my_own', a, b)`
 * gives a card with that `qar` and two parts. Nothing is sorted here. The first four cards of
 * `QAR_PROMPTS` are `author_and_me` and the last four `on_my_own` because they are written in that
 * order, so a new card has to be placed among its own kind to keep the groups together.
 */
const asked = (qar: TipQar, ...parts: TipPart[]): CoreadTip => ({ qar, parts });

/** The answers rest on the book and the reader, and in the last questions on the reader alone. */
export const QAR_PROMPTS: CoreadTip[] = [
  asked(
    'author_and_me',
    tell('有谁必须作选择的时候，想一想：', 'When somebody has to choose, think about it:'),
    say('这样选对吗？', 'Is it the right choice?'),
    tell(
      '从书里找一个理由，再加一个你自己的。',
      'Give one reason from the book and one of your own.',
    ),
  ),
  asked(
    'author_and_me',
    tell('想想身边的人：', 'Think of the people around you:'),
    say('这本书让你想起谁？', 'Who does this book remind you of?'),
  ),
  asked(
    'author_and_me',
    tell('挑一处写得特别的地方：', 'Pick a spot that is written in an unusual way:'),
    say('作者为什么要这样写？', 'Why did the author write it like that?'),
  ),
  asked(
    'author_and_me',
    tell('书里没明说的事，你猜到了吗？', 'Have you guessed something that the book never says?'),
    say('你是从哪儿猜出来的？', 'What gave it away?'),
    tell('翻回去，把那一页找出来。', 'Turn back and find the page.'),
  ),
  asked(
    'on_my_own',
    tell('读完一个故事，给它换个结局：', 'After a story, give it another ending:'),
    say('从哪一页开始不一样？', 'From which page on is it different?'),
  ),
  asked(
    'on_my_own',
    tell('把这本书推荐给一个朋友：', 'You may recommend this book to one friend:'),
    say('推荐给谁？第一句怎么说？', 'Who is it, and what do you say first?'),
  ),
  asked(
    'on_my_own',
    tell('说实话：', 'Be honest:'),
    say('有没有哪里让你不想读下去？', 'Was there a place where you wanted to stop?'),
    tell('说得出来，就更会挑下一本。', 'Knowing that helps you choose the next one.'),
  ),
  asked(
    'on_my_own',
    tell(
      '从书里带走一个主意，上学、出门都行：',
      'Take one idea from the book along, to school or out to play:',
    ),
    say('哪儿用得上？', 'Where could you use it?'),
  ),
];

/** For books without words: the child tells, the adult listens. */
export const WORDLESS_TIPS: CoreadTip[] = [
  plain(
    tell(
      '翻开以后先别说话，慢慢数到十。孩子多半会先开口。',
      'Open the book and say nothing. Count to ten in your head. Your child will most likely begin.',
    ),
  ),
  plain(
    tell('今天换孩子讲，你来翻页：', 'Today your child tells and you turn the pages:'),
    say('后来呢？', 'And then?'),
  ),
  plain(
    tell('看到一张脸，用手遮住别处：', 'Where there is a face, cover the rest with your hands:'),
    say('心里在想什么呢？', 'What is going on in that head?'),
  ),
  plain(
    tell('前后两页来回翻：', 'Flip back and forth between two pages:'),
    say('哪里不一样了？', 'What has changed?'),
  ),
  plain(
    tell('读完给书起个新名字：', 'Give the book a new name at the end:'),
    say('它应该叫什么？', 'What should it be called?'),
  ),
  plain(
    tell(
      '选一个小东西，比如一只鸟、一顶帽子，一页一页去找，看它在哪几页。',
      'Choose something small, a bird or a hat, and hunt for it from page to page.',
    ),
  ),
];
