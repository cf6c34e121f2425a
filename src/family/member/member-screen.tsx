/*
 * Shows one family member in a sheet and lets the viewer change only what the computed rights
 * allow. A picked relation is held as a draft and goes out with the main button, either together
 * with an approval or by itself, while permission switches and management rows act at once. The
 * sheet and the prompt for a custom relation take turns, steered by one state. Member, rights and
 * button are derived anew on each render, so they follow the family info as it changes.
 */
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { ActivityIndicator, View } from 'react-native';

import { useMyAccess } from '@/api/access';
import { type FamilyMember, type MemberPerm } from '@/api/wire/family';
import { Limits } from '@/constants/limits';
import { unbroken } from '@/lib/unbroken';
import { useAction } from '@/lib/use-action';
import { RowGroup } from '@/ui/rows/group-card';
import { SettingRow } from '@/ui/rows/setting-row';
import { Avatar } from '@/ui/avatar';
import { BottomSheet, type SheetAction } from '@/ui/bottom-sheet';
import { PromptModal } from '@/ui/prompt-modal';
import { Switch } from '@/ui/switch';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { usePageSheet } from '@/ui/use-page-sheet';
import { useStrings, useUiLang } from '@/ui/use-strings';

import { memberInitial, memberName } from '../info/member-name';
import { useFamilyInfo } from '../info/use-family-info';
import { roleTitle } from '../info/who-may';
import { joinedMonth, memberRights, PERMS } from './member-rules';
import { RelationChip, RelationChips } from './relation-chips';
import { useMemberActions } from './use-member-actions';

