/*
 * Waits until a sync has brought at least one child to this device, makes that child the current
 * one and then leads to the tabs. Two paths end in the same finishing step: the sync started on
 * mount, and the sync states reported to the subscription. Whichever finds a child first wins, and
 * a ref shared by both keeps the other from finishing again. A sync that ends in an error swaps
 * the spinner for a button that runs the sync once more.
 */
import { router, useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';
import { ActivityIndicator, Pressable, View } from 'react-native';

import { getCachedChildId } from '@/api/access';
import { setCurrentChildId } from '@/api/current-child';
import { childReadyName, finishChildReady } from '@/lib/onboarding';
import { useHandler } from '@/lib/use-handler';
import { onBack } from '@/platform/back';
import { listChildren } from '@/store/children';
import { subscribeSync, sync } from '@/sync';
import { backToTabs } from '@/ui/navigation';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

/** A device that was just paired waits here until the child's shelf is on it. */
export function ChildReadyScreen() {
  const { loginPage: t } = useStrings();
  const s = useStyles();
  const c = useColors();
  // React calls the passed function on the first render only; the name is replaced once the child
  // itself has been found.
  const [name, setName] = useState(childReadyName);
  const [error, setError] = useState<string | null>(null);
  const done = useRef(false);

  const tryToFinish = useHandler(async () => {
    // Each lookup catches its own failure, so a missing id still leaves the list usable, and an
    // unreadable list counts as empty.
    const [children, ownId] = await Promise.all([
      listChildren().catch(() => []),
      getCachedChildId().catch(() => null),
    ]);
    // With children a and b, an own id of b picks b; an id that is null or not in the list picks
    // a.
    const child = children.find(({ id }) => id === ownId) ?? children[0];
    // Without a child the ref stays false, so a later sync state can try again. It is set before
    // the next await, so a second call that was still reading the lists stops here.
    if (!child || done.current) return;
    done.current = true;
    setName(child.name);
    await setCurrentChildId(child.id).catch(() => undefined);
    finishChildReady();
    backToTabs(router);
  });
  const load = useHandler(async () => {
    setError(null);
    // If a sync is still running at this point, finishing is left to the subscription below.
    const { running } = await sync();
    if (!running) await tryToFinish();
  });

  useEffect(() => {
    // Subscribed before the sync starts, so that none of its states is missed.
    const leave = subscribeSync((state) => {
      if (state.running) return;
      // A finished sync with a time counts as success even if the state also holds an error.
      if (state.lastSyncedAt) void tryToFinish();
      else if (state.error) setError(state.error);
    });
    void load();
    return leave;
  }, [load, tryToFinish]);
  // The back button does nothing here. It would lead to the page with the code, which is used up.
  useFocusEffect(useCallback(() => onBack(() => true), []));

  // Spreading splits the name by code points, so an emoji or rare character at its start isn't cut
  // in half.
  const initial = name && [...name][0];
  return (
    <View style={s.page}>
      <View style={s.badge}>
        {initial ? (
          <Text style={s.initial}>{initial}</Text>
        ) : (
          <MIcon name="autoStories" size={34} color={c.onAccent} />
        )}
      </View>
      <Text accessibilityRole="header" accessibilityLiveRegion="polite" style={s.title}>
        {error ? t.readyFailed : t.readyTitle(name ?? '')}
      </Text>
      <Text accessibilityLiveRegion="polite" style={s.sub}>
        {error ?? t.readySub}
      </Text>
      {error ? (
        <Pressable accessibilityRole="button" onPress={() => void load()} style={s.retry}>
          <Text style={s.label}>{t.readyRetry}</Text>
        </Pressable>
      ) : (
        <ActivityIndicator color={c.accent} style={s.spinner} />
      )}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  page: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 32,
    paddingBottom: 60,
    backgroundColor: c.ground,
  },
  badge: {
    width: 72,
    height: 72,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 36,
    backgroundColor: c.accent,
  },
  initial: { fontFamily: Font.bold, fontSize: 32, lineHeight: 40, color: c.onAccent },
  title: {
    marginTop: 22,
    textAlign: 'center',
    fontFamily: Font.bold,
    fontSize: 21,
    lineHeight: 29,
    color: c.ink,
  },
  sub: {
    marginTop: 6,
    textAlign: 'center',
    fontFamily: Font.regular,
    fontSize: 15,
    lineHeight: 22,
    color: c.ink3,
  },
  spinner: { marginTop: 24 },
  retry: {
    minHeight: 48,
    justifyContent: 'center',
    marginTop: 24,
    paddingHorizontal: 28,
    borderRadius: Radius.pill,
    backgroundColor: c.accent,
  },
  label: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.onAccent },
}));
