/** What a question asks of the child. */
type TipType = 'wh' | 'completion' | 'recall' | 'open_ended' | 'distancing';
/** Whether the answer needs the book, or only the reader. */
type TipQar = 'author_and_me' | 'on_my_own';

export interface CoreadTip {
  /** An instruction to the adult, and the words to say to the child. */
  parts: TipPart[];
  /** How far the question leads away from the picture, from 1 to 4. */
  level?: number;
  type?: TipType;
  qar?: TipQar;
}

export interface TipPart {
  zh: string;
  /** Missing in some prompts about a book's own pages; then `zh` is shown. */
  en?: string;
  /** Said aloud to the child. */
  quote?: true;
}

const tell = (zh: string, en: string): TipPart => ({ zh, en });
const say = (zh: string, en: string): TipPart => ({ zh, en, quote: true });

const levelled = (level: number, tips: [TipType, ...TipPart[]][]): CoreadTip[] =>
  tips.map(([type, ...parts]) => ({ level, type, parts }));

/** Questions that let the child name what is right there. */
const MATCHING = levelled(1, [
  [
    'wh',
    tell(
      '停在人物最大的一页，指着脸问：',
      'Stop where somebody is drawn large. Point at the face:',
    ),
    say('这是谁呀？', 'Who is this?'),
    tell('孩子说不出，就替他说，再指一次。', 'No answer yet? Say the name and point once more.'),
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
    say('刚才谁在这儿？', 'Who was here?'),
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
    tell('读完一起去摸一摸。', 'Go and touch it after the story.'),
  ],
  [
    'wh',
    tell('指着主角的手或脚：', 'Point at the hands or feet of the main character:'),
    say('他在干什么？', 'What is he doing?'),
    tell('跟着做一遍动作，词就记住了。', 'Do it together, and the word will stay.'),
  ],
  [
    'completion',
    tell('一边点一边数，最后一个留给孩子：', 'Count with your finger and leave the last one open:'),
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
    tell('念到形容词前面停一下：', 'Pause just before the describing word:'),
    say('这只熊的毛，是……', 'The bear’s fur is …'),
    tell('孩子说的词不一样也好，接着他的往下念。', 'Any word will do. Read on with theirs.'),
  ],
  [
    'recall',
    tell('翻过去以后再问：', 'Ask once the page is turned:'),
    say('刚才那页有几只？', 'How many were on that page?'),
    tell('翻回去数一数，猜错了更好玩。', 'Turn back and count. Wrong guesses are more fun.'),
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
    tell('再看看屋里谁和它一样。', 'Then look for the same colour in the room.'),
  ],
  [
    'open_ended',
    tell('指着表情最明显的脸：', 'Point at the face that shows the most:'),
    say('他高兴，还是难过？', 'Is he happy or sad?'),
    tell('接着问：', 'And then:'),
    say('你怎么看出来的？', 'How can you tell?'),
  ],
]);