/** One member of the family: who they are to the children and what they may do. */
export function MemberScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const { familyPage: t, common } = useStrings();
  const s = useStyles();
  const c = useColors();
  const info = useFamilyInfo();
  const { isManager } = useMyAccess();
  const { frame, close } = usePageSheet();
  // Null both while the family is still loading and when the id isn't in it; `content` tells the
  // two apart.
  const member = info.view?.members.find((one) => one.id === id) ?? null;
  const actions = useMemberActions(info, member, close);
  // Null means that nothing has been picked, so the member's own relation counts.
  const [draft, setDraft] = useState<string | null>(null);
  /**
   * The prompt takes the sheet's place. When it is `due`, it opens as soon as the sheet has closed.
   */
  const [prompt, setPrompt] = useState<'closed' | 'due' | 'open'>('closed');

  // Null until both the member and the viewer are known. For example, a manager who isn't the
  // owner, looking at a plain member who has joined, may set permissions and remove them, but gets
  // no rows for promotion or transfer.
  const rights = member && info.me ? memberRights(member, { me: info.me, isManager }) : null;
  // The draft comes before the stored relation, so the chips show a pick before it has been sent.
  const relation = draft ?? member?.relation ?? '';
  // Tells the prompt whether to start with the current text. A preset leaves the prompt empty,
  // because it was picked from the chips and not typed.
  const isCustom = !!relation && !t.relationPresets.includes(relation);

  /**
   * Forgets the relation that was just sent. If the user has picked another one meanwhile, that one
   * stays.
   */
  const endDraft = () => setDraft((now) => (now === draft ? null : now));
  // The draft goes along with the approval and may be null if no relation was picked. It is
  // dropped only after a success, so a failed approval keeps the choice for another try.
  const approve = useAction(async () => {
    if (await actions.approve(draft)) endDraft();
  });
  // Unlike after an approval, the draft is dropped whatever the action returns, and the chips go
  // back to the member's relation as the family info has it.
  const saveRelation = useAction(async () => {
    if (draft !== null) await actions.saveRelation(draft);
    endDraft();
  });

  // With "Aunt" stored, picking "Uncle" makes this true and picking "Aunt" again makes it false.
  // It stays false for somebody who is being approved, since the approval already carries the
  // draft.
  const isChanged = !!rights && !rights.isApproving && draft !== null && draft !== member?.relation;
  // The order matters: an approval comes before a changed relation, and with neither the button
  // just leads back.
  const action = (): SheetAction => {
    if (rights?.isApproving) {
      return { label: t.approveBtn, icon: 'check', busy: approve.busy, onPress: approve.run };
    }
    if (isChanged) {
      const { busy, run } = saveRelation;
      return { label: t.confirmRelationBtn, icon: 'check', busy, onPress: run };
    }
    return { label: common.back, icon: 'back', onPress: close };
  };
  // Built once for two places, the approval box and the relation section. Asking for a custom
  // relation only makes the prompt due, and the sheet has to close first.
  const chips = (
    <RelationChips value={relation} onPick={setDraft} onCustom={() => setPrompt('due')} />
  );
  // A missing view or viewer means that loading isn't over, so it is checked first. Otherwise a
  // member would be reported as gone before the list is there.
  const content = () => {
    if (!info.view || !info.me) return <ActivityIndicator color={c.accent} style={s.waiting} />;
    if (!member || !rights) return <Text style={[s.hint, s.waiting]}>{t.memberGone}</Text>;
    return (
      <>
        <MemberHead member={member} />
        {rights.isApproving ? (
          <View style={s.applying}>
            <Text style={s.applyingTitle}>{t.pendingApplyTitle}</Text>
            {chips}
          </View>
        ) : (
          <>
            <Text accessibilityRole="header" style={s.section}>
              {t.relationSection}
            </Text>
            <Text style={s.hint}>
              {unbroken(rights.canSetRelation ? t.relationHint : t.relationLockedHint)}
            </Text>
            {rights.canSetRelation ? (
              chips
            ) : (
              <View style={s.locked}>
                <RelationChip label={member.relation || '—'} selected />
              </View>
            )}
          </>
        )}
        {rights.canSetPerms && (
          <PermSwitches member={member} onChange={(perm, on) => void actions.savePerm(perm, on)} />
        )}
        {rights.canRemove && (
          <>
            <RowGroup style={s.manage}>
              {rights.canRaise && (
                <SettingRow
                  title={member.role === 'admin' ? t.demoteRow : t.promoteRow}
                  onPress={() => void actions.setAdmin(member.role !== 'admin')}
                />
              )}
              {rights.canRaise && (
                <SettingRow title={t.transferRow} onPress={() => void actions.transfer()} />
              )}
              <SettingRow
                title={t.removeRow}
                titleColor={c.danger}
                chevron={false}
                onPress={() => void actions.remove()}
              />
            </RowGroup>
            <Text style={s.foot}>{t.removeFootnote}</Text>
          </>
        )}
      </>
    );
  };

  // The way to the prompt and back: `due` hides the sheet, its `onClosed` then sets `open`, and
  // cancelling or submitting sets `closed`, which shows the sheet again. The frame's own
  // `onClosed` is skipped on that way, so that switching to the prompt doesn't count as leaving
  // the page. While a change is unsaved, the second button drops the draft and the sheet stays.
  return (
    <>
      <BottomSheet
        {...frame}
        visible={frame.visible && prompt === 'closed'}
        onClosed={() => (prompt === 'due' ? setPrompt('open') : frame.onClosed())}
        scroll
        action={action()}
        dismiss={
          isChanged ? { label: common.cancel, icon: 'close', onPress: () => setDraft(null) } : null
        }
      >
        {content()}
      </BottomSheet>
      <PromptModal
        visible={prompt === 'open'}
        title={t.relationSection}
        placeholder={t.customPh}
        initialValue={isCustom ? relation : ''}
        maxLength={Limits.relation}
        onCancel={() => setPrompt('closed')}
        onSubmit={(text) => {
          setPrompt('closed');
          // Blank input leaves an earlier draft as it was, and "  Aunt " becomes "Aunt". The text
          // is only a draft here and still has to be confirmed in the sheet.
          if (text.trim()) setDraft(text.trim());
        }}
      />
    </>
  );
}

/**
 * The avatar gets the full name if there is a photo and only the initial if there is none. An
 * empty role leaves out the tag, and a missing date leaves out the line below.
 */
