import { kvGet, kvSet } from '@/store/kv';

const JOINED_BY = 'joined_by_invite';

/**
 * The invite code of this phone's family, if the user has joined with it or has followed its link.
 * The phone keeps it, since the service only tells it to members who may invite.
 */
export const joinedBy = (): Promise<string | null> => kvGet(JOINED_BY).catch(() => null);

/**
 * Notes the code. If that fails, an invitation to the user's own family may be shown, and nothing
 * worse.
 */
export const noteJoinedBy = (code: string): Promise<void> =>
  kvSet(JOINED_BY, code.trim().toUpperCase()).catch(() => undefined);
