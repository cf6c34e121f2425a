/*
 * Judges a book by its content notes: a single blocked tag is enough for `block`, and without
 * settings any note gives `notify`.
 */
import { type ContentNote } from '@/lib/insight';

import { type ContentPrefMap } from './content-prefs';

/** `unknown`: the book's content hasn't been checked yet. */
type ContentVerdict = 'unknown' | 'clear' | 'notify' | 'block';

export function verdictFor(
  notes: Pick<ContentNote, 'tag'>[] | null | undefined,
  prefs?: Partial<ContentPrefMap>,
): ContentVerdict {
  if (!notes) return 'unknown';
  if (notes.length === 0) return 'clear';
  return notes.some(({ tag }) => prefs?.[tag] === 'block') ? 'block' : 'notify';
}
