import { type Doings } from '../hand';

export const notes = {
  'leaves a note': async ({ app, book, news }) =>
    app.notes.addFamilyNote(book(), news(), false, null, true),
  'changes a note': async ({ app, one, news }) =>
    app.notes.updateFamilyNote(one('family_notes'), { body: news() }),
  'deletes a note': async ({ app, one }) => app.notes.deleteFamilyNote(one('family_notes')),

  'marks a word': async ({ app, book, news }) => app.words.addFamilyVocab(book(), news(), null),
  'explains a word': async ({ app, one, news }) =>
    app.words.updateFamilyVocab(one('family_vocab'), { meaning_zh: news() }),
  'deletes a word': async ({ app, one }) => app.words.deleteFamilyVocab(one('family_vocab')),
} satisfies Doings;
