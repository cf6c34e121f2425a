/** Genre keys with their groups. Where the insights rank genres, this order breaks ties. */
export const GENRE_GROUP = {
  growth: 'literature',
  school: 'literature',
  fantasy: 'literature',
  scifi: 'literature',
  mystery: 'literature',
  adventure: 'literature',
  humor: 'literature',
  animal: 'literature',
  myth_folk: 'literature',
  poetry: 'literature',
  comics: 'literature',
  science: 'science',
  concept: 'science',
  history: 'humanities',
  biography: 'humanities',
  society: 'humanities',
  arts: 'arts',
} as const;

export type GenreKey = keyof typeof GENRE_GROUP;

/**
 * Object.keys is typed as string[], hence the cast; it lists the keys in the order they are
 * written above.
 */
export const GENRE_KEYS = Object.keys(GENRE_GROUP) as GenreKey[];

/**
 * Looks at own keys only, so that an inherited name such as 'toString' is not taken for a genre.
 */
export const isGenreKey = (value: unknown): value is GenreKey =>
  typeof value === 'string' && Object.hasOwn(GENRE_GROUP, value);
