import { type AccessRecord, getMyAccess } from '@/api/access';
import { appLinkHref } from '@/api/app-links';
import { getMyUserId } from '@/api/family-members';
import { getLangPrefs, type UiLang } from '@/api/languages';
import { type Broadcast, type Bulletin } from '@/api/wire/sync';
import { dropInboxByRef, inboxHasRef, notify, setInboxPins } from '@/capsule';
import { inTurn } from '@/lib/in-turn';
import { currentStrings } from '@/strings';

import { keepSeen, readSeen, type SeenKey } from './seen';

const MOST_SEEN = 60;
const DAY_MS = 86_400_000;
const APP = 'app:';

type Message = Broadcast | Bulletin;

/** The user who gets the messages. `access` decides which of their links this user may open. */
interface Reader {
  userId: string;
  lang: UiLang;
  access: AccessRecord | null;
}

const isSecure = (link: string) => /^https:\/\//i.test(link);

/** Where a link from the service leads. Null if this user may not go there. */
export function resolveLink(
  link: string | null | undefined,
  access: AccessRecord | null | undefined,
): string | null {
  if (!link) return null;
  if (isSecure(link)) return link;
  if (!link.startsWith(APP) || !access) return null;
  return appLinkHref(link.slice(APP.length), false, access);
}

/** The text on the button for a link, if the service has sent none. */
export function defaultLabel(link: string): string {
  const { messages, faqPage } = currentStrings();
  const labels = messages.defaultButton;
  if (isSecure(link)) return labels.web;
  const target = link.slice(APP.length);
  const kinds = { article: labels.article, book: labels.book, list: labels.list, faq: labels.faq };
  for (const [kind, label] of Object.entries(kinds))
    if (target.startsWith(`${kind}/`)) return label;
  if (target === 'faq') return labels.faqList;
  if (target === 'about') return labels.about;
  const pages: Record<string, string> = faqPage.linkDefault;
  return Object.hasOwn(pages, target) ? pages[target]! : labels.page;
}

function buttonOf({ link, button }: Message, route: string | null, lang: UiLang): string | null {
  if (!route || !link) return null;
  return button?.[lang]?.trim() || defaultLabel(link);
}

/** What the message says to this reader. Null if it has no title in their language. */
function shownTo({ lang, access }: Reader, message: Message) {
  const title = message.title?.[lang];
  if (!title) return null;
  const route = resolveLink(message.link, access);
  return {
    id: message.id,
    title,
    detail: message.body?.[lang] || null,
    route,
    action: buttonOf(message, route, lang),
  };
}

const isThere = async (userId: string) => (await getMyUserId()) === userId;
const seenKey = (userId: string): SeenKey => `broadcasts_seen:${userId}`;
const playedKey = (userId: string): SeenKey => `bulletins_played:${userId}`;

/**
 * Each call rewrites the same lists of what was shown, so none begins before the last has ended.
 */
const queue = inTurn();

/** Puts the service's messages into the inbox, each of them once. */
export const adoptBroadcasts = (
  broadcasts?: Broadcast[],
  withdrawn?: string[],
  bulletins?: Bulletin[],
): Promise<void> => queue(() => adopt(broadcasts, withdrawn, bulletins));

async function adopt(
  broadcasts: Broadcast[] | undefined,
  withdrawn: string[] | undefined,
  bulletins: Bulletin[] | undefined,
): Promise<void> {
  if (!Array.isArray(broadcasts)) return;
  const userId = await getMyUserId();
  if (!userId) return;
  const taken = (Array.isArray(withdrawn) ? withdrawn : []).filter((id) => typeof id === 'string');
  if (taken.length > 0) await dropInboxByRef(taken.map((id) => `bc:${id}`));

  const [prefs, access] = await Promise.all([
    getLangPrefs().catch(() => null),
    getMyAccess().catch(() => null),
  ]);
  const reader: Reader = { userId, lang: prefs?.uiLang ?? 'zh', access };
  if (Array.isArray(bulletins)) await adoptBulletins(bulletins, reader);

  const seen = await readSeen(seenKey(userId));
  const fresh = broadcasts.filter(
    ({ id }) => typeof id === 'string' && !seen?.includes(id) && !taken.includes(id),
  );
  if (fresh.length > 0 || !seen) {
    const ids = fresh.map(({ id }) => id);
    await keepSeen(seenKey(userId), [...ids, ...(seen ?? [])], MOST_SEEN);
  }
  if (fresh.length === 0) return;
  const played = (await readSeen(playedKey(userId))) ?? [];
  if (!(await isThere(userId))) return;

  const shown = fresh.filter(({ title }) => title?.[reader.lang]).reverse();
  for (const [at, broadcast] of shown.entries()) {
    const ref = `bc:${broadcast.id}`;
    if (await inboxHasRef(ref)) continue;
    const { title, detail, route, action } = shownTo(reader, broadcast)!;
    // Messages that were announced as bulletins before count as read. On a new phone, so do old
    // messages, which would be announced otherwise.
    const read = (!seen && isOld(broadcast)) || played.includes(broadcast.id);
    const silent = read || at < shown.length - 1;
    notify(title, { detail, route, action, ref, unread: !read, silent });
  }
}

function isOld({ at }: Broadcast): boolean {
  // The service puts a space into a time, which not every JavaScript engine can read.
  const time = (at ?? '').replace(/^([\d-]+) (?=\d)/, '$1T');
  const age = Date.now() - Date.parse(time);
  return !(age <= DAY_MS);
}

/** Pins the bulletins to the top of the inbox, and announces the first new one. */
async function adoptBulletins(bulletins: Bulletin[], reader: Reader): Promise<void> {
  const { userId } = reader;
  const pins = bulletins
    .filter(({ id }) => typeof id === 'string')
    .flatMap((bulletin) => {
      const shown = shownTo(reader, bulletin);
      const { ends_ts: ends } = bulletin;
      return shown ? [{ ...shown, endsAt: typeof ends === 'number' ? ends * 1000 : null }] : [];
    });
  if (!(await isThere(userId))) return;
  await setInboxPins(pins);
  const played = (await readSeen(playedKey(userId))) ?? [];
  const fresh = pins.filter(({ id }) => !played.includes(id));
  if (fresh.length === 0) return;
  await keepSeen(playedKey(userId), [...fresh.map(({ id }) => id), ...played], MOST_SEEN);
  const { title, detail, route } = fresh[0]!;
  notify(title, { detail, route, inbox: false });
}
