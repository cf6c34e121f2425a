/** Ages from 5 to 9 stay on one line. */
export const unbroken = (text: string): string => text.replaceAll('–', '–\u2060');
