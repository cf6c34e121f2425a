/**
 * The limits of the insights. Most say how much reading a card needs; with less, it is left out.
 */
export const GATE = {
  entryLogs: 30,
  entrySpanDays: 21,
  timeSessions: 10,
  planScheduled: 10,
  planSpanDays: 14,
  durationAvg: 5,
  durationTrendLogs: 15,
  durationTrendWeeks: 4,
  abilityBooks: 8,
  abilityLogs: 20,
  /** Books that are read aloud to children from this age on have no part in the abilities. */
  abilityAge: 6,
  /** An ability comes short below this part of an even share. */
  abilityGapRatio: 0.5,
  gapBookScore: 2,
  langEach: 3,
  langTop: 4,
  rereadBooks: 10,
  topRereadMin: 3,
  topRereadRows: 3,
  shelfBooks: 25,
  tasteReactions: 15,
  reactionsCard: 5,
  pctMinSamples: 10,
  themeBooks: 4,
  genreBooks: 8,
  genreLogs: 20,
  genreCoverage: 0.7,
  ageBooks: 10,
  readerLogs: 5,
  compareMaxWeeks: 26,
  handDownGapMonths: 12,
  handDownBooks: 3,
  compareMax: 4,
};

export const RANGE_KEYS = ['d30', 'd90', 'd180', 'all'] as const;
export type RangeKey = (typeof RANGE_KEYS)[number];

export const RANGE_DAYS: Record<Exclude<RangeKey, 'all'>, number> = { d30: 30, d90: 90, d180: 180 };

export const SLOT_KEYS = ['morning', 'afternoon', 'evening', 'bedtime'] as const;
export type SlotKey = (typeof SLOT_KEYS)[number];
