/** An open book, drawn in a square of 24 by 24. */
export const BOOK_MARK =
  'M12 6.5C9.5 4.6 6.4 4 3 4v14c3.4 0 6.5.6 9 2.5 2.5-1.9 5.6-2.5 9-2.5V4c-3.4 0-6.5.6-9 2.5zM12 6.5v14';
