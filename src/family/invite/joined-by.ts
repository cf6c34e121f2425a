import { kvGet, kvSet } from '@/store/kv';

const JOINED_BY = 'joined_by_invite';

/** The code by which this phone came into its family; the service tells it only to who may invite. */
export const joinedBy = (): Promise<string | null> => kvGet(JOINED_BY).catch(() => null);

/** Without it, nothing is lost but a needless question. */
export const noteJoinedBy = (code: string): Promise<void> =>
  kvSet(JOINED_BY, code.trim().toUpperCase()).catch(() => undefined);
