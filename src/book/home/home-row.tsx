import { type ReactElement, type ReactNode, useRef } from 'react';
import { type GestureResponderEvent, Pressable, View } from 'react-native';
import Animated, { css } from 'react-native-reanimated';

import { SECOND_TAP_MS } from '@/ui/second-tap';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';

/** The height of a row's value, also for rows that draw their own `valueNode`. */
export const HOME_VALUE_LH = 19;

interface HomeRowProps {
  /** An icon, or a picture that fills its square. */
  icon?: ReactElement;
  label: string;
  value?: string | null;
  /** Draws the value faint, since nothing is noted yet. */
  dim?: boolean;
  /** Follows the value if there is room for it. */
  valueMore?: string | null;
  /** In place of the value. */
  valueNode?: ReactNode;
  trailing?: ReactNode;
  action?: string | null;
  /** Draws the action faint, because it takes something back. */
  actionQuiet?: boolean;
  onAction?: () => void;
  chevron?: boolean;
  onPress?: () => void;
  /** Each new number makes the row flash. */
  flash?: number;
}

export function HomeRow(props: HomeRowProps) {
  const { icon, label, value, dim = false, valueMore, valueNode, trailing } = props;
  const { action, actionQuiet = false, onAction, chevron = true, onPress, flash = 0 } = props;
  const s = useStyles();
  const c = useColors();
  const first = useFirstTap();
  return (
    <View style={s.row}>
      {flash > 0 && <Animated.View key={flash} style={[s.flash, FLASH]} />}
      {onPress && (
        // Lies below the row's content, since a button can't contain the row's other button.
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={[label, value, valueMore].filter(Boolean).join(', ')}
          onPress={first(onPress)}
          style={({ pressed }) => [s.under, pressed && s.pressed]}
        />
      )}
      <View aria-hidden={!!onPress} style={s.facts}>
        <View style={s.square}>{icon}</View>
        <View style={s.middle}>
          <Text numberOfLines={2} style={s.label}>
            {label}
          </Text>
          {valueNode ??
            (valueMore ? (
              <View style={s.wrapped}>
                <Text numberOfLines={1} style={s.value}>
                  {value}
                </Text>
                <Text numberOfLines={1} style={s.more}>{`\u00a0· ${valueMore}`}</Text>
              </View>
            ) : (
              <Text numberOfLines={2} style={[s.value, dim && s.dim]}>
                {value}
              </Text>
            ))}
        </View>
        {trailing}
      </View>
      {action && <HomeLink label={action} quiet={actionQuiet} onPress={first(onAction)} />}
      <View style={s.end}>
        {chevron && <MIcon name="chevronRight" size={18} color={c.chevron} />}
      </View>
    </View>
  );
}

interface HomeNoteProps {
  icon?: ReactElement;
  title?: string | null;
  text?: string | null;
  action?: string | null;
  onAction?: () => void;
  extraAction?: string | null;
  onExtraAction?: () => void;
}

/** Something to say about the book at home, with up to two answers. */
export function HomeNote(props: HomeNoteProps) {
  const { icon, title, text, action, onAction, extraAction, onExtraAction } = props;
  const s = useStyles();
  const first = useFirstTap();
  return (
    <View style={[s.note, !text && s.centred]}>
      <View style={s.square}>{icon}</View>
      <View style={[s.noteBody, !text && s.centred]}>
        <View style={s.noteTexts}>
          {!!title && <Text style={s.noteTitle}>{title}</Text>}
          {!!text && <Text style={s.noteText}>{text}</Text>}
        </View>
        <View style={s.answers}>
          {extraAction && <HomeLink label={extraAction} onPress={first(onExtraAction)} />}
          {action && <HomeLink label={action} onPress={first(onAction)} />}
        </View>
      </View>
    </View>
  );
}

interface HomeLinkProps {
  label: string;
  quiet?: boolean;
  onPress?: (tap: GestureResponderEvent) => void;
}

function HomeLink({ label, quiet = false, onPress }: HomeLinkProps) {
  const s = useStyles();
  return (
    <Pressable accessibilityRole="button" disabled={!onPress} onPress={onPress} style={s.touch}>
      <Text style={[s.link, quiet && s.quiet]}>{label}</Text>
    </Pressable>
  );
}

/**
 * Ignores the second of two quick taps. It would repeat or undo what the first has done, or hit the
 * row because the link under the finger has become shorter.
 */
function useFirstTap() {
  const last = useRef(-Infinity);
  return (act?: () => void) =>
    act &&
    ((tap: GestureResponderEvent) => {
      // In tests, a press comes without a touch event.
      const at = tap?.timeStamp;
      const isSecond = at - last.current < SECOND_TAP_MS;
      last.current = at;
      if (!isSecond) act();
    });
}

/** Flashes twice, the second time a little longer. */
const FLASH = {
  animationName: css.keyframes({
    '0%': { opacity: 0 },
    '14%': { opacity: 1 },
    '31%': { opacity: 0 },
    '45%': { opacity: 1 },
    '66%': { opacity: 1 },
    '100%': { opacity: 0 },
  }),
  animationDuration: 1460,
  animationFillMode: 'both' as const,
};

const useStyles = themedStyles((c) => ({
  row: {
    minHeight: 60,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    borderTopWidth: 1,
    borderTopColor: c.line,
  },
  under: { position: 'absolute', top: 2, right: -8, bottom: 2, left: -8, borderRadius: 10 },
  pressed: { backgroundColor: c.surfaceAlt },
  facts: {
    flex: 1,
    minWidth: 0,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    pointerEvents: 'none',
  },
  flash: {
    position: 'absolute',
    top: 3,
    right: -8,
    bottom: 2,
    left: -8,
    borderRadius: 10,
    backgroundColor: c.tint,
    pointerEvents: 'none',
  },
  square: {
    width: 36,
    height: 36,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 11,
    overflow: 'hidden',
    backgroundColor: c.surfaceAlt,
  },
  middle: { flex: 1, minWidth: 0, gap: 2, paddingVertical: 6 },
  label: { fontFamily: Font.regular, fontSize: 11, lineHeight: 14, color: c.ink3 },
  value: { fontFamily: Font.semibold, fontSize: 13.5, lineHeight: HOME_VALUE_LH, color: c.ink },
  dim: { fontFamily: Font.medium, color: c.ink3 },
  // If `valueMore` doesn't fit beside the value, it wraps below, where this height hides it.
  wrapped: { height: HOME_VALUE_LH, flexDirection: 'row', flexWrap: 'wrap', overflow: 'hidden' },
  more: { fontFamily: Font.regular, fontSize: 13.5, lineHeight: HOME_VALUE_LH, color: c.ink3 },
  end: { width: 15, alignItems: 'center', pointerEvents: 'none' },
  // In browsers, a `hitSlop` does nothing, and the row below the link would take its touches.
  touch: { margin: -10, padding: 10 },
  link: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.accentText },
  quiet: { fontFamily: Font.medium, color: c.ink3 },
  note: {
    flexDirection: 'row',
    alignItems: 'flex-start',
    gap: 12,
    paddingVertical: 14,
    borderTopWidth: 1,
    borderTopColor: c.line,
  },
  centred: { alignItems: 'center' },
  noteBody: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', columnGap: 12, rowGap: 6 },
  // Long answers stand below the texts.
  noteTexts: { flexGrow: 1, flexBasis: 110, gap: 2 },
  answers: { flexDirection: 'row', gap: 14 },
  noteTitle: { fontFamily: Font.semibold, fontSize: 13.5, lineHeight: 19, color: c.ink2 },
  noteText: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: c.ink3 },
}));
