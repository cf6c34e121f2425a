export const LEVEL_CONVERSION_COLUMNS = [
  'atos',
  'lexile',
  'grl',
  'raz',
  'dra',
  'ort',
  'bigcat',
  'band',
  'interest',
] as const;

/** How the levels roughly line up, one row for each US grade from kindergarten on. */
export const LEVEL_CONVERSION: string[][] = [
  ['0.0–0.9', 'BR–200L', 'A–D', 'aa–C', 'A–3', '1+–3', '1–2A', 'Pink–Red', 'LG'],
  ['1.0–1.9', '200–400L', 'E–J', 'D–J', '4–16', '4–5', '2B–4', 'Yellow–Blue', 'LG'],
  ['2.0–2.9', '400–500L', 'K–M', 'K–P', '18–28', '6–10', '5–6', 'Green–Orange', 'LG'],
  ['3.0–3.9', '500–600L', 'N–P', 'Q–T', '30–38', '—', '7–10', 'Turquoise–Brown', 'LG'],
  ['4.0–4.9', '600–800L', 'Q–S', 'U–W', '40', '—', '10+–17', '—', 'MG'],
  ['5.0–5.9', '800–900L', 'T–V', 'X–Z', '50', '—', '18', '—', 'MG'],
  ['6.0+', '900–1400L', 'W–Z+', 'Z1–Z2', '60–80', '—', '—', '—', 'MG / MG+ / UG'],
];

/** The colours of the Book Bands, with the Oxford level and the Big Cat band of each. */
export const BOOK_BAND_MAP: [color: string, oxford: string, bigCat: string][] = [
  ['Lilac', '1', '0'],
  ['Pink', '1+', '1A / 1B'],
  ['Red', '2', '2A / 2B'],
  ['Yellow', '3', '3'],
  ['Blue', '4', '4'],
  ['Green', '5', '5'],
  ['Orange', '6', '6'],
  ['Turquoise', '7', '7'],
  ['Purple', '8', '8'],
  ['Gold', '9', '9'],
  ['White', '10', '10'],
  ['Lime', '11', '11'],
  ['Grey', '12–14', '—'],
  ['Dark Blue', '15–16', '—'],
  ['Dark Red', '17–20', '—'],
];
