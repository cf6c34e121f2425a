/*
 * Draws the offer to shelve whole sets: the scanned book's name if there is one, a row for each
 * set, and the other answers below. The card holds no state of its own. It gets its rows ready
 * counted and hands each press to a callback, so the caller decides what is shelved and when the
 * card goes. `SetOfferRow` is also the shape in which `offer.ts` builds and recounts its offers,
 * so a change to it reaches that code too.
 */
import { Pressable, View } from 'react-native';

import { CoverThumb } from '@/ui/cover-thumb';
import { IconCheck, IconChevronRight } from '@/ui/icons';
import { Text } from '@/ui/text';
import { blackA, Font, Radius, themedStyles, useColors, WHITE, whiteA } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

/** A set that a scanned book belongs to. */
export interface SetOfferRow {
  /**
   * Both row callbacks hand this back, and it is the React key of the row, so two rows of one
   * offer must not share it.
   */
  setId: string;
  /**
   * May be empty: `homeOffer` puts '' here when the set has no title.
   */
  title: string;
  /**
   * `homeOffer` tries the set's own cover, then that of the first volume in its catalogue, and
   * leaves null when both are missing.
   */
  cover: string | null;
  /** How many volumes the set has, and how many of them the family has. */
  total: number;
  /**
   * Stays below `total` in an offer, since complete sets are left out: 2 of 3 is offered, 3 of 3
   * is not.
   */
  held: number;
}

/**
 * Further rows aren't drawn, but the heading goes by the full number: with three sets it says
 * `inSomeSets` above the first two.
 */
const MOST_ROWS = 2;

/**
 * The two row callbacks name a set; the other two answer for the card as a whole.
 */
interface SetOfferCardProps {
  rows: SetOfferRow[];
  /** Names the book that was just scanned. */
  scanned: string | null;
  onPreview: (setId: string) => void;
  onWhole: (setId: string) => void;
  /** Called when the family has only this volume; null when that is no possible answer. */
  onOnly: (() => void) | null;
  onLater: () => void;
}

/** Offers the whole set of a volume that was just shelved. */
export function SetOfferCard(props: SetOfferCardProps) {
  // `onOnly` also decides the layout of the last line. If it is given, its button stretches and
  // "later" keeps its own width; if it is null, "later" stretches instead, so the line is filled
  // either way.
  const { rows, scanned, onPreview, onWhole, onOnly, onLater } = props;
  const t = useStrings();
  const c = useColors();
  const s = useStyles();
  return (
    <View style={s.card}>
      {scanned !== null && (
        <View style={s.scanned}>
          <IconCheck size={14} strokeWidth={2.6} color={c.scanLine} />
          <Text numberOfLines={1} style={s.scannedText}>
            {scanned}
          </Text>
        </View>
      )}
      <Text accessibilityRole="header" style={s.title}>
        {rows.length > 1 ? t.shelfAsk.inSomeSets : t.shelfAsk.inOneSet}
      </Text>
      {rows.slice(0, MOST_ROWS).map((row, at) => (
        <View key={row.setId} style={[s.row, { marginTop: at === 0 ? 10 : 6 }]}>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={row.title}
            onPress={() => onPreview(row.setId)}
            style={s.set}
          >
            <CoverThumb uri={row.cover} title={row.title} width={30} radius={4} />
            <View style={s.setTexts}>
              <Text numberOfLines={1} style={s.setTitle}>
                {row.title}
              </Text>
              <View style={s.metaLine}>
                <Text numberOfLines={1} style={s.meta}>
                  {t.shelfAsk.rowMeta(row.total, row.held)}
                </Text>
                <IconChevronRight size={11} strokeWidth={2.4} color={whiteA(0.6)} />
              </View>
            </View>
          </Pressable>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={`${t.shelfAsk.wholeSet}, ${row.title}`}
            hitSlop={6}
            onPress={() => onWhole(row.setId)}
            style={({ pressed }) => [s.whole, pressed && s.pressed]}
          >
            <Text style={s.wholeText}>{t.shelfAsk.wholeSet}</Text>
          </Pressable>
        </View>
      ))}
      <View style={s.buttons}>
        {onOnly && <CardButton label={t.shelfAsk.onlyThis} wide onPress={onOnly} />}
        <CardButton label={t.scan.setOfferLater} wide={!onOnly} onPress={onLater} />
      </View>
    </View>
  );
}

/**
 * A wide button takes the width that its neighbour leaves. The label has no line limit and the
 * style sets only a minimum height, so a long label wraps and the button grows.
 */
function CardButton(props: { label: string; wide: boolean; onPress: () => void }) {
  const s = useStyles();
  return (
    <Pressable
      accessibilityRole="button"
      onPress={props.onPress}
      style={({ pressed }) => [s.button, props.wide && s.wide, pressed && s.pressed]}
    >
      <Text style={s.buttonText}>{props.label}</Text>
    </Pressable>
  );
}

/**
 * The card has a dark, half-transparent ground in every theme, so its texts use fixed white tints
 * and not the theme's ink. `flex: 1` on `set` and `setTexts` makes a long title give way to the
 * button beside it.
 */
const useStyles = themedStyles((c) => ({
  card: {
    padding: 14,
    borderRadius: Radius.card,
    borderWidth: 1,
    borderColor: whiteA(0.1),
    backgroundColor: blackA(0.55),
  },
  scanned: { flexDirection: 'row', alignItems: 'center', gap: 6, marginBottom: 6 },
  scannedText: {
    flex: 1,
    fontFamily: Font.medium,
    fontSize: 12,
    lineHeight: 17,
    color: whiteA(0.8),
  },
  title: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: WHITE },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    padding: 8,
    borderRadius: Radius.inner,
    backgroundColor: whiteA(0.09),
  },
  set: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 10 },
  setTexts: { flex: 1, gap: 2 },
  setTitle: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 19, color: WHITE },
  metaLine: { flexDirection: 'row', alignItems: 'center', gap: 3 },
  meta: {
    flexShrink: 1,
    fontFamily: Font.regular,
    fontSize: 12,
    lineHeight: 16,
    color: whiteA(0.7),
  },
  whole: {
    height: 32,
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderRadius: Radius.pill,
    backgroundColor: c.accent,
  },
  wholeText: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.onAccent },
  buttons: { flexDirection: 'row', gap: 8, marginTop: 10 },
  button: {
    minHeight: 40,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderRadius: Radius.pill,
    backgroundColor: whiteA(0.12),
  },
  wide: { flex: 1 },
  buttonText: {
    textAlign: 'center',
    fontFamily: Font.medium,
    fontSize: 14,
    lineHeight: 19,
    color: WHITE,
  },
  pressed: { opacity: 0.7 },
}));
