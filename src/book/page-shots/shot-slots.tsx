import { Pressable, View } from 'react-native';

import { IconCamera, IconCheck, IconClose } from '@/ui/icons';
import { Image } from '@/ui/image';
import { MaybeButton } from '@/ui/maybe-button';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type Slot } from './shots';
import { type PageShots } from './use-page-shots';

/**
 * Slots for the photos that help to identify a book: its cover, its copyright page and other pages.
 */
export function ShotSlots({ taking }: { taking: PageShots }) {
  const { pageEvidence: t } = useStrings();
  const s = useStyles();
  const { shots, standing, add, editCover, drop } = taking;
  const count = shots.pages.length;
  // Names the slot outright, so a tap fills the slot that was tapped even when another one is
  // next. If the set is full, `add` only gives a warning and opens no camera.
  const slot = (of: Slot) => ({ isNext: standing.next === of, onPress: () => add('camera', of) });
  // The slot for other pages keeps its camera button however many it holds, and shows their count
  // instead of a picture. When the set is full it passes null, on which `add` returns at once;
  // undefined would fall back to `standing.next`.
  return (
    <View style={s.row}>
      {shots.cover ? (
        <Taken
          label={t.slotCover}
          uri={shots.cover.uri}
          onPress={editCover}
          onDrop={() => drop('cover')}
        />
      ) : (
        <Empty label={t.slotCover} {...slot('cover')} />
      )}
      {shots.colophon ? (
        <Taken label={t.slotColophon} uri={shots.colophon} onDrop={() => drop('colophon')} />
      ) : (
        <Empty label={t.slotColophon} {...slot('colophon')} />
      )}
      <Empty
        label={t.slotPages}
        sub={count > 0 ? t.slotPagesCount(count) : t.slotOptional}
        isNext={standing.next === 'page'}
        onPress={() => add('camera', standing.full ? null : 'page')}
      />
    </View>
  );
}

interface TakenProps {
  label: string;
  uri: string;
  onPress?: () => void;
  onDrop: () => void;
}

/**
 * The delete button is a sibling of the picture's button and lies over its corner. Nested inside,
 * it would share its touches with the button that opens the cropper.
 */
function Taken({ label, uri, onPress, onDrop }: TakenProps) {
  const { common } = useStrings();
  const s = useStyles();
  return (
    <View style={s.slot}>
      <MaybeButton accessibilityLabel={label} onPress={onPress} style={s.photo}>
        <Image source={{ uri }} contentFit="cover" style={s.photo} />
        <View style={s.caption}>
          <IconCheck size={12} color="#FFFFFF" />
          <Text numberOfLines={1} style={s.captionText}>
            {label}
          </Text>
        </View>
      </MaybeButton>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${common.del} ${label}`}
        hitSlop={8}
        onPress={onDrop}
        style={s.drop}
      >
        <IconClose size={12} color="#FFFFFF" />
      </Pressable>
    </View>
  );
}

interface EmptyProps {
  label: string;
  sub?: string;
  /**
   * Changes only the look. A slot that isn't next can be pressed just the same.
   */
  isNext: boolean;
  onPress: () => void;
}

/**
 * An empty or missing `sub` leaves out the second line; the `!!` matters because React Native
 * doesn't accept a bare string, even an empty one, outside a Text.
 */
function Empty({ label, sub, isNext, onPress }: EmptyProps) {
  const s = useStyles();
  const c = useColors();
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={[s.slot, s.empty, isNext && s.next]}
    >
      <IconCamera size={22} color={isNext ? c.tintInk : c.ink3} />
      <Text numberOfLines={2} style={[s.label, isNext && s.nextLabel]}>
        {label}
      </Text>
      {!!sub && <Text style={s.sub}>{sub}</Text>}
    </Pressable>
  );
}

/**
 * `next` has to follow `empty` in the style list, since both set the border colour and the later
 * one wins.
 */
const useStyles = themedStyles((c) => ({
  row: { flexDirection: 'row', gap: 10 },
  // Without a basis, a slot with padding would be wider than one without.
  slot: { flexGrow: 1, flexBasis: 90, aspectRatio: 0.8, borderRadius: 14 },
  photo: { width: '100%', height: '100%', borderRadius: 14, overflow: 'hidden' },
  caption: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 8,
    paddingVertical: 5,
    backgroundColor: 'rgba(0,0,0,0.55)',
  },
  captionText: {
    flexShrink: 1,
    fontFamily: Font.medium,
    fontSize: 12,
    lineHeight: 16,
    color: '#FFFFFF',
  },
  drop: {
    position: 'absolute',
    right: 6,
    top: 6,
    width: 24,
    height: 24,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    backgroundColor: 'rgba(0,0,0,0.55)',
  },
  empty: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    paddingHorizontal: 6,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: c.chevron,
  },
  next: { borderColor: c.accent, backgroundColor: c.tintSoft },
  label: {
    textAlign: 'center',
    fontFamily: Font.medium,
    fontSize: 13,
    lineHeight: 18,
    color: c.ink2,
  },
  nextLabel: { fontFamily: Font.semibold, color: c.tintInk },
  sub: { fontFamily: Font.regular, fontSize: 11.5, lineHeight: 16, color: c.ink3 },
}));
