/*
 * Renders a stored snapshot as one HTML page with its styles inline. statementPage builds the
 * details, totals and table as strings and hands them to frame, which sets them into the document;
 * unknownStatement uses the same frame for a message. Text from the snapshot has to be escaped
 * before it gets to frame, by safe or through cells, because frame escapes the title but inserts
 * the body as it stands. The books list, the layout and the signature option of the snapshot
 * aren't used here.
 */
import { type StatementSnapshot } from '@/api/wire/statements';
import { LIGHT as c } from '@/constants/palette';
import { BOOK_MARK } from '@/insights/statement/book-mark';
import { rangeLabel } from '@/insights/statement/periods';
import { statementEn, statementZh } from '@/strings/statement';

import { titleFor } from '../books/title-for';

type Lang = 'zh' | 'en';

const ESCAPES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };
/**
 * Replaces all signs in one pass, so that the ampersands it adds aren't escaped again. The
 * apostrophe stays as it is, so the result fits into text and double-quoted attributes, but not
 * into single-quoted ones.
 */
const safe = (text: string | number) => String(text).replace(/[&<>"]/g, (sign) => ESCAPES[sign]);

/** The page looks like the printed statement, also on devices that prefer dark colours. */
const frame = (lang: Lang, title: string, body: string) => `<!doctype html>
<html lang="${lang}"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${safe(title)}</title>
<style>
:root{color-scheme:light}
body{font:14px/1.5 system-ui;margin:0;padding:20px 16px;color:${c.ink};background:${c.ground}}
main,.stats div{box-sizing:border-box}
main{max-width:794px;margin:auto;padding:4vmin 5vmin;border-radius:16px;background:${c.surface}}
h1{font-size:26px;line-height:1.3;margin:4px 0 0}
:lang(zh) h1{letter-spacing:4px}
h2{font-size:14px;margin:0}
header,.about,.stats,.detail{display:flex;flex-wrap:wrap;gap:10px 20px;justify-content:space-between}
header{align-items:end;padding-bottom:14px;border-bottom:2px solid ${c.ink}}
.brand{display:flex;align-items:center;gap:7px;letter-spacing:1px}
.brand svg{width:12px;padding:3px;border-radius:5px;background:${c.accent};fill:none;stroke:${c.ink};stroke-width:2.2}
.soft,th,td{color:${c.ink2};font-size:13px}
.about{padding:14px 0;border-bottom:1px solid ${c.hairline}}
.about b{display:block;font-size:16px;color:${c.ink}}
.about div,.stats div{flex:1 1 21%;max-width:100%}
.stats{gap:10px;margin:18px 0 20px}
.stats div{min-width:130px;padding:10px 14px;border-radius:8px;background:${c.ground}}
.stats b{font-size:28px;line-height:1.2;color:${c.ink}}
.detail{align-items:baseline;padding-bottom:8px;border-bottom:1px solid ${c.ink}}
table{border-collapse:collapse;width:100%}
th,td{text-align:left;padding:7px 10px 7px 0;border-bottom:1px solid ${c.line};font-weight:400}
th{border-color:${c.ink}}
th,td:first-child,td:nth-child(n+3){white-space:nowrap}
td:nth-child(2){color:${c.ink};font-weight:500}
b{overflow-wrap:break-word}
td{overflow-wrap:anywhere}
tr{break-inside:avoid}
@media(max-width:40em){
.about div{flex-basis:40%}
tr{display:flex;flex-wrap:wrap;gap:0 1em;padding:9px 0;border-bottom:1px solid ${c.line}}
thead{display:none}
td:nth-child(n){padding:0;border:0;white-space:normal}
td:nth-child(2){order:-1;flex-basis:100%;font-size:14px}
}
</style>
<main>${body}</main>
</html>`;

/** A statement as it was issued, as a page against which somebody can check the printed one. */
export function statementPage(snapshot: StatementSnapshot, lang: Lang): string {
  const t = (lang === 'en' ? statementEn : statementZh).doc;
  const { options, totals, rows, class_name, child_name, serial, created_at } = snapshot;
  // A reading without a mode looks up the empty string here, finds nothing and shows a dash.
  const modes: Record<string, string> = { together: t.modeTogether, solo: t.modeSolo };
  // Callers pass plain values, as each one is escaped here. Text that was escaped before would
  // show its entities on the page.
  const cells = (values: (string | number)[], tag: 'td' | 'th') =>
    `<tr>${values.map((value) => `<${tag}>${safe(value)}</${tag}>`).join('')}</tr>`;
  // The columns must come in the same order and under the same options as in each row below. The
  // styles count on it too: on narrow screens they move the second cell, the title, to the top of
  // its row.
  const head = [
    t.colDate,
    t.colTitle,
    t.colMode,
    ...(options.minutes ? [t.colMinutes] : []),
    ...(options.signer ? [t.colSigner] : []),
  ];
  const table = rows.map(({ date, title, mode, minutes, signer }) =>
    cells(
      [
        date,
        titleFor(lang, { title }),
        modes[mode ?? ''] ?? '—',
        ...(options.minutes ? [minutes === null ? '—' : t.minutesCell(minutes)] : []),
        ...(options.signer ? [signer || '—'] : []),
      ],
      'td',
    ),
  );
  // Labels, counts and units go in without safe: they are the app's own strings and the numbers
  // counted when the statement was issued.
  const stats = [
    [t.books, totals.books, t.booksUnit(totals.books)],
    [t.times, totals.times, t.timesUnit(totals.times)],
    [t.minutes, totals.minutes, t.minutesUnit],
    [t.days, totals.days, t.daysUnit(totals.days)],
  ].map(([label, value, unit]) => `<div class="soft">${label}<br><b>${value}</b> ${unit}</div>`);
  // Without a class name, value is empty, so the entry is an empty string and filter(Boolean)
  // below leaves it out.
  const about = [
    [t.reader, child_name],
    [t.period, rangeLabel(snapshot.date_from, snapshot.date_to)],
    [t.className, class_name],
  ].map(([label, value]) => value && `<div class="soft">${label}<b>${safe(value)}</b></div>`);
  return frame(
    lang,
    `${t.heading} · ${child_name}`,
    `<header>
<div><div class="brand soft"><svg viewBox="0 0 24 24"><path d="${BOOK_MARK}"/></svg>${t.brand}</div>
<h1>${t.heading}</h1></div>
<div class="soft">${t.serial} ${safe(serial)}<br>${t.createdAt} ${safe(created_at)}</div>
</header>
<div class="about">${about.filter(Boolean).join('')}</div>
<div class="stats">${stats.join('')}</div>
<div class="detail"><h2>${t.detail}</h2><span class="soft">${t.detailMeta(rows.length)}</span></div>
<table><thead>${cells(head, 'th')}</thead>${table.join('')}</table>`,
  );
}

const UNKNOWN = {
  zh: '没有这张记录单，请核对二维码',
  en: 'There is no such reading log. Please check the code',
};

/**
 * The message has no signs that need escaping, so it can serve as the title and, unescaped, in the
 * body. A new wording has to keep to that.
 */
export const unknownStatement = (lang: Lang): string =>
  frame(lang, UNKNOWN[lang], `<h1>${UNKNOWN[lang]}</h1>`);
