/*
 * Turns what is known about a book into the text shown for it, in Chinese and English. Most
 * entries drop values into a sentence, but prices, publication dates, rating counts and the ruler
 * legend go through the helpers above the two text objects. Both languages share yuan and
 * yearMonth; the other helpers come in pairs, plugged in under the same key on each side. A price
 * or date that cannot be parsed is shown as it came, so odd catalogue data stays visible.
 */
import { MONTHS } from './format';
import { type Texts } from './texts';

/**
 * Moves the currency to the front when the price is a number followed by 元, and keeps whatever
 * comes after it: ' 39.80 元（精装）' becomes '¥39.80（精装）'. The amount stays text, so the final zero
 * survives. Anything else, such as 'USD 6.99 ', is returned untouched, untrimmed too.
 */
const yuan = (price: string) => {
  // Without a match, exec gives null, and the empty array leaves amount undefined, which selects
  // the fallback below. [^]* also takes in line breaks, which a dot would not.
  const [, amount, rest] = /^(\d+(?:\.\d+)?)\s*元([^]*)$/.exec(price.trim()) ?? [];
  return amount ? `¥${amount}${rest}` : price;
};

/**
 * Reads a year of four digits at the very start, then a month if -, . or / comes before it. What
 * follows is ignored, so '2014.05.01' yields '2014' and '05'. 'May 2014' does not start with a
 * year and gives null.
 */
const yearMonth = (date: string) => /^(\d{4})(?:[-./](\d{1,2}))?/.exec(date.trim());

function bookPubdateZh(date: string) {
  const [, year, month] = yearMonth(date) ?? [];
  if (!year) return date;
  // Number drops the leading zero, so '05' is shown as 5月.
  return month ? `${year}年${Number(month)}月` : `${year}年`;
}

function bookPubdateEn(date: string) {
  const [, year, month] = yearMonth(date) ?? [];
  if (!year) return date;
  // Months count from 1 and the array from 0. A missing month becomes NaN here, which finds no
  // name, just as an index outside the array does, and the year is then shown alone.
  const name = MONTHS[Number(month) - 1];
  return name ? `${name} ${year}` : year;
}

/**
 * Explains the line at the child's age, and the orange range if it is the only one. Null if there is
 * nothing to explain.
 */
function ageRulerLegendZh(name: string | null, hasSolo: boolean): string | null {
  // A null or empty name passes through &&, so line holds text just when there is a child to name.
  const line = name && `竖线是${name}现在的年龄`;
  // With a range for reading alone there is more than one range, so the orange one is not
  // explained. The || turns an empty name into null, so the caller never gets an empty legend.
  if (hasSolo) return line || null;
  return line ? `${line}；橙色是共读区间` : '橙色是共读区间';
}

function ageRulerLegendEn(name: string | null, hasSolo: boolean): string | null {
  const line = name && `Vertical line: ${name}'s age now`;
  if (hasSolo) return line || null;
  return line ? `${line}. Orange: read-aloud range` : 'Orange: read-aloud range';
}

/**
 * Counts below 10,000 are shown exactly. Larger ones are given in 万 (ten thousands) with one
 * decimal.
 */
function ratingCountZh(count: number) {
  if (count < 10_000) return ` · ${count} 人`;
  // Rounds to whole thousands first, then divides by ten to get 万: 11,500 becomes 12 and then 1.2.
  // toFixed keeps the decimal on round values, so 20,000 reads 2.0万.
  return ` · ${(Math.round(count / 1000) / 10).toFixed(1)}万 人`;
}

function ratingCountEn(count: number) {
  if (count < 1000) return ` · ${count} ratings`;
  // Rounds to whole hundreds, then to one decimal of a thousand: 1150 becomes 12 and then 1.2k.
  // From 9950 up this gives 10.0k, whereas 10,000 itself takes the branch below and reads 10k.
  if (count < 10_000) return ` · ${(Math.round(count / 100) / 10).toFixed(1)}k ratings`;
  return ` · ${Math.round(count / 1000)}k ratings`;
}

