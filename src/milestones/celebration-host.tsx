import { useSegments } from 'expo-router';
import { useEffect, useRef, useState } from 'react';

import { formatAge, getCurrentChildId } from '@/api/current-child';
import { armReviewAsk } from '@/jobs/review-ask';
import { setCelebrating } from '@/lib/celebrating';
import { inBackground } from '@/lib/in-background';
import { scopeEpoch } from '@/lib/scope';
import { useSignal } from '@/lib/signal';
import { useOverlayCount } from '@/ui/overlay';
import { isCapturePage } from '@/ui/quiet-pages';
import { type PosterFrame } from '@/ui/share/poster-shell';
import { useGiveWay } from '@/ui/use-give-way';
import { useUiLang } from '@/ui/use-strings';

import { inboxMilestones } from './badge-news';
import { checkCelebration } from './celebrate';
import { type Celebration, commitCelebration, subscribeCelebration } from './celebration';
import { Confetti } from './confetti';
import { BookPoster } from './posters/book-poster';
import { SharePoster } from './posters/share-poster';
import { markMilestonesSeen } from './seen-badges';
import { type BadgeCelebration, checkMilestones, subscribeBadgeCelebration } from './settling';
import { BadgePoster } from './share/badge-poster';

/**
 * How long the next poster waits after a sheet has closed, or after the user has left the scanner
 * or the reading mode.
 */
const QUIET_MS = 500;

/**
 * Shows posters of what was just reached, one at a time. Each waits until all sheets, the scanner
 * and the reading mode are closed.
 */
export const CelebrationHost = () => <HostOfFamily key={useSignal(scopeEpoch)} />;

type Poster = { celebration: Celebration } | { badges: BadgeCelebration };

function HostOfFamily() {
  const uiLang = useUiLang();
  const [celebration, setCelebration] = useState<Celebration | null>(null);
  const [badges, setBadges] = useState<BadgeCelebration[]>([]);
  const [poster, setPoster] = useState<Poster | null>(null);
  const [isOpen, setOpen] = useState(false);
  const isQuiet = useQuietScreen();

  useEffect(() => subscribeCelebration(setCelebration), []);
  useEffect(
    () => subscribeBadgeCelebration((event) => setBadges((waiting) => withBadges(waiting, event))),
    [],
  );
  const isCelebrating = !!poster || !!celebration || badges.length > 0;
  useEffect(() => setCelebrating(isCelebrating), [isCelebrating]);
  useEffect(() => () => setCelebrating(false), []);

  if (!poster && isQuiet && isCelebrating) {
    setPoster(celebration ? { celebration } : { badges: badges[0] });
    if (celebration) setCelebration(null);
    else setBadges(badges.slice(1));
    setOpen(true);
  }
  useGiveWay(isOpen, () => setOpen(false));
  useEffect(() => {
    if (poster) settle(poster);
  }, [poster]);

  if (!poster) return null;
  const frame: PosterFrame = {
    visible: isOpen,
    onClose: () => setOpen(false),
    onClosed: () => setPoster(null),
    uiLang,
  };
  if ('badges' in poster) return <BadgePoster {...frame} celebration={poster.badges} />;
  return <CelebrationPoster frame={frame} payload={poster.celebration} />;
}

/** Badges that a child earns while its poster is still waiting go onto the same poster. */
function withBadges(waiting: BadgeCelebration[], event: BadgeCelebration): BadgeCelebration[] {
  const of = waiting.find(({ childId }) => childId === event.childId);
  if (!of) return [...waiting, event];
  const known = new Set(of.badges.map(({ id }) => id));
  const badges = [...of.badges, ...event.badges.filter(({ id }) => !known.has(id))];
  return waiting.map((one) => (one === of ? { ...of, badges } : one));
}

/**
 * Called once the poster is on screen: notes what it celebrates as shown, so that it isn't shown
 * again.
 */
function settle(poster: Poster): void {
  if ('celebration' in poster) {
    inBackground('milestones', commitCelebration(poster.celebration));
    return;
  }
  const { badges, child, childId } = poster.badges;
  const ids = badges.map(({ id }) => id);
  inBackground('milestones', markMilestonesSeen(childId, ids));
  inboxMilestones(badges, child?.name, childId);
  armReviewAsk();
}

function CelebrationPoster({ frame, payload }: { frame: PosterFrame; payload: Celebration }) {
  const { book } = payload;
  const poster = {
    ...frame,
    childAge: formatAge(payload.childBirthday, frame.uiLang),
    overlay: payload.confetti && <Confetti visible={frame.visible} />,
  };
  if (book) return <BookPoster {...poster} payload={{ ...payload, book }} />;
  return <SharePoster {...poster} payload={payload} />;
}

/**
 * True once no sheet, scanner or reading mode has been open for a moment. When they have closed,
 * the hook also checks for something new to celebrate.
 */
function useQuietScreen(): boolean {
  const isBusy = isCapturePage(useSegments()[0] ?? '');
  const isBlocked = useOverlayCount() > 0 || isBusy;
  const [held, setHeld] = useState(isBlocked);
  if (isBlocked && !held) setHeld(true);
  useEffect(() => {
    if (isBlocked || !held) return;
    const timer = setTimeout(() => setHeld(false), QUIET_MS);
    return () => clearTimeout(timer);
  }, [isBlocked, held]);

  const before = useRef({ isBlocked: false, isBusy: false });
  useEffect(() => {
    const was = before.current;
    before.current = { isBlocked, isBusy };
    const isFreed = was.isBlocked && !isBlocked;
    const hasLeft = was.isBusy && !isBusy;
    if (isFreed || hasLeft) inBackground('milestones', checkAgain(isFreed, hasLeft));
  }, [isBlocked, isBusy]);
  return !held;
}

async function checkAgain(isFreed: boolean, hasLeft: boolean): Promise<void> {
  const childId = await getCurrentChildId();
  if (isFreed) await checkCelebration(childId);
  if (hasLeft) await checkMilestones(childId);
}
