/*
 * Lets a new member pick or type what the children call them, saves it, and then leads into the
 * app. Sync starts when the page mounts, so the family's data can arrive while the user is still
 * choosing. Joining and skipping both end in the same step, which shows a loading page, waits for
 * sync for a limited time and goes back to the tabs. The typed text takes precedence over the
 * chosen preset throughout.
 */
import { router, useLocalSearchParams, useNavigation } from 'expo-router';
import { useEffect, useState } from 'react';
import { Pressable, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { setRelation } from '@/api/family';
import { Limits } from '@/constants/limits';
import { useAction } from '@/lib/use-action';
import { asChosen } from '@/platform/as-chosen';
import { sync, waitForSyncIdle } from '@/sync';
import { IconCheck } from '@/ui/icons';
import { backToTabs } from '@/ui/navigation';
import { PageLoading } from '@/ui/page-loading';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Column, Font, Radius, themedStyles, useCapsuleInset, useColors } from '@/ui/theme';
import { useToast } from '@/ui/toast';
import { TypingScroll } from '@/ui/typing-scroll';
import { usePageAction } from '@/ui/use-page-action';
import { useStrings } from '@/ui/use-strings';
import { whenInFront } from '@/ui/when-in-front';

import { useFamilyInfo } from '../info/use-family-info';

/**
 * Limits the wait for sync on entering, so a slow connection doesn't keep the user on the loading
 * page for good.
 */
const LONGEST_WAIT_MS = 20_000;

/** A new member says who they are to the children. Their readings are signed with this. */
export function JoinFamilyScreen() {
  // The value '1' hides the note `joinMultiNote`; with any other value, or none, it is shown.
  const { fresh } = useLocalSearchParams<{ fresh?: string }>();
  const { familyPage: t } = useStrings();
  const s = useStyles();
  const c = useColors();
  const { top } = useSafeAreaInsets();
  const below = useCapsuleInset();
  const toast = useToast();
  const navigation = useNavigation();
  // `family` is null until the service has answered, and the badge is missing until then. `me` may
  // come earlier, from what the phone remembers.
  const { family, me } = useFamilyInfo();
  const [preset, setPreset] = useState('');
  const [custom, setCustom] = useState('');
  const [entering, setEntering] = useState(false);

  // `void` makes the effect return undefined, since React would take a returned promise for a
  // cleanup function.
  useEffect(() => void sync(), []);

  const isPending = me?.membership_status === 'pending';
  const owner = family?.members.find(({ is_owner }) => is_owner);
  // Uses `||` so that an empty relation also falls through to the display name. If both are empty,
  // the badge shows '?' as its initial.
  const inviter = owner?.relation || owner?.display_name || '';
  const typed = custom.trim();
  // With the preset 'Grandma' and only spaces typed, the result is 'Grandma'; with 'Auntie '
  // typed, it is 'Auntie'. Typing doesn't clear the preset, so it counts again once the text is
  // deleted.
  const relation = typed || preset;

  // Used after saving and by the skip link, which saves nothing. Nothing sets `entering` back, so
  // the loading page stays until the navigation leaves this screen.
  const enter = async () => {
    setEntering(true);
    await waitForSyncIdle(LONGEST_WAIT_MS);
    whenInFront(navigation, () => backToTabs(router));
  };
  const join = useAction(async () => {
    // The button is only dimmed without an answer, so this check is what keeps an empty relation
    // from being saved.
    if (!relation) return;
    // If saving fails, the lines below don't run: no success is shown, and the page stays open
    // with the answer still in place.
    await setRelation(relation);
    toast.show(isPending ? t.joinDonePending : t.joinDoneActive, 'success');
    await enter();
  });
  // Stands before the early return because it is a hook. While entering, its label is null, as
  // there is nothing left to confirm.
  usePageAction({
    key: 'join-family',
    label: entering ? null : t.joinBtn(relation),
    icon: 'check',
    dim: !relation,
    // Only this button saves the answer, so no open question of the capsule may take its place.
    urgent: true,
    busy: join.busy,
    onPress: join.run,
  });

  if (entering) return <PageLoading message={t.joinSyncing(family?.name ?? '')} />;
  return (
    <View style={[s.page, { paddingTop: top }]}>
      <TypingScroll style={s.content} below={below}>
        {family && owner && (
          <View style={s.badge}>
            <Text aria-hidden style={s.initial}>
              {([...inviter][0] ?? '?').toUpperCase()}
            </Text>
            <Text numberOfLines={2} style={s.badgeText}>
              {t.joinBadge(inviter, family.name)}
            </Text>
          </View>
        )}
        <Text accessibilityRole="header" style={s.title}>
          {t.joinTitle}
        </Text>
        <Text style={s.sub}>{t.joinSub}</Text>
        <View style={s.grid}>
          {t.relationPresets.map((one) => {
            // A preset loses its highlight as soon as text is typed, so that the page marks just
            // the answer that would be saved.
            const active = one === preset && !typed;
            return (
              <Pressable
                key={one}
                accessibilityRole="button"
                {...asChosen(active)}
                onPress={() => {
                  setPreset(one);
                  // Without this, text typed earlier would still win: after typing 'Auntie', a tap
                  // on 'Grandpa' would save 'Auntie'.
                  setCustom('');
                }}
                style={[s.cell, active && s.active]}
              >
                <Text numberOfLines={1} style={[s.cellLabel, active && s.activeLabel]}>
                  {one}
                </Text>
              </Pressable>
            );
          })}
        </View>
        <View style={[s.custom, !!typed && s.active]}>
          <Text style={s.customLabel}>{t.joinCustomLabel}</Text>
          <TextField
            label={t.joinCustomLabel}
            placeholder={t.customPh}
            maxLength={Limits.relation}
            returnKeyType="done"
            value={custom}
            onChangeText={setCustom}
            style={s.field}
          />
          {!!typed && <IconCheck size={18} color={c.accent} strokeWidth={2.4} />}
        </View>
        <Text style={s.hint}>{t.joinCustomHint}</Text>
        <View style={s.foot}>
          {isPending && <Text style={s.note}>{t.joinPendingNote}</Text>}
          {fresh !== '1' && <Text style={s.note}>{t.joinMultiNote}</Text>}
          <Pressable accessibilityRole="button" hitSlop={12} onPress={() => void enter()}>
            <Text style={s.skip}>{t.joinSkip}</Text>
          </Pressable>
        </View>
      </TypingScroll>
    </View>
  );
}

