import { useState } from 'react';
import { Pressable, View } from 'react-native';

import {
  clearPageAction,
  type NoticeOptions,
  notify,
  type PageAction,
  removeTask,
  setPageAction,
  upsertTask,
} from '@/capsule';
import { signal, useSignal } from '@/lib/signal';

import { CapsuleButton, CapsuleSplit, FloatingCapsule } from '../capsule';
import { useOverlayLock } from '../overlay';
import { Text } from '../text';
import { Font, Radius, Space, themedStyles } from '../theme';

const key = 'kit';
const none = () => undefined;
const sheetOpen = signal(false);
const action = (change: Partial<PageAction>) => () =>
  setPageAction({ key, label: 'Scan books', icon: 'scan', onPress: none, ...change });
const say = (text: string, options?: NoticeOptions) => () => notify(text, options);
const busy = { id: 'sync', kind: 'busy', title: 'Syncing your shelf', detail: '' } as const;

const STEPS: Record<string, () => void> = {
  'no action': () => clearPageAction(key),
  action: action({}),
  'busy action': action({ busy: true, busyLabel: 'Looking it up' }),
  'action with segment': action({ dismiss: { label: 'Edit', icon: 'edit', onPress: none } }),
  'light action': action({ tone: 'light', label: '保存', icon: 'save' }),
  'dim action': action({ dim: true }),
  'work starts': () => upsertTask(busy),
  'work ends': () => removeTask('sync'),
  question: () =>
    upsertTask({ ...busy, id: 'ask', kind: 'confirm', title: '3 books wait', actionLabel: 'Look' }),
  'question ends': () => removeTask('ask'),
  notice: say('Saved', { tone: 'success' }),
  'long notice': say('The fox who read to the moon is back on the shelf, thank you', {
    route: '/book/1',
    unread: true,
  }),
  '3 notices': () => ['One', 'Two', 'Three'].forEach((text) => notify(text, { tone: 'error' })),
  'open sheet': () => sheetOpen.set(true),
};

/** Plays what the app may ask of the capsule. */
export function StatusSection() {
  const s = useStyles();
  return (
    <View style={s.steps}>
      {Object.entries(STEPS).map(([name, run]) => (
        <Pressable key={name} accessibilityRole="button" onPress={run} style={s.step}>
          <Text style={s.name}>{name}</Text>
        </Pressable>
      ))}
    </View>
  );
}

export function StatusOver() {
  const open = useSignal(sheetOpen);
  return open && <SheetCapsule close={() => sheetOpen.set(false)} />;
}

/** What a sheet draws in the capsule's place. */
function SheetCapsule({ close }: { close: () => void }) {
  useOverlayLock(true);
  const [ready, setReady] = useState(false);
  return (
    <FloatingCapsule>
      <CapsuleSplit ready={ready} dismiss={{ label: 'Cancel', onPress: close }}>
        <CapsuleButton
          icon="save"
          label="Save changes"
          onPress={close}
          onSettled={() => setReady(true)}
        />
      </CapsuleSplit>
    </FloatingCapsule>
  );
}

const useStyles = themedStyles((c, shadows) => ({
  steps: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, padding: Space.page },
  step: {
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderRadius: Radius.chip,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  name: { fontFamily: Font.medium, fontSize: 14, color: c.ink },
}));
