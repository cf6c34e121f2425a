import { type Href, router } from 'expo-router';
import { type ReactNode } from 'react';
import { Pressable, View } from 'react-native';

import { type FamilyInfo } from '@/family/info/use-family-info';
import { memberInitial, memberName } from '@/family/info/member-name';
import { keptName } from '@/family/merge/merge-sides';
import { toDecide } from '@/family/info/who-may';
import { IconChevronRight, IconMergeArrows } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { RowGroup } from '@/ui/rows/group-card';

/** What waits for the user: invitations, people who want to join, a family that wants to merge. */
export function TodoCard({ info }: { info: FamilyInfo }) {
  const { settingsPage: t, familyPage } = useStrings();
  const s = useStyles();
  const c = useColors();
  const { waiting, incomingMerge: merge } = toDecide(info);
  // The order here is the order on screen. Spreading family_name takes its first code point, so an
  // emoji made of two UTF-16 units isn't cut in half, and an empty name gives a question mark. An
  // invitation without an inviter or a member count passes an empty string and 0 to the text.
  const rows: TodoRowProps[] = [
    ...info.invites.map(({ family_name, inviter, members }) => ({
      mark: ([...family_name][0] ?? '?').toUpperCase(),
      title: familyPage.incomingInviteTitle(family_name),
      sub: familyPage.incomingInviteSub(inviter ?? '', members ?? 0),
      to: '/family',
    })),
    ...waiting.map((member) => ({
      mark: memberInitial(member),
      title: t.todoPendingTitle(member.relation || memberName(member)),
      sub: t.todoPendingSub(member.relation),
      pill: t.goConfirm,
      to: `/member/${member.id}`,
    })),
  ];
  if (merge) {
    rows.push({
      mark: <IconMergeArrows size={18} color={c.tintInk} />,
      title: familyPage.mergeIncomingTitle(merge.theirs.name),
      sub: familyPage.mergeKeepLine(keptName(merge)),
      to: '/family',
    });
  }
  // Leaves out the heading and the section's bottom margin too. The hooks have to stay above this
  // return, since React needs the same hooks in each render.
  if (rows.length === 0) return null;
  return (
    <View style={s.section}>
      <View style={s.head}>
        <Text accessibilityRole="header" style={s.label}>
          {t.todoSection}
        </Text>
        <Text style={s.count}>{rows.length}</Text>
      </View>
      <RowGroup>
        {rows.map((row, at) => (
          <TodoRow key={at} {...row} />
        ))}
      </RowGroup>
    </View>
  );
}

interface TodoRowProps {
  /**
   * A string is drawn as a letter in a dashed circle; anything else is drawn as it is on a tinted
   * circle without a border.
   */
  mark: ReactNode;
  title: string;
  sub: string;
  /**
   * Takes the place of the chevron. It is only a label: the press belongs to the whole row.
   */
  pill?: string;
  to: string;
}

function TodoRow({ mark, title, sub, pill, to }: TodoRowProps) {
  const s = useStyles();
  const { chevron } = useColors();
  return (
    <Pressable accessibilityRole="button" onPress={() => router.push(to as Href)} style={s.row}>
      <View style={[s.mark, typeof mark !== 'string' && s.icon]}>
        {typeof mark === 'string' ? <Text style={s.letter}>{mark}</Text> : mark}
      </View>
      <View style={s.texts}>
        <Text style={s.title}>{title}</Text>
        <Text style={s.sub}>{sub}</Text>
      </View>
      {pill ? <Text style={s.pill}>{pill}</Text> : <IconChevronRight size={16} color={chevron} />}
    </Pressable>
  );
}

/**
 * In a row, icon comes after mark in the style list and so overrides its border. The count and the
 * pill need overflow: 'hidden' because iOS doesn't round the background of a Text without it.
 */
const useStyles = themedStyles((c) => ({
  section: { marginBottom: 16 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 8, marginBottom: 8 },
  label: {
    fontFamily: Font.semibold,
    fontSize: 12,
    lineHeight: 18,
    letterSpacing: 0.8,
    color: c.accentText,
  },
  count: {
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
  row: {
    minHeight: 62,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 15,
    paddingVertical: 10,
  },
  mark: {
    width: 36,
    height: 36,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 18,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: c.accent,
  },
  icon: { borderWidth: 0, backgroundColor: c.tint },
  letter: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.accentText },
  texts: { flex: 1, gap: 2 },
  title: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink },
  sub: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  pill: {
    paddingHorizontal: 13,
    paddingVertical: 6,
    borderRadius: Radius.pill,
    overflow: 'hidden',
    fontFamily: Font.semibold,
    fontSize: 12,
    lineHeight: 17,
    backgroundColor: c.accent,
    color: c.onAccent,
  },
}));
