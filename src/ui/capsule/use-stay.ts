import { useEffect, useState } from 'react';

import {
  forgetCapsuleLook,
  getCapsuleGlyph,
  getCapsuleHandoffLift,
  getCapsuleLabel,
  getCapsuleSeg,
  takeCapsuleHandoffLift,
} from '@/capsule';
import { useLatest } from '@/lib/use-latest';

import { SETTLE_MS } from './motion';
import { type Scene } from './scene';
import { beginStay, followMain, type HandedLook, nextStay } from './stay';

/**
 * The look of the sheet's capsule. Null if the sheet had none: a capsule would have left its height
 * behind.
 */
const handedLook = (): HandedLook | null =>
  getCapsuleHandoffLift() === null
    ? null
    : { label: getCapsuleLabel(), glyph: getCapsuleGlyph(), seg: getCapsuleSeg() };

/**
 * Follows the scene. A capsule that comes back from under a sheet starts with the look of the
 * sheet's capsule.
 */
export function useStay(scene: Scene, returns: boolean) {
  const [handed] = useState(() => (returns ? handedLook() : null));
  useEffect(() => {
    takeCapsuleHandoffLift();
    if (!handed) forgetCapsuleLook();
  }, [handed]);

  const [last, setStay] = useState(() => beginStay(scene, handed));
  const stay = nextStay(last, scene);
  if (stay !== last) setStay(stay);

  const latest = useLatest(scene);
  const wantsMain = !!scene.main;
  useEffect(() => {
    const follow = () => setStay((now) => followMain(now, latest.current));
    const timer = setTimeout(follow, SETTLE_MS);
    return () => clearTimeout(timer);
  }, [wantsMain, latest]);
  return { stay, setStay, handed };
}
