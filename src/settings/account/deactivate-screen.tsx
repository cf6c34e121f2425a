/*
 * Shows what ending the account would do, and carries it out after two confirmations. One load
 * brings the service's report and the id of the active family. From the report come the blocking
 * families, the fate of each family and whether the final button appears at all. A blocking family
 * has a button that makes it the active one if needed and leads to the settings tab. The two
 * actions share one busy flag, so neither button can be pressed while the other's work is under
 * way.
 */
import { router } from 'expo-router';
import { ActivityIndicator, Pressable, View } from 'react-native';

import { fetchDeactivation } from '@/api/account';
import { errorText } from '@/api/errors';
import { deactivateAccount, switchFamily } from '@/api/session';
import { type DeactivationInfo } from '@/api/wire/auth';
import { confirmScopeChange } from '@/family/confirm-scope-change';
import { useAction } from '@/lib/use-action';
import { useLoad } from '@/lib/use-load';
import { kvGet } from '@/store/kv';
import { sync } from '@/sync';
import { backToTabs } from '@/ui/navigation';
import { isSure } from '@/ui/questions';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useToast } from '@/ui/toast';
import { usePageSheet } from '@/ui/use-page-sheet';
import { useReloadOnReturn } from '@/ui/use-reload-on-return';
import { useStrings } from '@/ui/use-strings';

import { PageHint, SheetPage } from '@/ui/rows/sheet-page';

const loadDeactivation = async () => {
  // The two reads don't depend on each other, so they run side by side. A failed read of the
  // stored id gives null instead of failing the page; each blocking family is then treated as one
  // to switch to. A failed report does fail the load.
  const [info, activeFamily] = await Promise.all([
    fetchDeactivation(),
    kvGet('active_family_id').catch(() => null),
  ]);
  return { info, activeFamily };
};

/** Ends the account. A user who owns a family with other grown-ups has to hand it over first. */
export function DeactivateScreen() {
  const { deactivatePage: t } = useStrings();
  const s = useStyles();
  const { accent } = useColors();
  const toast = useToast();
  const sheet = usePageSheet();
  const loaded = useLoad(loadDeactivation);
  // A family may have been handed over while the user was away from this page, which changes the
  // blockers and whether the account can be ended.
  useReloadOnReturn(loaded.reload);

  // Leads to the settings of the family that is to be handed over. The handover itself isn't done
  // here.
  const transfer = useAction(async (_, familyId: string) => {
    // The active family needs no switch, so there is nothing to confirm and the user goes straight
    // to the settings. For another one, a refusal ends the action before anything has changed.
    if (familyId !== loaded.data?.activeFamily) {
      if (!(await confirmScopeChange())) return;
      await switchFamily(familyId);
      // Isn't awaited, so the way to the settings doesn't wait for the new family's data.
      void sync();
    }
    backToTabs(router, '/(tabs)/settings');
  });
  // Nothing is sent to end the account until both questions have been answered with yes. Declining
  // either one leaves the page as it was.
  const deactivate = useAction(async () => {
    const question = { title: t.ask, text: t.askBody, label: t.confirm };
    if (!(await isSure({ ...question, kind: 'destructive' }))) return;
    // Sends what this phone hasn't sent yet, so that the other members of the family still get it.
    if (!(await confirmScopeChange())) return;
    try {
      await deactivateAccount();
    } catch (error) {
      // A refusal may mean that the report on screen is out of date, for example because of a new
      // blocker, so it is fetched again. The error is thrown on so that `useAction` still learns
      // of the failure and the success message below is skipped.
      loaded.reload();
      throw error;
    }
    toast.show(t.done, 'success');
  });
  // While either action runs, all the buttons built below are disabled, and each blocking family's
  // link reads as switching, not just the one that was pressed.
  const busy = transfer.busy || deactivate.busy;

  // Picks one of three views. The error is checked first, so it is shown even if data from an
  // earlier load is still there.
  const content = () => {
    if (loaded.error) return <PageHint>{t.offline(errorText(loaded.error))}</PageHint>;
    if (!loaded.data) return <ActivityIndicator color={accent} />;
    const { info, activeFamily } = loaded.data;
    return (
      <>
        {info.blockers.length > 0 && (
          <View style={[s.card, s.blocked]}>
            <Text style={s.title}>{t.blockedTitle}</Text>
            <Text style={s.text}>{t.blockedBody}</Text>
            {info.blockers.map(({ family_id, name, other_active }) => (
              <View key={family_id} style={s.blocker}>
                <View style={s.texts}>
                  <Text style={s.name}>{name}</Text>
                  <Text style={s.text}>{t.blockerMembers(other_active)}</Text>
                </View>
                <Pressable
                  accessibilityRole="button"
                  disabled={busy}
                  hitSlop={10}
                  onPress={() => transfer.run(family_id)}
                  style={s.way}
                >
                  <Text style={s.link}>
                    {busy
                      ? t.switching
                      : family_id === activeFamily
                        ? t.goTransfer
                        : t.switchAndTransfer}
                  </Text>
                </Pressable>
              </View>
            ))}
          </View>
        )}
        <View style={s.card}>
          <Text style={s.title}>{t.whatTitle}</Text>
          {[t.effectAccount, t.effectNoUndo, t.effectLocal, t.effectKeep].map((effect) => (
            <View key={effect} style={s.effect}>
              <Text style={s.text}>·</Text>
              <Text style={[s.text, s.texts]}>{effect}</Text>
            </View>
          ))}
        </View>
        <View style={s.card}>
          <Text style={s.title}>{t.familiesTitle}</Text>
          {info.families.length === 0 && <Text style={s.text}>{t.noFamily}</Text>}
          {info.families.map((family) => (
            <FamilyFate key={family.id} family={family} />
          ))}
        </View>
        {info.can_deactivate && (
          <Pressable
            accessibilityRole="button"
            disabled={busy}
            hitSlop={12}
            onPress={deactivate.run}
            style={[s.end, busy && s.off]}
          >
            <Text style={s.endLabel}>{t.cta}</Text>
          </Pressable>
        )}
      </>
    );
  };
  return (
    <SheetPage sheet={sheet} title={t.title}>
      {content()}
    </SheetPage>
  );
}

