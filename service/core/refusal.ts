import { contentNotesEn, contentNotesZh } from '@/strings/content-notes';
import { aboutPageEn, aboutPageZh, faqPageEn, faqPageZh } from '@/strings/help';
import { type importPageZh } from '@/strings/moving-books';
import { serverErrorsEn, serverErrorsZh } from '@/strings/server-errors';

/** The texts for codes that the app doesn't know. */
const TEXTS = {
  not_allowed: [
    '家里的管理员没有给你开这个权限',
    'A family admin hasn’t given you this permission',
  ],
  owner_stays: [
    '先把超级管理员转让给别人，再退出',
    'Hand the family over to someone before you leave',
  ],
  session_moved: [
    '这台设备刚换了家庭，请再试一次',
    'This device has just changed families. Please try again',
  ],
  invalid_field: ['有一项填写得不对', 'One of the fields isn’t right'],
  consent_required: ['需要监护人先同意', 'A guardian has to agree first'],
  member_not_found: ['找不到这位家人', 'That family member can’t be found'],
  merge_busy: ['其中一个家庭已经有一个合并请求', 'One of the families already has a merge request'],
  merge_not_found: ['这个合并请求已经不在了', 'That merge request is gone'],
  device_not_found: ['这台设备已经移除了', 'That device has been removed'],
  session_not_found: ['这台设备已经退出了', 'That device is signed out already'],
  location_not_found: ['这个位置已经不在了', 'That place is gone'],
  plan_not_found: ['这份计划已经不在了', 'That plan is gone'],
  too_many_accounts: [
    '今天从这个网络注册的账号太多了，换个网络，或者明天再试',
    'Too many accounts were opened on this network today. Try another one, or come back tomorrow',
  ],
  no_mail_server: [
    '这里发不了邮件，可以找管理这个服务的人帮忙',
    'No email is sent from here. Whoever runs this service can help',
  ],
  catalogues_down: ['公开书目库暂时没有回应', 'The public catalogues aren’t answering right now'],
  not_found: ['没有这个页面', 'There is no such page'],
  article_not_found: [aboutPageZh.gone, aboutPageEn.gone],
  faq_not_found: [faqPageZh.gone, faqPageEn.gone],
  vote_invalid: [faqPageZh.voteFail, faqPageEn.voteFail],
  supplement_limit: [contentNotesZh.quota, contentNotesEn.quota],
} satisfies Record<string, [zh: string, en: string]>;

/** Each code needs a text, here or in the app. Otherwise parents would have to read the code. */
export type RefusalCode =
  keyof typeof TEXTS | keyof typeof serverErrorsZh | keyof typeof importPageZh.errors;

type Params = Record<string, unknown>;
type Text = string | ((params: Params) => string);

/** An answer that says no. The app finds its own text for `code` in the user's language. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly code: RefusalCode,
    readonly params: Params = {},
    readonly reason?: 'family-gone' | 'session',
  ) {
    super(code);
  }

  /** The text for apps that have none for the code, or are too old to know it. */
  textIn(lang: 'zh' | 'en'): string {
    const { code, params } = this;
    const own: Partial<Record<RefusalCode, [zh: string, en: string]>> = TEXTS;
    const ofApp: Partial<Record<RefusalCode, Text>> =
      lang === 'zh' ? serverErrorsZh : serverErrorsEn;
    // The app's import page finds its texts by the code itself, such as `import:format`.
    const text = own[code]?.[lang === 'zh' ? 0 : 1] ?? ofApp[code] ?? code;
    return typeof text === 'string' ? text : text(params);
  }
}

export const missing = (code: RefusalCode = 'book_not_found') => new Refusal(404, code);
