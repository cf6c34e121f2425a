/**
 * Whether `at` lies less than `ms` back. What lies ahead was noted before the clock was set back:
 * nobody has to wait until that time comes again.
 */
export const isRecent = (at: number, ms: number, now = Date.now()): boolean =>
  at <= now && now - at < ms;
