import { type AccessRecord } from './access';

/** A page of the app to which the service may link, and who may open it. */
interface LinkTarget {
  href: string;
  guests: boolean;
  /** Closed to a user who still waits to be let into the family. */
  activeOnly?: true;
  needs?: (access: AccessRecord) => boolean;
}

const inventory = ({ perms }: AccessRecord) => perms.inventory;

const TARGETS = {
  reports: { href: '/reports', guests: false, activeOnly: true },
  family: { href: '/family', guests: false },
  scan_read: { href: '/scan?mode=read', guests: true },
  scan_inventory: { href: '/scan?mode=inventory', guests: true, needs: inventory },
  scan_checkin: { href: '/scan?mode=checkin', guests: true, needs: ({ canLog }) => canLog },
  import: { href: '/import', guests: false, needs: inventory },
  discover_lists: { href: '/discover-lists', guests: true },
  wishlist: { href: '/wishlist', guests: true },
  milestones: { href: '/milestones', guests: true },
  data_sync: { href: '/data-sync', guests: false },
  language: { href: '/language', guests: true },
} satisfies Record<string, LinkTarget>;

type AppLinkTarget = keyof typeof TARGETS;

export const isAppLinkTarget = (target: string): target is AppLinkTarget =>
  Object.hasOwn(TARGETS, target);

/** The route of a named page; null if the user may not open it. */
export function targetHref(
  target: AppLinkTarget,
  isGuest: boolean,
  access: AccessRecord,
): string | null {
  const { href, guests, activeOnly, needs }: LinkTarget = TARGETS[target];
  const closed =
    (isGuest && !guests) || (activeOnly && access.pending) || (needs && !needs(access));
  return closed ? null : href;
}

const UUID = /^[0-9a-f-]{36}$/;
const ISBN = /^97[89]\d{10}$/;

/** The route behind a link of the service, such as `wishlist` or `book/9787…`. */
export function appLinkHref(target: string, isGuest: boolean, access: AccessRecord): string | null {
  if (isAppLinkTarget(target)) return targetHref(target, isGuest, access);
  if (target === 'about') return '/about-quarlo';
  if (target === 'faq') return '/faq';
  const [, kind, id = ''] = /^(book|list|faq|article)\/([A-Za-z0-9-]{1,40})$/.exec(target) ?? [];
  if (kind === 'article') return UUID.test(id) ? `/article/${id}` : null;
  if (kind === 'book') return ISBN.test(id) ? `/open-book?isbn=${id}` : null;
  return kind ? `/${kind}/${id}` : null;
}
