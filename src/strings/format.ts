/** Short month names for inside a text; read with the month's number minus 1. */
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

/** The parts of one line; what is missing leaves no trace. */
export const joined = (parts: (string | number | false | null | undefined)[]) =>
  parts.filter(Boolean).join(' · ');

/** The text of a code from outside; `toString` is no code. */
export const own = (table: Record<string, string>, code: string) =>
  Object.hasOwn(table, code) ? table[code] : undefined;
