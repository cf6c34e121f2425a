import { type ReactNode } from 'react';
import { View } from 'react-native';

/** The browser's own events reach every page. */
export const GestureRoot = ({ children }: { children: ReactNode }) => (
  <View style={{ flex: 1 }}>{children}</View>
);
