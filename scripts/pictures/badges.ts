/** What each badge shows: a picture that no other badge has, and the ground it stands on. */
export interface BadgeArt {
  picture: string;
  ground: Ground;
  /** How far up its series it stands, 0 to 1. */
  level: number;
  /** The badge's step in its series, from 1 up. 0 for a badge that belongs to no series. */
  step: number;
}

const GROUNDS = {
  honey: ['#FFD978', '#F39A16'],
  apricot: ['#FFC79A', '#EE7B34'],
  cream: ['#FFF0C9', '#EDBB5C'],
  sky: ['#A9DCFF', '#3F8FDB'],
  night: ['#7F93E8', '#2D3A8C'],
  lagoon: ['#9BE6EA', '#2A8FA8'],
  leaf: ['#C9EC9B', '#5B9B3C'],
  mint: ['#B4F0D3', '#2F9B78'],
  moss: ['#DDE6A0', '#7F9233'],
  coral: ['#FFB6A3', '#DD4F3B'],
  rose: ['#FFC2D6', '#D6517F'],
  plum: ['#E7B5EE', '#9148A6'],
} as const;

type Ground = keyof typeof GROUNDS;
export const coloursOf = (ground: Ground) => GROUNDS[ground];

/** The pictures of a series go from small to grand. */
const SERIES: Record<string, [Ground, Record<number, string>]> = {
  // Always farther.
  count: ['honey', { 10: '🛴', 50: '🚲', 100: '🚗', 200: '🚂', 365: '⛵', 500: '✈️', 1000: '🚀' }],
  // Always bigger.
  books: ['sky', { 25: '🐣', 50: '🐿️', 100: '🦊', 200: '🐼', 365: '🐘', 500: '🐳', 1000: '🐉' }],
  // Always brighter.
  streak: ['coral', { 7: '🕯️', 14: '🏮', 30: '🔥', 60: '⭐', 100: '🌝', 200: '🌞', 365: '🌈' }],
  // A garden.
  months: ['rose', { 3: '🌱', 6: '🌷', 12: '🌻', 24: '🌳', 36: '🏡' }],
  // The way up a mountain.
  plan: ['leaf', { 1: '🥾', 5: '🧭', 10: '⛺', 25: '🏔️', 50: '🏆' }],
  // Things that nobody gives away.
  reread: ['apricot', { 5: '🧸', 10: '💝', 20: '🎠', 50: '👑' }],
  // Looking ever farther.
  c_first: ['night', { 1: '🔍', 10: '🔬', 50: '🔭', 200: '🛰️', 500: '🧑‍🚀', 1000: '🪐' }],
  c_covers: ['plum', { 1: '🖍️', 10: '🎨', 50: '📸', 200: '🖼️' }],
  c_named: ['lagoon', { 1: '🐾', 5: '🧩', 20: '🗝️', 50: '🕵️', 100: '🔮' }],
  c_fixes: ['moss', { 1: '🩹', 10: '🔧', 50: '🧰', 100: '🤖' }],
  c_pages: ['cream', { 1: '🔖', 5: '🗂️', 20: '🎞️', 50: '🎬' }],
  c_notes: ['coral', { 1: '🔔', 5: '🛟', 20: '🚦', 50: '🛡️' }],
  c_volumes: ['mint', { 10: '🧱', 50: '🏗️', 200: '🏰' }],
  c_reach: ['mint', { 1: '💌', 10: '🎈', 50: '🕊️', 100: '🌉', 500: '🎡', 1000: '🌍' }],
};

const SINGLE: Record<string, [Ground, string]> = {
  first: ['honey', '📖'],
  set: ['leaf', '📚'],
  list: ['mint', '📜'],
  six: ['moss', '🤹'],
  family: ['leaf', '👨‍👩‍👧'],
  english: ['sky', '🫖'],
  solo: ['lagoon', '🦸'],
  genres: ['night', '🎭'],
  birthday: ['apricot', '🎂'],
  relay: ['mint', '🎁'],
  c_safety: ['coral', '⛑️'],
  c_guide: ['sky', '🚩'],
  c_allround: ['moss', '🐙'],
  c_idea: ['honey', '💡'],
  c_founder: ['cream', '🔨'],
  c_title_first: ['night', '🧊'],
  c_title_named: ['lagoon', '🏹'],
  c_title_covers: ['plum', '🪄'],
  c_title_fixes: ['moss', '⚖️'],
  c_title_pages: ['cream', '🕶️'],
  c_title_volumes: ['mint', '🏅'],
};

export const BADGES: Record<string, BadgeArt> = {
  ...Object.fromEntries(
    Object.entries(SERIES).flatMap(([key, [ground, tiers]]) =>
      Object.entries(tiers).map(([tier, picture], at, all) => [
        `${key}-${tier}`,
        { picture, ground, level: at / (all.length - 1), step: at + 1 },
      ]),
    ),
  ),
  ...Object.fromEntries(
    Object.entries(SINGLE).map(([key, [ground, picture]]) => [
      key,
      { picture, ground, level: key.startsWith('c_title') ? 1 : 0.7, step: 0 },
    ]),
  ),
};
