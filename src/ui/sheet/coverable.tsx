import { type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

interface CoverableProps {
  covered: boolean;
  children: ReactNode;
}

/**
 * Around what a sheet of the same page covers: Android's screen reader would go on behind it. The
 * view is there from the beginning, as one that came with the sheet would take a running camera out
 * of its window.
 */
export const Coverable = ({ covered, children }: CoverableProps) => (
  <View
    collapsable={false}
    importantForAccessibility={covered ? 'no-hide-descendants' : 'auto'}
    style={StyleSheet.absoluteFill}
  >
    {children}
  </View>
);
