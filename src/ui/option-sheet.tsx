/*
 * Shows a list of options in a bottom sheet and runs what follows only after the sheet has closed.
 * A choice or a cancel goes through `leave`, which stores the follow-up in a ref and asks the
 * owner to clear the spec; `onClosed` then takes it out and runs it. `close` from the hook clears
 * the spec directly, so no callback runs.
 */
import { type ReactElement, useRef, useState } from 'react';
import { useWindowDimensions, View } from 'react-native';

import { useFrozen } from './capsule/hooks';
import { BottomSheet } from './bottom-sheet';
import { FlatOptions, GroupedOptions, type Option, type OptionGroup } from './option-rows';
import { PreviewScroll } from './preview-scroll';
import { Text } from './text';
import { Font, Radius, themedStyles, useColors } from './theme';
import { useStrings } from './use-strings';

export type { Option, OptionGroup } from './option-rows';

/**
 * If `groups` is set, even to an empty list, `options` are ignored. With neither, the sheet has a
 * title and no rows.
 */
export interface OptionSheetSpec {
  title: string;
  /** Only shown beside a `thumb`. */
  subtitle?: string;
  thumb?: ReactElement;
  intro?: string;
  options?: Option[];
  /** Shown instead of `options`. */
  groups?: OptionGroup[];
  /** The button that closes the sheet says "Back" instead of "Cancel". */
  back?: boolean;
  /** Runs after the sheet has closed without a choice. */
  onCancel?: () => void;
  /**
   * Has no effect together with `back`, whose button has its own text.
   */
  cancelLabel?: string;
  /** The list takes at most this part of the window's height. */
  maxHeightRatio?: number;
}

/** A short list of actions, or one choice of several: render `element`, then `show` a list. */
export function useOptionSheet() {
  const [spec, setSpec] = useState<OptionSheetSpec | null>(null);
  // Made once and kept in state, so both functions stay the same on every render and can stand in
  // an effect's dependencies. A `show` while a sheet is open swaps the list without running the
  // old one's `onCancel`.
  const [{ show, close }] = useState(() => ({
    show: (next: OptionSheetSpec) => setSpec(next),
    close: () => setSpec(null),
  }));
  return {
    show,
    close,
    visible: spec !== null,
    element: <OptionSheet spec={spec} onClose={close} />,
  };
}

interface OptionSheetProps {
  /**
   * `null` means closed.
   */
  spec: OptionSheetSpec | null;
  onClose: () => void;
}

export function OptionSheet({ spec: current, onClose }: OptionSheetProps) {
  const { common } = useStrings();
  // What was chosen often opens the next sheet: it waits until this one is gone.
  const next = useRef<(() => void) | undefined>(undefined);
  // `current` is null as soon as the sheet begins to close. The content is drawn from this frozen
  // copy instead, while `current` decides whether a tap still counts.
  const spec = useFrozen(current, !current);
  // Returns early once the sheet is closing, so a late tap can't overwrite the stored follow-up.
  // It must be stored before `onClose`, for `onClosed` to find it. An option without `onPress`
  // stores `undefined` and just closes the sheet.
  const leave = (then?: () => void) => {
    if (!current) return;
    next.current = then;
    onClose();
  };
  const cancel = () => leave(current?.onCancel);
  return (
    <BottomSheet
      visible={!!current}
      onClose={cancel}
      onClosed={() => {
        // Emptied before the call, as the callback may open the next sheet. A follow-up left in
        // the ref would run again when the page closes that one.
        const then = next.current;
        next.current = undefined;
        then?.();
      }}
      scroll={!spec?.maxHeightRatio}
      action={spec?.back ? { label: common.back, icon: 'back', onPress: cancel } : null}
      secondary={
        spec?.back
          ? null
          : { kind: 'dismiss', label: spec?.cancelLabel ?? common.cancel, onPress: cancel }
      }
    >
      {spec && <OptionList spec={spec} choose={(option) => leave(option.onPress)} />}
    </BottomSheet>
  );
}

/**
 * With `maxHeightRatio`, the sheet's own scrolling is off and only the list scrolls, below a title
 * and intro that stay put. A ratio of 0.5 in a window 801 high allows Math.round(400.5) = 401.
 */
function OptionList({ spec, choose }: { spec: OptionSheetSpec; choose: (option: Option) => void }) {
  const s = useStyles();
  const c = useColors();
  const { common } = useStrings();
  const { height } = useWindowDimensions();
  const { title, subtitle, thumb, intro, options = [], groups, maxHeightRatio } = spec;
  const list = groups ? (
    <GroupedOptions groups={groups} choose={choose} />
  ) : (
    <FlatOptions options={options} choose={choose} />
  );
  return (
    <>
      {thumb ? (
        <View style={s.lead}>
          {thumb}
          <View style={s.leadTexts}>
            <Text accessibilityRole="header" numberOfLines={1} style={s.leadTitle}>
              {title}
            </Text>
            {!!subtitle && (
              <Text numberOfLines={1} style={s.subtitle}>
                {subtitle}
              </Text>
            )}
          </View>
        </View>
      ) : (
        <Text accessibilityRole="header" style={s.title}>
          {title}
        </Text>
      )}
      {!!intro && (
        <View style={s.intro}>
          <Text style={s.introText}>{intro}</Text>
        </View>
      )}
      {maxHeightRatio ? (
        <PreviewScroll
          fadeColor={c.sheet}
          hintColor={c.ink2}
          hint={common.scrollMore}
          style={{ maxHeight: Math.round(height * maxHeightRatio) }}
        >
          {list}
        </PreviewScroll>
      ) : (
        list
      )}
    </>
  );
}

/**
 * `leadTexts` takes the width beside the thumb, so a long title is cut off there.
 */
const useStyles = themedStyles((c) => ({
  title: {
    fontFamily: Font.bold,
    fontSize: 22,
    lineHeight: 30,
    color: c.ink,
    marginBottom: 16,
  },
  lead: { flexDirection: 'row', alignItems: 'center', gap: 14, marginBottom: 16 },
  leadTexts: { flex: 1, gap: 3 },
  leadTitle: { fontFamily: Font.bold, fontSize: 17, lineHeight: 23, color: c.ink },
  subtitle: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink3 },
  intro: {
    padding: 16,
    marginBottom: 14,
    borderRadius: Radius.inner,
    backgroundColor: c.surface,
  },
  introText: { fontFamily: Font.regular, fontSize: 13, lineHeight: 20, color: c.ink2 },
}));
