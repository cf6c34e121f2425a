/*
 * Holds the wording of the consent screens in Chinese and English: the question of who uses the
 * device, the page a child reads with a guardian, the general welcome with its two documents, and
 * the screen shown after a refusal. Several sentences state facts about storage and data use, so
 * they are bound to how the app behaves and not just to style.
 */
import type { Texts } from './texts';

/**
 * Some entries quote others and must change with them: `outro` names the button label in `agree`,
 * and `needBodyAndroid` repeats the titles in `terms` and `privacy`. The age limit of 14 is
 * written out in `ageAdultHint`, `ageMinorHint` and `minorIntro`. `ageNote` promises that the
 * answer stays on the device, so sending it elsewhere would make the text untrue. `minorPoints`
 * and `points` are lists, one statement per item.
 */
export const consentZh = {
  ageTitle: '现在是谁在用这台设备？',
  ageAdult: '大人',
  ageAdultHint: '已满 14 周岁',
  ageMinor: '孩子',
  ageMinorHint: '未满 14 周岁',
  ageNote: '这个选择只保存在这台设备上',
  ageWrong: '选错了',
  minorTitle: '请叫上家长一起看',
  minorIntro: '你未满 14 周岁，需要家长或其他监护人看完下面的内容并同意，才能继续：',
  minorPoints: [
    '这台设备由家长开通，开通后可以查书、记录阅读、写笔记',
    '我们会记录孩子在这台设备上的阅读、笔记和生词，以及设备型号和登录 IP',
    '家长随时可以收回这台设备',
  ],
  minorAgree: '家长同意',
  childRules: '《儿童个人信息保护规则》',
  title: '欢迎使用蓝鹊小屋',
  intro:
    '你和孩子的个人信息对我们很重要。开始之前，请先看看下面两份文件，了解我们会收集什么、用来做什么。几个要点：',
  camera: '扫码和拍封面时会用到相机',
  points: [
    '昵称、阅读记录等个人信息保存在中国大陆的服务器上，并在你家的设备之间同步',
    '为了识别和分析图书，书名、ISBN 和封面会交给中国大陆的大模型服务商处理，孩子的信息不会发过去',
  ],
  /**
   * Only an app that is registered in China says `points`. All others say `kept` and `sought`, since
   * their service runs on a family's own machine. The privacy page says `kept`, too.
   */
  kept: '手机号或邮箱、家庭成员、书架、阅读记录和你上传的照片，都存在一个数据文件里，就在运行这个服务的机器上',
  sought:
    '为了识别和分析图书，书名、ISBN 和图书照片可能会发给《隐私政策》里写明的外部服务，孩子的信息不会发过去',
  linkPrefix: '点击查看',
  terms: '《用户协议》',
  privacy: '《隐私政策》',
  outro: '点「同意」，表示你已阅读并同意这两份文件。',
  agree: '同意',
  disagree: '不同意',
  needTitle: '需要你的同意才能继续',
  needBodyAndroid:
    '同意《用户协议》和《隐私政策》后，才能使用蓝鹊小屋。如果还是不同意，可以退出应用。',
  exit: '退出应用',
  agreeContinue: '同意并继续',
  openFail: '打不开协议页面',
};

/**
 * `linkPrefix` ends in a space because a document name follows it directly; the Chinese one needs
 * none. The document names carry no title brackets here, so only the capitals set them apart
 * inside `needBodyAndroid` and `sought`. The statements on what is stored, where, and what is sent
 * out have to say the same as the Chinese ones, item by item.
 */
export const consentEn: Texts<typeof consentZh> = {
  ageTitle: "Who's using this device?",
  ageAdult: 'A grown-up',
  ageAdultHint: '14 or older',
  ageMinor: 'A child',
  ageMinorHint: 'Under 14',
  ageNote: 'Your answer stays on this device',
  ageWrong: 'Wrong choice',
  minorTitle: 'Please read this with a grown-up',
  minorIntro:
    'You’re under 14, so a parent or guardian needs to read the following and agree before you continue:',
  minorPoints: [
    'A grown-up sets up this device. After that it can look up books, log reading and keep notes',
    'We record the child’s reading, notes and vocabulary on this device, plus the device model and sign-in IP',
    'A grown-up can take back this device at any time',
  ],
  minorAgree: 'Guardian agrees',
  childRules: 'Rules for Protecting Children’s Personal Information',
  title: 'Welcome to Wrenfold',
  intro:
    'Your and your children’s personal information matters to us. Before you start, please read the two documents below to see what we collect and why. In short:',
  camera: 'The camera is used when you scan a barcode or photograph a cover',
  points: [
    'Personal information such as nicknames and reading logs is stored on servers in mainland China and synced between your family’s devices',
    'To identify and analyse books, titles, ISBNs and covers are processed by a large-model provider in mainland China — never any information about your children',
  ],
  kept: 'Phone number or email, family members, shelf, reading log and the photos you upload stay in one data file on the machine that runs this service',
  sought:
    'To identify and analyse books, titles, ISBNs and book photos may go to services that the Privacy Policy names — never any information about your children',
  linkPrefix: 'Read the ',
  terms: 'Terms of Service',
  privacy: 'Privacy Policy',
  outro: 'By tapping “Agree”, you confirm that you have read and agree to both documents.',
  agree: 'Agree',
  disagree: 'Disagree',
  needTitle: 'Your consent is needed to continue',
  needBodyAndroid:
    'Wrenfold can only be used once you agree to the Terms of Service and the Privacy Policy. If you still disagree, you can exit the app.',
  exit: 'Exit app',
  agreeContinue: 'Agree and continue',
  openFail: 'Could not open that page',
};
