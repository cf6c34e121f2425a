/*
 * Turns the codes with which the service refuses a request into sentences for the user, in Chinese
 * and English. A code is looked up as a key in one of the two tables, and its entry is either a
 * finished string or a function that takes the details sent along. Those details are typed
 * unknown, so the functions check them through the small helpers first and put a usual value or a
 * general wording in place of what is missing or garbled. Used-up quotas have a longer function
 * per language, and both take the waiting time from quotaWait.
 */
import { langBadgeEn, langBadgeZh } from './book-vocabulary';
import { own } from './format';
import { type Texts } from './texts';

/** What the service tells about a refusal; it may leave out anything. */
type ErrorParams = Record<string, unknown>;

/**
 * Number.isFinite doesn't convert, so '5', NaN, Infinity and undefined all give the usual value,
 * while 0 and negative numbers pass through. It doesn't narrow the type either: the result stays
 * unknown, which is enough for a template string but not for arithmetic.
 */
const count = (value: unknown, usual: number) => (Number.isFinite(value) ? value : usual);

/**
 * Anything but an array gives an empty list, so a lone string isn't taken apart into letters.
 * Items that aren't strings are dropped; order and duplicates stay.
 */
const texts = (value: unknown) =>
  Array.isArray(value) ? value.filter((each) => typeof each === 'string') : [];

/**
 * A language without a badge name is shown by its code: ['en', 'tlh', 7] becomes English and tlh
 * in the English table.
 */
const langNames = (names: Record<string, string>, langs: unknown) =>
  texts(langs).map((lang) => own(names, lang) ?? lang);

const CHARACTERS_ZH = { upper: '大写字母', lower: '小写字母', digit: '数字' };
/**
 * The articles are part of the texts because they go straight after "still needs" in the sentence.
 */
const CHARACTERS_EN = {
  upper: 'an uppercase letter',
  lower: 'a lowercase letter',
  digit: 'a number',
};

/**
 * Gives 'a', 'a and b' or 'a, b and c'. Short lists need their own branch: a single name would
 * otherwise come out as ' and a', and an empty list as ' and undefined'.
 */
const listed = (names: string[]) =>
  names.length < 2 ? names.join('') : `${names.slice(0, -1).join(', ')} and ${names.at(-1)}`;

/** How long a quota stays used up: minutes below an hour, then whole hours. */
function quotaWait(seconds: unknown) {
  // Without a usable number the wait is taken to be an hour. The typeof test is there for the
  // compiler, since Number.isFinite alone leaves the value unknown.
  const wait = typeof seconds === 'number' && Number.isFinite(seconds) ? seconds : 3600;
  // Rounds up, so that nobody is told to come back too early. The minimum of 1 covers zero and
  // negative waits, and it also matters to the callers: they test `minutes` for truth, and a 0
  // would send them to the hours wording with no hours set.
  const minutes = Math.max(1, Math.ceil(wait / 60));
  // Exactly one of the two fields is set. Hours are rounded up from the minutes already rounded:
  // 5400 s is 90 minutes and so 2 hours.
  return minutes < 60 ? { minutes } : { hours: Math.ceil(minutes / 60) };
}

function quotaZh({ seconds, action, lane }: ErrorParams) {
  const { minutes, hours } = quotaWait(seconds);
  const wait = minutes ? `约 ${minutes} 分钟后恢复` : `约 ${hours} 小时后恢复`;
  // The action is tested before the lane, so an analysis is named as such whichever lane comes
  // with it.
  if (action === 'analyze') return `今天分析新书的次数用完了，${wait}。已经分析过的书照常能看`;
  // `lane` is unknown and compared strictly; a missing or unfamiliar lane ends in the default, the
  // text about recognizing new books. A new lane therefore needs a case here and in quotaEn, or it
  // will read as that.
  switch (lane) {
    case 'typed':
      return `今天联网搜书的次数用完了，${wait}。书库里已经有的书照常能搜到`;
    case 'vocab':
      return `今天查词的次数用完了，${wait}。已经查过的词照常能看`;
    case 'page':
      return `今天拍书页的次数用完了，${wait}`;
    case 'plan':
      return `今天生成计划的次数用完了，${wait}。现在这份计划照常能用`;
    case 'judge':
      return `今天提交核对的次数用完了，${wait}`;
    default:
      return `今天识别新书的次数用完了，${wait}。书库里已经有的书照常能扫`;
  }
}

