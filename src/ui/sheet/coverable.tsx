import { type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

interface CoverableProps {
  covered: boolean;
  children: ReactNode;
}

/**
 * Stands around the part of a page that one of its own sheets may cover. Otherwise Android's screen
 * reader would also read out what lies behind the sheet. The view is there from the beginning: if
 * it only came with the sheet, a running camera inside would be taken out of its window.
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
