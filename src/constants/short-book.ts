/** Books of up to so many pages are read in one go. Longer ones aren't picture books. */
export const SHORT_PAGES = 64;