/** Questions that ask to put things in order, to find evidence, or to take somebody's side. */
const REORDERING = levelled(3, [
  [
    'wh',
    tell('在人多的一页，反过来问：', 'On a crowded page, ask it the other way round:'),
    say('谁没有在跑？', 'Who is not running?'),
  ],
  [
    'recall',
    tell('读到一半停下来：', 'Stop halfway through:'),
    say('最先来的是谁？后来呢？', 'Who came first? And then?'),
    tell('记不清就往回翻，让孩子自己找。', 'If it’s gone, let your child turn back and look.'),
  ],
  [
    'open_ended',
    tell('手按住这一页，先不翻：', 'Keep your hand on the page:'),
    say('你猜翻过去会怎样？', 'What will be on the next page?'),
  ],
  [
    'completion',
    tell(
      '把一个角色的话留给孩子来说，你念别人的，他接自己的。声音越怪越好。',
      'Give your child one character’s lines. You read the others. The sillier the voice, the better.',
    ),
  ],
  [
    'distancing',
    tell('主角遇到麻烦时停一停：', 'Stop when the hero is in trouble:'),
    say('你也遇到过吗？你是怎么办的？', 'Has that happened to you? What did you do?'),
  ],
  [
    'wh',
    tell('问一个带「不」的问题：', 'Try a question with a “not” in it:'),
    say('这里面哪样东西不能吃？', 'Which of these can’t you eat?'),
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
    tell('你也选一句，说说为什么不一样。', 'Choose one too, and tell each other why.'),
  ],
  [
    'wh',
    tell('在人物作决定的那一页停下：', 'Stop where somebody makes up their mind:'),
    say('他为什么这么做？', 'Why did he do that?'),
    tell('不管答什么，再问一句：', 'Whatever the answer, add:'),
    say('书里哪儿看出来的？', 'What in the book tells you?'),
  ],
  [
    'distancing',
    tell('把故事搬回家：', 'Move the story to your home:'),
    say('要是发生在我们家，会怎样？', 'What if this happened at our house?'),
  ],
  [
    'recall',
    tell(
      '一起找书里没说出来的事：谁一直在场，却没人提起？',
      'Look together for what the book leaves unsaid: who was there all along, and nobody said so?',
    ),
  ],
  [
    'completion',
    tell('最后一页先不念：', 'Leave the last page unread:'),
    say('最后一页归你来编。', 'The last page is yours. What happens?'),
    tell('讲完再看作者是怎么写的。', 'Then see what the author made of it.'),
  ],
  [
    'open_ended',
    tell(
      '请孩子挑一个他不同意的角色，当面跟他讲道理。你来演那个角色，别轻易认输。',
      'Let your child pick a character to argue with. You play that character, and don’t give in too soon.',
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
      '用三句话把故事讲给没读过的人听：开头、麻烦、结果。',
      'Tell the story in three sentences to somebody who hasn’t read it: how it starts, what goes wrong, how it ends.',
    ),
  ),
  plain(
    tell('读到最难的那一刻，停下来想：', 'Stop at the hardest moment and think:'),
    say('换成我，我会怎么办？', 'What would I do in their place?'),
  ),
  plain(
    tell(
      '挑一句最喜欢的话，大声念给家里人听，念两遍，第二遍慢一点。',
      'Choose the line you like best and read it aloud to somebody at home. Twice, and slower the second time.',
    ),
  ),
  plain(
    tell('合上书，接着往下想：', 'Close the book and think on:'),
    say('第二天会发生什么？为什么？', 'What happens the next day, and why?'),
  ),
  plain(
    tell('不说情节，只说意思：', 'Leave the plot aside:'),
    say('这本书其实在讲什么？', 'What is this book really about?'),
  ),
  plain(
    tell('翻回第一章，再看看最后一章：', 'Look at the first chapter again, then at the last:'),
    say('他哪里变了？是什么让他变的？', 'How has the hero changed, and what did it?'),
  ),
  plain(
    tell('给这本书打个分，满分十分。', 'Give the book a mark out of ten.'),
    say('改一个地方，能多得一分，你改哪儿？', 'What one change would earn it one more?'),
    tell('写在便签上，贴进书里。', 'Write it on a note and leave it inside.'),
  ),
];

const asked = (qar: TipQar, ...parts: TipPart[]): CoreadTip => ({ qar, parts });

/** The answers rest on the book and the reader, and in the last questions on the reader alone. */
export const QAR_PROMPTS: CoreadTip[] = [
  asked(
    'author_and_me',
    tell('找到人物必须选一边的那一页：', 'Find the page where somebody has to choose:'),
    say('他选得对吗？', 'Was it the right choice?'),
    tell(
      '从书里找一个理由，再加一个你自己的。',
      'Give one reason from the book and one of your own.',
    ),
  ),
  asked(
    'author_and_me',
    tell('想想身边的人：', 'Think of the people around you:'),
    say('谁像这本书里的人？', 'Who is like somebody in this book?'),
  ),
  asked(
    'author_and_me',
    tell('挑一处写得特别的地方：', 'Pick a spot that is written in an unusual way:'),
    say('作者为什么要这样写？', 'Why did the author write it like that?'),
  ),
  asked(
    'author_and_me',
    tell('有些事书里从头到尾没明说：', 'Some things are never said outright:'),
    say('你是从哪儿猜出来的？', 'What gave it away?'),
    tell('把那几页折个小角，或夹张纸条。', 'Mark those pages with slips of paper.'),
  ),
  asked(
    'on_my_own',
    tell('给故事换一个结局：', 'Give the story another ending:'),
    say('从哪一页开始不一样？', 'From which page on is it different?'),
  ),
  asked(
    'on_my_own',
    tell('这本书要借给一个朋友：', 'You may lend this book to one friend:'),
    say('借给谁？第一句怎么介绍？', 'Who gets it, and what do you say first?'),
  ),
  asked(
    'on_my_own',
    tell('说实话：', 'Be honest:'),
    say('哪里让你想停下来不读？', 'Where did you want to stop reading?'),
    tell('说得出来，就更会挑下一本。', 'Knowing that helps you choose the next one.'),
  ),
  asked(
    'on_my_own',
    tell(
      '明天上学带上一样东西，不是书，是办法：',
      'Take one idea from the book to school tomorrow:',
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
    tell('遮住画面，只留一张脸：', 'Cover everything but one face:'),
    say('他心里在想什么？', 'What is he thinking?'),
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
      '选一个小东西，比如一只鸟、一顶帽子，每一页都去找它躲在哪儿。',
      'Choose something small, a bird or a hat, and hunt for it on every page.',
    ),
  ),
];
