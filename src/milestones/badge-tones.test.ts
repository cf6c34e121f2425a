/*
 * Fails if a picture in `BADGE_ART` gets only the fallback tone.
 */
import { BADGE_ART } from './badge-art';
import { badgeTone } from './badge-tones';

test('each badge has its colour', () => {
  const without = Object.keys(BADGE_ART).filter((art) => badgeTone(art) === badgeTone('unknown'));
  expect(without).toEqual([]);
});