function quotaEn({ seconds, action, lane }: ErrorParams) {
  // The default of 0 is for the type checker, as `hours` is compared below. It isn't printed: when
  // hours are missing, minutes is at least 1 and wins.
  const { minutes, hours = 0 } = quotaWait(seconds);
  const wait = minutes
    ? `Back in about ${minutes} min`
    : `Back in about ${hours} hour${hours > 1 ? 's' : ''}`;
  // Same order as in quotaZh: the action decides before the lane does.
  if (action === 'analyze')
    return `You've used today's book analyses. ${wait}. Books already analyzed are still there`;
  switch (lane) {
    case 'typed':
      return `You've used today's online book searches. ${wait}. Books already in our library still show up`;
    case 'vocab':
      return `You've used today's word lookups. ${wait}. Words you've looked up are still there`;
    case 'page':
      return `You've used today's page photos. ${wait}`;
    case 'plan':
      return `You've used today's plan refreshes. ${wait}. Your current plan still works`;
    case 'judge':
      return `You've used today's checks. ${wait}`;
    default:
      return `You've used today's new-book lookups. ${wait}. Books already in our library still scan as usual`;
  }
}

/**
 * The keys are the service's codes, so renaming one here cuts it off from its message. Entries
 * that are functions destructure their argument at once and need an object, if only an empty one;
 * undefined would throw. The numbers given to `count` are fallbacks for details that didn't
 * arrive, and they are repeated in the English table, so change them in both.
 */
