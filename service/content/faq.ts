/** A question that parents ask, and its answer, in both languages. */
interface Question {
  id: string;
  link?: string;
  zh: [category: string, question: string, answer: string];
  en: [category: string, question: string, answer: string];
}

export const FAQ: Question[] = [
  {
    id: 'first-books',
    link: 'scan_inventory',
    zh: [
      '书架',
      '第一次用，怎么最快把家里的书放上书架？',
      '打开「盘点」，对着书背后的条码一本接一本扫过去就行，不用等它认完。\n\n认不出来的先留在书架上，当时或以后填上书名就行。没有条码的老书，直接输书名。\n\n**一次二三十本**是最舒服的量。孩子在旁边的话，让他来扫，你来递书。',
    ],
    en: [
      'Shelf',
      'What is the quickest way to get our books onto the shelf?',
      'Open **Stock** and point the phone at one barcode after another. There is no need to wait for each book.\n\nWhat isn’t recognised stays on the shelf, and you type its title then or later. Old books without a barcode come in by their title.\n\n**Twenty or thirty at a time** is a comfortable pile. If your child is around, let them scan while you hand over the books.',
    ],
  },
  {
    id: 'wrong-book',
    zh: [
      '书架',
      '扫出来的不是手里这本书，怎么办？',
      '有些套书共用一个条码，有些条码印错了。在扫码结果上点「不是这本？」，从列表里挑对的那一本；列表里没有的话，填上书名。\n\n之前记的阅读和笔记会跟着你选的那本书走，不会丢。',
    ],
    en: [
      'Shelf',
      'The scan shows another book than the one in my hand. What now?',
      'Some sets share one barcode, and some barcodes are misprinted. Tap **Not this book?** on the result, then pick the right book from the list, or type its title.\n\nReadings and notes you already made move to the book you choose. Nothing is lost.',
    ],
  },
  {
    id: 'box-set',
    zh: [
      '书架',
      '套装怎么管？我家只有其中几本',
      '书架上一套书默认收成一格，点开能看到每一册。\n\n只有其中几本也没关系：在套装页把没有的几册标成不在家。以后补齐了，扫一下就回来。\n\n家里自己凑的一套，比如恐龙书，可以长按其中一本，再点选其他几本，然后点「并为套装」。',
    ],
    en: [
      'Shelf',
      'How do box sets work? We only have some of the books',
      'A set takes one place on the shelf; open it to see each volume.\n\nIt is fine to own only some of them. Take the missing volumes off the shelf on the set’s page, and scan them later if they turn up.\n\nYou can make a set of your own, such as “dinosaurs”: press and hold one of the books, tick the others, and choose **Group as a set**.',
    ],
  },
  {
    id: 'find-at-home',
    zh: [
      '书架',
      '怎么记住一本书放在家里哪儿？',
      '给书柜拍张照，在照片上圈出一格一格的位置，再把书放进去。\n\n之后打开任何一本书，都能看到那张照片，位置亮着。搬了家具，重拍一张就好，书不用重新放。',
    ],
    en: [
      'Shelf',
      'How can the app tell me where a book stands at home?',
      'Photograph the bookcase, mark the spots on the photo, and file books in them.\n\nFrom then on each book shows that photo with its spot lit up. After moving furniture, take a new photo; the books stay filed.',
    ],
  },
  {
    id: 'library-books',
    zh: [
      '书架',
      '图书馆借的书能放进来吗？',
      '能。放书的时候点「这本是借来的」，记下从哪儿借的。书架上会单独列出「待还」。\n\n还书那天点开「待还」，用「扫码批量还书」把条码扫一遍，就知道这一袋有没有漏掉的。还掉的书，读过的记录都还在。',
    ],
    en: [
      'Shelf',
      'Can library books go on the shelf too?',
      'Yes. Choose a lender when you file the book. Everything borrowed is listed under **To return**.\n\nOn the way back, scan the barcodes once and see whether a book is still missing from the bag. Readings of returned books stay.',
    ],
  },
  {
    id: 'log-reading',
    link: 'scan_checkin',
    zh: [
      '阅读记录',
      '读完一本书，怎么记最省事？',
      '扫一下书，或者在书页上点「记一次」，两下就好。时间和页数都可以不填。\n\n昨天忘了记？在「记录」页点「补记昨天」。第二天补上的，连续天数不会断。',
    ],
    en: [
      'Reading log',
      'What is the easiest way to log a reading?',
      'Scan the book, or log it from its page: two taps. Minutes and pages are optional.\n\nForgot yesterday? Use **Log yesterday** on the Log tab. A reading that is logged one day late still keeps the streak.',
    ],
  },
  {
    id: 'reading-mode',
    zh: [
      '阅读记录',
      '「阅读模式」是做什么的？',
      '陪读的十五分钟里，它只做三件事：计时、给你一句可以问孩子的话、记下孩子说的话或不认识的词。\n\n手机扣在一边也会继续计时。读完点一下，这次阅读就记好了。',
    ],
    en: [
      'Reading log',
      'What is reading mode for?',
      'During the quarter of an hour you read together it does three things: it keeps the time, offers one line to ask your child, and takes down what they said or a new word.\n\nPut the phone face down; the time goes on. One tap at the end logs the reading.',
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
      'The streak counts readings that are **logged on the same or the next day**. Later ones still count towards times and minutes.\n\nIf you changed phones or were offline, look under **Data sync** whether something still waits to be sent.',
    ],
  },
  {
    id: 'plan-books',
    zh: [
      '阅读计划',
      '计划里的书是怎么挑出来的？',
      '只从你家书架上挑。先看孩子的年龄，再看你选的侧重、语言比例和最近读过什么。每本书下面都写着为什么是它。\n\n不合适就点「换一本」。想让某本书排进去，在书页上点「加入计划」。',
    ],
    en: [
      'Reading plan',
      'How are the books of a plan chosen?',
      'Only from your own shelf: by your child’s age first, then by the focus and language mix you chose and by what was read lately. The reason stands under each book.\n\nSwap what doesn’t fit. To have a certain book in the plan, add it from its page.',
    ],
  },
  {
    id: 'skip-content',
    zh: [
      '阅读计划',
      '有些内容不想让孩子读到，能跳过吗？',
      '能。知道书里有什么以后，计划设置里会出现「跳过的内容」，选上比如「吓人的画面」，排计划时就会绕开带这类提醒的书。\n\n你自己加进去的书、跟着书单来的书不受影响。',
    ],
    en: [
      'Reading plan',
      'Can the plan leave out certain content?',
      'Yes, once it is known what is in your books. Then **Skipped content** stands in the plan’s settings: choose, for instance, scary scenes, and books with such a note are left out.\n\nBooks you add yourself and books from lists you follow are not affected.',
    ],
  },
  {
    id: 'invite',
    link: 'family',
    zh: [
      '家庭',
      '怎么让爸爸、奶奶也一起用？',
      '在「家庭」页点「邀请家人」，把邀请卡发过去，或者让对方当面扫码。对方选好和孩子的关系，你确认之后就能一起记。\n\n谁能盘点、谁能改计划，都可以单独设。',
    ],
    en: [
      'Family',
      'How can Dad or Grandma join in?',
      'Tap **Invite family** on the family page and send the card, or let them scan the code. They choose who they are to the children, you approve them, and you keep one log together.\n\nYou decide for each person who may add books or change the plan.',
    ],
  },
  {
    id: 'child-device',
    zh: [
      '家庭',
      '孩子能在自己的平板上用吗？',
      '能。在设置里点开孩子的档案，选「孩子的设备」，把六位数字输到孩子的平板上。\n\n那台平板只看得到这个孩子的内容。能不能加书、改计划、看徽章，都由你定，随时可以收回。',
    ],
    en: [
      'Family',
      'Can my child use the app on their own tablet?',
      'Yes. Open your child’s profile in Settings, choose **Child’s own device**, and type the six digits into the tablet.\n\nThe tablet shows this child’s things only. You decide whether they may add books, change the plan or see badges, and you can take the device back at any time.',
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
      'Yes. Shelf, log and plan are kept on the phone, so you can scan and log anywhere. Once you are online again, changes reach the whole family by themselves.\n\nThe **Data sync** row tells whether everything has been sent.',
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
      'No. Sign in with the same phone number or e-mail address and everything comes back.\n\nLet the old phone go online once more before you sign it out, so that its last changes are sent. If it is lost, sign it out under **Security**.',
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
      'Yes. **Export books** in Settings makes a spreadsheet with titles, ISBNs, places and dates. You can do that twice in 30 days.',
    ],
  },
  {
    id: 'from-another-app',
    link: 'import',
    zh: [
      '数据与账号',
      '书已经记在别的 App 里了，要重新扫吗？',
      '不用。把那边导出的表格在「导入书单」里选上就行。能对上的直接上架，拿不准的会一本一本问你。',
    ],
    en: [
      'Data and account',
      'Our books are in another app already. Do I have to scan them again?',
      'No. Choose the spreadsheet that the other app exports under **Import books**. What is certain goes onto the shelf; about the rest you are asked, one by one.',
    ],
  },
];
