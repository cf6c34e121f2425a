import { type SharePrefs } from '@/ui/share/share-prefs';
import { strings } from '@/strings';

import { artKey, type EarnedBadge } from '../badge';
import { badgeDate, badgeHow, badgeTitle, contextBook } from '../badge-texts';
import { badgeTone, type CardTone } from '../badge-tones';

const NAMED_ON_CARD = 3;

const artOf = ({ key, tier }: EarnedBadge) => artKey(key, tier);

/** One badge for each picture, the newest first. */
export function distinctBadges(badges: EarnedBadge[]): EarnedBadge[] {
  const byArt = new Map<string, EarnedBadge>();
  for (const badge of [...badges].reverse()) {
    if (!byArt.has(artOf(badge))) byArt.set(artOf(badge), badge);
  }
  return [...byArt.values()];
}

/** The colours of the newest badge. */
export function badgeCardTone(badges: EarnedBadge[]): CardTone {
  const newest = badges.at(-1);
  return badgeTone(newest ? artOf(newest) : '');
}

/** Whether a card of these badges can show a book's title at all. */
export function badgeCardShowsTitle(badges: EarnedBadge[]): boolean {
  const [only] = badges;
  if (badges.length === 1) return only.key === 'reread' || !!contextBook(only);
  return distinctBadges(badges)
    .slice(0, NAMED_ON_CARD)
    .some(({ key }) => key === 'reread');
}

/** What the card says: one badge with its story, or how many and their names. */
export function badgeCardCopy(
  badges: EarnedBadge[],
  { covers: showsBooks }: Pick<SharePrefs, 'covers'>,
  uiLang: string,
): { title: string; line: string } {
  const t = strings(uiLang);
  const nameOf = (badge: EarnedBadge) =>
    badge.key === 'reread' && badge.tier && !showsBooks
      ? t.milestones.rereadNoTitle(badge.tier)
      : badgeTitle(t, badge);
  const [badge] = badges;
  if (!badge) return { title: '', line: '' };
  if (badges.length === 1) {
    const book = showsBooks && contextBook(badge);
    const story = book ? t.milestones.shareBook(book) : badgeHow(t, badge.key, badge.tier);
    return { title: nameOf(badge), line: `${badgeDate(t, badge.date)} · ${story}` };
  }
  const distinct = distinctBadges(badges);
  const names = distinct.slice(0, NAMED_ON_CARD).map(nameOf).join(t.milestones.sep);
  return {
    title: t.milestones.receiptMany(badges.length),
    line: distinct.length > NAMED_ON_CARD ? t.milestones.namesAndMore(names) : names,
  };
}
