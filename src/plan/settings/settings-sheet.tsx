/*
 * Shows the plan's settings as one bottom sheet whose pages replace each other. `usePages` builds
 * a description of each page, and `SettingsSheet` draws the one that `settings.view` names. Simple
 * settings are stored as they change, so their button just leads back to the first page. Followed
 * lists go through a draft instead: the list page edits it, the panel over that page shows it, and
 * the panel's button saves it.
 */
import { type ReactNode } from 'react';
import { View } from 'react-native';

import { type AccessRecord } from '@/api/access';
import { type CapsuleGlyphName } from '@/capsule';
import { Limits } from '@/constants/limits';
import { ageMonthsAt } from '@/lib/day';
import { kvSet } from '@/store/kv';
import { removePlanPick } from '@/store/plan-picks';
import { type UiStrings } from '@/strings';
import { BottomSheet, type SheetAction } from '@/ui/bottom-sheet';
import { openRoute } from '@/ui/open-route';
import { StepperRow } from '@/ui/stepper-row';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { MissingBooksBody } from '../missing/missing-books-body';
import { useMissingBooks } from '../missing/use-missing-books';
import { FollowingPanel } from '../picker/following-panel';
import { ListPicker } from '../picker/list-picker';
import { listMissing } from '../picker/picker-rules';
import { useFollowLanes } from '../picker/use-follow-lanes';
import { mergedKey, type PlanData } from '../facts/load-plan';
import { type PlanState } from '../facts/use-plan';
import { PlanLangPanel } from './lang/lang-panel';
import { type NewList, useNewList } from './lists/use-new-list';
import { MainView } from './main-view';
import { MinutesView, PaceView } from './pace-view';
import { PicksView } from './picks-view';
import { SkipView } from './skip-view';
import { SubHeader } from './sub-header';
import { type Settings, type SettingsView } from './use-settings';

interface SettingsSheetProps {
  plan: PlanState;
  data: PlanData;
  settings: Settings;
  access: AccessRecord;
  solo: boolean;
  /**
   * True while a plan is being made; the button of the first page then shows as busy.
   */
  generating: boolean;
  onGenerate: () => void;
}

interface Page {
  title?: string;
  /** The first page has no way back. */
  onBack?: () => void;
  /** The page fills the screen, and its title stands still above the body. */
  isTall?: boolean;
  /**
   * Mounted only while its page is shown, although the element is made on each render.
   */
  body: ReactNode;
  overlay?: ReactNode;
  action: SheetAction;
}

/**
 * What the child's plan should be like. Changes are stored at once, except for followed lists,
 * which have a button for that.
 */
export function SettingsSheet(props: SettingsSheetProps) {
  const { open, view, follows, close, closed } = props.settings;
  // The hooks in `usePages` run for whichever view is open, so what they hold outlives a change of
  // page.
  const { title = '', onBack, isTall, body, overlay, action } = usePages(props)[view];
  const header = onBack && <SubHeader title={title} onBack={onBack} />;
  // While the panel is open, closing or swiping back shuts only the panel and leaves the sheet and
  // the draft as they are.
  const closePanel = follows.panel.open ? follows.closePanel : undefined;
  // `close` accepts a callback, so the arrow function keeps it from receiving what the sheet may
  // pass. The key remounts the body for each view, which resets local state such as the used hint
  // of the pace page.
  return (
    <BottomSheet
      visible={open}
      onClose={closePanel ?? (() => close())}
      onSwipeBack={closePanel ?? onBack}
      onClosed={closed}
      avoidKeyboard
      scroll
      fill={isTall}
      header={isTall && header}
      overlay={overlay}
      action={action}
    >
      {!isTall && header}
      <View key={view}>{body}</View>
    </BottomSheet>
  );
}

