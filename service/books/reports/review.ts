import { type FeedbackItem, type ReportItem } from '@/api/wire/contributions';
import { CONTENT_HOWS, CONTENT_SCOPES, isContentTag } from '@/constants/content-notes';
import { type ContentNote } from '@/lib/insight';
import { notForKids } from '@/lib/text-form';

import { type Endings } from '../../core/later';
import { addNews } from '../../core/news';
import { valuesOf } from '../../core/rows';
import { localTime, type Service } from '../../core/service';
import { getBook, insightIn, isInvented, updateBook } from '../catalogue';
import { believe } from './corrections';
import { idsOf } from '../find-book';
import { settleContribution } from '../ledger';
import { ownCopy } from '../same-book/merge-books';
import {
  type BookReport,
  dataOf,
  type FamilyReport,
  getReport,
  keepReport,
  type Report,
} from './report-rows';
import { shelfRow } from '../shelf';
import { withWarnings } from '../warnings';

/** How long a review takes. It isn't done by people: the rules in this file decide. */
export const REVIEW_MS = 5 * 60_000;

type Lang = 'zh' | 'en';
export type Feedback = Omit<FeedbackItem, 'id' | 'created_at'> & { lang: Lang };

const WISH =
  /希望|建议|能不能|可不可以|要是|想要|wish|would like|could you|feature|suggest|please add/i;

/** Answers to what families write about most; the first that fits is sent. */
const ANSWERS: [RegExp, Record<Lang, string>][] = [
  [
    /扫|条码|相机|拍照|scan|barcode|camera/i,
    {
      zh: '谢谢你写得这么细。扫不出来的时候，先擦一下镜头、把书放平，再找个亮一点的地方；还不行可以直接输入书名。',
      en: 'Thank you for the details. When a code doesn’t scan, wipe the lens, lay the book flat and find more light; typing the title works too.',
    },
  ],
  [
    /同步|丢|不见|消失|sync|lost|missing|disappear/i,
    {
      zh: '记录都先存在手机上，联网后才会同步到家人那里。请在设置里打开「数据与同步」，看看有没有还没传完的内容，再点一下「同步状态」。',
      en: 'Everything is kept on your phone first and reaches your family once you are online. Please open Data sync in Settings to see what is still waiting, then tap Sync status.',
    },
  ],
  [
    // 卡 says that the app hangs, but it is also a card, and 打卡 is the app's own word for logging.
    /闪退|崩溃|(?<!打)卡[顿死住了得]|[很太更点]卡(?![片通])|打不开|报错|crash|freez|slow|error|bug/i,
    {
      zh: '抱歉让你遇到这个问题。请先关掉再打开，在浏览器里这样也会换上最新版本；如果还会出现，请告诉管理这个服务的人是在哪一页、点了什么。',
      en: 'Sorry about that. Please close the app and open it again first; in a browser, that brings the latest version, too. If it happens again, tell whoever runs this service which page you were on and what you tapped.',
    },
  ],
];

const THANKS = {
  wish: { zh: '这个主意很好，谢谢你！', en: 'What a good idea, thank you! ' },
  other: { zh: '谢谢你写下来。', en: 'Thank you for writing. ' },
};
const NOBODY = {
  zh: '这里是自动回复，背后没有人处理；可以直接告诉管理这个服务的人。',
  en: 'This is an automatic reply, and nobody sits behind it: whoever runs this service can help.',
};

function answerTo({ body, ref_kind, lang }: Feedback, isWish: boolean): string {
  // These answers are about the app. What is wrong with a book list only sounds like it.
  const [, answer] = (!ref_kind && ANSWERS.find(([about]) => about.test(body))) || [];
  if (answer) return answer[lang];
  const thanks = isWish ? THANKS.wish : THANKS.other;
  return `${thanks[lang]}${NOBODY[lang]}`;
}

function endFeedback(service: Service, id: string): void {
  const feedback = dataOf<Feedback>(getReport(service, id)!);
  const isWish = !feedback.ref_kind && WISH.test(feedback.body);
  const reply = answerTo(feedback, isWish);
  const replied_at = localTime(service.now());
  keepReport(service, id, { ...feedback, status: 'closed', reply, replied_at });
  // Nobody has read it, so it can't have been adopted, either.
  settleContribution(service, 'app_feedback', id, 'rejected');
}

/**
 * Puts a parent's warning into the evaluation of a book: for every family if the book is invented,
 * otherwise for this family alone.
 */
