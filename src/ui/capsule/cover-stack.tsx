import { View } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';

import { coverUri, thumbVariant } from '@/api/covers';
import { whiteA } from '@/constants/palette';

import { Image } from '../image';
import { useColors } from '../theme';

const WIDTH = 20;
const HEIGHT = 28;
const STEP = 11;

/** Up to three covers; the later ones come out from behind the first as the pill opens. */
export function CoverStack({ covers, spread }: { covers: string[]; spread: SharedValue<number> }) {
  const c = useColors();
  const shown = covers.slice(0, 3);
  const room = STEP * (shown.length - 1);
  const stackStyle = useAnimatedStyle(() => ({ width: WIDTH + room * spread.get() }));
  const laterStyle = useAnimatedStyle(() => ({ opacity: spread.get() }));
  return (
    <Animated.View style={[{ height: HEIGHT }, stackStyle]}>
      {shown.map((uri, at) => (
        <Animated.View
          // The key is the place, not the cover: on phones, a cover that moved to the front would
          // otherwise stay as faint as it was further back.
          key={at}
          style={[
            { position: 'absolute', left: at * STEP, zIndex: shown.length - at },
            at > 0 && laterStyle,
          ]}
        >
          <View
            style={{
              width: WIDTH,
              height: HEIGHT,
              borderRadius: 4,
              borderWidth: 1,
              borderColor: whiteA(0.35),
              backgroundColor: c.coverPlaceholder,
              overflow: 'hidden',
            }}
          >
            <Image
              source={coverUri(uri, thumbVariant(WIDTH))}
              style={{ flex: 1 }}
              contentFit="cover"
            />
          </View>
        </Animated.View>
      ))}
    </Animated.View>
  );
}
