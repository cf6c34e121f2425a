import { type LayoutChangeEvent, View } from 'react-native';

import { Text } from '@/ui/text';
import { blackA, Font, themedStyles, WHITE, whiteA } from '@/ui/theme';

const ABOVE = 22;
/** The height of the top bar with the space above it. */
export const TOP_BAR = 56;
/** How far a title with one line under it reaches. Where it really ends is known once it is drawn. */
export const USUAL_TITLE_BOTTOM = TOP_BAR + ABOVE + 52;

interface PageTitleProps {
  title: string;
  /** Null when there is no room for it. */
  sub: string | null;
  onLayout?: (event: LayoutChangeEvent) => void;
}

/** What to point the camera at. */
export function PageTitle({ title, sub, onLayout }: PageTitleProps) {
  const s = useStyles();
  return (
    <View onLayout={onLayout} style={s.block}>
      <Text accessibilityRole="header" style={s.title}>
        {title}
      </Text>
      {sub !== null && <Text style={s.sub}>{sub}</Text>}
    </View>
  );
}

/** How far down the page the title reaches, under the top bar. */
export const titleBottomOf = ({ nativeEvent }: LayoutChangeEvent, top: number): number =>
  top + TOP_BAR + ABOVE + nativeEvent.layout.height;

/** A shadow for white text, since the camera's picture under it may be just as bright. */
export const READABLE = { textShadowColor: blackA(0.55), textShadowRadius: 8 };

const useStyles = themedStyles(() => ({
  block: { gap: 6, marginTop: ABOVE, paddingHorizontal: 40 },
  title: {
    fontFamily: Font.bold,
    fontSize: 20,
    lineHeight: 27,
    color: WHITE,
    textAlign: 'center',
    ...READABLE,
  },
  sub: {
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 19,
    color: whiteA(0.82),
    textAlign: 'center',
    ...READABLE,
  },
}));