/**
 * Tells what the account holds in one family and whether others remain in it. With no other active
 * member, the last line changes to the solo text and takes the danger colour; with two, it says
 * that the family is shared with them.
 */
function FamilyFate({ family }: { family: DeactivationInfo['families'][number] }) {
  const { deactivatePage: t, familyPage } = useStrings();
  const s = useStyles();
  const { name, role, books, logs, other_active: others } = family;
  // A role other than owner or admin makes this false, and the chip is left out.
  const title = role === 'owner' ? familyPage.roleOwner : role === 'admin' && familyPage.roleAdmin;
  return (
    <View style={s.family}>
      <View style={s.nameRow}>
        <Text numberOfLines={1} style={s.name}>
          {name}
        </Text>
        {!!title && <Text style={s.chip}>{title}</Text>}
      </View>
      <Text style={s.text}>{t.familyStat(books, String(logs))}</Text>
      <Text style={[s.text, others === 0 && s.solo]}>
        {others > 0 ? t.familyShared(others) : t.familySolo}
      </Text>
    </View>
  );
}

/**
 * Cards carry a transparent border so that `blocked` can colour it without changing the card's
 * size.
 */
const useStyles = themedStyles((c) => ({
  card: {
    gap: 8,
    marginBottom: 14,
    padding: 16,
    borderRadius: 18,
    borderWidth: 1,
    borderColor: 'transparent',
    backgroundColor: c.surface,
  },
  blocked: { borderColor: c.danger },
  title: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 22, color: c.ink },
  text: { fontFamily: Font.regular, fontSize: 13, lineHeight: 20, color: c.ink2 },
  texts: { flex: 1 },
  blocker: { flexDirection: 'row', alignItems: 'center', gap: 12, marginTop: 4 },
  way: { maxWidth: '50%' },
  link: {
    textAlign: 'right',
    fontFamily: Font.semibold,
    fontSize: 13,
    lineHeight: 18,
    color: c.accentText,
  },
  effect: { flexDirection: 'row', gap: 7 },
  family: { gap: 3, marginTop: 4 },
  nameRow: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  name: { flexShrink: 1, fontFamily: Font.medium, fontSize: 15, lineHeight: 21, color: c.ink },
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
  solo: { color: c.danger },
  end: { alignSelf: 'center', marginVertical: 14 },
  off: { opacity: 0.5 },
  endLabel: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 22, color: c.danger },
}));
