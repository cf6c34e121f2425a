/*
 * Shows the recorded feelings about one book in a bottom sheet, in one of two layouts chosen by
 * `mode`. The child's layout puts the newest row on a big card and lists the others below it. The
 * parent's layout separates the child's newest row from the family's newest and can unfold the
 * whole history. Both get their texts from `useWords` and depend on `rows` being sorted newest
 * first, since nothing here sorts them. Changes are left to the caller through `onEdit`.
 */
import { type ReactNode, useState } from 'react';
import { Pressable, View } from 'react-native';

import { reactionLabel, reasonTagLabel } from '@/log/reaction/texts';
import { type ReactionLog } from '@/store/reactions';
import { BottomSheet } from '@/ui/bottom-sheet';
import { IconLock } from '@/ui/icons';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { SheetHead } from '../page/sheet-head';
import { ReactionFace } from './reaction-face';

/**
 * Passed on whole to the layout that is shown, so each layout picks what it needs from the same
 * props.
 */
interface FeelingsSheetProps {
  visible: boolean;
  /** On whose device it is shown. */
  mode: 'child' | 'parent';
  /**
   * Without a name, the parent's layout uses an empty string, and the child's rows in the history
   * then get no name chip.
   */
  childName?: string | null;
  /** Newest first. */
  rows: ReactionLog[];
  /** Whether the child itself has recorded this row. */
  isChildRow: (row: ReactionLog) => boolean;
  /**
   * The name for a row that isn't the child's. With null, the history leaves out the chip.
   */
  whoOf: (row: ReactionLog) => string | null;
  /**
   * Decides only whether the edit link is drawn. The parent's layout offers the link next to the
   * family's row, never on the child's card.
   */
  canEdit: boolean;
  onEdit: () => void;
  /**
   * Serves both the sheet's own closing and the button at its bottom.
   */
  onClose: () => void;
}

/** How a child has felt about a book, now and before. */
export function FeelingsSheet(props: FeelingsSheetProps) {
  const { visible, mode, childName, onClose } = props;
  const t = useStrings();
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      scroll
      action={{ label: t.gotIt, icon: 'check', onPress: onClose }}
    >
      <View style={{ gap: 12 }}>
        <SheetHead title={mode === 'child' ? t.feel.mineTitle : t.bookHome.reaction(childName)} />
        {mode === 'child' ? <OwnFeelings {...props} /> : <FamilyFeelings {...props} />}
      </View>
    </BottomSheet>
  );
}

/** The texts for a row's feeling and reasons, in a child's words if the child has recorded them. */
function useWords({ isChildRow }: Pick<FeelingsSheetProps, 'isChildRow'>) {
  const t = useStrings();
  return {
    // A row may have reasons but no reaction. The empty string keeps the result a string, and the
    // parent's summary filters it out.
    feelingOf: (row: ReactionLog) =>
      row.reaction ? reactionLabel(t, row.reaction, isChildRow(row)) : '',
    // A tag without a label gives an empty array, which `flatMap` removes. Three tags of which one
    // has no label therefore give two texts, so the result can't be matched to `reason_tags` by
    // index.
    tagsOf: (row: ReactionLog) =>
      row.reason_tags.flatMap((tag) => reasonTagLabel(t, tag, isChildRow(row)) ?? []),
  };
}

/**
 * Relies on the caller to pass only the rows that the child may see, since it doesn't filter them.
 */
function OwnFeelings(props: FeelingsSheetProps) {
  const { rows, canEdit, onEdit } = props;
  const s = useStyles();
  const t = useStrings();
  const { feelingOf, tagsOf } = useWords(props);
  // Without rows, `latest` is undefined and `earlier` is empty, so neither part is drawn. With one
  // row there is just the big card.
  const [latest, ...earlier] = rows;
  return (
    <>
      {latest && (
        <BigCard
          row={latest}
          feeling={feelingOf(latest)}
          tags={tagsOf(latest)}
          head={
            <>
              <Text style={s.quiet}>{t.feel.latest(t.shortDate(latest.read_at))}</Text>
              <View style={s.space} />
              {canEdit && <EditLink onPress={onEdit} />}
            </>
          }
        />
      )}
      {earlier.length > 0 && (
        <>
          <Text style={s.section}>{t.feel.earlier}</Text>
          <View style={s.card}>
            {earlier.map((row, at) => (
              <View key={row.id} style={[s.row, at > 0 && s.line]}>
                <ReactionFace of={row.reaction} size={20} />
                <Text style={s.feeling}>{feelingOf(row)}</Text>
                <Text style={s.tags}>{tagsOf(row).join(t.common.listSep)}</Text>
                <Text style={s.quiet}>{t.shortDate(row.read_at)}</Text>
              </View>
            ))}
          </View>
        </>
      )}
    </>
  );
}

