import { appFolder } from '@/platform/app-folder';

/** Where a phone puts the files that other apps hand over. */
const RECEIVED = /^(Documents\/Inbox|tmp\/[^/]+-Inbox)\//;

/** Without any encoding: an address is decoded more than once on its way to the file. */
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

/** A link may name any file: the app's own data is none to be read and sent on. */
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
