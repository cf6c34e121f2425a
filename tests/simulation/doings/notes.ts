/*
 * Writes, changes and deletes family notes and marked words. The text comes from `news`, which
 * begins with the phone's name, and `grownUps` relies on this to pass over notes from Mia's phone:
 * "Mia 5 1" is skipped, "Mum 5 1" is not.
 */
import { type Doings, type Hand } from '../hand';

/** A note by a grown-up, since nobody else changes what a child has written. */
const grownUps = ({ home, one }: Hand) =>
  one('family_notes', 'id', `deleted = 0 AND body NOT LIKE '${home.mia.name} %'`);

/**
 * Words have no such filter: whoever holds the phone may change one.
 */
export const notes = {
  'leaves a note': async ({ app, book, news }) =>
    app.notes.addFamilyNote(book(), news(), false, null, true),
  'changes a note': async (hand) =>
    hand.app.notes.updateFamilyNote(grownUps(hand), { body: hand.news() }),
  'deletes a note': async (hand) => hand.app.notes.deleteFamilyNote(grownUps(hand)),

  'marks a word': async ({ app, book, news }) => app.words.addFamilyVocab(book(), news(), null),
  'explains a word': async ({ app, one, news }) =>
    app.words.updateFamilyVocab(one('family_vocab'), { meaning_zh: news() }),
  'deletes a word': async ({ app, one }) => app.words.deleteFamilyVocab(one('family_vocab')),
} satisfies Doings;
