/*
 * Shows the family page and decides what lies on top of it. `useFamilyInfo` supplies the data,
 * `familyRights` derives from it what the user may do, and `useFamilyActions` carries out the
 * changes. `over` names the one sheet or prompt that is open, while the sheet for inviting others
 * has its own state, with the view and child's name it needs. A followed invitation link starts as
 * `invited` and waits until enough is loaded to judge it. The running change of family is shared
 * with the cards, whose buttons it disables.
 */
import { router, useLocalSearchParams, useNavigation } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { ActivityIndicator, View } from 'react-native';

import { useMyAccess } from '@/api/access';
import { fetchMe } from '@/api/session';
import { Limits } from '@/constants/limits';
import { useAction } from '@/lib/use-action';
import { useHandler } from '@/lib/use-handler';
import { listChildren } from '@/store/children';
import { BottomSheet } from '@/ui/bottom-sheet';
import { PromptModal } from '@/ui/prompt-modal';
import { isAsking } from '@/ui/questions';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { usePageSheet } from '@/ui/use-page-sheet';
import { useStrings } from '@/ui/use-strings';

import { useFamilyInfo } from '../info/use-family-info';
import { familyRights, roleTitle } from '../info/who-may';
import { joinedBy, noteJoinedBy } from '../invite/joined-by';
import { InviteSheet, type InviteView } from '../invite/invite-sheet';
import { MergeIncomingCard } from '../merge/merge-incoming-card';
import { MergeSheet } from '../merge/merge-sheet';
import { FamilySwitcherSheet } from '../switch/family-switcher-sheet';
import { JoinFamilySheet } from '../switch/join-family-sheet';
import { AnswerCard } from './answer-card';
import { useRunningChange } from './change-family';
import { FamilyIdentityCard } from './identity-card';
import { MemberRow } from './member-row';
import { SettingsCard } from './settings-card';
import { useFamilyActions } from './use-family-actions';

/**
 * One value at a time, so two of these can't be open together. `invited` and `join` lead to the
 * same sheet: `invited` comes from a link and has to wait, `join` comes from the list of families
 * and opens at once.
 */
type Over = 'rename' | 'merge' | 'switcher' | 'invited' | 'join' | 'create';

