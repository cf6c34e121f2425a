/*
 * Lists the user's families to switch between and offers to create or join another. The sheet
 * changes nothing itself: each tap goes to a callback, and the caller decides when to close it.
 * The number of families shapes it at both ends: a single one leaves out the list, and reaching
 * the limit blocks both ways to a further one.
 */
import { Pressable, View } from 'react-native';

import { type FamilyMembership } from '@/api/wire/family';
import { asChosen } from '@/platform/as-chosen';
import { RowGroup } from '@/ui/rows/group-card';
import { SettingRow } from '@/ui/rows/setting-row';
import { BottomSheet } from '@/ui/bottom-sheet';
import { IconCheck, IconPlus, IconScan } from '@/ui/icons';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { roleTitle } from '../info/who-may';
import { LetterTile } from './letter-tile';

/**
 * Of six children, the first four are shown, with no sign of the other two.
 */
const CHILDREN_SHOWN = 4;

interface FamilySwitcherSheetProps {
  visible: boolean;
  onClose: () => void;
  /** Called when the sheet is gone, so that the next one can open. */
  onClosed: () => void;
  families: FamilyMembership[];
  maxFamilies: number;
  onSwitch: (family: FamilyMembership) => void;
  onCreate: () => void;
  onJoin: () => void;
}

/** The user's families, and two ways to another one. */
export function FamilySwitcherSheet(props: FamilySwitcherSheetProps) {
  const { visible, onClose, onClosed, families, maxFamilies, onSwitch, onCreate, onJoin } = props;
  const { familyPage: t, common } = useStrings();
  const s = useStyles();
  const c = useColors();
  // Also true above the limit, for example with 4 families where 3 are allowed. Both rows are then
  // disabled and dimmed together, and the text at the foot is told as well.
  const isFull = families.length >= maxFamilies;
  // With one family there is nothing to switch to, so the title speaks of adding one instead.
  const hasSeveral = families.length > 1;
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      onClosed={onClosed}
      scroll
      action={{ label: common.back, icon: 'back', onPress: onClose }}
    >
      <View style={s.head}>
        <SheetTitle style={s.title}>{hasSeveral ? t.switcherTitle : t.addSheetTitle}</SheetTitle>
        <Text style={s.count}>{`${families.length} / ${maxFamilies}`}</Text>
      </View>
      {hasSeveral && (
        <RowGroup style={s.card}>
          {families.map((family) => (
            <FamilyRow key={family.family_id} family={family} onPress={() => onSwitch(family)} />
          ))}
        </RowGroup>
      )}
      <RowGroup style={isFull && s.dim}>
        <SettingRow
          left={<IconPlus size={18} color={c.ink3} />}
          title={t.createFamilyRow}
          disabled={isFull}
          onPress={onCreate}
        />
        <SettingRow
          left={<IconScan size={18} color={c.ink3} />}
          title={t.joinFamilyRow}
          disabled={isFull}
          onPress={onJoin}
        />
      </RowGroup>
      <Text style={s.foot}>{t.switcherFoot(maxFamilies, isFull)}</Text>
    </BottomSheet>
  );
}

/**
 * One family of the list. The current one can't be pressed and has a check mark where the others
 * have the label for switching, so onPress is never called for the family the user is already in.
 */
function FamilyRow({ family, onPress }: { family: FamilyMembership; onPress: () => void }) {
  const strings = useStrings();
  const { familyPage: t } = strings;
  const s = useStyles();
  const c = useColors();
  // The filter drops a missing relation, the empty title of a plain member and the false of a
  // membership that isn't pending. An aunt who is an admin gets two facts with a dot between them,
  // a plain member without a relation only the dash.
  const facts = [
    family.relation,
    roleTitle(family, strings),
    family.membership_status === 'pending' && t.switcherPending,
  ].filter(Boolean);
  // A child is shown by the first character of the name. Spreading the string splits it by code
  // points, so a character outside the basic plane isn't cut in half, and an empty name gives a
  // question mark. The index is the key because two children may have the same name. Screen
  // readers skip these letters.
  return (
    <Pressable
      accessibilityRole="button"
      {...asChosen(family.is_current)}
      disabled={family.is_current}
      onPress={onPress}
      style={s.row}
    >
      <LetterTile name={family.name} size={38} lit={family.is_current} />
      <View style={s.texts}>
        <Text numberOfLines={1} style={s.name}>
          {family.name}
        </Text>
        <View style={s.facts}>
          <Text numberOfLines={1} style={s.fact}>
            {facts.join(' · ') || '—'}
          </Text>
          {family.children.slice(0, CHILDREN_SHOWN).map((child, at) => (
            <Text key={at} aria-hidden style={s.child}>
              {[...child][0] ?? '?'}
            </Text>
          ))}
        </View>
      </View>
      {family.is_current ? (
        <IconCheck size={18} color={c.accent} strokeWidth={2.4} />
      ) : (
        <Text style={s.switch}>{t.switchBtn}</Text>
      )}
    </Pressable>
  );
}

/**
 * In a narrow row the text of the facts shrinks and the children's circles keep their 18 points.
 * Their line height equals their height, which centres the letter.
 */
const useStyles = themedStyles((c) => ({
  head: { flexDirection: 'row', alignItems: 'baseline', gap: 10, marginBottom: 14 },
  title: { flex: 1 },
  count: {
    fontFamily: Font.medium,
    fontSize: 14,
    lineHeight: 20,
    fontVariant: ['tabular-nums'],
    color: c.ink3,
  },
  card: { marginBottom: 14 },
  dim: { opacity: 0.45 },
  foot: {
    marginTop: 14,
    textAlign: 'center',
    fontFamily: Font.regular,
    fontSize: 12,
    lineHeight: 18,
    color: c.ink3,
  },
  row: {
    minHeight: 64,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 15,
    paddingVertical: 10,
  },
  texts: { flex: 1, gap: 3 },
  name: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  facts: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  fact: { flexShrink: 1, fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  child: {
    width: 18,
    height: 18,
    borderRadius: 9,
    overflow: 'hidden',
    textAlign: 'center',
    fontFamily: Font.medium,
    fontSize: 10,
    lineHeight: 18,
    backgroundColor: c.chip,
    color: c.inkMid,
  },
  switch: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.accentText },
}));