/**
 * Two cells of 48.5% fill 97% of a row, and `space-between` turns the remaining 3% into the gap.
 * Cells and the text row have a transparent border from the start, so marking one changes its
 * colour without shifting the layout. The field has no border of its own, because the row around
 * it draws the frame. The initial's line height equals its height of 28, which centres the letter
 * in the circle.
 */
const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.ground },
  content: { ...Column, paddingTop: 28, paddingHorizontal: 24 },
  badge: {
    alignSelf: 'flex-start',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    marginBottom: 22,
    paddingVertical: 7,
    paddingLeft: 7,
    paddingRight: 16,
    borderRadius: Radius.pill,
    backgroundColor: c.surface,
  },
  initial: {
    width: 28,
    height: 28,
    borderRadius: 14,
    overflow: 'hidden',
    textAlign: 'center',
    fontFamily: Font.semibold,
    fontSize: 13,
    lineHeight: 28,
    backgroundColor: c.accent,
    color: c.onAccent,
  },
  badgeText: {
    flexShrink: 1,
    fontFamily: Font.medium,
    fontSize: 13,
    lineHeight: 18,
    color: c.ink2,
  },
  title: { fontFamily: Font.bold, fontSize: 27, lineHeight: 36, color: c.ink },
  sub: {
    marginTop: 6,
    marginBottom: 22,
    fontFamily: Font.regular,
    fontSize: 15,
    lineHeight: 22,
    color: c.ink2,
  },
  grid: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', rowGap: 10 },
  cell: {
    width: '48.5%',
    minHeight: 56,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: Radius.inner,
    borderWidth: 1.5,
    borderColor: 'transparent',
    backgroundColor: c.surface,
  },
  active: { borderColor: c.accent },
  cellLabel: { fontFamily: Font.medium, fontSize: 16, lineHeight: 22, color: c.ink },
  activeLabel: { fontFamily: Font.bold },
  custom: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    marginTop: 10,
    paddingHorizontal: 16,
    borderRadius: Radius.inner,
    borderWidth: 1.5,
    borderColor: 'transparent',
    backgroundColor: c.surface,
  },
  customLabel: { fontFamily: Font.medium, fontSize: 15, lineHeight: 21, color: c.ink3 },
  field: {
    flex: 1,
    minHeight: 50,
    paddingHorizontal: 4,
    borderWidth: 0,
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  hint: { marginTop: 10, fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
  foot: { alignItems: 'center', gap: 12, marginTop: 30 },
  note: {
    textAlign: 'center',
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 19,
    color: c.ink3,
  },
  skip: { fontFamily: Font.medium, fontSize: 15, lineHeight: 22, color: c.accentText },
}));
