import { ENTRIES, isbnOf } from '../../service/catalogue/books';
import { unlistedEntries } from '../../service/catalogue/unlisted-entries';

/** Books that no search finds. Only somebody who has the book in hand can name it. */
export const NAMELESS = ['9799900000011', '9799900000028', '9799900000035', '9799900000042'];

const barcodeOf = (wanted: string) => isbnOf(ENTRIES.find(({ key }) => key === wanted)!);

/** A box with its volumes, and a gift box, whose books are sold by themselves too. */
export const BOXES = ['flaps', 'bedtime-box'].map(barcodeOf);
export const GIFTS = ['thunder', 'slow-train', 'adun-awake'].map(barcodeOf);

/** Barcodes at home: books of the catalogue, some that are found later, and some that nobody knows. */
export const BARCODES = [
  ...ENTRIES.slice(0, 12).map(isbnOf),
  ...unlistedEntries.slice(0, 3).map(isbnOf),
  ...NAMELESS,
];
