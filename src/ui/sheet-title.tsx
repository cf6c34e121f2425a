import { type StyleProp, type TextStyle } from 'react-native';

import { Text } from './text';
import { Font, themedStyles } from './theme';

interface SheetTitleProps {
  children: string;
  style?: StyleProp<TextStyle>;
}

/** What a sheet is about. */
export const SheetTitle = ({ children, style }: SheetTitleProps) => (
  <Text accessibilityRole="header" style={[useStyles().title, style]}>
    {children}
  </Text>
);

const useStyles = themedStyles((c) => ({
  title: { fontFamily: Font.bold, fontSize: 22, lineHeight: 30, color: c.ink },
}));
