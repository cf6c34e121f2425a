/*
 * Turns the contact details from the auth config into a list of usable channels, a short summary
 * line and a link to open. `CHANNELS` fixes the order, and `channelsOf` drops the channels without
 * a value. The presence check and the summary both build on `channelsOf`, so they agree on what
 * counts as present.
 */
import { type AuthConfig } from '@/api/wire/auth';
import { type UiStrings } from '@/strings';
import { type GlyphName } from '@/ui/symbols';

export type Contact = NonNullable<AuthConfig['contact']>;
export type ContactKey = keyof Contact;

interface Channel {
  key: ContactKey;
  icon: GlyphName;
  action: 'copy' | 'call' | 'mail';
}

const CHANNELS: Channel[] = [
  { key: 'wechat_mp', icon: 'newspaper', action: 'copy' },
  { key: 'wechat_cs', icon: 'supportAgent', action: 'copy' },
  { key: 'phone', icon: 'call', action: 'call' },
  { key: 'email', icon: 'mail', action: 'mail' },
];

export const channelsOf = (contact: Contact | null | undefined): (Channel & { value: string })[] =>
  CHANNELS.flatMap((channel) => {
    const value = contact?.[channel.key];
    return value ? { ...channel, value } : [];
  });

export const hasContact = (contact: Contact | null | undefined): contact is Contact =>
  channelsOf(contact).length > 0;

export const contactSummary = (
  contact: Contact,
  { settingsPage: t }: Pick<UiStrings, 'settingsPage'>,
): string =>
  channelsOf(contact)
    .map(({ key }) => t.contactShort[key])
    .join(' · ');

/** The address that opens the phone's dialer or mail app. */
export const contactLink = (action: 'call' | 'mail', value: string): string =>
  action === 'call' ? `tel:${value.replace(/[^\d+]/g, '')}` : `mailto:${value}`;
