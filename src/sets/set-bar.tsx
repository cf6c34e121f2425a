/*
 * Draws the bar at the top of a set's page. It keeps no state: the callbacks it is given decide
 * which buttons appear, so the page switches the bar to editing by passing `onCancel` and
 * withholding the other two.
 */
import { type ReactElement, type ReactNode } from 'react';
import { Pressable, View } from 'react-native';

import { BackButton } from '@/ui/back-button';
import { IconClose, IconDots, IconPencil } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Column, Font, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

interface SetBarProps {
  onBack: () => void;
  /** Ends the editing, and the marked books stay in the set. Given only during the editing. */
  onCancel?: () => void;
  /**
   * Left out during editing, for a set without books, and for users who may not edit.
   */
  onEdit?: () => void;
  /**
   * Left out during editing and when the menu would have no entries.
   */
  onMenu?: () => void;
}

export function SetBar({ onBack, onCancel, onEdit, onMenu }: SetBarProps) {
  const s = useStyles();
  const { ink } = useColors();
  const { common, familySet, menuMore } = useStrings();
  return (
    <View style={s.bar}>
      {onCancel ? (
        <BarButton name={common.cancel} onPress={onCancel}>
          <IconClose size={16} color={ink} />
        </BarButton>
      ) : (
        <BackButton onPress={onBack} />
      )}
      <View style={s.space} />
      {onEdit && (
        <BarButton name={familySet.edit} onPress={onEdit}>
          <IconPencil size={16} color={ink} />
          <Text style={s.label}>{familySet.edit}</Text>
        </BarButton>
      )}
      {onMenu && (
        <BarButton name={menuMore} onPress={onMenu}>
          <IconDots size={19} color={ink} />
        </BarButton>
      )}
    </View>
  );
}

interface BarButtonProps {
  name: string;
  onPress: () => void;
  /**
   * An icon alone arrives as one element, an icon with a label as an array.
   */
  children: ReactElement | ReactNode[];
}

/**
 * `useStyles` is a hook, so it has to run on every render here and can't move behind a condition.
 */
const BarButton = ({ name, onPress, children }: BarButtonProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={name}
    hitSlop={8}
    onPress={onPress}
    style={useStyles().button}
  >
    {children}
  </Pressable>
);

/**
 * `space` takes up the free width and so pushes the edit and menu buttons to the right. A 16 wide
 * icon with 11 of padding on both sides makes 38, which `minWidth` raises to 40; with a height of
 * 40 and a radius of 20 that is a circle.
 */
const useStyles = themedStyles((c, shadows) => ({
  bar: { ...Column, flexDirection: 'row', gap: 10, paddingVertical: 8 },
  space: { flex: 1 },
  button: {
    minWidth: 40,
    height: 40,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    paddingHorizontal: 11,
    borderRadius: 20,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  label: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.ink },
}));
