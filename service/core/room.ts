import { networkOf } from './network-of';
import { Refusal } from './refusal';

const MB = 1024 * 1024;
const MOST_OF_HOUSEHOLD = 200 * MB;
/** For all households in one network: by starting more families, nobody gets more room than this. */
const MOST_OF_ADDRESS = 400 * MB;

const taken = new Map<string, number>();

const takenBy = (sender: string): number => taken.get(sender) ?? 0;

/** Notes that a household takes this much memory, until the returned function is called. */
export function takeRoom(household: string, ip: string, bytes: number): () => void {
  const address = networkOf(ip);
  if (
    takenBy(household) + bytes > MOST_OF_HOUSEHOLD ||
    takenBy(address) + bytes > MOST_OF_ADDRESS
  ) {
    // After a 503, phones keep most photos that the service is to read, such as those of covers,
    // and send them again later. After a final refusal, such as a 413, they would give them up.
    throw new Refusal(503, 'server_not_ready');
  }
  const senders = [household, address];
  for (const sender of senders) taken.set(sender, takenBy(sender) + bytes);
  return () => {
    for (const sender of senders) {
      const left = takenBy(sender) - bytes;
      if (left > 0) taken.set(sender, left);
      else taken.delete(sender);
    }
  };
}
