import { setNotificationChannel } from '@/platform/notifications';
import { currentStrings } from '@/strings';

type ChannelId = 'default' | 'reminder';

/** The names that the phone's settings show, which follow the app's language. */
const shownNames = new Map<ChannelId, string>();

function textsOf(id: ChannelId): { name: string; description: string } {
  const { notifyChannel, reminder } = currentStrings();
  if (id === 'default') return notifyChannel;
  return { name: reminder.channelName, description: reminder.channelDescription };
}

/**
 * Call this before every use of a channel: it makes the channel, and renames it when the app's
 * language has changed. If that fails, the next call tries again.
 */
export async function prepareChannel(id: ChannelId): Promise<void> {
  const { name, description } = textsOf(id);
  if (name === shownNames.get(id)) return;
  try {
    await setNotificationChannel({ id, name, description });
    shownNames.set(id, name);
  } catch (error) {
    console.warn('[notification]', error);
  }
}
