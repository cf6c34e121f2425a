import { kvGet, kvSet } from '@/store/kv';

/** Each user of the phone has a setting of their own. */
const keyOfUser = async () => `inventory_ask_location:${(await kvGet('user_id')) ?? ''}`;

/** Whether cataloguing begins with the question where the books go. */
export async function getAskLocation(): Promise<boolean> {
  try {
    return (await kvGet(await keyOfUser())) !== '0';
  } catch {
    return true;
  }
}

export const setAskLocation = async (on: boolean): Promise<void> =>
  kvSet(await keyOfUser(), on ? '1' : '0');