function usePages(props: SettingsSheetProps): Record<SettingsView, Page> {
  const { plan, data, settings, access, solo, generating } = props;
  const t = useStrings();
  const { planPage, lanes: says, bookLists } = t;
  const { follows, show } = settings;
  const { child, goals, lists, picks } = data;
  const childId = child?.id ?? null;
  const lanes = useFollowLanes(childId, data.followed, plan.reloadKey, settings.open);
  // The id is null unless the missing-books page is really open, so no list is handed over for a
  // page that nobody sees.
  const missing = useMissingBooks({
    listId: settings.open && settings.view === 'missing' ? settings.missingList : null,
    childId,
    // Reloads first, as the books just dealt with may change what the lists show.
    onDone() {
      plan.reload();
      settings.backToLists();
    },
    onLeave: settings.close,
  });
  const newList = useNewList(() => {
    plan.reload();
    show('list');
  });

  const listOf = (id: string | null) => lists.find((list) => list.id === id);
  // True as soon as one of the lists misses books; it mutes the badge on the list page's button.
  const missesBooks = (ids: readonly string[]) => ids.some((id) => listMissing(listOf(id), lanes));
  // The route is handed to `close` as a callback instead of being opened at once beside the sheet.
  const openList = (id: string) => settings.close(() => openRoute(`/list/${id}`));
  // `save` gets both the new picks for the plan in hand and the write to the store. After the last
  // pick the page would be empty and its row is gone, so the user goes back to the first page.
  const unpick = (bookId: string) => {
    const left = picks.filter(({ book_id }) => book_id !== bookId);
    plan.save({ picks: left }, (of) => removePlanPick(bookId, of));
    if (left.length === 0) show('main');
  };
  // Hides the notice in the plan in hand; a failed write is ignored, since it concerns only this
  // notice.
  const seeMerged = () =>
    plan.save({ merged: false }, (of) => kvSet(mergedKey(of), '0').catch(() => undefined));

  const done = (label: string, onPress: () => void): SheetAction => ({
    label,
    icon: 'check',
    onPress,
  });
  const toMain = () => show('main');
  // The button saves nothing itself, whatever its label: each change was already passed on by the
  // page's body.
  const setting = (title: string, body: ReactNode, label = planPage.saveSettings): Page => ({
    title,
    onBack: toMain,
    body,
    action: done(label, toMain),
  });
  // Renamed because `generating` is already the flag from the props; this one is the label.
  const { generating: working, regenerate, generate } = planPage;
  // The list row goes through `openLists` instead of `show`. The first page's button closes the
  // sheet in a solo plan, but makes the plan otherwise.
  return {
    main: {
      body: (
        <MainView
          data={data}
          plan={plan}
          solo={solo}
          isChild={access.isChild}
          receipt={follows.receipt}
          onShow={(view) => (view === 'list' ? settings.openLists() : show(view))}
          onClose={() => settings.close()}
          onMergedSeen={seeMerged}
        />
      ),
      action: solo
        ? done(planPage.school.saveBtn, () => settings.close())
        : {
            label: generating ? working : data.plan ? regenerate : generate,
            icon: 'refresh',
            busy: generating,
            onPress: props.onGenerate,
          },
    },
    pace: setting(
      planPage.paceTitle,
      <PaceView goals={goals} lastWeek={data.lastWeek} onChange={plan.updateGoals} />,
    ),
    minutes: setting(
      planPage.school.minutesRow,
      <MinutesView goals={goals} onChange={plan.updateGoals} />,
    ),
    skip: setting(planPage.skipLabel, <SkipView blocked={data.blocked} save={plan.save} />),
    lang: setting(planPage.langRow, <PlanLangPanel goals={goals} onChange={plan.updateGoals} />),
    picks: setting(
      planPage.picksLabel,
      <PicksView picks={picks} onRemove={unpick} />,
      planPage.done,
    ),
    list: {
      title: says.pickerTitle(child?.name),
      onBack: settings.leaveLists,
      isTall: true,
      body: (
        <ListPicker
          lists={lists}
          months={ageMonthsAt(child?.birthday)}
          childId={childId}
          childName={child?.name ?? null}
          followed={follows.draft.follows}
          onToggle={follows.toggle}
          onCreate={
            access.isChild
              ? undefined
              : () => {
                  // The title lives in `usePages` and not in the page, so an abandoned one would
                  // still be there on the next visit.
                  newList.setTitle('');
                  show('newList');
                }
          }
          onOpenList={openList}
        />
      ),
      overlay: (
        <FollowingPanel
          visible={follows.panel.open}
          onClose={follows.closePanel}
          lists={lists}
          lanes={lanes}
          rows={follows.panel.rows}
          selected={follows.draft.follows}
          onToggle={follows.toggle}
          onOpenList={openList}
          onFill={settings.fillList}
          afterFollowing={!solo && <PerWeek follows={follows} />}
        />
      ),
      action: listAction(settings, missesBooks, t),
    },
    newList: {
      title: bookLists.newList,
      onBack: settings.backToLists,
      body: <NewListView newList={newList} />,
      action: {
        ...done(says.newListCreate, newList.create),
        disabled: newList.isEmpty,
        busy: newList.busy,
      },
    },
    missing: {
      title: missing.load.data ? bookLists.missingTitle(missing.items.length) : '',
      onBack: settings.backToLists,
      isTall: true,
      body: (
        <MissingBooksBody
          m={missing}
          listTitle={listOf(settings.missingList)?.title ?? ''}
          header={false}
          peek={false}
        />
      ),
      action: missing.action,
    },
  };
}