export const serverErrorsZh = {
  plan_no_lang_books: ({ langs }: ErrorParams) =>
    `书架上暂时没有${langNames(langBadgeZh, langs).join('、')}的书可排，可以在计划设置里把「书的语种」改成不限`,
  plan_no_titles: '书架上还没有带书名的童书，补上书名就能排进计划',
  plan_no_books: '书架上暂时没有能排进计划的书，可以看看「跳过的内容」是不是勾多了',
  no_shared_cover: '这本书还没有大家共用的封面，传一张上来就是了',
  export_email_invalid: '邮箱格式不对',
  statement_range_invalid: '时间段不对',
  statement_range_too_long: '一张记录单最长一年',
  statement_child_missing: '找不到这个孩子',
  statement_too_often: '今天生成得太多了，明天再试',
  statement_empty: '这段时间还没有阅读记录',
  export_email_domain: '这个邮箱收不了信，检查一下 @ 后面的部分',
  export_mail_unavailable: '邮件服务暂时不可用，请稍后再试',
  export_send_failed: '邮件没发出去，请稍后再试。这一次不算次数',
  // `next_at` is printed as it arrives. If it is missing, empty or not a string, the sentence ends
  // after the limit. The 2 exports in 30 days are fixed text here, not a detail from the service.
  export_limit: ({ next_at: next }: ErrorParams) =>
    typeof next === 'string' && next
      ? `30 天内只能导出 2 次，${next} 之后可以再导出`
      : '30 天内只能导出 2 次',
  auth_missing: '请先登录',
  session_expired: '登录已过期，请重新登录',
  auth_invalid: '登录凭证无效，请重新登录',
  session_revoked: '登录凭证已失效，请重新登录',
  device_revoked: '这台设备的登录已被撤销，请重新登录',
  family_gone: '你已不在这个家庭里',
  account_deactivated: '这个账号已注销',
  account_deactivated_contact: '这个账号已注销，如需恢复请联系客服',
  child_profile_deleted: '这个孩子的档案已经删除了',
  child_forbidden: '孩子的设备上不能做这件事',
  pending_member: '等家庭管理员确认你的加入申请后，就能看到全家的数据',
  login_wrong: '账号或密码不对',
  // Shows the minutes sent along, or 1 if they aren't a finite number.
  login_locked: ({ minutes }: ErrorParams) =>
    `密码错误次数太多，请 ${count(minutes, 1)} 分钟后再试`,
  login_ip_throttled: ({ minutes }: ErrorParams) =>
    `登录尝试太频繁，请 ${count(minutes, 1)} 分钟后再试`,
  registration_closed: '本服务未开放注册',
  region_phone_only: '本区域需使用手机号注册；邮箱可在注册后绑定',
  email_invalid: '邮箱格式不对',
  email_taken: '这个邮箱已经注册过了',
  email_bound_elsewhere: '这个邮箱已经绑定到别的账号了',
  email_held_by_deactivated: '这个邮箱被一个已注销的账号占着，换一个吧',
  phone_taken: '这个手机号已经绑定到别的账号了',
  identifier_required: '请填写注册时用的邮箱或手机号',
  account_not_found: '账号不存在',
  display_name_too_long: ({ max }: ErrorParams) => `称呼最多 ${count(max, 20)} 个字`,
  password_too_short: ({ min }: ErrorParams) => `密码至少 ${count(min, 8)} 位`,
  password_too_long: ({ max }: ErrorParams) => `密码太长了（最多 ${count(max, 72)} 个字母数字）`,
  // A kind that has no name here is shown as it came: ['digit', 'symbol'] reads 数字、symbol.
  password_weak: ({ missing }: ErrorParams) =>
    `密码还差${texts(missing)
      .map((kind) => own(CHARACTERS_ZH, kind) ?? kind)
      .join('、')}`,
  reauth_required: '为了账号安全，请先验证当前的手机号或密码',
  reauth_password_wrong: '当前密码不对',
  reauth_channel_unavailable: '这个账号没法用这种方式验证',
  reauth_proof_required: '请输入当前密码或验证码',
  code_channel_invalid: '验证码渠道不对',
  code_purpose_invalid: '验证码用途不对',
  // An endless or missing wait reads as 60 seconds.
  code_resend_wait: ({ seconds }: ErrorParams) => `请等 ${count(seconds, 60)} 秒后再试`,
  code_daily_limit: '今天获取验证码的次数太多了，请明天再试',
  code_too_frequent: '操作太频繁，请稍后再试',
  code_required: '请填写验证码',
  code_not_requested: '请先获取验证码',
  code_expired: '验证码已过期，请重新获取',
  code_too_many_attempts: '验证码错误次数太多，请重新获取',
  code_wrong: '验证码不对',
  code_used: '验证码已使用，请重新获取',
  invite_code_invalid: '邀请码无效',
  families_max: ({ max }: ErrorParams) => `最多加入 ${count(max, 3)} 个家庭，先退出一个再加入`,
  family_full: ({ max }: ErrorParams) =>
    `这个家庭已经有 ${count(max, 12)} 位成员了，加不进新成员，请联系对方的管理员`,
  join_requests_daily: '今天向这个家庭申请的次数已经用完了，明天再试，或者先联系对方的管理员',
  transfer_deactivated: '这位成员的账号已注销，不能转让给 TA',
  promote_deactivated: '这位成员的账号已注销，不能设为管理员',
  quota_exceeded: quotaZh,
  ai_busy: 'AI 这会儿有点忙，过一会儿再试',
  ai_failed: 'AI 这次没给出结果，可以再试一次',
  server_error: '服务端出了点问题，请稍后再试',
  server_not_ready: '服务还没就绪，请稍后再试',
  sync_push_too_large: '一次要同步的改动太多了，请把 App 更新到最新版本再同步',
  child_not_found: '这个孩子的档案不在当前家庭里',
  isbn_invalid: 'ISBN 不合法',
  not_on_shelf: '这本书不在你的书架上',
  not_mine: '这本书不在你家的书架或想读清单里',
  book_not_found: '没有这本书',
  set_not_found: '这一套已经不在了',
  // The limit arrives as `n` here but as `max` in too_many_photos, so the two entries can't share
  // one function.
  set_photo_too_many: ({ n }: ErrorParams) => `一次最多 ${count(n, 4)} 张`,
  set_photo_limit: '今天拍得够多了，明天再试',
  job_not_found: '这个任务已经不在了',
  already_named: '这本书已经有书名了',
  title_required: '书名不能为空',
  search_empty: '搜索词不能为空',
  ai_search_down: 'AI 搜索暂时不可用，稍后再试',
  scan_isbn_mismatch: '这本书和扫到的书号对不上',
  not_identified: '这本书还没认出来，分析不了',
  isbn_recently_tried: '这个书号刚查过、没查到。可以拍封面认书，或者手动填书名',
  already_split: '这本书已经是套装或分册了',
  // Author and publisher are recognized by exact match; any other field, or none, is called the
  // title.
  typed_text_rejected: ({ field }: ErrorParams) =>
    `${field === 'author' ? '作者' : field === 'publisher' ? '出版社' : '书名'}里像是有网址或者电话号码，改一下再试`,
  report_kind_invalid: '问题类型不对',
  too_many_photos: ({ max }: ErrorParams) => `一次最多 ${count(max, 4)} 张照片`,
  volume_report_need_evidence: '拍一张盒子背面或版权页，或者写一句哪里不对',
  volume_report_not_set: '只有套装能报分册的问题',
  volume_report_busy: '你家报的那一条还在核对，几十秒就有结果',
  volume_report_full: '这一条已经附了很多证据，等处理完再补',
  image_missing: '没有收到图片',
  image_invalid: '图片格式不对，换一张试试',
  image_too_large: '图片太大了，换一张小一点的',
  moderation_down: '图片审核暂时不可用，请稍后重试',
  cover_rejected: '这张图片不适合作为童书封面，换一张试试',
  cover_exists: '这本书已经有封面了',
  cover_not_this_book: '这张看着不像这本书，没有换上',
  cover_not_recognized: '没认出这是哪本书，换个角度再拍一张试试',
  cover_unread: '这里只认得家里已有的封面，请扫条码或输入书名',
  cover_photo_lost: '这张封面的照片找不到了，请重新拍一次',
  cover_ai_busy: 'AI 这会儿有点忙，没来得及认这张，过一两分钟再试一次',
  cover_failed: '识别时出错了，换个角度再拍一张试试',
  photo_store_failed: '服务器暂时存不下这张照片，请稍后再试',
};

