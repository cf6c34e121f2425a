/*
 * Opens the visit for the page and ties it to the page's life. One effect registers the camera and
 * the frame, another passes on changes of the user's access, and the focus effect tells the visit
 * when the page comes to the front or is covered. The caller gets the visit and whether the page
 * is in front.
 */
import { useFocusEffect, useNavigation } from 'expo-router';
import { type RefObject, useEffect, useState } from 'react';
import { type View } from 'react-native';

import { useMyAccess } from '@/api/access';
import { useHandler } from '@/lib/use-handler';
import { type Shutter } from '@/ui/camera';
import { type StackNavigation } from '@/ui/navigation';

import { measureFrame } from '../camera/measure-frame';
import { leaveStack } from '../visit/leave-stack';
import { followAccess } from '../visit/modes';
import { type Opening, type ScanParams, toVisitAccess } from '../visit/params';
import { openVisit } from '../visit/visit';
import { pageInFront, pageOpened } from './life';

/** One visit for each opening of the page, with the views that it needs. */
export function useVisit(
  opening: Opening,
  params: ScanParams,
  camera: RefObject<Shutter | null>,
  stage: RefObject<View | null>,
  frame: RefObject<View | null>,
) {
  // The initializer runs on mount alone, so later values of `opening` or `params` do not start
  // another visit.
  const [visit] = useState(() => openVisit(opening, params));
  const [active, setActive] = useState(true);
  useEffect(
    () =>
      pageOpened(visit, {
        // Functions rather than values, as the refs are still empty during the first render and
        // may change later.
        camera: () => camera.current,
        coverFrame: () => measureFrame(stage, frame),
      }),
    [visit, camera, stage, frame],
  );
  const access = useMyAccess();
  useEffect(() => followAccess(visit, toVisitAccess(access)), [visit, access]);
  const navigation = useNavigation() as unknown as StackNavigation;
  useFocusEffect(
    useHandler(() => {
      setActive(true);
      const covered = pageInFront(visit, () => leaveStack(visit, navigation));
      return () => {
        setActive(false);
        covered();
      };
    }),
  );
  return { visit, active };
}
