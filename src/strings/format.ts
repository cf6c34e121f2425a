/** Short names of the months. January has the index 0. */
export const MONTHS = [
  'Jan',
  'Feb',
  'Mar',
  'Apr',
  'May',
  'Jun',
  'Jul',
  'Aug',
  'Sep',
  'Oct',
  'Nov',
  'Dec',
];

export const EN_MONTH = [
  'January',
  'February',
  'March',
  'April',
  'May',
  'June',
  'July',
  'August',
  'September',
  'October',
  'November',
  'December',
];

/** Weekdays begin with Sunday. */
export const WEEKDAYS_ZH = [...'日一二三四五六'];
export const WEEKDAYS_EN = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'];
export const EN_WEEKDAY = [
  'Sunday',
  'Monday',
  'Tuesday',
  'Wednesday',
  'Thursday',
  'Friday',
  'Saturday',
];

/** A title that brings its own 《 is not quoted again. */
export const qtitle = (title: string) => (title.startsWith('《') ? title : `《${title}》`);

/** Joins the parts of a line with dots, and leaves out missing parts. */
export const joined = (parts: (string | number | false | null | undefined)[]) =>
  parts.filter(Boolean).join(' · ');

/** In English: “1 book”, “2 books”. */
export const counted = (count: number, noun: string) => `${count} ${noun}${count === 1 ? '' : 's'}`;

/** The text for a code, if the table has one. `table[code]` alone would also find `toString`. */
export const own = (table: Record<string, string>, code: string) =>
  Object.hasOwn(table, code) ? table[code] : undefined;
