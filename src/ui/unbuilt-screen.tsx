import { router } from 'expo-router';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { currentStrings } from '@/strings';

/** Stands on every route whose screen is still to come. */
export function UnbuiltScreen() {
  const back = () => (router.canGoBack() ? router.back() : router.replace('/'));
  return (
    <View style={styles.page}>
      <Text style={styles.text}>🚧</Text>
      <Pressable accessibilityRole="button" onPress={back} hitSlop={12}>
        <Text style={styles.text}>{currentStrings().common.back}</Text>
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 24 },
  text: { fontSize: 17 },
});
