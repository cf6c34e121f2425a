/*
 * Draws the listed empty-state pictures in a wrapping row, and the guide arrow separately as a
 * layer over the page.
 */
import { View } from 'react-native';

import { CapsuleGuideArrow } from '../capsule-guide-arrow';
import { EmptyStateArt, type EmptyStateKind } from '../empty-state-art';
import { Space } from '../theme';

/**
 * The type rejects an unknown kind but does not notice one left out, so a new kind has to be added
 * by hand.
 */
const KINDS: EmptyStateKind[] = [
  'shelf',
  'noChildProfile',
  'readingPlan',
  'log',
  'wish',
  'away',
  'bookLists',
  'childProfile',
];

export const EmptySection = () => (
  <View style={{ padding: Space.page, flexDirection: 'row', flexWrap: 'wrap', gap: 20 }}>
    {KINDS.map((kind) => (
      <EmptyStateArt key={kind} kind={kind} />
    ))}
  </View>
);

export const EmptyOver = () => <CapsuleGuideArrow visible />;
