import { type ReactNode } from 'react';
import { View } from 'react-native';

/** A plain view: in browsers, gestures are noticed on the whole page. */
export const GestureRoot = ({ children }: { children: ReactNode }) => (
  <View style={{ flex: 1 }}>{children}</View>
);