/** The family: its members, who wants to come in, and the ways into other families. */
export function FamilyScreen() {
  const strings = useStrings();
  const { familyPage: t, settingsPage } = strings;
  const s = useStyles();
  const { accent } = useColors();
  const info = useFamilyInfo();
  const { view, family, me } = info;
  const rights = familyRights(info, useMyAccess());
  const { frame, closeTo } = usePageSheet();
  /** The code of an invitation, if the user has followed its link to this page. */
  const { code } = useLocalSearchParams<{ code?: string }>();
  const [over, setOver] = useState<Over | null>(code ? 'invited' : null);
  /**
   * The code with which this phone has joined its family; `undefined` until it is loaded. It isn't
   * loaded again, since joining another family here leads to another page.
   */
  const [joinedWith, setJoinedWith] = useState<string | null>();
  // `void` drops the promise, since an effect may return only a cleanup function or nothing.
  useEffect(() => void joinedBy().then(setJoinedWith), []);
  // Users are not invited to their own family. So the sheet waits until the service has answered
  // which family that is, or could not be reached.
  if (over === 'invited' && [family?.invite_code, joinedWith].includes(code)) setOver(null);
  // From now on, this link opens the shelf.
  const isOwnCode = !!code && family?.invite_code === code;
  // The effect depends on the result of the comparison and not on `family`, so a reload that
  // leaves the code alone doesn't note it again.
  useEffect(() => {
    if (isOwnCode) void noteJoinedBy(code);
  }, [isOwnCode, code]);
  // Here `null` and `undefined` differ. With `joinedWith` still `undefined`, the sheet stays
  // closed. With `null`, the stored code is loaded and there is none, so the sheet opens as soon
  // as the family is known, or fetching has ended without one.
  const isInvited = over === 'invited' && joinedWith !== undefined && (!!family || !info.fetching);
  const [invite, setInvite] = useState<{ view: InviteView; kid: string | null } | null>(null);
  // What to open once the list of families is gone; `null` if it was simply closed. It is a ref
  // because nothing on the screen depends on it until `onClosed` reads it.
  const afterSwitcher = useRef<Over | null>(null);
  const running = useRunningChange();
  const actions = useFamilyActions(info, { toRelation: () => closeTo('/join-family') });
  const close = () => setOver(null);

  const navigation = useNavigation();
  // True only if nothing covers the page: the route has the focus, the page's own sheet is
  // visible, no other sheet or prompt is open and no question is being asked.
  const isInFront = useHandler(
    () => navigation.isFocused() && frame.visible && over === null && !isAsking(),
  );
  // Only the first child is named in the invitation. If the list is empty or can't be read, `kid`
  // is undefined and the invitation opens without a name. The checks before `setInvite` must stay
  // behind the awaits, because the user can move on during them.
  const openInvite = useAction(async (live, shown: InviteView) => {
    const [kid] = await listChildren().catch(() => []);
    // The known code is shown at once. Another phone may have made it invalid by removing a member,
    // so the family is loaded again as well.
    if (family?.invite_code) void info.reload();
    // Users who have only just been allowed to invite, or who have removed a member, have no code
    // yet.
    else await fetchMe();
    // A user who has opened something else meanwhile must not be interrupted by the invitation.
    if (live() && isInFront()) setInvite({ view: shown, kid: kid?.name ?? null });
  });
  // The sheet can't stay open without a code. That happens when a member is removed, which empties
  // the code on this phone. Setting state while rendering ends here, as `invite` is null the next
  // time.
  if (invite && !family?.invite_code) setInvite(null);
  const mergeAnswer = useAction(() => actions.acceptMerge());
  // This `code` is the one handed over by the sheet, not the one from the link. The sheet closes
  // only if the phone has joined; otherwise it stays open with what was entered.
  const join = async (code: string) => {
    if (await actions.join(code)) close();
  };
  /** Closes the list of families. The next sheet opens when it is gone. */
  const leadTo = (next: Over) => {
    afterSwitcher.current = next;
    close();
  };

  // People who wait to come in take precedence over the hint for plain members. A manager with
  // nobody waiting sees no hint.
  const waitingHint = () => {
    if (rights.waiting.length > 0) {
      return <Text style={[s.hint, s.lit]}>{t.pendingWaiting(rights.waiting.length)}</Text>;
    }
    return info.iAmManager ? null : <Text style={s.hint}>{settingsPage.memberHint}</Text>;
  };

  // The spinner shows during the first load, and while there is nothing to show but a fetch is
  // running. The offline text appears only when fetching has ended without a family. Once a `view`
  // exists, a mere refetch leaves the page as it is.
  const content = () => {
    if (info.loading || (!view && info.fetching)) {
      return <ActivityIndicator color={accent} style={s.waiting} />;
    }
    if (!view) return <Text style={[s.hint, s.waiting]}>{settingsPage.inviteOffline}</Text>;
    // The title of the user's role comes first, then their relation to the children, then a
    // general word for a member. `||` also passes over empty strings.
    const role = (me && roleTitle(me, strings)) || me?.relation || t.identityMember;
    return (
      <>
        <FamilyIdentityCard
          name={view.name}
          sub={t.identityLine(role, info.activeMembers.length)}
          familyCount={info.families.length}
          busy={running !== null}
          onPress={() => setOver('switcher')}
          onRename={info.iAmManager ? () => setOver('rename') : undefined}
        />
        {info.invites.map((one) => (
          <AnswerCard
            key={one.id}
            title={t.incomingInviteTitle(one.family_name)}
            lines={[t.incomingInviteSub(one.inviter ?? '', one.members ?? 0)]}
            warning={rights.atLimit ? t.incomingInviteFull(info.maxFamilies) : null}
            yes={t.inviteAccept}
            no={t.inviteDecline}
            busy={running !== null}
            onYes={() => void actions.accept(one, rights.atLimit)}
            onNo={() => void actions.decline(one)}
          />
        ))}
        {rights.incomingMerge && (
          <MergeIncomingCard
            merge={rights.incomingMerge}
            busy={mergeAnswer.busy || running !== null}
            onAccept={mergeAnswer.run}
            onDecline={() => void actions.declineMerge()}
          />
        )}
        <View style={s.head}>
          <Text accessibilityRole="header" style={s.section}>
            {t.memberCount(info.activeMembers.length)}
          </Text>
          {waitingHint()}
        </View>
        <MemberRow
          waiting={rights.waiting}
          shown={rights.shown}
          userId={info.userId}
          isManager={info.iAmManager}
          canInvite={rights.canInvite}
          onQr={family ? () => openInvite.run('qr') : undefined}
          onOpen={(id) => router.push({ pathname: '/member/[id]', params: { id } })}
        />
        <Text accessibilityRole="header" style={[s.section, s.apart]}>
          {t.familySettingsSection}
        </Text>
        <SettingsCard
          family={family}
          isManager={info.iAmManager}
          isOwner={rights.isOwner}
          canStartMerge={rights.canStartMerge}
          outgoingMerge={rights.outgoingMerge}
          onApproval={(on) => void actions.setApproval(on)}
          onMerge={() => setOver('merge')}
          onCancelMerge={() => void actions.cancelMerge()}
          onLeave={() => void actions.leave()}
        />
      </>
    );
  };

  return (
    <>
      <BottomSheet
        {...frame}
        closeX
        scroll
        action={
          rights.canInvite && family && !info.loading
            ? {
                label: t.inviteBtn,
                icon: 'plus',
                busy: openInvite.busy,
                // The QR button in the row of members runs the same action with another view, so
                // `busy` shows here for both.
                onPress: () => openInvite.run('main'),
              }
            : null
        }
      >
        {content()}
      </BottomSheet>
      <InviteSheet
        visible={invite !== null}
        onClose={() => {
          setInvite(null);
          // Whoever was invited may have asked to come in while the invitation was on the screen.
          void info.reload();
        }}
        family={family}
        inviterName={me?.relation || me?.display_name || ''}
        kidName={invite?.kid ?? null}
        initialView={invite?.view}
      />
      <PromptModal
        visible={over === 'rename'}
        title={t.renameTitle}
        placeholder={t.renamePh}
        initialValue={view?.name}
        maxLength={Limits.familyName}
        onCancel={close}
        onSubmit={(name, before) => {
          // The prompt closes before the service has answered, so a failed renaming doesn't bring
          // it back.
          close();
          void actions.rename(name, before);
        }}
      />
      <MergeSheet
        visible={over === 'merge'}
        onClose={close}
        familyName={family?.name ?? ''}
        onSubmitted={close}
        reload={info.reload}
      />
      <FamilySwitcherSheet
        visible={over === 'switcher'}
        onClose={close}
        onClosed={() => {
          // If the user taps "create", the ref holds `create` while the list closes; then `over`
          // becomes `create` and the ref is emptied. Without emptying it, the next plain closing
          // of the list would open that prompt again.
          setOver(afterSwitcher.current);
          afterSwitcher.current = null;
        }}
        families={info.families}
        maxFamilies={info.maxFamilies}
        onSwitch={(to) => {
          close();
          void actions.switchTo(to);
        }}
        onCreate={() => leadTo('create')}
        onJoin={() => leadTo('join')}
      />
      <JoinFamilySheet
        visible={over === 'join' || isInvited}
        busy={running === 'join'}
        invite={code}
        onClose={close}
        onSubmit={(typed) => void join(typed)}
      />
      <PromptModal
        visible={over === 'create'}
        title={t.createFamilyPrompt}
        placeholder={t.createFamilyPh}
        maxLength={Limits.familyName}
        onCancel={close}
        onSubmit={(name) => {
          close();
          void actions.create(name);
        }}
      />
    </>
  );
}

/**
 * `lit` is laid over `hint` and changes only weight and colour; size and alignment still come from
 * `hint`.
 */
const useStyles = themedStyles((c) => ({
  waiting: { marginVertical: 48, textAlign: 'center' },
  head: {
    flexDirection: 'row',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    gap: 12,
    marginTop: 22,
    marginBottom: 10,
  },
  section: {
    fontFamily: Font.semibold,
    fontSize: 12,
    lineHeight: 18,
    letterSpacing: 0.8,
    color: c.inkMid,
  },
  apart: { marginTop: 22, marginBottom: 10 },
  hint: {
    flexShrink: 1,
    textAlign: 'right',
    fontFamily: Font.regular,
    fontSize: 12,
    lineHeight: 17,
    color: c.ink3,
  },
  lit: { fontFamily: Font.semibold, color: c.accentText },
}));
