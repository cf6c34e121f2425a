import { type RefObject } from 'react';
import { type View } from 'react-native';
import { captureRef } from 'react-native-view-shot';

export type DrawnView = RefObject<View | null>;

/** What the view shows, as a PNG in a temporary file. */
export const captureFile = (view: DrawnView): Promise<string> =>
  captureRef(view, { format: 'png', quality: 1, result: 'tmpfile' });

/** What the view shows, as the base64 text of a JPEG. */
export const captureJpeg = (view: DrawnView, quality: number): Promise<string> =>
  captureRef(view, { format: 'jpg', quality, result: 'base64' });
