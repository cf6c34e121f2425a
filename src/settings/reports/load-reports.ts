import { fetchMyReports } from '@/api/contributions';
import { ApiError } from '@/api/errors';
import { type ComplaintItem, type FeedbackItem } from '@/api/wire/contributions';
import { getSeenReplies, isNewReply, markRepliesSeen } from '../seen-replies';

interface SentReports {
  /** The user waits to be let into the family, and may not write to the makers yet. */
  pending: boolean;
  feedback: FeedbackItem[];
  complaints: ComplaintItem[];
  /** Feedback whose reply the user sees for the first time. */
  fresh: ReadonlySet<string>;
}

const BARRED: SentReports = { pending: true, feedback: [], complaints: [], fresh: new Set() };

export async function loadReports(pending: boolean): Promise<SentReports> {
  if (pending) return BARRED;
  try {
    const { feedback, complaints } = await fetchMyReports();
    const seen = await getSeenReplies();
    const fresh = new Set(feedback.filter((item) => isNewReply(item, seen)).map(({ id }) => id));
    void markRepliesSeen(feedback);
    return { pending: false, feedback, complaints, fresh };
  } catch (error) {
    if (error instanceof ApiError && error.status === 403 && error.code === 'pending_member')
      return BARRED;
    throw error;
  }
}
