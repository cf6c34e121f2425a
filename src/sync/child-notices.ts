/*
 * Turns notices of what a child did on its own device into capsule messages for the parents. A
 * batch is compared with the stored ids and noted as seen before anything is announced, also when
 * `announce` is false, so that a silent batch isn't reported later.
 */
import { userStrings } from '@/api/languages';
import { type ChildNotice } from '@/api/wire/sync';
import { notify } from '@/capsule';
import { listChildren } from '@/store/children';
import { type UiStrings } from '@/strings';

import { keepSeen, readSeen } from './seen';

const SEEN = 'child_notices_seen';
const MOST = 3;

/** What a child changed about its plan. */
function planChange({ detail }: ChildNotice, strings: UiStrings): string | null {
  const texts = strings.capsule;
  const { minutes, focuses, lists } = detail ?? {};
  const labels = Array.isArray(focuses) ? focuses.map(strings.goalLabel) : null;
  // Parts that don't apply are false or null and drop out. With `minutes` 20 and an empty
  // `focuses`, the minutes text and the no-focus text are joined by a dot; without `focuses`, only
  // the first remains.
  const parts = [
    typeof minutes === 'number' && texts.childPlanMinutes(minutes),
    labels &&
      (labels.length > 0 ? texts.childPlanFocuses(labels.join('、')) : texts.childPlanNoFocus),
    detail && 'en_share' in detail && texts.childPlanLang,
    lists === true && texts.childPlanLists,
  ].filter(Boolean);
  return parts.join(' · ') || null;
}

/** Tells the parents what a child did by itself on its own device. */
export async function adoptChildNotices(
  notices: ChildNotice[] | undefined,
  { announce }: { announce: boolean },
): Promise<void> {
  if (!Array.isArray(notices)) return;
  const seen = (await readSeen(SEEN)) ?? [];
  await keepSeen(
    SEEN,
    notices.map(({ id }) => id),
  );
  const fresh = notices.filter(({ id }) => !seen.includes(id));
  if (!announce || fresh.length === 0) return;
  const children = await listChildren();
  const strings = await userStrings();
  const texts = strings.capsule;
  // Of five new notices, three are announced. The other two were noted as seen above.
  for (const notice of fresh.slice(0, MOST)) {
    const child = children.find(({ id }) => id === notice.child_id)?.name ?? texts.famSomeone;
    if (notice.kind === 'manual_log') {
      notify(texts.childManualLogged(child, notice.n ?? 1), {
        detail: texts.childManualLoggedDetail,
        route: '/(tabs)/logs',
      });
    } else {
      notify(texts.childPlanChanged(child), {
        detail: planChange(notice, strings),
        route: '/(tabs)/plan',
      });
    }
  }
}
