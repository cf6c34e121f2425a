/*
 * Checks that a drag which starts on the page track does not also move the swipe-back surface
 * around it. The surface's handlers are called by hand, with the track's own touch event fired in
 * between.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { type GestureResponderEvent } from 'react-native';

import { strings } from '@/strings';
import { swipeBack } from '@/ui/swipes';

import { PageTrack } from './page-track';

test('drawing the page forward leaves the sheet around it where it is', () => {
  const moved = jest.fn();
  const sheet = swipeBack(() => ({ onBack: moved, onDrag: moved }));
  const at = (pageX: number) =>
    ({ nativeEvent: { touches: [{ pageX, pageY: 0 }] } }) as unknown as GestureResponderEvent;
  render(<PageTrack pages={120} last={40} page={40} onPage={() => {}} onHold={() => {}} />);
  sheet.onTouchStartCapture(at(0));
  // The track has to see the touch after the sheet and before the move, as in a real capture
  // phase, which runs from the outside in.
  fireEvent(screen.getByLabelText(strings().planPage.school.pageLabel), 'touchStartCapture');
  sheet.onTouchMove(at(60));
  expect(moved).not.toHaveBeenCalled();
});
