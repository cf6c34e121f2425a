import { base64ToBytes, bytesToBase64 } from './base64';

export { base64ToBytes, bytesToBase64 } from './base64';

/** A4, in points. */
const WIDTH = '595.28';
const HEIGHT = '841.89';
/** Of a page whose picture doesn't tell: three pixels for each of the page's units. */
const USUAL_SIZE = { width: 2382, height: 3369 };

/** The pixels of a JPEG, from the header of its frame. */
function jpegSize(jpeg: Uint8Array): { width: number; height: number } {
  const word = (at: number) => jpeg[at] * 256 + jpeg[at + 1];
  let at = 2;
  while (at + 9 < jpeg.length) {
    if (jpeg[at] !== 0xff) {
      at += 1;
      continue;
    }
    const marker = jpeg[at + 1];
    if (marker >= 0xc0 && marker <= 0xc3) return { width: word(at + 7), height: word(at + 5) };
    at += 2 + word(at + 2);
  }
  return USUAL_SIZE;
}

type Piece = string | Uint8Array;

const toBytes = (piece: Piece): Uint8Array =>
  typeof piece === 'string' ? Uint8Array.from(piece, (sign) => sign.charCodeAt(0)) : piece;

function pageObjects(jpeg: Uint8Array, at: number): Piece[][] {
  const first = 3 + 3 * at;
  const { width, height } = jpegSize(jpeg);
  const drawing = `q ${WIDTH} 0 0 ${HEIGHT} 0 0 cm /Im${at} Do Q`;
  return [
    [
      `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 ${WIDTH} ${HEIGHT}] ` +
        `/Resources << /XObject << /Im${at} ${first + 1} 0 R >> >> /Contents ${first + 2} 0 R >>`,
    ],
    [
      `<< /Type /XObject /Subtype /Image /Width ${width} /Height ${height} ` +
        `/ColorSpace /DeviceRGB /BitsPerComponent 8 /Filter /DCTDecode /Length ${jpeg.length} >>` +
        '\nstream\n',
      jpeg,
      '\nendstream',
    ],
    [`<< /Length ${drawing.length} >>\nstream\n${drawing}\nendstream`],
  ];
}

/** A document of one A4 page for each picture. The same pictures always give the same bytes. */
export function jpegsToPdfBase64(jpegs: string[]): string {
  const kids = jpegs.map((_, at) => `${3 + 3 * at} 0 R`).join(' ');
  const objects: Piece[][] = [
    ['<< /Type /Catalog /Pages 2 0 R >>'],
    [`<< /Type /Pages /Kids [${kids}] /Count ${jpegs.length} >>`],
    ...jpegs.flatMap((jpeg, at) => pageObjects(base64ToBytes(jpeg), at)),
  ];
  const pieces: Uint8Array[] = [];
  let length = 0;
  const write = (...added: Piece[]) => {
    for (const piece of added.map(toBytes)) {
      pieces.push(piece);
      length += piece.length;
    }
  };

  write('%PDF-1.4\n%\xe2\xe3\xcf\xd3\n');
  const offsets = objects.map((body, at) => {
    const offset = length;
    write(`${at + 1} 0 obj\n`, ...body, '\nendobj\n');
    return offset;
  });
  const table = length;
  const count = objects.length + 1;
  write(
    `xref\n0 ${count}\n0000000000 65535 f \n`,
    ...offsets.map((offset) => `${String(offset).padStart(10, '0')} 00000 n \n`),
    `trailer\n<< /Size ${count} /Root 1 0 R >>\nstartxref\n${table}\n%%EOF\n`,
  );

  const file = new Uint8Array(length);
  let at = 0;
  for (const piece of pieces) {
    file.set(piece, at);
    at += piece.length;
  }
  return bytesToBase64(file);
}
