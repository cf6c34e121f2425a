/**
 * Whether `at` lies less than `ms` back. A time in the future isn't recent: it was noted before the
 * phone's clock was set back, and would otherwise count as recent until it comes again.
 */
export const isRecent = (at: number, ms: number, now = Date.now()): boolean =>
  at <= now && now - at < ms;
