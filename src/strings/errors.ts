/*
 * Words the failures a user can meet: connection and sign-in problems, saves that did not go
 * through, a crashed page, an unsuccessful book analysis and a used-up quota. Most entries are
 * plain strings chosen by key; two of them take the status code or the server address.
 */
import { type Texts } from './texts';

export const errorsZh = {
  noServer: '还没设置服务器地址，请先填写',
  notSignedIn: '未登录',
  // The status goes in as a bare number, so 500 reads '请求失败（500）' and its meaning is left
  // unexplained.
  requestFailed: (status: number) => `请求失败（${status}）`,
  // The '\n' separates the failure from the advice, so the place that shows it has to keep line
  // breaks. The address is printed as passed, which lets the user spot a typing mistake in it.
  unreachable: (address: string) =>
    `连不上服务器 ${address}\n检查手机和电脑是否在同一 Wi-Fi、地址是否正确`,
  connectionLost: '网络断了一下，没传完',
  offline: '手机现在没有联网',
  timedOut: '网络太慢，没等到服务器回应，稍后再试一次',
  deviceFull: '这台设备的存储空间满了，没存上。清理一些空间再试一次',
  gone: '没存上：家人刚改过或删掉了它',
  familySwitched: '账号已切换，本地数据已重置，请再同步一次',
  sessionExpired: '登录已过期，请重新登录',
  createBookFailed: '新建书籍失败',
  crashTitle: '这一页出了点问题',
  crashBody: '书架和记录都还在。再试一次；还不行的话，把 App 关掉重新打开',
  crashRetry: '再试一次',
};

/**
 * `connectionLost`, `offline` and `timedOut` stay separate because each describes a different
 * situation: a transfer cut short, no connection at all, and no reply in time.
 */
export const errorsEn: Texts<typeof errorsZh> = {
  noServer: 'No server address set yet — enter it first',
  notSignedIn: 'Not signed in',
  requestFailed: (status) => `Request failed (${status})`,
  unreachable: (address) =>
    `Cannot reach ${address}\nCheck that the phone and the server are on the same Wi-Fi and that the address is right`,
  connectionLost: 'The connection dropped before it finished',
  offline: "You're offline",
  timedOut: 'The network is too slow — no reply from the server. Try again in a moment',
  deviceFull: 'This device is full, so that wasn’t saved. Free up some space and try again',
  gone: 'Not saved: changed or deleted elsewhere',
  familySwitched: 'Account changed — local data was reset. Please sync once more',
  sessionExpired: 'Session expired — please sign in again',
  createBookFailed: 'Could not create the book',
  crashTitle: 'Something went wrong on this page',
  crashBody:
    'Your shelf and reading log are safe. Try again — if that doesn’t help, close the app and reopen it',
  crashRetry: 'Try again',
};

/**
 * Why a book has no name or evaluation. The service stores the Chinese text in the book's `ai_error`,
 * and the app finds the English one by it. For a text that is reworded here, the English app shows
 * `generic` wherever the former wording is stored already.
 */
export const aiErrorsZh = {
  notFound: '没查到书目信息，请拍封面或手动录入',
  notBook: '这不像图书的条码，可以拍封面或手动录入',
  proposal: 'AI 找到一个可能的书名，等你确认',
  failed: '分析时出错了，可以再试一次',
  generic: '分析没成功，可以再试一次',
};

/**
 * Matched to the Chinese table by key: a stored '分析时出错了，可以再试一次' is the text of `failed` and leads
 * to 'Something went wrong during analysis. You can try again'. Rewording these English texts does
 * not disturb that match, since only the Chinese wording is compared.
 */
export const aiErrorsEn: Texts<typeof aiErrorsZh> = {
  notFound: 'No catalogue record found. Photograph the cover or enter it by hand',
  notBook: "This doesn't look like a book barcode. Photograph the cover or enter it by hand",
  proposal: 'The AI found a possible title — waiting for you to confirm',
  failed: 'Something went wrong during analysis. You can try again',
  generic: "The analysis didn't work. You can try again",
};

/**
 * Points to entering the title by hand, so a used-up quota does not leave the user without a next
 * step.
 */
export const quotaZh = {
  draftNote: '额度暂时用完了 · 现在可以手动填书名',
};

export const quotaEn: Texts<typeof quotaZh> = {
  draftNote: 'Quota used up for now · you can type the title in manually',
};
