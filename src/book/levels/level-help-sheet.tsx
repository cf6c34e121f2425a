/*
 * Explains reading levels in a bottom sheet with two views: an overview with the book's own levels
 * and the conversion table, and a page for a single topic. The caller holds the state: `topic`
 * picks the view, and chips, column heads and the back button ask for another through `onTopic`. A
 * topic page gathers its name and text from the level cells module, the book's own value from
 * `cells`, and a table from `tableOf` if the topic has one.
 */
import { Pressable, View } from 'react-native';

import { BOOK_BAND_MAP } from '@/constants/reading-levels';
import { type LevelingStrings, type LevelTopic } from '@/strings/reading-levels';
import { BottomSheet } from '@/ui/bottom-sheet';
import { FadeScroll } from '@/ui/fade-scroll';
import { IconHelp } from '@/ui/icons';
import { MIcon } from '@/ui/symbols';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { ConversionTable } from './conversion-table';
import { type LevelCell, topicName, topicText } from './level-cells';

interface LevelHelpSheetProps {
  t: LevelingStrings;
  /** The book's own levels. */
  cells: LevelCell[];
  visible: boolean;
  /** The level to explain; null for the overview of them all. */
  topic: LevelTopic | null;
  /**
   * Null asks for the overview; the sheet stays open.
   */
  onTopic: (topic: LevelTopic | null) => void;
  /**
   * Closes the whole sheet, from whichever view is showing.
   */
  onClose: () => void;
}

/** Explains the levels. Going back from one of them leads to the overview. */
export function LevelHelpSheet(props: LevelHelpSheetProps) {
  const { visible, topic, onTopic, onClose } = props;
  const { gotIt } = useStrings();
  // One step back: from a topic to the overview, from the overview out of the sheet. The sheet's
  // own `onClose` gets this too, so dismissing a topic takes two steps, whereas the action button
  // calls the real `onClose` and leaves at once.
  const back = () => (topic ? onTopic(null) : onClose());
  return (
    <BottomSheet
      visible={visible}
      onClose={back}
      onSwipeBack={topic ? back : undefined}
      action={{ label: gotIt, icon: 'check', onPress: onClose }}
    >
      {topic ? <Topic key={topic} {...props} topic={topic} /> : <Overview {...props} />}
    </BottomSheet>
  );
}

/**
 * Lists the general texts around the chips and the table. Chips are keyed by position, because two
 * cells may share a topic. Paragraphs are keyed by their text, so the texts within one list must
 * differ.
 */
function Overview({ t, cells, onTopic }: LevelHelpSheetProps) {
  const s = useStyles();
  const c = useColors();
  return (
    <>
      <SheetTitle style={s.title}>{t.helpTitle}</SheetTitle>
      <FadeScroll fadeColor={c.sheet} containerStyle={s.scroll}>
        {t.intro.map((paragraph) => (
          <Text key={paragraph} style={s.text}>
            {paragraph}
          </Text>
        ))}
        <Text style={s.section}>{t.onThisBook}</Text>
        <View style={s.chips}>
          {cells.map(({ topic, label }, at) => (
            <Pressable
              key={at}
              accessibilityRole="button"
              onPress={() => onTopic(topic)}
              style={s.chip}
            >
              <Text style={s.chipText}>{label}</Text>
              <IconHelp size={13} color={c.ink3} />
            </Pressable>
          ))}
        </View>
        <Text style={s.section}>{t.conversionTitle}</Text>
        <Text style={s.hint}>{t.scrollHint}</Text>
        <ConversionTable t={t} onTopic={onTopic} />
        {[...t.caveat, t.example].map((paragraph) => (
          <Text key={paragraph} style={s.text}>
            {paragraph}
          </Text>
        ))}
      </FadeScroll>
    </>
  );
}

/**
 * Shows one topic. The parent keys it by topic, so another topic mounts it anew instead of reusing
 * the old view.
 */
