/*
 * Holds what a visitor without an account reads: prompts to sign in, labels for the sample shelf,
 * and the introduction shown for it. All of it is plain text in two tables, the English one typed
 * from the Chinese.
 */
import type { Texts } from './texts';

/**
 * introBody makes promises: what is done on the sample shelf stays on this phone, reaches no
 * account, and is gone at the next start or sign-in. If that behavior changes, this text must
 * change too, in both languages.
 */
export const guestZh = {
  needAccount: '登录后才能用这个功能',
  signIn: '登录 / 注册',
  badge: '注册登录',
  wallScanTitle: '登录后就能扫码',
  wallScanBody: '扫一本书，会看到它适合几岁、能培养什么、怎么陪孩子读。先看看示例书架里的一本：',
  wallSampleLabel: '示例',
  searchHint: '登录后可以搜全网书目',
  cardTitle: '你在看示例书架',
  cardBody: '书、记录和计划都是示例。登录后换成你家自己的。',
  demoUnavailable: '示例书架还没准备好，先登录试试吧',
  introTitle: '先看看示例书架',
  introBody:
    '这里的书、孩子、打卡记录和阅读计划都是示例数据。你在里面做的操作只留在这台手机上，不会保存到任何账号，下次打开 App 或登录后就清空了。',
  introSignUp: '想记下自己家的书？去注册 / 登录',
  introConfirm: '进入示例书架',
  introBusy: '正在准备…',
  introClose: '先不看',
};

export const guestEn: Texts<typeof guestZh> = {
  needAccount: 'Sign in to use this',
  signIn: 'Sign in / Sign up',
  badge: 'Sign up',
  wallScanTitle: 'Sign in to scan books',
  wallScanBody:
    'Scan a book to see what age it suits, what it builds and how to read it together. Here’s one from the sample shelf:',
  wallSampleLabel: 'Sample',
  searchHint: 'Sign in to search every book',
  cardTitle: 'You’re looking at a sample shelf',
  cardBody: 'The books, check-ins and plan are examples. Sign in to make it your own.',
  demoUnavailable: 'The sample shelf isn’t ready yet — try signing in instead',
  introTitle: 'Take a look at a sample shelf',
  introBody:
    'The books, child, check-ins and reading plan here are all sample data. Anything you do stays on this phone only — it isn’t saved to an account and is cleared the next time you open the app or sign in.',
  introSignUp: 'Want to track your own books? Sign up / sign in',
  introConfirm: 'Enter the sample shelf',
  introBusy: 'Setting up…',
  introClose: 'Not now',
};
