/** A question that parents ask, and its answer, in both languages. */
interface Question {
  /**
   * Names the question in the path of its vote, as in `/app-content/faq/box-set/vote`, and is
   * stored with each vote in the `question` column of `faq_votes`. If an id is renamed, votes
   * already stored stay under the old one, and a new vote for the old one is refused with
   * `faq_not_found`. Nothing checks that ids are unique: two entries with the same id would share
   * one row for each user and language. One id covers both languages, because the language has its
   * own column. Rewording a question or its answer leaves its votes attached.
   */
  id: string;
  /**
   * Stands outside the two language tuples, so both languages get the same target. The FAQ route
   * wraps it: `link: 'family'` goes out as `{ target: 'family' }`, and an entry without a link
   * goes out with `link: null`, so the field is present in each item of the answer. An empty
   * string would count as no link, too, since the route tests for truthiness. The type is a plain
   * string, so the compiler doesn't notice a misspelt target. Two questions may share a target, as
   * `invite` and `separation` do.
   */
  link?: string;
  /**
   * Read by position: the FAQ route unpacks the three strings as `category`, `q` and `a`. As all
   * three are strings, the compiler accepts them in a wrong order, and the answer would then show
   * up as the question. The property name has to stay equal to the language code, because the
   * route picks the tuple with `[lang]`. This is also the tuple that a request gets when it asks
   * for no language or for one other than `en`. In the answers, `\n\n` parts paragraphs and `**`
   * marks bold text.
   */
  zh: [category: string, question: string, answer: string];
  /**
   * Has the same order and markup as `zh`, and is required as well, so a question can't be added
   * in one language alone. The category is plain text, repeated in each entry and sent as it
   * stands: `Shelf` here goes with `书架` there. A new spelling in one entry would therefore go out
   * as a category of its own. Nothing compares the two tuples, so a changed fact, such as the two
   * exports in 30 days, has to be edited in both. Curly quotes and apostrophes in the texts need
   * no escaping inside the single-quoted strings.
   */
  en: [category: string, question: string, answer: string];
}

/**
 * The order here is the order in the answer, since the route maps the list without sorting it;
 * questions of one category stand together for that reason. A new entry needs no other step on
 * this side: it is served and can be voted on at once, because the vote route looks up ids in this
 * same list. Removing an entry ends both, but leaves its stored votes in the table. The answers
 * quote button labels word for word, in `「」` or curly quotes, so a label renamed in the app has to
 * be changed here in both languages.
 */
