import { userStrings } from '@/api/languages';
import { notify } from '@/capsule';

interface FamilyGone {
  goneName: string;
  /** `merged` if the family has become part of another one. */
  reason: string;
  /** Whether the user was still waiting to be let in. */
  wasPending: boolean;
  nowName: string | null;
}

/** Tells the user which family they are no longer in, and where they are now. */
export async function announceFamilyGone(news: FamilyGone): Promise<void> {
  const { capsule: texts } = await userStrings();
  const { reason, wasPending, nowName } = news;
  const gone = news.goneName || texts.famGoneUnnamed;
  const tell = (title: string, detail: string | null) =>
    notify(title, { detail, route: '/family' });
  if (reason === 'merged') {
    return tell(nowName ? texts.myMerged(gone, nowName) : texts.myRemoved(gone), null);
  }
  tell(
    wasPending ? texts.myRequestDeclined(gone) : texts.myRemoved(gone),
    nowName ? texts.myBackTo(nowName) : null,
  );
}
