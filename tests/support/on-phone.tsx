import { type ReactNode } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';

const insets = { top: 0, right: 0, bottom: 0, left: 0 };
const frame = { x: 0, y: 0, width: 390, height: 844 };

/** What components find around them in the app: `render(<Page />, { wrapper: OnPhone })`. */
export const OnPhone = ({ children }: { children: ReactNode }) => (
  <SafeAreaProvider initialMetrics={{ frame, insets }}>{children}</SafeAreaProvider>
);