function addContentNote(service: Service, report: FamilyReport, sent: BookReport): boolean {
  const book = getBook(service.db, report.book_id!);
  const insight = book && insightIn(book);
  const tag = sent.proposed_tag;
  if (!insight || !isContentTag(tag)) return false;
  const note: ContentNote = {
    tag,
    how: CONTENT_HOWS.find((how) => how === sent.proposed_how) ?? null,
    scope: CONTENT_SCOPES.find((scope) => scope === sent.proposed_scope) ?? null,
    where: sent.proposed_where ?? null,
    evidence: sent.note || '家长读过后提醒',
    source: 'parent_report',
  };
  // A parent's own words aren't translated.
  const en = { where: note.where, evidence: sent.note || 'A parent noticed this while reading' };
  const warned = withWarnings(insight, [{ note, en }]);
  if (warned === insight) return false;
  const change = { insight: JSON.stringify(warned) };
  if (isInvented(book)) updateBook(service.db, book.id, change);
  else ownCopy(service, report.family_id, book, change);
  return true;
}

/** Puts right what was reported. False when nothing has changed. */
function setRight(service: Service, report: FamilyReport, item: ReportItem & BookReport): boolean {
  const { reason, proposed_title: title, proposed_author: author } = item;
  if (reason === 'content_note') return addContentNote(service, report, item);
  if (reason === 'cover_wrong') return false;
  if (!title) return Boolean(item.reevaluated_at);
  const isNamed = believe(service, report, 'title', title);
  if (isNamed && author) believe(service, report, 'author', author);
  return isNamed;
}

function tellCoverStays(service: Service, { id, user_id, family_id, book_id }: FamilyReport): void {
  const { title } = getBook(service.db, book_id!)!;
  const row = shelfRow(service.db, family_id, book_id!);
  const photo = Boolean(row && valuesOf(row).cover_url);
  const news = { id, outcome: 'kept', photo, title, book_id: book_id! };
  addNews(service, { user: user_id, family: family_id }, 'cover_updates', news);
}

/**
 * Takes over at once what a report says about a real book: nobody has to check it. False when the
 * report only says that something is wrong, or when the book is invented.
 */
export function holdsAtOnce(service: Service, { id, book_id, data }: Report): boolean {
  const { reason, proposed_title: title }: BookReport = JSON.parse(data);
  const isSaid = Boolean(title) || reason === 'content_note';
  if (!isSaid || isInvented(getBook(service.db, book_id!)!)) return false;
  endReport(service, id);
  return true;
}

function endReport(service: Service, id: string): void {
  const report = getReport(service, id)!;
  const item = dataOf<ReportItem & BookReport>(report);
  const helps = setRight(service, report, item);
  if (item.reason === 'cover_wrong') tellCoverStays(service, report);
  keepReport(service, id, { ...item, status: helps ? 'resolved' : 'dismissed' });
  const kind = item.reason === 'content_note' ? 'content_note' : 'report';
  const outcome = helps ? 'effective' : 'rejected';
  settleContribution(service, kind, id, outcome, helps ? null : 'dismissed');
}

export type Complaint = {
  kind: 'book' | 'user';
  reason: string;
  note: string | null;
  status: string;
  action?: string | null;
  outcome?: string | null;
  resolved_at?: string;
};

/**
 * A complaint about a book is right if the book is marked as not for children. One about people is
 * right if anybody else shows their name as a contributor to the book.
 */
function endComplaint(service: Service, id: string): void {
  const { db, now } = service;
  const report = getReport(service, id)!;
  const complaint = dataOf<Complaint>(report);
  const { audience } = getBook(db, report.book_id!)!;
  const hasPeople = db.get(
    `SELECT 1 FROM contributions c JOIN users u ON u.id = c.user_id
     WHERE c.book_id IN (SELECT value FROM json_each(?)) AND u.name_public = 1 AND c.user_id <> ?`,
    JSON.stringify(idsOf(service, report.family_id, report.book_id!)),
    report.user_id,
  );
  const isUser = complaint.kind === 'user';
  const isUpheld = isUser ? Boolean(hasPeople) : notForKids(audience);
  const action = isUpheld ? (isUser ? 'name_hidden' : audience) : null;
  const outcome = isUpheld ? 'violation' : 'ok';
  const resolved_at = localTime(now());
  keepReport(service, id, { ...complaint, status: 'closed', action, outcome, resolved_at });
  const news = { id, kind: complaint.kind, action, outcome };
  addNews(service, { user: report.user_id }, 'complaint_updates', news);
}

export const REVIEW_ENDINGS: Endings = {
  feedback: endFeedback,
  report: endReport,
  complaint: endComplaint,
};
