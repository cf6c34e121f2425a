import { useRef, useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { type AgeAnswer, setAgeAnswer } from '@/store/consent';
import { SplashImage } from '@/ui/brand';
import { LangToggle } from '@/ui/lang-toggle';
import { Radius, themedStyles } from '@/ui/theme';
import { useLowWindow } from '@/ui/use-low-window';

import { SPLASH_SIZE, useSplashColor } from '../boot-cover';
import { AgeStep } from './age-step';
import { ConsentStep } from './consent-step';

interface PrivacyConsentProps {
  /** Begins with the question who uses the device. */
  askAge: boolean;
  needsConsent: boolean;
  /** Speaks to a child's guardian from the start. */
  minor: boolean;
  /** Called when nothing is left to ask. `agreed` is false if only the age was asked. */
  onDone: (agreed: boolean) => void;
}

/** The questions about age and consent, which come before anything else. */
export function PrivacyConsent({ needsConsent, onDone, ...start }: PrivacyConsentProps) {
  const s = useStyles();
  const { top } = useSafeAreaInsets();
  const isLow = useLowWindow();
  const [askedAge] = useState(start.askAge);
  const [step, setStep] = useState<'age' | 'consent'>(askedAge ? 'age' : 'consent');
  const [minor, setMinor] = useState(start.minor);

  const told = useRef(Promise.resolve());
  const tell = (age: AgeAnswer) => void (told.current = setAgeAnswer(age));
  // Waits until the answer about the age is stored. Otherwise the app would ask for the age again.
  const finish = (agreed: boolean) => void told.current.then(() => onDone(agreed));

  const answer = (age: AgeAnswer) => {
    tell(age);
    setMinor(age === 'minor');
    if (age === 'minor' || needsConsent) setStep('consent');
    else finish(false);
  };
  const askAgain = () => {
    tell(null);
    setStep('age');
  };

  return (
    <View style={[s.page, { backgroundColor: useSplashColor() }]}>
      <SplashImage style={SPLASH_SIZE} />
      <View style={s.scrim}>
        <View accessibilityViewIsModal style={[s.card, isLow && s.tallCard]}>
          {step === 'age' ? (
            <AgeStep onAnswer={answer} />
          ) : (
            <ConsentStep
              minor={minor}
              onAgree={() => finish(true)}
              onWrongAge={askedAge ? askAgain : null}
            />
          )}
        </View>
        <View style={[s.language, { top: top + 12 }]}>
          <LangToggle />
        </View>
      </View>
    </View>
  );
}

const useStyles = themedStyles((c, shadows) => ({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  scrim: {
    position: 'absolute',
    inset: 0,
    alignItems: 'center',
    justifyContent: 'center',
    padding: 24,
    backgroundColor: c.scrim,
  },
  card: {
    width: '100%',
    maxWidth: 420,
    maxHeight: '80%',
    padding: 24,
    borderRadius: Radius.sheet,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  tallCard: { maxHeight: '100%' },
  language: { position: 'absolute', right: 20 },
}));
