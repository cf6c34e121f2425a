/*
 * Checks that `PrivacyConsent` reports the end only after the age answer has been announced, even
 * if consent follows at once.
 */
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';

import { subscribeAgeAnswer } from '@/store/consent';
import { strings } from '@/strings';

import { PrivacyConsent } from './privacy-consent';

test('a quick yes waits for the answer before it: the card would come back without it', async () => {
  const t = strings('zh').consent;
  // Both callbacks write to one list, so the final comparison also proves their order.
  const heard: unknown[] = [];
  subscribeAgeAnswer((age) => heard.push(age));
  const onDone = () => heard.push('done');
  render(<PrivacyConsent askAge needsConsent minor={false} onDone={onDone} />, {
    wrapper: ({ children }) => (
      <SafeAreaInsetsContext value={{ top: 0, bottom: 0, left: 0, right: 0 }}>
        {children}
      </SafeAreaInsetsContext>
    ),
  });
  // Nothing is awaited between the two presses, so the second comes while the age may still be
  // being stored.
  fireEvent.press(screen.getByText(t.ageAdult));
  fireEvent.press(screen.getByText(t.agree));
  await waitFor(() => expect(heard).toEqual(['adult', 'done']));
});
