/*
 * Works out from the start state whether to show the questions, the page for a database that can't
 * be opened, or the app's own pages. Values derived from that state drive the hooks for routing,
 * the boot cover and the background work. Among the pages, routing goes on until no target is
 * left, and then the first page has to be drawn. Answers to the questions go back into the start
 * state, which changes what shows.
 */
import './fill-slots';

import { router, useSegments } from 'expo-router';
import { useEffect } from 'react';

import { HAS_DEV_PAGES } from '@/constants/dev-pages';
import { installNotificationRouting, useNotificationColdStart } from '@/jobs/notification-taps';
import { childReadyPending, onboardingPending } from '@/lib/onboarding';
import { useHomeReady, useLoginReady } from '@/lib/ready';
import { useReadingReminder } from '@/log/reminder/reading-reminder';
import { acceptConsent } from '@/store/consent';
import { DialogHost } from '@/ui/dialog-host';
import { useAppFonts } from '@/ui/fonts';
import { resetTo } from '@/ui/navigation';

import { BootCover } from './boot-cover';
import { PrivacyConsent } from './consent/privacy-consent';
import { NoLibraryPage } from './no-library-page';
import { RootHosts } from './root-hosts';
import { RootStack } from './root-stack';
import {
  asksAge,
  asksGuardian,
  isAllKnown,
  routeTarget,
  type StartState,
  whatShows,
} from './start-rules';
import { learn, useStartState } from './start-state';
import { Surroundings } from './surroundings';
import { usePagesAhead } from './use-pages-ahead';
import { keepInvite, useStartLink } from './use-start-link';
import { useBackgroundWork, useDemoDates } from './use-background-work';
import { coverAgain, markCoverGone, useBoot } from './use-boot';
import { useStartSteps } from './use-start-steps';

/** Leads from the start of the app to its first page, and stays around all pages after that. */
export function RootLayout() {
  const fonts = useAppFonts();
  const start = useStartState();
  const area = useArea();
  const shows = whatShows(start, useIsDevPage());
  const pageDrawn = usePageDrawn();
  const target = useRouting(start, fonts && shows === 'pages');
  // A page that the user is about to be led away from doesn't count. While a target is set, this
  // stays false even if the page on the screen is drawn.
  const drawn = shows === 'pages' && !target && pageDrawn;
  // The questions and the page for a closed database have no route to wait for, so a known start
  // state and appearance are enough there. Among the pages, `drawn` has to hold as well.
  const boot = useBoot({
    shows: fonts && !!shows,
    landed: !!start.appearance && isAllKnown(start) && (shows !== 'pages' || drawn),
  });
  useStartLink(drawn && !!start.signedIn && area === '(tabs)');
  useStartSteps({
    'fonts loaded': fonts,
    'database open': start.library === 'open',
    'consent known': start.consent !== undefined,
    'account known': start.signedIn !== undefined,
    'first page drawn': drawn,
    'splash gone': boot.booted,
  });
  // Background work would slow down the first page, so it begins after that.
  useBackgroundWork(!!start.signedIn && !!start.consent && (drawn || boot.booted));
  usePagesAhead(boot.gone && start.library === 'open');
  useDemoDates(!!start.guest);
  useReadingReminder(start.signedIn && !start.guest);
  useEffect(installNotificationRouting, []);
  useNotificationColdStart(fonts && shows === 'pages' && !!start.signedIn);

  // The hooks stand above this return, since React needs the same ones in each render.
  if (!fonts) return null;
  return (
    <Surroundings>
      {shows === 'pages' ? (
        <>
          <RootStack isBooting={!boot.gone} />
          <RootHosts />
        </>
      ) : shows === 'questions' ? (
        <PrivacyConsent
          askAge={asksAge(start)}
          needsConsent={!start.consent}
          minor={asksGuardian(start)}
          onDone={finishQuestions}
        />
      ) : (
        shows && <NoLibraryPage why={shows} />
      )}
      <DialogHost />
      {!boot.gone && <BootCover key={boot.turn} booted={boot.booted} onGone={markCoverGone} />}
    </Surroundings>
  );
}

/**
 * The cover is asked for before `learn` swaps the questions for what follows. A refusal ends the
 * questions too, but leaves `consent` as it was.
 */
function finishQuestions(agreed: boolean): void {
  if (agreed) void acceptConsent();
  coverAgain();
  learn(agreed ? { asking: false, consent: true } : { asking: false });
}

const useArea = (): string => useSegments()[0] ?? '';

/** Pages for developers open without the questions and the sign-in. */
function useIsDevPage(): boolean {
  const area = useArea();
  return HAS_DEV_PAGES && area === 'dev';
}

/** Opens the page that the user has to begin with. Returns where the app still has to go. */
function useRouting(start: StartState, ready: boolean) {
  const segments = useSegments().join('/');
  const isDevPage = useIsDevPage();
  const area = useArea();
  const target = isDevPage ? null : routeTarget(start, area);
  // `segments` makes the effect run again when the user gets to another page while the target
  // stays the same. `firstPage` is called here and not during the render because it can drop the
  // invite code.
  useEffect(() => {
    if (ready && target) resetTo(router, target === 'away' ? firstPage() : target);
  }, [ready, target, segments]);
  return target;
}

function firstPage(): string {
  const account = onboardingPending();
  // The invite code is forgotten if the user has joined with it.
  if (account?.joined) keepInvite('');
  // A child's new device is no place for the parents' welcome.
  if (childReadyPending()) return '/child-ready';
  return account ? '/welcome' : '/(tabs)';
}

function usePageDrawn(): boolean {
  // The path ['(tabs)'] alone means the index tab, so it waits for the home page. A path such as
  // ['book', '[id]'] matches neither case and counts as drawn at once.
  const [area, tab = 'index'] = useSegments() as string[];
  const loginReady = useLoginReady();
  const homeReady = useHomeReady();
  if (area === 'login') return loginReady;
  return area === '(tabs)' && tab === 'index' ? homeReady : true;
}
