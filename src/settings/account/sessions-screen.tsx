/*
 * Loads the account's sessions and shows a card for each, with a button to sign out any device but
 * this one. A sheet-wide action signs out all the others at once, and is offered only if there are
 * some. Both ways ask first, then call the service, show a message and load the list again, so
 * what is on screen comes from the service and isn't edited locally. They share one busy flag,
 * which disables the cards' buttons and marks the sheet's action as busy.
 */
import { ActivityIndicator, Pressable, View } from 'react-native';

import { listSessions, revokeOtherSessions, revokeSession } from '@/api/account';
import { errorText } from '@/api/errors';
import { type LoginSession } from '@/api/wire/auth';
import { useAction } from '@/lib/use-action';
import { useLoad } from '@/lib/use-load';
import { isSure } from '@/ui/questions';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useToast } from '@/ui/toast';
import { usePageSheet } from '@/ui/use-page-sheet';
import { useReloadOnReturn } from '@/ui/use-reload-on-return';
import { useStrings } from '@/ui/use-strings';

import { PageHint, SheetPage } from '@/ui/rows/sheet-page';
import { timeAgo } from './relative-time';

/** Lists the devices on which the account is signed in, and lets the user sign them out. */
export function SessionsScreen() {
  const { sessionsPage: t, common } = useStrings();
  const { accent } = useColors();
  const toast = useToast();
  const sheet = usePageSheet();
  const sessions = useLoad(listSessions);
  useReloadOnReturn(sessions.reload);
  // Empty while the list is loading or after a first load that failed, so the action for signing
  // out the others isn't offered then.
  const others = sessions.data?.filter(({ current }) => !current) ?? [];

  // Takes the whole session, because the question names the device and the request needs the id.
  const revoke = useAction(async (_, { id, device }: LoginSession) => {
    const text = t.revokeAskBody(device || t.unknownDevice);
    const question = { title: t.revokeAsk, text, label: t.revokeConfirm };
    // Declining ends the action before the service is called.
    if (!(await isSure({ ...question, kind: 'destructive' }))) return;
    await revokeSession(id);
    toast.show(t.revoked, 'success');
    // Runs after the request has succeeded, so the new list no longer counts on a device that was
    // just signed out. A failed request skips both the message and the reload.
    sessions.reload();
  });
  const revokeOthers = useAction(async () => {
    const question = { title: t.revokeOthersAsk, text: t.revokeOthersBody };
    if (!(await isSure({ ...question, label: t.revokeConfirm, kind: 'destructive' }))) return;
    // The message uses the number that the service returns, which may differ from the length of
    // `others` if devices have come or gone since the list was loaded.
    const revoked = await revokeOtherSessions();
    toast.show(t.revokedOthers(revoked), 'success');
    sessions.reload();
  });
  // Covers both actions, so a single device can't be signed out from its card while all the others
  // are being signed out.
  const busy = revoke.busy || revokeOthers.busy;

  // An error outranks data that is still held from an earlier load. A list with just this device
  // shows its card and then the hint that there are no others.
  const content = () => {
    if (sessions.error) return <PageHint>{t.offline(errorText(sessions.error))}</PageHint>;
    if (!sessions.data) return <ActivityIndicator color={accent} />;
    return (
      <>
        {sessions.data.map((session) => (
          <SessionCard
            key={session.id}
            session={session}
            disabled={busy}
            onRevoke={() => revoke.run(session)}
          />
        ))}
        {others.length === 0 && <PageHint>{t.empty}</PageHint>}
      </>
    );
  };

  // If there are no other devices, the condition is false, and spreading false adds no properties:
  // the sheet then gets neither `action` nor `dismiss` from here.
  return (
    <SheetPage
      sheet={sheet}
      title={t.title}
      hint={t.passwordHint}
      {...(others.length > 0 && {
        action: { label: t.revokeOthers, icon: 'logout', busy, onPress: revokeOthers.run },
        dismiss: { label: common.cancel, icon: 'close', onPress: sheet.close },
      })}
    >
      {content()}
    </SheetPage>
  );
}

interface SessionCardProps {
  session: LoginSession;
  /**
   * True while any sign-out runs, not just the one for this card.
   */
  disabled: boolean;
  onRevoke: () => void;
}

/**
 * The current device gets a chip in place of the sign-out button. Details that the service leaves
 * out are dropped along with their separator: platform "android", version "2.1" and no IP give
 * "android · v2.1".
 */
function SessionCard({ session, disabled, onRevoke }: SessionCardProps) {
  const strings = useStrings();
  const { sessionsPage: t } = strings;
  const s = useStyles();
  const { device, platform, app_version, ip, current } = session;
  // The service's count of seconds decides if there is one, and the timestamp is the fallback. A
  // count of 7200 makes 120 minutes, which is told as 2 hours.
  const seen = timeAgo(session.last_seen_at, session.last_seen_ago_s, strings);
  const since = timeAgo(session.created_at, session.created_ago_s, strings);
  return (
    <View style={s.card}>
      <View style={s.head}>
        <Text numberOfLines={1} style={s.device}>
          {device || t.unknownDevice}
        </Text>
        {current && <Text style={s.chip}>{t.thisDevice}</Text>}
      </View>
      <Text style={s.line}>
        {[platform, app_version && `v${app_version}`, ip].filter(Boolean).join(' · ')}
      </Text>
      <Text style={s.line}>{`${t.lastSeen(seen)} · ${t.signedIn(since)}`}</Text>
      {!current && (
        <Pressable
          accessibilityRole="button"
          disabled={disabled}
          hitSlop={10}
          onPress={onRevoke}
          style={s.revoke}
        >
          <Text style={[s.revokeLabel, disabled && s.off]}>{t.revoke}</Text>
        </Pressable>
      )}
    </View>
  );
}

/**
 * `overflow: 'hidden'` clips the chip's background to its rounded corners, which a text on iOS
 * doesn't do by itself.
 */
const useStyles = themedStyles((c, shadows) => ({
  card: {
    gap: 4,
    marginBottom: 12,
    padding: 16,
    borderRadius: 18,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  device: {
    flexShrink: 1,
    fontFamily: Font.semibold,
    fontSize: 15,
    lineHeight: 21,
    color: c.ink,
  },
  chip: {
    paddingHorizontal: 9,
    paddingVertical: 2,
    borderRadius: Radius.pill,
    overflow: 'hidden',
    fontFamily: Font.medium,
    fontSize: 11,
    lineHeight: 16,
    backgroundColor: c.tint,
    color: c.tintInk,
  },
  line: { fontFamily: Font.regular, fontSize: 12, lineHeight: 18, color: c.ink3 },
  revoke: { alignSelf: 'flex-start', marginTop: 6 },
  revokeLabel: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.danger },
  off: { opacity: 0.5 },
}));
