/** A4, in points. */
const WIDTH = '595.28';
const HEIGHT = '841.89';
/** Assumed if a picture's size can't be found: three pixels for each unit of the page's layout. */
const USUAL_SIZE = { width: 2382, height: 3369 };

/**
 * Returns the bytes as a text with one character for each. The engine's own `atob` does it, since a
 * loop over megabytes is slow on phones. Characters that aren't base64, such as line breaks, are
 * skipped, and so is an incomplete byte at the end.
 */
export function base64ToBytes(text: string): string {
  const signs = text.replace(/[^A-Za-z0-9+/]+/g, '');
  return atob(signs.length % 4 === 1 ? signs.slice(0, -1) : signs);
}

export const bytesToBase64 = (bytes: string): string => btoa(bytes);

/** The pixels of a JPEG, from the header of its frame. */
function jpegSize(jpeg: string): { width: number; height: number } {
  const byte = (at: number) => jpeg.charCodeAt(at);
  const word = (at: number) => byte(at) * 256 + byte(at + 1);
  let at = 2;
  while (at + 9 < jpeg.length) {
    if (byte(at) !== 0xff) {
      at += 1;
      continue;
    }
    const marker = byte(at + 1);
    if (marker >= 0xc0 && marker <= 0xc3) return { width: word(at + 7), height: word(at + 5) };
    at += 2 + word(at + 2);
  }
  return USUAL_SIZE;
}

function pageObjects(jpeg: string, at: number): string[] {
  const first = 3 + 3 * at;
  const { width, height } = jpegSize(jpeg);
  const drawing = `q ${WIDTH} 0 0 ${HEIGHT} 0 0 cm /Im${at} Do Q`;
  return [
    `<< /Type /Page /Parent 2 0 R /MediaBox [0 0 ${WIDTH} ${HEIGHT}] ` +
      `/Resources << /XObject << /Im${at} ${first + 1} 0 R >> >> /Contents ${first + 2} 0 R >>`,
    `<< /Type /XObject /Subtype /Image /Width ${width} /Height ${height} ` +
      `/ColorSpace /DeviceRGB /BitsPerComponent 8 /Filter /DCTDecode /Length ${jpeg.length} >>` +
      `\nstream\n${jpeg}\nendstream`,
    `<< /Length ${drawing.length} >>\nstream\n${drawing}\nendstream`,
  ];
}

/** A document of one A4 page for each picture. The same pictures always give the same bytes. */
export function jpegsToPdfBase64(jpegs: string[]): string {
  const kids = jpegs.map((_, at) => `${3 + 3 * at} 0 R`).join(' ');
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Kids [${kids}] /Count ${jpegs.length} >>`,
    ...jpegs.flatMap((jpeg, at) => pageObjects(base64ToBytes(jpeg), at)),
  ];
  const parts: string[] = [];
  let length = 0;
  const write = (part: string) => {
    parts.push(part);
    length += part.length;
  };

  write('%PDF-1.4\n%\xe2\xe3\xcf\xd3\n');
  const offsets = objects.map((body, at) => {
    const offset = length;
    write(`${at + 1} 0 obj\n${body}\nendobj\n`);
    return offset;
  });
  const table = length;
  const count = objects.length + 1;
  write(`xref\n0 ${count}\n0000000000 65535 f \n`);
  for (const offset of offsets) write(`${String(offset).padStart(10, '0')} 00000 n \n`);
  write(`trailer\n<< /Size ${count} /Root 1 0 R >>\nstartxref\n${table}\n%%EOF\n`);
  return bytesToBase64(parts.join(''));
}
