/*
 * Looks up a picture by its kind and works out its size: the base width, reduced in a small window
 * and capped by `maxWidth`, gives the height through the aspect. Screen readers skip the picture,
 * and touches pass through it.
 */
import { useWindowDimensions, View } from 'react-native';

import away from '../../assets/images/empty-states/off-shelf.webp';
import bookLists from '../../assets/images/empty-states/book-lists.webp';
import childProfile from '../../assets/images/empty-states/child-profile-follow-left.webp';
import log from '../../assets/images/empty-states/reading-log.webp';
import noChildProfile from '../../assets/images/empty-states/no-child-profile.webp';
import readingPlan from '../../assets/images/empty-states/reading-plan.webp';
import shelf from '../../assets/images/empty-states/empty-shelf.webp';
import wish from '../../assets/images/empty-states/wishlist.webp';
import { Image } from './image';

/**
 * `aspect` is width divided by height: the shelf, 150 wide, is 150 / (600 / 479), or about 120
 * high.
 */
const ART = {
  shelf: { image: shelf, width: 150, aspect: 600 / 479 },
  noChildProfile: { image: noChildProfile, width: 128, aspect: 256 / 327 },
  readingPlan: { image: readingPlan, width: 140, aspect: 560 / 537 },
  log: { image: log, width: 115, aspect: 23 / 26 },
  wish: { image: wish, width: 105, aspect: 420 / 541 },
  away: { image: away, width: 132, aspect: 44 / 41 },
  bookLists: { image: bookLists, width: 48, aspect: 32 / 37 },
  childProfile: { image: childProfile, width: 146, aspect: 584 / 361 },
};

export type EmptyStateKind = keyof typeof ART;

/** The picture of a screen that has nothing to show yet. */
export function EmptyStateArt({ kind, maxWidth }: { kind: EmptyStateKind; maxWidth?: number }) {
  const window = useWindowDimensions();
  const { image, width: base, aspect } = ART[kind];
  // One short side is enough: a window of 390 by 700 counts as small.
  const isSmall = window.width < 360 || window.height < 720;
  // The cap applies after the reduction. In a small window the shelf is 120 wide, and a `maxWidth`
  // of 100 makes it 100, not 80.
  const width = Math.min(base * (isSmall ? 0.8 : 1), maxWidth ?? Infinity);
  return (
    <View aria-hidden style={{ alignSelf: 'center', pointerEvents: 'none' }}>
      <Image source={image} contentFit="contain" style={{ width, height: width / aspect }} />
    </View>
  );
}