function Topic({ t, cells, topic, onTopic }: LevelHelpSheetProps & { topic: LevelTopic }) {
  const s = useStyles();
  const c = useColors();
  // Undefined when the topic was opened from the conversion table and the book has no such level;
  // the line with the book's value is then left out. If several cells share the topic, the first
  // one counts.
  const own = cells.find((cell) => cell.topic === topic);
  const table = tableOf(topic, t);
  return (
    <>
      <Pressable
        accessibilityRole="button"
        hitSlop={8}
        onPress={() => onTopic(null)}
        style={s.back}
      >
        <MIcon name="arrowBack" size={18} color={c.ink3} />
        <Text style={s.backText}>{t.helpTitle}</Text>
      </Pressable>
      <SheetTitle style={s.title}>{topicName(topic, t)}</SheetTitle>
      <FadeScroll fadeColor={c.sheet} containerStyle={s.scroll}>
        {own && <Text style={s.own}>{t.thisBook + own.value}</Text>}
        {topicText(topic, t)
          .split('\n')
          .map((paragraph) => (
            <Text key={paragraph} style={s.text}>
              {paragraph}
            </Text>
          ))}
        {table && (
          <>
            <Text style={s.section}>{table.title}</Text>
            <View style={s.table}>
              {[table.headers, ...table.rows].map((row, at) => (
                <View key={row[0]} style={[s.row, at > 0 && s.line]}>
                  {row.map((text, column) => (
                    <Text
                      key={column}
                      style={[
                        s.cell,
                        at === 0 && s.headCell,
                        table.isWide && (column > 0 ? s.wideCell : s.codeCell),
                      ]}
                    >
                      {text}
                    </Text>
                  ))}
                </View>
              ))}
            </View>
            {table.note && <Text style={s.text}>{table.note}</Text>}
          </>
        )}
      </FadeScroll>
    </>
  );
}

/**
 * What a topic page draws below its text. The header is drawn as row 0, and rows are keyed by
 * their first cell, so first cells must differ from each other and from the first header.
 */
interface Table {
  title: string;
  headers: string[];
  rows: string[][];
  /** The second column holds sentences. */
  isWide?: boolean;
  /**
   * Drawn as a paragraph below the table.
   */
  note?: string;
}

/**
 * Finds the table for a topic, or null, in which case the page ends with the text.
 */
function tableOf(topic: LevelTopic, t: LevelingStrings): Table | null {
  // The wide layout gives the first column a fixed 44 points and the sentences the rest.
  if (topic === 'lexile') return { ...t.lexileCodes, isWide: true };
  if (topic === 'ar_interest_level') return t.interestMap;
  if (topic !== 'band') return null;
  // `colorNames` is split off because it belongs into the rows; what remains is already in the
  // shape of a table.
  const { colorNames, ...chart } = t.bandMap;
  // Names are matched to colors by position, so both lists must keep the same order. A row
  // `['Red', 'C']` with the name `Rojo` at its place becomes `['Red Rojo', 'C']`; without names,
  // the color stands alone.
  const rows = BOOK_BAND_MAP.map(([color, ...levels], at) => [
    colorNames ? `${color} ${colorNames[at]}` : color,
    ...levels,
  ]);
  return { ...chart, rows };
}

/**
 * `cell` shares a row evenly among its columns. `codeCell` and `headCell` override parts of it, so
 * they have to come after it in the style array.
 */
const useStyles = themedStyles((c) => ({
  title: { marginBottom: 10 },
  scroll: { maxHeight: 460 },
  text: {
    marginBottom: 10,
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 22,
    color: c.ink2,
  },
  section: {
    marginTop: 10,
    marginBottom: 8,
    fontFamily: Font.semibold,
    fontSize: 15,
    lineHeight: 21,
    color: c.ink,
  },
  hint: { marginBottom: 8, fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, marginBottom: 8 },
  chip: {
    height: 34,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 12,
    borderRadius: Radius.pill,
    backgroundColor: c.surface,
  },
  chipText: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.ink2 },
  back: { flexDirection: 'row', alignItems: 'center', gap: 6, marginBottom: 8 },
  backText: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.ink3 },
  own: {
    marginBottom: 10,
    fontFamily: Font.bold,
    fontSize: 15,
    lineHeight: 22,
    color: c.accentText,
  },
  table: { marginBottom: 12, borderRadius: Radius.inner, backgroundColor: c.surface },
  row: { flexDirection: 'row', gap: 10, paddingVertical: 9, paddingHorizontal: 14 },
  line: { borderTopWidth: 1, borderTopColor: c.line },
  cell: { flex: 1, fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink2 },
  headCell: { fontFamily: Font.semibold, color: c.ink3 },
  codeCell: { flexGrow: 0, flexShrink: 0, flexBasis: 44, fontFamily: Font.semibold },
  wideCell: { flexGrow: 1 },
}));
