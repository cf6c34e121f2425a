import './fill-slots';

import { router, useSegments } from 'expo-router';
import { useEffect, useState } from 'react';

import { HAS_DEV_PAGES } from '@/constants/dev-pages';
import { childReadyPending, onboardingPending } from '@/lib/onboarding';
import { useHomeReady, useLoginReady } from '@/lib/ready';
import { acceptConsent } from '@/store/consent';
import { DialogHost } from '@/ui/dialog-host';
import { useAppFonts } from '@/ui/fonts';
import { resetTo } from '@/ui/navigation';

import { BootCover } from './boot-cover';
import { PrivacyConsent } from './consent/privacy-consent';
import { OtherTabPage } from './other-tab-page';
import { RootHosts } from './root-hosts';
import { RootStack } from './root-stack';
import { asksAge, asksGuardian, isAllKnown, routeTarget, type StartState } from './start-rules';
import { Surroundings } from './surroundings';
import { useBackgroundWork, useDemoDates } from './use-background-work';
import { useBoot } from './use-boot';
import { useStartState } from './use-start-state';
import { useStartSteps } from './use-start-steps';

/** From the first moment to the first page, and around all pages from then on. */
export function RootLayout() {
  const fonts = useAppFonts();
  const [start, learn] = useStartState();
  const gate = useGate(start);
  const pageDrawn = usePageDrawn();
  const target = useRouting(start, fonts && gate.passed);

  const asks = !gate.passed && start.consent !== undefined && isAllKnown(start);
  const settled = fonts && !!start.appearance && start.consent !== undefined && isAllKnown(start);
  const landed = start.elsewhere || asks || (gate.passed && !target && pageDrawn);
  const boot = useBoot(settled && landed);
  useStartSteps({
    'fonts loaded': fonts,
    'database open': start.elsewhere === false,
    'consent known': start.consent !== undefined,
    'account known': start.signedIn !== undefined,
    'first page drawn': gate.passed && !target && pageDrawn,
    'splash gone': boot.booted,
  });
  useBackgroundWork(!!start.signedIn && !!start.consent);
  useDemoDates(!!start.guest);

  const finish = (agreed: boolean) => {
    if (agreed) void acceptConsent();
    boot.coverAgain();
    gate.finish();
    if (agreed) learn({ consent: true });
  };

  if (!fonts) return null;
  return (
    <Surroundings>
      {start.elsewhere ? (
        <OtherTabPage />
      ) : gate.passed ? (
        <>
          <RootStack isBooting={!boot.gone} />
          <RootHosts />
        </>
      ) : (
        asks && (
          <PrivacyConsent
            askAge={asksAge(start)}
            needsConsent={!start.consent}
            minor={asksGuardian(start)}
            onDone={finish}
          />
        )
      )}
      <DialogHost />
      <BootCover key={boot.turn} booted={boot.booted} onGone={boot.onGone} />
    </Surroundings>
  );
}

/** The app's pages exist once its questions are answered. */
function useGate(start: StartState) {
  const isDevPage = useIsDevPage();
  const asks = asksAge(start);
  // An answer alone does not end the card: it may go on to ask for consent.
  const [asked, setAsked] = useState(false);
  if (asks && !asked) setAsked(true);
  const passed = start.elsewhere === false && !!start.consent && !asks && !asked;
  return { passed: passed || isDevPage, finish: () => setAsked(false) };
}

const useArea = (): string => useSegments()[0] ?? '';

/** Pages for developers open as they are. */
function useIsDevPage(): boolean {
  const area = useArea();
  return HAS_DEV_PAGES && area === 'dev';
}

/** Moves on to the page that fits who uses the app; answers where it still has to go. */
function useRouting(start: StartState, ready: boolean) {
  const segments = useSegments().join('/');
  const isDevPage = useIsDevPage();
  const area = useArea();
  const target = isDevPage ? null : routeTarget(start, area);
  useEffect(() => {
    if (ready && target) resetTo(router, target === 'away' ? firstPage() : target);
  }, [ready, target, segments]);
  return target;
}

function firstPage(): string {
  // A child's new device is no place for the parents' welcome.
  if (childReadyPending()) return '/child-ready';
  return onboardingPending() ? '/welcome' : '/(tabs)';
}

function usePageDrawn(): boolean {
  const [area, tab = 'index'] = useSegments() as string[];
  const loginReady = useLoginReady();
  const homeReady = useHomeReady();
  if (area === 'login') return loginReady;
  return area === '(tabs)' && tab === 'index' ? homeReady : true;
}
