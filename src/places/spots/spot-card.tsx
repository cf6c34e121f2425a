/*
 * Shows a card at the bottom of the screen with a spot's label, its number of books and the
 * actions that the caller allows. It holds no state: which callbacks are given decides what is
 * drawn. Without `onRename` the pencil is missing, without `onDelete` the trash button, and
 * without `pick` the two ways to choose a place. The card therefore serves users who look, edit or
 * pick, in any combination.
 */
import { Pressable, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { CapsuleButton } from '@/ui/capsule';
import { IconPencil, IconTrash } from '@/ui/icons';
import { MaybeButton } from '@/ui/maybe-button';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

interface SpotCardProps {
  label: string;
  /**
   * Goes to `hasBooks` for the wording, and is shown for 0 as well.
   */
  books: number;
  /** Undefined, like `onDelete`, when the user may not change spots. */
  onRename?: () => void;
  /**
   * Checked apart from `onRename`, so a caller has to leave out both to make the card read-only.
   */
  onDelete?: () => void;
  /** Given while the user chooses a place for something. */
  pick?: { label: string; busy: boolean; onSpot: () => void; onWhole: () => void };
}

/** The selected spot, and what can be done with it. */
export function SpotCard({ label, books, onRename, onDelete, pick }: SpotCardProps) {
  const s = useStyles();
  const c = useColors();
  const t = useStrings().shelfSpots;
  const { bottom } = useSafeAreaInsets();
  // The card floats 16 above the safe area: an inset of 34 puts its lower edge 50 from the bottom.
  // The name and the count share one touch target for renaming, while the trash button stays
  // outside it, so that a press there can't start a rename. Within `pick`, `onSpot` takes this
  // spot and `onWhole` the bookcase without a spot.
  return (
    <View style={[s.place, { bottom: bottom + 16 }]}>
      <View style={s.card}>
        <View style={s.row}>
          <MaybeButton onPress={onRename} style={s.texts}>
            <View style={s.nameLine}>
              <Text numberOfLines={1} style={s.name}>
                {label}
              </Text>
              {onRename && <IconPencil size={15} color={c.ink3} />}
            </View>
            <Text style={s.books}>{t.hasBooks(books)}</Text>
          </MaybeButton>
          {onDelete && (
            <Pressable
              accessibilityRole="button"
              accessibilityLabel={t.remove}
              hitSlop={6}
              onPress={onDelete}
              style={s.trash}
            >
              <IconTrash size={19} color={c.danger} />
            </Pressable>
          )}
        </View>
        {pick && (
          <>
            <CapsuleButton
              tone="light"
              icon="check"
              typed={false}
              handoff={false}
              label={pick.label}
              busy={pick.busy}
              onPress={pick.onSpot}
              style={s.pick}
            />
            <Pressable accessibilityRole="button" hitSlop={8} onPress={pick.onWhole}>
              <Text style={s.whole}>{t.wholePlaceLink}</Text>
            </Pressable>
          </>
        )}
      </View>
    </View>
  );
}

/**
 * `place` spans the width but lets touches beside the card through to what is below. On a window
 * 800 wide, the card stops at 480 and leaves 144 free on each side within the margins.
 * `flexShrink` on `name` shortens a long label, so the pencil next to it keeps its room. The trash
 * button measures 40, and its `hitSlop` of 6 makes that 52 to the finger.
 */
const useStyles = themedStyles((c, shadows) => ({
  place: {
    position: 'absolute',
    left: 16,
    right: 16,
    alignItems: 'center',
    pointerEvents: 'box-none',
  },
  card: {
    width: '100%',
    maxWidth: 480,
    gap: 14,
    padding: 16,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1, gap: 3 },
  nameLine: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  name: { flexShrink: 1, fontFamily: Font.bold, fontSize: 17, lineHeight: 23, color: c.ink },
  books: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink3 },
  trash: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
    backgroundColor: c.dangerTint,
  },
  pick: { alignSelf: 'stretch' },
  whole: {
    fontFamily: Font.medium,
    fontSize: 13,
    lineHeight: 18,
    color: c.ink2,
    textAlign: 'center',
  },
}));