export const FAQ: Question[] = [
  {
    id: 'first-books',
    link: 'scan_inventory',
    zh: [
      '书架',
      '第一次用，怎么最快把家里的书放上书架？',
      '打开「盘点藏书」，对着书背后的条码一本接一本扫过去就行，不用等它认完。\n\n认不出来的先留在书架上，当时或以后填上书名就行。没有条码的老书，直接输书名。\n\n**一次二三十本**是最舒服的量。孩子在旁边的话，让他来扫，你来递书。',
    ],
    en: [
      'Shelf',
      'What is the quickest way to get our books onto the shelf?',
      'Open “Stock the shelf” and point the phone at one barcode after another. There is no need to wait for each book.\n\nWhat isn’t recognised stays on the shelf, and you type its title then or later. Old books without a barcode come in by their title.\n\n**Twenty or thirty at a time** is a comfortable pile. If your child is around, let them scan while you hand over the books.',
    ],
  },
  {
    id: 'wrong-book',
    zh: [
      '书架',
      '扫出来的不是手里这本书，怎么办？',
      '有些套书共用一个条码，有些条码印错了。在扫码结果上点「不是这本？」，挑出对的那一本，或者填上书名。\n\n以前记的阅读还留在扫错的那本上：到「记录」页点开，删掉，再给对的那本记一次。',
    ],
    en: [
      'Shelf',
      'The scan shows another book than the one in my hand. What now?',
      'Some sets share one barcode, and some barcodes are misprinted. Tap “Not this book?” on the result, then pick the right book, or type its title.\n\nWhat you have logged before stays with the wrong book: delete it on the “Log” tab, and log it for the right one.',
    ],
  },
  {
    id: 'box-set',
    zh: [
      '书架',
      '套装怎么管？我家只有其中几本',
      '书架上一套书默认收成一格，点开能看到每一册；还不知道有哪几册的，可以在那里补上。\n\n只有其中几本也没关系：点开没有的那一册，点「从书架移出」。以后补齐了，扫一下就回来。\n\n家里自己凑的一套，比如恐龙书，可以长按其中一本，再点选其他几本，然后点「并为套装」。',
    ],
    en: [
      'Shelf',
      'How do box sets work? We only have some of the books',
      'A set takes one place on the shelf. Open it to see each volume, or to name them if they aren’t known yet.\n\nIt is fine to own only some of them: open a volume that you don’t have, and tap “Take off the shelf”. Scan it if it turns up later.\n\nYou can make a set of your own, such as all dinosaur books: press and hold one of them, tick the others, and tap “Group as a set”.',
    ],
  },
  {
    id: 'find-at-home',
    zh: [
      '书架',
      '怎么记住一本书放在家里哪儿？',
      '盘点前点「新增位置」，给书柜拍张照，在照片上圈出一格一格的位置，再把书扫进去。\n\n之后在书页上点「存放位置」，就能看到那张照片，位置亮着。\n\n书柜变了样，就在「管理存放位置」里点开它，点「再拍一张」，再删掉旧照片。书还记在这个书柜里，只是要在新照片上重新选位置。',
    ],
    en: [
      'Shelf',
      'How can the app tell me where a book stands at home?',
      'Tap “Add a place” before you stock the shelf, photograph the bookcase, mark the spots on the photo, and scan the books into them.\n\nFrom then on, “Stored at” on a book’s page shows that photo with its spot lit up.\n\nWhen the bookcase looks different, open it under “Manage shelf spots”, tap “Add another photo”, and delete the old one. The books stay with the bookcase, but need new spots on the photo.',
    ],
  },
  {
    id: 'library-books',
    zh: [
      '书架',
      '图书馆借的书能放进来吗？',
      '能。盘点前点「这批是借来的」，记下从哪儿借的。书架上会单独列出「待还」。\n\n还书那天点开「待还」，用「扫码批量还书」把条码扫一遍，就知道这一袋有没有漏掉的。还掉的书，读过的记录都还在。',
    ],
    en: [
      'Shelf',
      'Can library books go on the shelf too?',
      'Yes. Tap “This batch is borrowed” before you scan them, and name the lender. Everything borrowed is listed under “To return”.\n\nOn the way back, tap “Scan to return” there, scan the barcodes, and see whether a book is still missing from the bag. Readings of returned books stay.',
    ],
  },
  {
    id: 'log-reading',
    link: 'scan_checkin',
    zh: [
      '阅读记录',
      '读完一本书，怎么记最省事？',
      '扫一下书，或者在书页上点「记一次」，两下就好。时间和页数都可以不填。\n\n昨天忘了记？点「记一次」以后选「昨天」。第二天补上的，连续天数不会断。',
    ],
    en: [
      'Reading log',
      'What is the easiest way to log a reading?',
      'Scan the book, or tap “Log a read” on its page: two taps. Minutes and pages are optional.\n\nForgot yesterday? Tap “Log a read”, then “Yesterday”. A reading that is logged one day late still keeps the streak.',
    ],
  },
  {
    id: 'reading-mode',
    zh: [
      '阅读记录',
      '阅读模式是做什么的？',
      '陪读的十五分钟里，它只做三件事：计时、给你几句可以问孩子的话、记下孩子说的话或不认识的词。\n\n点了「开始读」，手机扣在一边也会继续计时。读完点「完成阅读」，再点「记录这次阅读」。',
    ],
    en: [
      'Reading log',
      'What is reading mode for?',
      'During the quarter of an hour you read together it does three things: it keeps the time, offers questions to ask your child, and takes down what they said or a new word.\n\nTap “Start reading” and put the phone face down; the time goes on. At the end, tap “Finish reading”, then “Log this reading”.',
    ],
  },
  {
    id: 'streak-broken',
    zh: [
      '阅读记录',
      '我明明读了，连续天数怎么断了？',
      '连续天数看的是**当天或第二天记下**的阅读。更晚补记的照样算进次数和时长，只是不接续天数。\n\n换了手机或者没联网的话，先到「数据与同步」看看有没有没传上去的记录。',
    ],
    en: [
      'Reading log',
      'We did read. Why is the streak broken?',
      'The streak counts readings that are **logged on the same or the next day**. Later ones still count towards times and minutes.\n\nIf you changed phones or were offline, look under “Data sync” whether something still waits to be sent.',
    ],
  },
  {
    id: 'plan-books',
    zh: [
      '阅读计划',
      '计划里的书是怎么挑出来的？',
      '只从你家书架上挑，先看最近读过什么。知道书里有什么的话，也看孩子的年龄、你选的侧重和语言。每本书下面都写着为什么是它。\n\n不合适就点「换一本」。想让某本书排进下一次的计划，在书页上点「加入计划」。',
    ],
    en: [
      'Reading plan',
      'How are the books of a plan chosen?',
      'Only from your own shelf, by what was read lately. Once it is known what is in your books, your child’s age and the focus and languages that you chose count, too. The reason stands under each book.\n\nTap “Swap” where a book doesn’t fit. To have a certain one in the next plan, tap “Add to plan” on its page.',
    ],
  },
  {
    id: 'skip-content',
    zh: [
      '阅读计划',
      '有些内容不想让孩子读到，能跳过吗？',
      '能。知道书里有什么以后，计划设置里会出现「跳过的内容」，选上比如「恐怖与惊吓」，排计划时就会绕开带这类提醒的书。\n\n你自己加进去的书、跟着书单来的书不受影响。',
    ],
    en: [
      'Reading plan',
      'Can the plan leave out certain content?',
      'Yes, once it is known what is in your books. Then “Skipped content” stands in the plan’s settings: choose, for instance, “Scary & frightening”, and books with such a note are left out.\n\nBooks you add yourself and books from lists you follow are not affected.',
    ],
  },
  {
    id: 'invite',
    link: 'family',
    zh: [
      '家庭',
      '怎么让爸爸、奶奶也一起用？',
      '在家庭页点「邀请家人」，把邀请卡发过去，或者让对方当面扫码。对方选好和孩子的关系，你确认之后就能一起记。\n\n谁能盘点、谁能改计划，都可以单独设。',
    ],
    en: [
      'Family',
      'How can Dad or Grandma join in?',
      'Tap “Invite family” on the family page and send the card, or let them scan the code. They choose who they are to the children, you approve them, and you keep one log together.\n\nYou decide for each person who may add books or change the plan.',
    ],
  },
  {
    id: 'child-device',
    zh: [
      '家庭',
      '孩子能在自己的平板上用吗？',
      '能。在设置里选中孩子，点铅笔，再选「孩子的设备」，把六位数字输到孩子的平板上。\n\n那台平板上有这个孩子的记录和计划，也看得到全家的书架和想读清单，所以准备送的书别记在里面。能不能加书、改计划、看徽章，都由你定，随时可以收回。',
    ],
    en: [
      'Family',
      'Can my child use the app on their own tablet?',
      'Yes. Choose your child in Settings, tap the pencil, then “Child’s own device”, and type the six digits into the tablet.\n\nThe tablet shows this child’s log and plan, and the shelf and the wishes of the whole family, so keep presents out of both. You decide whether they may add books, change the plan or see badges, and you can take the device back at any time.',
    ],
  },
  {
    id: 'two-homes',
    zh: [
      '家庭',
      '孩子在两个家轮流住，书怎么管？',
      '两边用同一个家庭，给每个家记一个书柜：盘点前点「新增位置」，拍下书柜，用那个家起名。这样每本书在哪边，书页上都看得到。书跟着孩子换了地方，就在那里点「更新」，选另一个书柜。\n\n阅读记录和连续天数两边接着算。计划会从两边的书里挑，碰上在另一边的书，点「换一本」。',
    ],
    en: [
      'Family',
      'Our child lives in two homes. How do we keep track of the books?',
      'Stay one family here, with a bookcase for each home: tap “Add a place” before you stock the shelf, photograph the bookcase, and name it after the home. Each book’s page then tells where the book is. When it moves with your child, tap “Update” there and choose the other bookcase.\n\nLog and streak go on in both homes. The plan chooses from both, too: tap “Swap” if a book is in the other one.',
    ],
  },
  {
    id: 'separation',
    link: 'family',
    zh: [
      '家庭',
      '我们分开了，谁还看得到什么？',
      '自己点「退出这个家庭」，或者被「移出家庭」的人，不再看得到这里的书架和记录，原来的邀请码也会失效。TA 记过的阅读会留下。超级管理员要先转让，才能退出。\n\n**孩子的设备不会跟着退出**：拿着它的人仍然看得到书架和孩子的记录。要收回，就在孩子的档案里点「孩子的设备」。印出来的阅读记录单，扫码也仍然看得到，直到孩子的档案被删除。之后用原来的名字再添加孩子，阅读记录就会回来。\n\n想把藏书带去自己的新家庭，退出前先「导出藏书」，再到那边「导入书单」。阅读记录带不过去。',
    ],
    en: [
      'Family',
      'We are separating. Who still sees what?',
      'Whoever taps “Leave this family”, or is taken out by “Remove from family”, no longer sees its shelf and log, and the invite code that they know ends. What they have logged stays. The owner has to hand the family over before leaving.\n\n**A child’s own device stays signed in**: it shows the shelf and the child’s log to whoever holds it. To take it back, open “Child’s own device” in the child’s profile. A printed reading log can still be opened by its code, too, until the child’s profile is deleted. Add the child again by the same name, and the readings come back.\n\nTo take the books along into a family of your own, use “Export books” before you leave, and “Import books” there. The log can’t be taken along.',
    ],
  },
  {
    id: 'offline',
    link: 'data_sync',
    zh: [
      '数据与账号',
      '没有网络也能用吗？',
      '能。书架、记录、计划都存在手机里，没网照样扫、照样记。一连上网，改动会自动同步给全家。\n\n想确认传上去没有，看「数据与同步」那一行。',
    ],
    en: [
      'Data and account',
      'Does it work without a connection?',
      'Yes. Shelf, log and plan are kept on the phone, so you can scan and log anywhere. Once you are online again, changes reach the whole family by themselves.\n\nThe “Data sync” row tells whether everything has been sent.',
    ],
  },
  {
    id: 'new-phone',
    zh: [
      '数据与账号',
      '换手机了，数据会丢吗？',
      '不会。用同一个手机号或邮箱登录，家里的数据会自己下来。\n\n旧手机退出之前，先连一次网，让没传的记录传完。旧手机丢了，到「账号安全」里让它退出登录。',
    ],
    en: [
      'Data and account',
      'I have a new phone. Will anything be lost?',
      'No. Sign in with the same phone number or e-mail address and everything comes back.\n\nLet the old phone go online once more before you sign it out, so that its last changes are sent. If it is lost, sign it out under “Security”.',
    ],
  },
  {
    id: 'export',
    zh: [
      '数据与账号',
      '我能把书架导出来吗？',
      '能。在设置里点「导出藏书」，会得到一张表格：书名、书号、放在哪儿、什么时候来的。三十天里可以导两次。',
    ],
    en: [
      'Data and account',
      'Can I take our shelf with me?',
      'Yes. “Export books” in Settings makes a spreadsheet with titles, ISBNs, places and dates. You can do that twice in 30 days.',
    ],
  },
  {
    id: 'from-another-app',
    link: 'import',
    zh: [
      '数据与账号',
      '书已经记在别的 App 里了，要重新扫吗？',
      '不用。把那边导出的表格在「导入书单」里选上就行，表格里要有 ISBN 一列。能对上的直接上架，拿不准的会问你；没有书号的，扫一下或者填书名。',
    ],
    en: [
      'Data and account',
      'Our books are in another app already. Do I have to scan them again?',
      'No. Choose the spreadsheet that the other app exports under “Import books”. It needs a column called ISBN. What is certain goes onto the shelf, and about the rest you are asked. Books without an ISBN you scan, or type their titles.',
    ],
  },
];
