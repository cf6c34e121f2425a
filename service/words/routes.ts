/*
 * Answers the app's requests about words: explaining one, listing those shared for a book,
 * refusing one, and reading a photographed page. The routes of a book pass its id through theBook
 * before they do anything else. Hiding and reporting both end in refuseWord and differ only in the
 * reason, which is null for hiding.
 */
import { type SharedWord, type WordLookup, type WordPhoto } from '@/api/wire/words';
import { Limits } from '@/constants/limits';
import { plainForm } from '@/lib/search-tokens';

import { theBook } from '../books/shelf';
import { type Callers } from '../core/callers';
import { type Fields } from '../core/fields';
import { leavePhotoLater } from '../core/leave-photo';
import { readImage, savePhoto } from '../core/photos';
import { type Service } from '../core/service';
import { explainWord } from './ask-meaning';
import { readPage } from './page-text';
import { refuseWord, sharedWords, wordsOnPage } from './shared-words';
import { translate } from './translate';

const LONGEST_SENTENCE = 500;
/** The photo of a page is deleted after this time, unless the family has kept a word with it. */
const DAYS_WITHOUT_WORD = 30;
const REASONS = ['missing', 'inappropriate', 'wrong', 'other'];

/** The language in which somebody uses the app. */
const languageIn = (body: Fields) => (body.text('ui', 10) === 'en' ? 'en' : 'zh');

/** The words that families mark while they read. */
export function wordRoutes({ member }: Callers, service: Service): void {
  member.post<WordLookup>('/vocab/lookup', ({ who, body }) =>
    explainWord(service, who, {
      word: body.required('word', Limits.word),
      sentence: body.textOrNull('sentence', LONGEST_SENTENCE),
      ui: languageIn(body),
    }),
  );

  member.get<{ words: SharedWord[] }>('/books/:id/vocab/shared', ({ who, param }) => ({
    words: sharedWords(service, who, theBook(service, who, param('id'))),
  }));

  member.post('/books/:id/vocab/hide', ({ who, param, body }) => {
    const { id } = theBook(service, who, param('id'));
    refuseWord(service, who, id, body.required('word', Limits.word), null);
  });

  member.post('/books/:id/vocab/report', ({ who, param, body }) => {
    const { id } = theBook(service, who, param('id'));
    // An unknown or absent reason becomes "other". The word is then refused for this family, but
    // the report doesn't count towards hiding it from everybody.
    const reason = REASONS.find((one) => one === body.text('reason', 20)) ?? 'other';
    refuseWord(service, who, id, body.required('word', Limits.word), reason);
  });

  member.upload<WordPhoto>('/books/:id/vocab/page-photo', async ({ who, param, body }) => {
    // The result isn't needed. The call comes first so that nothing is read or saved if it throws.
    theBook(service, who, param('id'));
    const word = body.text('word', Limits.word);
    const image = await readImage(who, body);
    const photo_url = await savePhoto(service, 'word_photos', who.familyId, image);
    leavePhotoLater(service, photo_url, DAYS_WITHOUT_WORD);
    const sentences = await readPage(who.household, image);
    const translated = await translate(service, who.familyId, sentences, languageIn(body));
    // translate returns one item for each sentence in the same order, so the index fits; the item
    // is null where there is no translation.
    const lines = sentences.map((text, at) => ({ text, trans: translated[at]! }));
    const wanted = plainForm(word);
    // Each text includes '', so without this check an empty word would pick the first line. Now
    // both sentence fields are null, and the lines are still returned.
    const line = wanted ? lines.find(({ text }) => plainForm(text).includes(wanted)) : undefined;
    return {
      photo_url,
      sentence: line?.text ?? null,
      sentence_trans: line?.trans ?? null,
      lines,
      others: wordsOnPage(sentences, word),
    };
  });
}