/**
 * Some entries depend on their position or their neighbours. scoreLabels follows the 0–3 scale
 * described in abilityHelpIntro, so the index is the score and the order must stay. sharedNote,
 * reportAction and fixNote form one sentence cut into three, so that the middle part can stand
 * apart as the action; change them together.
 */
export const bookPageZh = {
  listenAge: (lo: number, hi: number) => `共读 ${lo}-${hi} 岁`,
  soloAge: (lo: number, hi: number) => `自读 ${lo}-${hi} 岁`,
  acclaimBadge: ['', '有口碑', '口碑良好', '获奖经典'],
  analyzing:
    '这本书之前我们没收录呢，目前正在搜索该书内容并生成评估中（约 1~2 分钟）。搞定后会通知你。',
  analyzeFailed: (reason: string) => `这本书暂时没能分析成功（${reason}）。点这里重试。`,
  restrictedTitle: '不合适的内容',
  summaryTitle: '内容简介',
  abilitiesTitle: '能力培养评估',
  acclaimTitle: '口碑',
  reviewTitle: '来自网络的评价',
  editionsTitle: '可能是这本书的其他版本',
  editionsMore: (count: number) => `看其他 ${count} 个版本`,
  editionsOnShelf: '在书架上',
  abilityHelpTitle: '六个维度看什么',
  abilityHelpIntro:
    '维度对齐教育部《3-6岁儿童学习与发展指南》的五大领域，外加一项「学习品质」。\n每项 0-3 分：无关 / 略有涉及 / 明确支持 / 核心主题。\n大部分书会有两三个维度是 0 分，这是正常的——一本睡前安抚绘本的「科学」本来就该是 0，不代表它不是好书。',
  gotIt: '知道了',
  disclaimer: '评估为 AI 生成，仅供参考。',
  copiedNote: '评估来自该书的另一版本，',
  scoreLabels: ['无关', '略有涉及', '明确支持', '核心主题'],
  blankLevels: ['', '匹配感知', '选择性分析', '重组感知', '推理感知'],
  ageCardTitle: '适读年龄',
  // Both ages are finished ranges such as '4-6'. If solo is missing, null or empty, the part about
  // reading alone is left out.
  ageBadgeLine: (listen: string, solo?: string | null) =>
    solo ? `共读 ${listen} 岁 · 自读 ${solo} 岁` : `共读 ${listen} 岁`,
  ageMaxTick: '15 岁',
  ageJudgeFit: (name: string, age: string) => `${name} 现在 ${age}，正合适`,
  ageJudgeYoung: (name: string, age: string) => `${name} 现在 ${age}，略偏小，可以先只看图说词`,
  // Like ageJudgeYoung, this is for a child below the range, but it advises waiting where the
  // other suggests starting with the pictures. The choice between them is the caller's.
  ageJudgeLater: (name: string, age: string) => `${name} 现在 ${age}，还偏小，不急着读`,
  ageJudgeOld: (name: string, age: string) =>
    `${name} 现在 ${age}，可能觉得简单，可以让 TA 讲给你听`,
  ageHelpTitle: '适读年龄怎么看',
  ageHelpBody:
    '区间是出版社建议或 AI 读完公开书评后给的建议，分「共读」和「自读」两档。\n\n「正合适」只看共读区间：拿孩子今天的实足月龄去比，前后各放宽半年。共读 4–6 岁的书，3 岁 6 个月到 6 岁 6 个月都算正合适；早于这段提醒偏小，晚于这段提醒可能觉得简单。\n\n没填生日就不做判断。区间是建议不是门槛，孩子当下的兴趣比岁数更值得信。',
  ageRulerLegend: ageRulerLegendZh,
  ageLaneListen: '共读',
  ageLaneSolo: '自读',
  abilityCaption: '六个维度都会列出，点一行看理由',
  abilityNoEvidence: '资料中未见相关内容',
  lowEvidence: '公开资料不足，评估偏保守',
  lowEvidenceCta: '书在手边？拍几页正文，评得更准',
  lowEvidenceReading: '正在读内页，读完会重新评估',
  pendingBookHint: '正在联网识别，稍后自动更新',
  bookPages: (pages: number) => `${pages} 页`,
  bookPrice: (price: string) => `定价 ${yuan(price)}`,
  bookPubdate: bookPubdateZh,
  bookProducer: (producer: string) => `${producer} 出品`,
  bookTranslator: (translator: string) => `${translator} 译`,
  unidentifiedHint: '书目库里没有这本，拍一下封面就能认出来',
  unidentifiedAction: '拍封面认书',
  unidentifiedManual: '手动填书名',
  unidentifiedHintCopyright: '没查到这本书的资料。拍封面和版权页就能补全。',
  unidentifiedCoverOnly: '只拍封面试试',
  unidentifiedTypeTitle: '手动填书名',
  manualTitlePrompt: '填一下书名',
  manualTitleDesc: '照着书上的书名填，AI 会按它去查资料、写评估',
  manualTitlePlaceholder: '书名',
  manualTitleSaved: '书名已保存，分析排队中',
  titleSaved: '书名已保存',
  sharedNote: '如有错误请',
  reportAction: '报告问题',
  fixNote: '。',
  aiTag: 'AI 生成',
  ratingsLabel: '外部评分',
  doubanLabel: '豆瓣',
  ratingCount: ratingCountZh,
  menuMore: '更多操作',
  menuReport: '资料及评估有误？',
  badgePending: '待识别',
  badgeAgeUnknown: '适龄待定',
  reportedToast: '已收到，谢谢',
  enrichToast: '已请求分析，结果会自动同步回来',
  // The clause about minutes is dropped when minutes is missing, null or 0, so an unknown duration
  // is never shown as zero minutes.
  communityText: (families: number, reads: number, minutes?: number | null) =>
    `有 ${families} 个家庭也有这本书，平均读过 ${reads} 次${minutes ? `，每次约 ${minutes} 分钟` : ''}。`,
  communityMore: '你家读得比平均多。',
  communityLess: '你家还可以再多读几次。',
  feedbackSentToast: '已提交',
  feedbackSentDetail: '回复会出现在这一页',
};

