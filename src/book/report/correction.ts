import { Limits } from '@/constants/limits';

/** What the catalogue says of a book and anybody may correct, in the order of the form. */
export const BASIC_FIELDS = ['title', 'author', 'publisher', 'language_of_text'] as const;
export const PUBLICATION_FIELDS = ['pages', 'price', 'pubdate', 'producer', 'translator'] as const;
export type BookField = (typeof BASIC_FIELDS)[number] | (typeof PUBLICATION_FIELDS)[number];

const BOOK_FIELDS: readonly BookField[] = [...BASIC_FIELDS, ...PUBLICATION_FIELDS];

export const FIELD_LENGTHS: Record<BookField, number> = {
  title: Limits.proposalValue,
  author: Limits.proposalValue,
  publisher: Limits.proposalValue,
  language_of_text: Limits.proposalValue,
  pages: Limits.proposalPages,
  price: Limits.proposalPrice,
  pubdate: Limits.proposalPubdate,
  producer: Limits.proposalProducer,
  translator: Limits.proposalTranslator,
};

export const isPublicationField = (field: BookField): boolean =>
  (PUBLICATION_FIELDS as readonly BookField[]).includes(field);

export interface Correction {
  values: Record<string, string>;
  /** Ticked and left empty: to be read from the photos. */
  readFields: BookField[];
  readAll: boolean;
}

/**
 * Collects what the user has typed into the ticked fields. Without a photo, each of them needs a
 * value; if one lacks it, the answer names that field instead.
 */
export function collectCorrection(
  ticked: readonly BookField[],
  typed: Partial<Record<BookField, string>>,
  hasPhotos: boolean,
): Correction | { lacks: BookField | null } {
  if (ticked.length === 0) {
    return hasPhotos ? { values: {}, readFields: [], readAll: true } : { lacks: null };
  }
  const values: Record<string, string> = {};
  const readFields: BookField[] = [];
  for (const field of BOOK_FIELDS.filter((one) => ticked.includes(one))) {
    const value = typed[field]?.trim();
    if (value) values[field] = value;
    else if (hasPhotos) readFields.push(field);
    else return { lacks: field };
  }
  return { values, readFields, readAll: false };
}
