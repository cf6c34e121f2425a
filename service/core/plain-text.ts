import { beginning } from '@/lib/beginning';

/** A text from outside, without invisible characters such as those that turn its direction. */
export const plainText = (value: unknown, longest = 300): string | null =>
  typeof value === 'string'
    ? beginning(
        value
          .replace(/[\s\p{Cc}]+/gu, ' ')
          .replace(/[\p{Cf}\p{Co}\p{Cs}]/gu, '')
          .trim(),
        longest,
      ) || null
    : null;
