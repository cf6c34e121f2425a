/*
 * Draws a found book as a row with two separate touch targets: cover and text open the book, and a
 * button handed in by the caller stands beside them. Keeping the button outside the pressable part
 * lets a tap on it act without opening the book. The two buttons defined here fit that place, one
 * to pick a book for a barcode and one to wish for it. None of these components keeps state of its
 * own, so progress and outcome must come in as props.
 */
import { type ReactNode } from 'react';
import { ActivityIndicator, Pressable, View } from 'react-native';

import { ageFit } from '@/api/current-child';
import { type Child } from '@/store/children';
import { CoverThumb } from '@/ui/cover-thumb';
import { IconCheck, IconPlus } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type FoundCard } from './found-cards';
import { IsbnLine } from './isbn-line';

interface FoundBookCardProps {
  card: FoundCard;
  /**
   * The age chip measures the book's age range against this child.
   */
  child: Child | null;
  onOpen: () => void;
  /** Stands beside the book, to pick it or wish for it. */
  button: ReactNode;
}

/**
 * Set line and chips take up room only if they have something to show. A screen reader gets title
 * and `meta` as one label, so "Heidi" with the meta "Spyri" is read as "Heidi, Spyri".
 */
export function FoundBookCard({ card, child, onOpen, button }: FoundBookCardProps) {
  const s = useStyles();
  const { record, setLine, meta, tag, listenAge } = card;
  return (
    <View style={s.card}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${record.title}, ${meta}`}
        onPress={onOpen}
        style={s.main}
      >
        <CoverThumb uri={record.cover_url ?? null} title={record.title} width={44} radius={6} />
        <View style={s.texts}>
          <Text numberOfLines={1} style={s.title}>
            {record.title}
          </Text>
          {setLine && (
            <Text numberOfLines={1} style={s.meta}>
              {setLine}
            </Text>
          )}
          <Text numberOfLines={2} style={s.meta}>
            {meta}
          </Text>
          <IsbnLine isbn={record.isbn} />
          {(tag || listenAge) && (
            <View style={s.chips}>
              {listenAge && <AgeChip {...listenAge} child={child} />}
              {tag && <Text style={[s.chip, s.tag]}>{tag}</Text>}
            </View>
          )}
        </View>
      </Pressable>
      {button}
    </View>
  );
}

function AgeChip({ min, max, child }: { min: number; max: number; child: Child | null }) {
  const { webSearch: t } = useStrings();
  const s = useStyles();
  const fit = ageFit(child, min, max);
  // The table holds functions, not texts, and the chosen one is called with the range. For a fit
  // of `young` and a range of 3 to 6, the chip shows `fitChipYoung(3, 6)`. A new result of
  // `ageFit` needs an entry here, or the call below fails.
  const say = {
    fit: t.fitChipFit,
    young: t.fitChipYoung,
    old: t.fitChipOld,
    unknown: t.fitChipPlain,
  }[fit];
  return <Text style={[s.chip, fit === 'fit' && s.fits]}>{say(min, max)}</Text>;
}

/**
 * The button is 32 high, and the hit slop of 8 above and below makes the touch area 48 high. The
 * same holds for the wish button.
 */
export function PickButton({ onPress }: { onPress: () => void }) {
  const { pickThis } = useStrings().webSearch;
  const s = useStyles();
  return (
    <Pressable accessibilityRole="button" hitSlop={8} onPress={onPress} style={[s.button, s.pick]}>
      <Text style={[s.buttonText, s.pickText]}>{pickThis}</Text>
    </Pressable>
  );
}

interface WantButtonProps {
  title: string;
  /**
   * While true, a spinner replaces icon and text, and taps are ignored.
   */
  busy: boolean;
  /**
   * Final as far as this button goes: it stays disabled, so a wish can't be taken back here.
   */
  wished: boolean;
  onPress: () => void;
}

export function WantButton({ title, busy, wished, onPress }: WantButtonProps) {
  const { webSearch: t } = useStrings();
  const c = useColors();
  const s = useStyles();
  // Serves as the visible text and as the start of the accessibility label. A screen reader
  // therefore still hears it with the title while the spinner hides the text.
  const label = wished ? t.wished : t.wish;
  const Glyph = wished ? IconCheck : IconPlus;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${label}, ${title}`}
      aria-busy={busy}
      disabled={busy || wished}
      hitSlop={8}
      onPress={onPress}
      style={[s.button, wished && s.wished]}
    >
      {busy ? (
        <ActivityIndicator size="small" color={c.accentText} />
      ) : (
        <>
          <Glyph size={13} strokeWidth={2.4} color={wished ? c.ink3 : c.accentText} />
          <Text style={[s.buttonText, wished && s.wishedText]}>{label}</Text>
        </>
      )}
    </Pressable>
  );
}

/**
 * `fits`, `tag`, `wished`, `pick` and their text styles hold only what differs from `chip`,
 * `button` and `buttonText`. They must follow those in a style array, since later entries win.
 */
const useStyles = themedStyles((c, shadows) => ({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingRight: 14,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  main: { flex: 1, flexDirection: 'row', gap: 12, paddingVertical: 12, paddingLeft: 14 },
  texts: { flex: 1, gap: 2 },
  title: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 20, color: c.ink },
  meta: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink2 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 6, marginTop: 4 },
  chip: {
    paddingHorizontal: 8,
    borderRadius: 9,
    overflow: 'hidden',
    fontFamily: Font.medium,
    fontSize: 11,
    lineHeight: 18,
    color: c.ink2,
    backgroundColor: c.chipSoft,
  },
  fits: { color: c.tintInk, backgroundColor: c.tint },
  tag: { color: c.ink3 },
  button: {
    minWidth: 64,
    height: 32,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    paddingHorizontal: 12,
    borderRadius: Radius.pill,
    backgroundColor: c.tint,
  },
  buttonText: { fontFamily: Font.semibold, fontSize: 13, color: c.tintInk },
  wished: { backgroundColor: c.chipSoft },
  wishedText: { color: c.ink3 },
  pick: { backgroundColor: c.accent },
  pickText: { color: c.onAccent },
}));