/**
 * English needs spaces between sentences where Chinese does not, so copiedNote, sharedNote and
 * communityText carry them at their ends. Trimming them would make neighbouring texts run
 * together.
 */
export const bookPageEn: Texts<typeof bookPageZh> = {
  listenAge: (lo, hi) => `Read aloud ${lo}-${hi}`,
  soloAge: (lo, hi) => `Reads alone ${lo}-${hi}`,
  acclaimBadge: ['', 'Some acclaim', 'Well reviewed', 'Award winner'],
  analyzing:
    "We hadn't seen this book before. We're looking it up and writing the evaluation now (about 1–2 minutes). We'll let you know when it's ready.",
  analyzeFailed: (reason) => `This book could not be analysed (${reason}). Tap to retry.`,
  restrictedTitle: 'Unsuitable content',
  summaryTitle: 'Summary',
  abilitiesTitle: 'Developmental value',
  acclaimTitle: 'Reputation',
  reviewTitle: 'What readers say',
  editionsTitle: 'Possibly other editions of this book',
  editionsMore: (count) => `See ${count} more`,
  editionsOnShelf: 'On shelf',
  abilityHelpTitle: 'What the six dimensions measure',
  abilityHelpIntro:
    "The dimensions follow the five domains of China's Early Learning and Development Guidelines for Ages 3-6, plus Approaches to Learning.\nEach is scored 0-3: not relevant / touches on it / clearly supports / core theme.\nMost books score 0 on two or three dimensions — that is normal. A bedtime picture book should score 0 on Science; it does not make it a worse book.",
  gotIt: 'Got it',
  disclaimer: 'AI-generated evaluation, for reference only.',
  copiedNote: ' It comes from another edition of this book. ',
  scoreLabels: ['Not relevant', 'Touches on it', 'Clearly supports', 'Core theme'],
  blankLevels: ['', 'Matching', 'Selective analysis', 'Reordering', 'Reasoning'],
  ageCardTitle: 'Reading age',
  ageBadgeLine: (listen, solo) =>
    solo ? `Read aloud ${listen} · Alone ${solo}` : `Read aloud ${listen}`,
  ageMaxTick: '15 yr',
  ageJudgeFit: (name, age) => `${name} is ${age} — right in range`,
  ageJudgeYoung: (name, age) => `${name} is ${age} — a bit early; try naming pictures first`,
  ageJudgeLater: (name, age) => `${name} is ${age} — still early; it can wait`,
  ageJudgeOld: (name, age) => `${name} is ${age} — may feel easy; let them retell it to you`,
  ageHelpTitle: 'How the reading age works',
  ageHelpBody:
    "The ranges are the publisher's own recommendation, or what AI arrived at from public reviews — one for reading aloud together, one for reading alone.\n\n“Right in range” looks only at the read-aloud range: your child's age in completed months, with six months of slack on each side. So for a 4–6 book, 3 yr 6 mo through 6 yr 6 mo counts as right in range; earlier says a bit early, later says it may feel easy.\n\nWith no birthday on file there is no judgement. A range is a suggestion, not a gate — what your child is into right now is the better signal.",
  ageRulerLegend: ageRulerLegendEn,
  ageLaneListen: 'Aloud',
  ageLaneSolo: 'Solo',
  abilityCaption: 'All six always shown — tap any row for the reasoning',
  abilityNoEvidence: 'No related content found in sources.',
  lowEvidence: 'Little public info — a cautious evaluation',
  lowEvidenceCta: 'Have the book? Snap a few pages to sharpen it',
  lowEvidenceReading: 'Reading your pages — it will be re-evaluated',
  pendingBookHint: 'Identifying online — will update automatically',
  bookPages: (pages) => `${pages} pages`,
  // yuan rewrites just prices in 元, so the same helper serves both languages and other currencies
  // pass through.
  bookPrice: (price) => `List price ${yuan(price)}`,
  bookPubdate: bookPubdateEn,
  bookProducer: (producer) => `Imprint ${producer}`,
  bookTranslator: (translator) => `Translated by ${translator}`,
  unidentifiedHint: 'Not in any catalogue — a photo of the cover will identify it',
  unidentifiedAction: 'Identify from the cover',
  unidentifiedManual: 'Type the title in',
  unidentifiedHintCopyright:
    "We couldn't find this book's details. Snap the cover and copyright page to fill them in.",
  unidentifiedCoverOnly: 'Guess from the cover',
  unidentifiedTypeTitle: 'Type the title',
  manualTitlePrompt: 'Enter the title',
  manualTitleDesc: 'Copy the title from the book — AI will look it up for the report',
  manualTitlePlaceholder: 'Title',
  manualTitleSaved: 'Title saved — analysis queued',
  titleSaved: 'Title saved',
  sharedNote: 'Spot an error? ',
  reportAction: 'Report it',
  fixNote: '.',
  aiTag: 'AI generated',
  ratingsLabel: 'Ratings',
  doubanLabel: 'Douban',
  ratingCount: ratingCountEn,
  menuMore: 'More options',
  menuReport: 'Wrong info or review?',
  badgePending: 'Unidentified',
  badgeAgeUnknown: 'Age unknown',
  reportedToast: 'Got it, thank you',
  enrichToast: 'Analysis requested — the result will sync back',
  communityText: (families, reads, minutes) =>
    `${families} other famil${families > 1 ? 'ies' : 'y'} have this book, averaging ${reads} read${reads > 1 ? 's' : ''}${minutes ? `, ~${minutes} min each` : ''}. `,
  communityMore: 'Your family reads it more than average.',
  communityLess: 'Room for a few more reads.',
  feedbackSentToast: 'Sent',
  feedbackSentDetail: 'Replies will show on this page',
};