/**
 * Parameters need no annotations because Texts carries their types over from the Chinese table. A
 * message that gains or loses a detail is changed there first.
 */
export const serverErrorsEn: Texts<typeof serverErrorsZh> = {
  // Names are joined with "or" however many there are, as the sentence is negative: two give 'No
  // English or tlh books'.
  plan_no_lang_books: ({ langs }) =>
    `No ${langNames(langBadgeEn, langs).join(' or ')} books on your shelf to plan yet — you can set Book language to Any in plan settings`,
  plan_no_titles:
    "No children's titles yet. Add the titles of your books, and they can go into the plan",
  plan_no_books:
    'No books on your shelf can go into the plan right now — check whether too many topics are skipped',
  no_shared_cover: 'This book has no shared cover yet — just upload one',
  export_email_invalid: "That email address doesn't look right",
  statement_range_invalid: "That period doesn't look right",
  statement_range_too_long: 'A reading log can cover one year at most',
  statement_child_missing: "Couldn't find this child",
  statement_too_often: 'Too many logs created today. Try again tomorrow',
  statement_empty: 'Nothing logged in this period',
  export_email_domain: "That address can't receive email — check the part after @",
  export_mail_unavailable: 'Email is unavailable right now. Please try again later',
  export_send_failed: "The email didn't go out. Please try again later — this one doesn't count",
  // Same test as in the Chinese entry, so both languages leave out the next date in the same
  // cases.
  export_limit: ({ next_at: next }) =>
    typeof next === 'string' && next
      ? `You can export twice every 30 days. Next export available ${next}`
      : 'You can export twice every 30 days',
  auth_missing: 'Please sign in first',
  session_expired: 'Session expired — please sign in again',
  auth_invalid: 'Sign-in is no longer valid — please sign in again',
  session_revoked: 'Sign-in is no longer valid — please sign in again',
  device_revoked: 'This device was signed out — please sign in again',
  family_gone: "You're no longer in this family",
  account_deactivated: 'This account has been closed',
  account_deactivated_contact: 'This account has been closed. Contact support to restore it',
  child_profile_deleted: "This child's profile has been deleted",
  child_forbidden: "This can't be done on a child's device",
  pending_member: "You'll see the family's data once a family admin approves your request",
  login_wrong: 'Wrong account or password',
  login_locked: ({ minutes }) => `Too many wrong passwords. Try again in ${count(minutes, 1)} min`,
  login_ip_throttled: ({ minutes }) =>
    `Too many sign-in attempts. Try again in ${count(minutes, 1)} min`,
  registration_closed: 'Sign-ups are closed',
  region_phone_only: 'Sign up with a phone number here; you can add an email afterwards',
  email_invalid: "That email address doesn't look right",
  email_taken: 'This email is already registered',
  email_bound_elsewhere: 'This email is already linked to another account',
  email_held_by_deactivated: 'This email belongs to a closed account. Try another one',
  phone_taken: 'This phone number is already linked to another account',
  identifier_required: 'Enter the email or phone number you signed up with',
  account_not_found: "That account doesn't exist",
  display_name_too_long: ({ max }) => `Names can be up to ${count(max, 20)} characters`,
  password_too_short: ({ min }) => `Passwords need at least ${count(min, 8)} characters`,
  password_too_long: ({ max }) =>
    `That password is too long (up to ${count(max, 72)} letters and numbers)`,
  // Goes through `listed` for the English "and", where the Chinese simply joins with 、. For
  // ['upper', 'digit'] it ends in 'an uppercase letter and a number'.
  password_weak: ({ missing }) =>
    `Your password still needs ${listed(texts(missing).map((kind) => own(CHARACTERS_EN, kind) ?? kind))}`,
  reauth_required:
    "For your security, confirm it's you with your current phone number or password first",
  reauth_password_wrong: "That's not your current password",
  reauth_channel_unavailable: "This account can't be verified that way",
  reauth_proof_required: 'Enter your current password or a verification code',
  code_channel_invalid: 'Unknown verification channel',
  code_purpose_invalid: 'Unknown verification purpose',
  code_resend_wait: ({ seconds }) => `Wait ${count(seconds, 60)} seconds before trying again`,
  code_daily_limit: 'Too many codes requested today. Try again tomorrow',
  code_too_frequent: 'Too many requests. Try again in a moment',
  code_required: 'Enter the verification code',
  code_not_requested: 'Get a verification code first',
  code_expired: 'That code has expired. Get a new one',
  code_too_many_attempts: 'Too many wrong codes. Get a new one',
  code_wrong: "That code isn't right",
  code_used: 'That code was already used. Get a new one',
  invite_code_invalid: "That invite code isn't valid",
  families_max: ({ max }) =>
    `You can be in up to ${count(max, 3)} families. Leave one before joining another`,
  // The service's figure is shown if it is finite, otherwise 12, as in the Chinese entry.
  family_full: ({ max }) =>
    `This family already has ${count(max, 12)} members and can't add more. Contact their admin`,
  join_requests_daily:
    "You've asked to join this family too many times today. Try tomorrow, or contact their admin",
  transfer_deactivated:
    "This member's account has been closed, so you can't hand the family over to them",
  promote_deactivated: "This member's account has been closed, so they can't be made an admin",
  quota_exceeded: quotaEn,
  ai_busy: 'The AI is busy right now. Try again in a bit',
  ai_failed: "The AI didn't come back with a result. You can try again",
  server_error: 'Something went wrong on our side. Try again later',
  server_not_ready: "The service isn't ready yet. Try again later",
  sync_push_too_large:
    'Too many changes to sync at once. Update the app to the latest version and try again',
  child_not_found: "That child's profile isn't in this family",
  isbn_invalid: "That ISBN isn't valid",
  not_on_shelf: "This book isn't on your shelf",
  not_mine: "This book isn't on your shelf or wishlist",
  book_not_found: "That book doesn't exist",
  set_not_found: 'That set is gone',
  set_photo_too_many: ({ n }) => `Up to ${count(n, 4)} photos at a time`,
  set_photo_limit: 'That’s enough photos for today. Try again tomorrow',
  job_not_found: 'That task is gone',
  already_named: 'This book already has a title',
  title_required: 'The title can’t be empty',
  search_empty: 'Type something to search for',
  ai_search_down: 'AI search is unavailable right now. Try again later',
  scan_isbn_mismatch: "This book doesn't match the scanned ISBN",
  not_identified: "This book hasn't been identified yet, so it can't be analyzed",
  isbn_recently_tried:
    'We just looked this ISBN up and found nothing. Photograph the cover or enter the title',
  already_split: 'This book is already a set or a volume',
  // The two field ids are English words already, so they are printed directly. Other values are
  // replaced by 'title' and so never reach the user.
  typed_text_rejected: ({ field }) =>
    `The ${field === 'author' || field === 'publisher' ? field : 'title'} looks like it has a web address or phone number in it. Please edit it`,
  report_kind_invalid: 'Unknown problem type',
  too_many_photos: ({ max }) => `Up to ${count(max, 4)} photos at a time`,
  volume_report_need_evidence: "Add a photo of the box back or copyright page, or say what's wrong",
  volume_report_not_set: 'Only sets can have volume problems',
  volume_report_busy:
    "We're still checking the report your family sent. It'll be done in under a minute",
  volume_report_full: "That report already has plenty of evidence. Add more once it's been handled",
  image_missing: 'No image received',
  image_invalid: "That image format isn't supported. Try another",
  image_too_large: 'That image is too large. Try a smaller one',
  moderation_down: 'Image review is unavailable right now. Try again later',
  cover_rejected: "This image can't be used as a children's book cover. Try another",
  cover_exists: 'This book already has a cover',
  cover_not_this_book: "This photo doesn't look like this book, so it wasn't used",
  cover_not_recognized: "We couldn't tell which book this is. Try another angle",
  cover_unread: 'Only covers you have at home are known here. Scan the barcode or type the title',
  cover_photo_lost: 'The cover photo went missing. Please take it again',
  cover_ai_busy: 'The AI was too busy to read this one. Try again in a minute or two',
  cover_failed: 'Something went wrong while recognizing it. Try another angle',
  photo_store_failed: "The server couldn't store this photo right now. Try again later",
};