function MemberHead({ member }: { member: FamilyMember }) {
  const strings = useStrings();
  const { familyPage: t } = strings;
  const s = useStyles();
  const lang = useUiLang();
  const role = roleTitle(member, strings);
  // Both are functions that put the month into a sentence: one for the application, one for the
  // joining.
  const since = member.membership_status === 'pending' ? t.appliedAt : t.joinedAt;
  return (
    <View style={s.head}>
      <Avatar
        name={member.avatar_url ? memberName(member) : memberInitial(member)}
        photo={member.avatar_url}
        size={52}
      />
      <View style={s.texts}>
        <View style={s.nameRow}>
          <Text accessibilityRole="header" numberOfLines={1} style={s.name}>
            {memberName(member)}
          </Text>
          {!!role && <Text style={s.tag}>{role}</Text>}
        </View>
        {!!member.joined_at && (
          <Text style={s.since}>{since(joinedMonth(member.joined_at, lang))}</Text>
        )}
      </View>
    </View>
  );
}

interface PermSwitchesProps {
  member: FamilyMember;
  onChange: (perm: MemberPerm, on: boolean) => void;
}

/**
 * Holds no state: the switches show the member's permissions as passed in, and each change goes up
 * through `onChange`.
 */
function PermSwitches({ member, onChange }: PermSwitchesProps) {
  const { familyPage: t } = useStrings();
  const s = useStyles();
  const { perms } = member;
  // The record type makes the compiler ask for a label as soon as another permission is added to
  // the union.
  const labels: Record<MemberPerm, string> = {
    log: t.permLog,
    inventory: t.permInventory,
    plan: t.permPlan,
    invite: t.permInvite,
  };
  const planSub = perms.log ? t.permPlanSub : t.permPlanNeedsLog;
  return (
    <>
      <Text accessibilityRole="header" style={s.section}>
        {t.permSection}
      </Text>
      {member.membership_status === 'pending' && <Text style={s.hint}>{t.permsAfterApprove}</Text>}
      <RowGroup>
        {PERMS.map((perm) => {
          // Planning depends on logging, the same rule that `withPerm` keeps. Without `log`, the
          // plan row is dimmed, its switch is disabled and its subtitle names the reason; the
          // other rows stay usable.
          const isOff = perm === 'plan' && !perms.log;
          return (
            <View key={perm} style={isOff && s.off}>
              <SettingRow
                title={labels[perm]}
                sub={perm === 'plan' ? planSub : null}
                right={
                  <Switch
                    accessibilityLabel={labels[perm]}
                    disabled={isOff}
                    value={perms[perm]}
                    onValueChange={(on) => onChange(perm, on)}
                  />
                }
              />
            </View>
          );
        })}
      </RowGroup>
    </>
  );
}

/**
 * In the name row only the name may shrink, so a long one is cut off and the role tag stays whole.
 * The tag hides its overflow so that its background follows the round corners.
 */
const useStyles = themedStyles((c) => ({
  waiting: { marginVertical: 48, textAlign: 'center' },
  head: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  texts: { flex: 1, gap: 3 },
  nameRow: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  name: { flexShrink: 1, fontFamily: Font.bold, fontSize: 20, lineHeight: 28, color: c.ink },
  tag: {
    flexShrink: 0,
    paddingHorizontal: 9,
    paddingVertical: 2,
    borderRadius: Radius.pill,
    overflow: 'hidden',
    fontFamily: Font.medium,
    fontSize: 11,
    lineHeight: 16,
    backgroundColor: c.tint,
    color: c.tintInk,
  },
  since: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink3 },
  section: {
    marginTop: 24,
    marginBottom: 6,
    fontFamily: Font.semibold,
    fontSize: 12,
    lineHeight: 18,
    letterSpacing: 0.8,
    color: c.inkMid,
  },
  hint: {
    marginBottom: 10,
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 19,
    color: c.ink3,
  },
  locked: { flexDirection: 'row' },
  applying: {
    gap: 12,
    marginTop: 20,
    padding: 16,
    borderRadius: Radius.card,
    borderWidth: 1,
    borderColor: c.accent,
    backgroundColor: c.tint,
  },
  applyingTitle: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.tintInk },
  manage: { marginTop: 24 },
  off: { opacity: 0.45 },
  foot: { marginTop: 8, fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
}));
