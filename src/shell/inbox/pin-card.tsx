/*
 * Draws one bulletin as a card and decides by its end time whether it still belongs in the inbox.
 * `InboxSheet` filters with `isPinned` first, so the card itself doesn't check for an end that has
 * passed.
 */
import { type InboxPin } from '@/capsule';
import { MaybeButton } from '@/ui/maybe-button';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

/** A bulletin from the service, which stays at the top of the inbox until its time is over. */
export function PinCard({ pin, onFollow }: { pin: InboxPin; onFollow: (route: string) => void }) {
  const s = useStyles();
  const t = useStrings().messages;
  const { title, detail, action, route, endsAt } = pin;
  // Without a numeric end the card shows the general tag. Otherwise it shows month and day in the
  // phone's time zone. `getMonth` counts from 0, so March 5 gives 2 + 1 and reads "3/5".
  const end = typeof endsAt === 'number' ? new Date(endsAt) : null;
  return (
    <MaybeButton onPress={route ? () => onFollow(route) : undefined} style={s.card}>
      <Text style={s.tag}>
        {end ? t.pinUntil(`${end.getMonth() + 1}/${end.getDate()}`) : t.pinTag}
      </Text>
      <Text style={s.title}>{title}</Text>
      {!!detail && <Text style={s.detail}>{detail}</Text>}
      {!!action && <Text style={s.action}>{action} ›</Text>}
    </MaybeButton>
  );
}

/**
 * A bulletin without a numeric end stays. The clock is read only when the list renders.
 */
export const isPinned = ({ endsAt }: InboxPin): boolean =>
  typeof endsAt !== 'number' || endsAt > Date.now();

const useStyles = themedStyles((c) => ({
  card: {
    gap: 4,
    marginBottom: 10,
    padding: 16,
    borderRadius: Radius.card,
    backgroundColor: c.tint,
  },
  tag: { fontFamily: Font.semibold, fontSize: 12, lineHeight: 17, color: c.accentText },
  title: { fontFamily: Font.semibold, fontSize: 16, lineHeight: 23, color: c.ink },
  detail: { fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: c.ink2 },
  action: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 21, color: c.accentText },
}));