function FamilyFeelings(props: FeelingsSheetProps) {
  const { rows, isChildRow, whoOf, childName, canEdit, onEdit } = props;
  const s = useStyles();
  const c = useColors();
  const t = useStrings();
  const { feelingOf, tagsOf } = useWords(props);
  // Stays true if the rows shrink while the history is open, which is why the list checks for two
  // rows again and not only the button.
  const [showsAll, setShowsAll] = useState(false);
  // As the newest row comes first, `find` returns the child's latest. It is undefined if the child
  // has recorded nothing, and the card is then left out.
  const child = rows.find(isChildRow);
  // Any row that isn't the child's counts for the family, whoever recorded it.
  const family = rows.find((row) => !isChildRow(row));
  const name = childName ?? '';
  return (
    <>
      {child && (
        <BigCard
          row={child}
          feeling={feelingOf(child)}
          tags={tagsOf(child)}
          head={
            <>
              <Text style={s.childChip}>{t.feel.childSaid(name)}</Text>
              <Text style={s.quiet}>{t.shortDate(child.read_at)}</Text>
            </>
          }
          foot={
            <View style={s.foot}>
              <IconLock size={13} color={c.ink3} />
              <Text style={[s.quiet, s.space]}>{t.feel.childLock(name)}</Text>
            </View>
          }
        />
      )}
      {family && (
        <View style={[s.card, s.row]}>
          <ReactionFace of={family.reaction} size={22} />
          <View style={s.space}>
            <Text style={s.quiet}>{t.feel.ours(t.shortDate(family.read_at), whoOf(family))}</Text>
            <Text style={s.feeling}>
              {[feelingOf(family), ...tagsOf(family).slice(0, 2)].filter(Boolean).join(' · ')}
            </Text>
          </View>
          {canEdit && <EditLink onPress={onEdit} />}
        </View>
      )}
      {rows.length >= 2 && (
        <Pressable
          accessibilityRole="button"
          aria-expanded={showsAll}
          hitSlop={6}
          onPress={() => setShowsAll(!showsAll)}
          style={s.history}
        >
          <Text style={s.historyText}>{t.feel.history(rows.length)}</Text>
          <MIcon name={showsAll ? 'expandLess' : 'expandMore'} size={18} color={c.ink3} />
        </Pressable>
      )}
      {showsAll && rows.length >= 2 && (
        <View style={s.card}>
          {rows.map((row, at) => {
            // Either side may be empty or null, so the chip is drawn only for a name with text in
            // it.
            const who = isChildRow(row) ? name : whoOf(row);
            return (
              <View key={row.id} style={[s.row, at > 0 && s.line]}>
                <Text style={s.quiet}>{t.shortDate(row.read_at)}</Text>
                {!!who && <Text style={isChildRow(row) ? s.childChip : s.chip}>{who}</Text>}
                <Text style={[s.feeling, s.space]}>{feelingOf(row)}</Text>
                <Text numberOfLines={1} style={s.tags}>
                  {tagsOf(row)[0]}
                </Text>
              </View>
            );
          })}
        </View>
      )}
    </>
  );
}

/**
 * The texts come ready-made, so the card needs to know nothing about whose words they are in.
 */
interface BigCardProps {
  row: ReactionLog;
  feeling: string;
  /**
   * Also used as React keys, so the labels of one row should differ from each other.
   */
  tags: string[];
  /**
   * Laid out in a row with the items centred; a child with the `space` style pushes what follows
   * to the right edge.
   */
  head: ReactNode;
  foot?: ReactNode;
}

/**
 * Shared by both layouts: the child's puts the edit link into `head`, the parent's a notice with a
 * lock into `foot`. Without tags the chip area is left out, so that it doesn't add another gap.
 */
function BigCard({ row, feeling, tags, head, foot }: BigCardProps) {
  const s = useStyles();
  return (
    <View style={[s.card, s.big]}>
      <View style={s.head}>{head}</View>
      <View style={s.head}>
        <ReactionFace of={row.reaction} size={28} />
        <Text style={s.large}>{feeling}</Text>
      </View>
      {tags.length > 0 && (
        <View style={s.chips}>
          {tags.map((tag) => (
            <Text key={tag} style={s.chip}>
              {tag}
            </Text>
          ))}
        </View>
      )}
      {foot}
    </View>
  );
}

/**
 * Draws the link without checking any right; the callers do that with `canEdit`.
 */
function EditLink({ onPress }: { onPress: () => void }) {
  const s = useStyles();
  const { feel } = useStrings();
  return (
    <Pressable accessibilityRole="button" hitSlop={8} onPress={onPress}>
      <Text style={s.edit}>{feel.edit}</Text>
    </Pressable>
  );
}

/**
 * `card` sets only the horizontal padding, so that it can hold several `row`s or be combined with
 * one, and `row` brings the vertical padding. `big` adds its own because it has no `row`. The
 * chips need `overflow: 'hidden'` for iOS to clip a text's background to the rounded corners.
 */
const useStyles = themedStyles((c) => ({
  card: { paddingHorizontal: 16, borderRadius: Radius.inner, backgroundColor: c.surface },
  big: { gap: 12, paddingVertical: 16 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  space: { flex: 1 },
  quiet: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  large: { flex: 1, fontFamily: Font.bold, fontSize: 20, lineHeight: 27, color: c.ink },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  chip: {
    paddingVertical: 3,
    paddingHorizontal: 9,
    borderRadius: 8,
    overflow: 'hidden',
    fontFamily: Font.medium,
    fontSize: 12,
    lineHeight: 16,
    color: c.ink2,
    backgroundColor: c.chipSoft,
  },
  childChip: {
    paddingVertical: 3,
    paddingHorizontal: 9,
    borderRadius: 8,
    overflow: 'hidden',
    fontFamily: Font.medium,
    fontSize: 12,
    lineHeight: 16,
    color: c.success,
    backgroundColor: c.successTint,
  },
  foot: { flexDirection: 'row', alignItems: 'flex-start', gap: 6 },
  section: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.ink2 },
  row: { minHeight: 48, flexDirection: 'row', alignItems: 'center', gap: 10, paddingVertical: 10 },
  line: { borderTopWidth: 1, borderTopColor: c.line },
  feeling: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink },
  tags: {
    flexShrink: 1,
    maxWidth: 140,
    marginLeft: 'auto',
    textAlign: 'right',
    fontFamily: Font.regular,
    fontSize: 12,
    lineHeight: 17,
    color: c.ink3,
  },
  history: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 4 },
  historyText: { fontFamily: Font.medium, fontSize: 13, lineHeight: 19, color: c.ink3 },
  edit: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.accentText },
}));
