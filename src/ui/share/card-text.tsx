import { type TextProps } from 'react-native';

import { Text } from '../text';

/** Text of a card for sharing, which looks the same whatever size the phone's texts have. */
export const CardText = (props: TextProps) => <Text {...props} allowFontScaling={false} />;

/** For centred lines that may be cut short: in browsers, their "…" hangs out into this room. */
export const CENTRED = {
  marginHorizontal: -12,
  paddingHorizontal: 12,
  textAlign: 'center',
} as const;