/**
 * Chooses the button of the list page from the state of the panel and the draft. With the panel
 * closed, the button opens it or leads back; only with the panel open does it save.
 */
function listAction(
  { follows, saveFollows, leaveLists }: Settings,
  missesBooks: (ids: readonly string[]) => boolean,
  { lanes, common }: UiStrings,
): SheetAction {
  const { draft, saved, differs } = follows;
  if (follows.panel.open) {
    // Nothing was followed and nothing is chosen, so there is nothing to confirm. If one list was
    // saved and is now unchecked, the button asks to confirm following none.
    const stays = draft.follows.length === 0 && saved.length === 0;
    return {
      label: draft.follows.length > 0 ? common.done : stays ? common.back : lanes.confirmNoFollow,
      icon: stays ? 'back' : 'check',
      busy: follows.busy,
      // The argument is false only when no list is saved or chosen.
      onPress: () => saveFollows(!stays),
    };
  }
  // The badge counts the given lists; without lists there is no badge.
  const open = (label: string, icon: CapsuleGlyphName, ids: readonly string[]): SheetAction => ({
    label,
    icon,
    badge: ids.length > 0 ? String(ids.length) : null,
    badgeMuted: missesBooks(ids),
    onPress: follows.openPanel,
  });
  // Only changed lists count here. A new weekly number alone leaves `differs` false, so the button
  // keeps the wording for saved lists.
  if (differs) return open(lanes.saveLists, 'save', draft.follows);
  if (saved.length > 0) return open(lanes.adjustFollows, 'tune', saved);
  return { label: common.back, icon: 'back', onPress: leaveLists };
}

/**
 * The keyboard's done key and the sheet's button start the same action. The text field holds no
 * title of its own.
 */
function NewListView({ newList }: { newList: NewList }) {
  const s = useStyles();
  const { bookLists: t } = useStrings();
  return (
    <View style={s.newList}>
      <Text style={s.text}>{t.newListDesc}</Text>
      <TextField
        autoFocus
        label={t.titlePlaceholder}
        placeholder={t.titlePlaceholder}
        maxLength={Limits.listTitle}
        returnKeyType="done"
        value={newList.title}
        onChangeText={newList.setTitle}
        onSubmitEditing={newList.create}
      />
    </View>
  );
}

/**
 * Changes only the draft; the number is stored when the lists are saved. The limit of seven
 * matches the cap in `useFollows`, so a higher stored number shows as seven and is kept until the
 * user changes it.
 */
function PerWeek({ follows }: { follows: Settings['follows'] }) {
  const s = useStyles();
  const { lanes: t } = useStrings();
  return (
    <View style={s.perWeek}>
      <StepperRow
        label={t.perWeek}
        value={follows.draft.perWeek}
        min={0}
        max={7}
        format={t.perWeekVal}
        onChange={follows.setPerWeek}
      />
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  newList: { gap: 14 },
  text: { fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: c.ink2 },
  perWeek: {
    marginTop: 8,
    padding: 12,
    borderRadius: Radius.inner,
    backgroundColor: c.softCard,
  },
}));
