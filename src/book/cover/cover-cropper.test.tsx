/*
 * Checks that the confirmed crop follows from what was framed and not from the size of the canvas.
 * The photo is dragged and confirmed on an upright canvas, then confirmed again after a layout in
 * landscape.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { View } from 'react-native';

import { strings } from '@/strings';

import { OnPhone } from '../../../tests/support/on-phone';
import { CoverCropper } from './cover-cropper';

const t = strings('zh').coverCrop;

test('what was framed is cut out, also if the tablet is turned in between', () => {
  const onConfirm = jest.fn();
  const photo = { uri: 'file:///photo.jpg', width: 1200, height: 900 };
  render(<CoverCropper visible {...photo} onCancel={jest.fn()} onConfirm={onConfirm} />, {
    wrapper: OnPhone,
  });
  // Looked up anew for each event and recognised by its handlers, as it has no label or text.
  const canvas = () =>
    screen.UNSAFE_getAllByType(View).find(({ props: p }) => p.onLayout && p.onResponderMove)!;
  const layOut = (width: number, height: number) =>
    fireEvent(canvas(), 'layout', { nativeEvent: { layout: { x: 0, y: 0, width, height } } });
  const finger = (pageX: number) => ({ nativeEvent: { touches: [{ pageX, pageY: 300 }] } });

  layOut(820, 940);
  fireEvent.press(screen.getByText(t.modeShelf));
  fireEvent(canvas(), 'responderGrant', finger(300));
  // The first move stays where the finger landed; the second goes 250 to the right. That brings
  // the photo's left part under the frame, hence the small originX.
  for (const x of [300, 550]) fireEvent(canvas(), 'responderMove', finger(x));
  fireEvent.press(screen.getByLabelText(t.use));
  layOut(1180, 580);
  fireEvent.press(screen.getByLabelText(t.use));
  const [[upright], [turned]] = onConfirm.mock.calls;
  expect(upright.originX).toBeLessThan(100);
  expect(turned).toEqual(upright);
});
