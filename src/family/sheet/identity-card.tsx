/*
 * Shows the name of the family with a line about the user, and beside it a pill that opens the
 * list of families. The parent decides everything through props: whether the name can be changed,
 * how many families there are and whether a change is under way. The pill adapts to the count, and
 * is disabled with a spinner while the phone is changing families.
 */
import { ActivityIndicator, Pressable, View } from 'react-native';

import { IconPencil, IconPlus, IconSwitch } from '@/ui/icons';
import { MaybeButton } from '@/ui/maybe-button';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

interface FamilyIdentityCardProps {
  name: string;
  sub: string;
  /**
   * Includes the family shown here, so 1 means that there are no others.
   */
  familyCount: number;
  /** The phone is on its way to another family. */
  busy: boolean;
  /** Opens the list of the user's families. */
  onPress: () => void;
  /**
   * Left out for users who may not rename the family; then the pencil is missing too.
   */
  onRename?: () => void;
}

/** Which family this is, and the way to the others. */
export function FamilyIdentityCard(props: FamilyIdentityCardProps) {
  const { name, sub, familyCount, busy, onPress, onRename } = props;
  const { familyPage: t } = useStrings();
  const s = useStyles();
  const c = useColors();
  // With a count of 1, the pill shows a plus and offers to add a family. With 3, it shows the
  // switch icon, the label for switching and a badge reading 3. The spinner replaces only the
  // icon, so the label stays readable.
  const hasOthers = familyCount > 1;
  const label = hasOthers ? t.switchBtn : t.addPill;
  return (
    <View style={s.card}>
      <View style={s.texts}>
        <MaybeButton accessibilityHint={t.renameTitle} onPress={onRename} style={s.nameRow}>
          <Text accessibilityRole="header" numberOfLines={2} style={s.name}>
            {name}
          </Text>
          {onRename && <IconPencil size={15} color={c.ink3} />}
        </MaybeButton>
        <Text numberOfLines={2} style={s.sub}>
          {sub}
        </Text>
      </View>
      <Pressable
        accessibilityRole="button"
        aria-busy={busy}
        disabled={busy}
        hitSlop={8}
        onPress={onPress}
        style={s.pill}
      >
        {busy ? (
          <ActivityIndicator size={15} color={c.tintInk} />
        ) : hasOthers ? (
          <IconSwitch size={15} color={c.tintInk} />
        ) : (
          <IconPlus size={15} color={c.tintInk} />
        )}
        <Text style={s.pillLabel}>{label}</Text>
        {hasOthers && <Text style={s.badge}>{familyCount}</Text>}
      </Pressable>
    </View>
  );
}

/**
 * The badge's radius of 9 is half its line height of 18, which makes the ends round, and a single
 * digit fits the minimum width of 18. `overflow: 'hidden'` clips the background of the text to
 * that shape. `flexShrink` on the name lets a long one wrap instead of pushing the pencil out.
 */
const useStyles = themedStyles((c, shadows) => ({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 16,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  texts: { flex: 1, gap: 3 },
  nameRow: { flexDirection: 'row', alignItems: 'center', gap: 7 },
  name: { flexShrink: 1, fontFamily: Font.bold, fontSize: 19, lineHeight: 27, color: c.ink },
  sub: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink3 },
  pill: {
    minHeight: 38,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 13,
    borderRadius: Radius.pill,
    backgroundColor: c.tint,
  },
  pillLabel: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.tintInk },
  badge: {
    minWidth: 18,
    paddingHorizontal: 5,
    borderRadius: 9,
    overflow: 'hidden',
    textAlign: 'center',
    fontFamily: Font.semibold,
    fontSize: 11,
    lineHeight: 18,
    backgroundColor: c.accent,
    color: c.onAccent,
  },
}));
