import { StyleSheet } from 'react-native';

import { Text } from './text';

/** Names the browser's tab on a page that begins without a heading. */
export const UnseenHeading = ({ text }: { text: string }) => (
  <Text accessibilityRole="header" numberOfLines={1} style={styles.unseen}>
    {text}
  </Text>
);

const styles = StyleSheet.create({ unseen: { position: 'absolute', width: 1, opacity: 0 } });
