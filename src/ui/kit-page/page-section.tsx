/*
 * Shows a page's error and missing-content states, along with the back button, language toggle,
 * guest hint, a dialog question and an alert. The states are made from a fixed load result, so
 * nothing is fetched.
 */
import { useState } from 'react';
import { View } from 'react-native';

import { ask } from '@/platform/dialog';

import { AlertModal } from '../alert-modal';
import { BackButton } from '../back-button';
import { GuestHint } from '../guest-hint';
import { LangToggle } from '../lang-toggle';
import { PageState } from '../page-state';
import { Space } from '../theme';
import { useSamples } from './samples';
import { Steps } from './steps';

const none = () => undefined;

/** What a page shows while it has no content, and the questions that it asks. */
export function PageSection() {
  const t = useSamples();
  const [said, setSaid] = useState(false);
  // A finished load with neither data nor error. Each use spreads it first and then overrides one
  // field: an Error for the failed case, and null, as opposed to undefined, for content that is
  // gone.
  const load = { data: undefined, error: undefined, loading: false, reload: none };
  // The step discards the answer, so either button just ends the question.
  const question = () =>
    ask({
      title: t.takeOff,
      text: t.logsStay,
      buttons: [
        { answer: 'yes', label: t.takeItOff, kind: 'destructive' },
        { answer: 'no', label: t.cancel, kind: 'cancel' },
      ],
    });
  return (
    <View style={{ padding: Space.page, gap: 16 }}>
      <View style={{ flexDirection: 'row', justifyContent: 'space-between' }}>
        <BackButton onPress={none} />
        <LangToggle />
      </View>
      <GuestHint text={t.listNameWhy} />
      <Steps of={{ question: () => void question(), alert: () => setSaid(true) }} />
      <PageState embedded of={{ ...load, error: new Error(t.logsStay) }} />
      <PageState embedded of={{ ...load, data: null }} gone={t.givenAway} />
      <AlertModal visible={said} message={t.logsStay} onClose={() => setSaid(false)} />
    </View>
  );
}
