/*
 * Shows the current child as a pill that opens a card with one row per choice. The component keeps
 * only whether the card is open; the choice itself belongs to the parent, which gets an id through
 * `onSelect` and passes it back as `currentId`. An optional extra entry stands before the children
 * and is also the fallback when no child matches. Each row closes the card before it runs its
 * callback.
 */
import { useState } from 'react';
import { Pressable, type StyleProp, View, type ViewStyle } from 'react-native';

import { asChosen } from '@/platform/as-chosen';
import { type Child } from '@/store/children';

import { Avatar } from './avatar';
import { IconCheck } from './icons';
import { ModalCard } from './modal-card';
import { MIcon } from './symbols';
import { Text } from './text';
import { Font, Radius, themedStyles, useColors } from './theme';
import { useStrings } from './use-strings';

interface ChildPillProps {
  name: string;
  photo?: string | null;
  showSwitch: boolean;
  style?: StyleProp<ViewStyle>;
}

/**
 * Only draws and handles no press itself; `ChildSwitcher` wraps it in a button. The name stays on
 * one line and is cut when the room runs out.
 */
export function ChildPill({ name, photo, showSwitch, style }: ChildPillProps) {
  const s = useStyles();
  const { ink3 } = useColors();
  return (
    <View style={[s.pill, style]}>
      <Avatar name={name} photo={photo} selected />
      <Text numberOfLines={1} style={s.pillName}>
        {name}
      </Text>
      {showSwitch && (
        <View>
          <MIcon name="swapHoriz" size={16} color={ink3} />
        </View>
      )}
    </View>
  );
}

type ChildEntry = Pick<Child, 'id' | 'name' | 'avatar_url' | 'birthday'>;

interface ChildSwitcherProps {
  children: readonly ChildEntry[];
  currentId: string | null;
  onSelect: (id: string) => void;
  /** An entry that is not a child, such as a comparison of all of them. */
  extraOption?: { id: string; label: string };
  /**
   * Without it, the card has no row for managing children.
   */
  onManage?: () => void;
}

/** Says which child the page is about, and lets another one take its place. */
export function ChildSwitcher({
  children,
  currentId,
  onSelect,
  extraOption,
  onManage,
}: ChildSwitcherProps) {
  const s = useStyles();
  const c = useColors();
  const t = useStrings();
  const [open, setOpen] = useState(false);
  // Comes after the hooks, so that their order stays the same when the list fills or empties. With
  // no children, the extra option isn't offered either.
  if (children.length === 0) return null;

  // Undefined when `currentId` is null, belongs to the extra option or matches no child in the
  // list. The name then falls back to the extra option's label, and without one to the prompt to
  // pick a child.
  const current = children.find(({ id }) => id === currentId);
  const name = current?.name ?? extraOption?.label ?? t.pickChild;
  // The rows are keyed by id, so the extra option's id must differ from the children's.
  const rows = [
    ...(extraOption ? [{ id: extraOption.id, name: extraOption.label, avatar_url: null }] : []),
    ...children,
  ];
  // Follows the same fallback as the name, so the ticked row agrees with the pill. With
  // `currentId` null and an extra option, that option is ticked; without one, no row is.
  const selectedId = current ? current.id : extraOption?.id;
  // Returns a press handler, so calling `leaveTo` while rendering runs nothing yet. A press on the
  // row that is already selected also closes the card and calls `onSelect` with the same id.
  const leaveTo = (then: () => void) => () => {
    setOpen(false);
    then();
  };
  return (
    <>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={name}
        aria-expanded={open}
        hitSlop={6}
        onPress={() => setOpen(true)}
        style={s.opener}
      >
        <ChildPill
          name={name}
          photo={current?.avatar_url}
          showSwitch={children.length > 1 || !!extraOption}
        />
      </Pressable>
      <ModalCard visible={open} onClose={() => setOpen(false)}>
        {rows.map((row, at) => {
          const selected = row.id === selectedId;
          return (
            <Pressable
              key={row.id}
              accessibilityRole="button"
              {...asChosen(selected)}
              onPress={leaveTo(() => onSelect(row.id))}
              style={({ pressed }) => [s.row, at > 0 && s.separated, pressed && s.pressed]}
            >
              <Avatar name={row.name} size={30} photo={row.avatar_url} selected={selected} />
              <Text numberOfLines={1} style={[s.name, selected && { color: c.ink }]}>
                {row.name}
              </Text>
              {selected && <IconCheck size={16} strokeWidth={2.4} color={c.accentText} />}
            </Pressable>
          );
        })}
        {onManage && (
          <Pressable
            accessibilityRole="button"
            onPress={leaveTo(onManage)}
            style={[s.row, s.separated, s.manage]}
          >
            <View style={s.tune}>
              <MIcon name="tune" size={16} color={c.accentText} />
            </View>
            <Text numberOfLines={1} style={[s.name, { color: c.accentText }]}>
              {t.manageChildren}
            </Text>
          </Pressable>
        )}
      </ModalCard>
    </>
  );
}

/**
 * The opener is at most 140 wide, and the pill and its name may shrink, so a long name is cut
 * instead of pushing its neighbours away. `tune` is 30 wide like the avatars in the rows, which
 * keeps the names in one column.
 */
const useStyles = themedStyles((c, shadows) => ({
  opener: { flexShrink: 1, maxWidth: 140 },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    flexShrink: 1,
    gap: 7,
    padding: 4,
    paddingRight: 12,
    borderRadius: Radius.pill,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  pillName: { flexShrink: 1, fontFamily: Font.semibold, fontSize: 13, color: c.ink },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 56,
    paddingHorizontal: 18,
    paddingVertical: 12,
  },
  separated: { borderTopWidth: 1, borderTopColor: c.line },
  pressed: { backgroundColor: c.surfaceAlt },
  name: { flex: 1, fontFamily: Font.medium, fontSize: 15, color: c.ink2 },
  manage: { backgroundColor: c.ground },
  tune: {
    width: 30,
    height: 30,
    borderRadius: 15,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: c.tint,
  },
}));
