import { appFolder } from '@/platform/app-folder';

/** Where a phone puts the files that other apps hand over. */
const RECEIVED = /^(Documents\/Inbox|tmp\/[^/]+-Inbox)\//;

/**
 * Decodes a text until nothing in it is encoded any more. The system decodes an address more than
 * once on the way to the file, so a link could hide a folder behind a double encoding.
 */
function decoded(text: string): string {
  const signOf = (_: string, code: string) => String.fromCharCode(parseInt(code, 16));
  let [before, now] = ['', text];
  while (now !== before) [before, now] = [now, now.replace(/%([0-7][0-9a-f])/gi, signOf)];
  return now;
}

function pathOf(address: string): string[] {
  const path: string[] = [];
  const encoded = address.replace(/^file:\/\/[^/]*/i, '').replace(/[?#].*$/, '');
  for (const part of decoded(encoded).split('/')) {
    if (part === '..') path.pop();
    else if (part && part !== '.') path.push(part);
  }
  return path;
}

/**
 * Whether an address leads to the app's own data. A link to the app may name any file, but it must
 * not make the app read these and send them to the service.
 */
export function isOwnFile(address: string, folder = appFolder): boolean {
  if (!folder) return false;
  const provider = /^content:\/\/([^/\\?#]*)/i.exec(address)?.[1];
  if (provider !== undefined) {
    return `${decoded(provider).split('@').at(-1)}.`.startsWith(`${folder}.`);
  }
  const path = pathOf(address);
  const at = path.indexOf(folder);
  return at >= 0 && !RECEIVED.test(path.slice(at + 1).join('/'));
}
