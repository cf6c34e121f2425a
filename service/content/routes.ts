/*
 * Serves the FAQ, the about text and the articles from constants in memory, and keeps votes on FAQ
 * questions in the database. The reading routes are registered on `open`; the vote is on
 * `belonging`, whose handler receives the user as `who`. Every route passes the requested language
 * through `langOf`, so the lookups by language find a text. The table in CONTENT_SCHEMA has to
 * exist before the first vote, as `contentRoutes` doesn't create it.
 */
import { type Article, type FaqItem } from '@/api/wire/content';

import { type Callers } from '../core/callers';
import { missing, Refusal } from '../core/refusal';
import { type Service } from '../core/service';
import { ABOUT, ABOUT_PUBLISHED, ARTICLES } from './articles';
import { FAQ } from './faq';

export const CONTENT_SCHEMA = `
CREATE TABLE IF NOT EXISTS faq_votes (
  user_id TEXT NOT NULL,
  question TEXT NOT NULL,
  lang TEXT NOT NULL,
  vote INTEGER NOT NULL,
  PRIMARY KEY (user_id, question, lang)
);
`;

const LANGS = ['zh', 'en'] as const;
/**
 * Anything but exactly `en` becomes `zh`: null, `EN` and `en-US` do, too.
 */
const langOf = (text: string | null) => (text === 'en' ? 'en' : 'zh');

/**
 * Tells the app, in the answer to `/auth/config`, which texts there are. So the Settings tab offers
 * no text that is missing.
 */
export const announcedContent = () =>
  Object.fromEntries(
    LANGS.map((lang) => [
      lang,
      { about: { subtitle: ABOUT[lang].subtitle, published_at: ABOUT_PUBLISHED }, faq: true },
    ]),
  );

const faqIn = (lang: 'zh' | 'en'): FaqItem[] =>
  FAQ.map(({ id, link, [lang]: [category, q, a] }) => ({
    id,
    category,
    q,
    a,
    link: link ? { target: link } : null,
  }));

export function contentRoutes({ open, belonging }: Callers, { db }: Service): void {
  open.get<{ items: FaqItem[] }>('/app-content/faq', ({ query }) => ({
    items: faqIn(langOf(query.text('lang'))),
  }));

  open.get<{ about: Article }>('/app-content/about', ({ query }) => {
    const { subtitle: _, ...about } = ABOUT[langOf(query.text('lang'))];
    return { about };
  });

  open.get<{ article: Article }>('/app-content/article/:id', ({ param, query }) => {
    // `hasOwn` keeps inherited names out: with a plain lookup, the id `constructor` would find a
    // function and pass the check below.
    const article = Object.hasOwn(ARTICLES, param('id')) && ARTICLES[param('id')];
    if (!article) throw missing('article_not_found');
    return { article: article[langOf(query.text('lang'))] };
  });

  belonging.post<Record<string, never>>('/app-content/faq/:id/vote', ({ who, param, body }) => {
    const question = param('id');
    // Text such as `'-1'` becomes -1, while `'up'` becomes NaN, which isn't in the list below and
    // is refused with 400.
    const vote = Number(body.raw('vote'));
    if (!FAQ.some(({ id }) => id === question)) throw missing('faq_not_found');
    if (![1, 0, -1].includes(vote)) throw new Refusal(400, 'vote_invalid');
    // The primary key makes a new vote replace the earlier one: 1 followed by -1 leaves one row
    // with -1. A vote of 0 is stored as a row, not deleted. Votes in `zh` and `en` are separate
    // rows.
    db.run(
      'INSERT OR REPLACE INTO faq_votes (user_id, question, lang, vote) VALUES (?, ?, ?, ?)',
      who.userId,
      question,
      langOf(body.text('lang')),
      vote,
    );
    return {};
  });
}
