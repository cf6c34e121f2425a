import { type StatementSnapshot } from '@/api/wire/statements';
import { rangeLabel } from '@/insights/statement/periods';
import { statementEn, statementZh } from '@/strings/statement';

import { titleFor } from '../books/title-for';

type Lang = 'zh' | 'en';

const ESCAPES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };
const safe = (text: string | number) => String(text).replace(/[&<>"]/g, (sign) => ESCAPES[sign]);

const frame = (lang: Lang, title: string, body: string) => `<!doctype html>
<html lang="${lang}"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>${safe(title)}</title>
<style>
:root{color-scheme:light dark}
body{font:16px/1.6 system-ui;max-width:46em;margin:2em auto;padding:0 1.2em}
h1{font-size:1.6em;margin:0}
.stats{display:flex;flex-wrap:wrap;gap:.6em 2em;margin:1.4em 0}
.stats b{font-size:1.5em}
table{border-collapse:collapse;width:100%}
th,td{text-align:left;padding:.45em .8em .45em 0;border-bottom:1px solid #8884;font-weight:400}
th,.soft{opacity:.7}
td:first-child,td:nth-child(n+3){white-space:nowrap}
@media(max-width:40em){
th{display:none}
tr{display:flex;flex-wrap:wrap;gap:0 1em;padding:.6em 0;border-bottom:1px solid #8884}
td{padding:0;border:0;opacity:.75}
td:nth-child(2){order:-1;flex-basis:100%;font-weight:600;opacity:1}
}
</style>
${body}
</html>`;

/** A statement as it was issued, for whoever holds the paper against it. */
export function statementPage(snapshot: StatementSnapshot, lang: Lang): string {
  const t = (lang === 'en' ? statementEn : statementZh).doc;
  const { options, totals, rows, class_name, child_name, serial, created_at } = snapshot;
  const modes: Record<string, string> = { together: t.modeTogether, solo: t.modeSolo };
  const cells = (values: (string | number)[], tag: 'td' | 'th') =>
    `<tr>${values.map((value) => `<${tag}>${safe(value)}</${tag}>`).join('')}</tr>`;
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
  const stats = [
    [t.books, totals.books, t.booksUnit],
    [t.times, totals.times, t.timesUnit],
    [t.minutes, totals.minutes, t.minutesUnit],
    [t.days, totals.days, t.daysUnit],
  ].map(([label, value, unit]) => `<div>${label}<br><b>${value}</b> ${unit}</div>`);
  const about = [child_name, rangeLabel(snapshot.date_from, snapshot.date_to), class_name];
  return frame(
    lang,
    `${t.heading} · ${child_name}`,
    `<h1>${t.heading}</h1>
<div>${about
      .filter(Boolean)
      .map((text) => safe(text!))
      .join(' · ')}</div>
<div class="soft">${t.brand} · ${t.serial} ${safe(serial)} · ${t.createdAt} ${safe(created_at)}</div>
<div class="stats">${stats.join('')}</div>
<table>${cells(head, 'th')}${table.join('')}</table>`,
  );
}

const UNKNOWN = {
  zh: '没有这张记录单，请核对二维码',
  en: 'There is no such reading log. Please check the code',
};

export const unknownStatement = (lang: Lang): string =>
  frame(lang, UNKNOWN[lang], `<h1>${UNKNOWN[lang]}</h1>`);
