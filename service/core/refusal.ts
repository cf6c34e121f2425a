/** Refusals that the app has no text of its own for. */
const TEXTS: Record<string, [zh: string, en: string]> = {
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
};

/** An answer that says no. The app finds its own text for `code` in the user's language. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    readonly params: Record<string, unknown> = {},
    readonly reason?: 'family-gone' | 'session',
  ) {
    // The app's import page finds its text by the message. That has to be the whole code, such as
    // `import:format`.
    super(code.includes(':') ? code : code.replaceAll('_', ' '));
  }

  textIn(lang: 'zh' | 'en'): string {
    return TEXTS[this.code]?.[lang === 'zh' ? 0 : 1] ?? this.message;
  }
}

export const missing = (code = 'book_not_found') => new Refusal(404, code);
